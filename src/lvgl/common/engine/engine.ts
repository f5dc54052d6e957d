import { Flag } from '../constants/codes.ts';
import { layoutStyles, type StyleName } from '../constants/style-properties.ts';
import { type Traits, traitsOf } from '../constants/traits.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { type Area, heightOf, intersect, isEmpty, join, touch, widthOf } from '../draw/area.ts';
import { fill } from '../draw/fill.ts';
import { Surface } from '../draw/surface.ts';
import { areaOnScreen, drawObject } from '../objects/draw-object.ts';
import type { Group } from '../input/group.ts';
import { Inputs } from '../input/inputs.ts';
import { LayoutNeed } from '../objects/layout/layout-need.ts';
import { updateLayout } from '../objects/layout/update-layout.ts';
import { LvObject } from '../objects/object.ts';
import { react } from '../objects/react.ts';
import { followScrollbars } from '../objects/scrolling.ts';
import type { BuiltInFonts } from '../text/built-in-fonts.ts';
import { Theme } from '../theme/theme.ts';
import { Clock } from './clock.ts';
import { canBubble, type EventName, type LvEvent } from './events.ts';
import { type Paths, paths8, paths9 } from './paths.ts';
import { ScreenTransition } from './screen-transition.ts';
import { Timeline } from './timeline.ts';

export interface EngineSettings {
    version: LvglVersion;
    width: number;
    height: number;
    isDark?: boolean;
    fonts: BuiltInFonts;
}

const WHITE = 0xffffff;
const MOST_ROUNDS = 20;
/** How often LVGL reads its devices and goes on with its animations, in milliseconds. */
const STEP = 30;
const LONGEST_SLEEP = 5000;

/** One display with its screens: what LVGL keeps between calls. */
export class Engine {
    readonly version: LvglVersion;
    readonly traits: Traits;
    readonly width: number;
    readonly height: number;
    readonly fonts: BuiltInFonts;
    readonly theme: Theme;
    readonly clock: Clock;
    /** How animations of this version speed up and slow down. */
    readonly paths: Paths;
    readonly frame: Surface;
    readonly inputs = new Inputs(this);
    /** The group of all new objects that have to do with keys. */
    defaultGroup: Group | undefined;
    /** Objects that still have to be looked at for the default group. */
    newcomers: LvObject[] = [];
    readonly timeline = new Timeline();
    /** Screens on which an object may need another size or place. */
    private readonly unsettled = new Set<LvObject>();
    /** Objects that may have got another size or place since the last frame. */
    readonly laidOut = new Set<LvObject>();
    screen: LvObject;
    /** Objects over every screen. */
    readonly topLayer: LvObject;
    /** The one that is asked for, until it is there. */
    private nextScreen: LvObject | undefined;
    private screenChange: { screen: LvObject; last: LvObject; deletesLast: boolean; transition: ScreenTransition | undefined } | undefined;
    private dirty: Area[] = [];
    private nextStep = STEP;
    /** Whoever asks for places meanwhile gets them as they are. */
    private isMakingLayout = false;
    private readonly listeners = new Map<LvObject, ((event: LvEvent) => void)[]>();
    /** Told about objects that are gone. */
    onForget: (object: LvObject) => void = () => {};

    constructor({ version, width, height, isDark = false, fonts }: EngineSettings) {
        this.version = version;
        this.traits = traitsOf(version);
        this.clock = new Clock(this.traits.isVersion8);
        this.paths = this.traits.isVersion8 ? paths8 : paths9;
        this.width = width;
        this.height = height;
        this.fonts = fonts;
        this.theme = new Theme(version, isDark, fonts.default, { width, height });
        this.frame = Surface.sized(width, height);
        this.screen = new LvObject(this, undefined, 'screen');
        this.topLayer = new LvObject(this, undefined, 'layer');
        this.topLayer.setFlag(Flag.clickable, false);
        this.invalidateAll();
    }

    get displayArea(): Area {
        return this.frame.area;
    }

    forget(object: LvObject): void {
        this.clock.stop(object);
        this.listeners.delete(object);
        // Devices ask whether the object had the focus.
        this.inputs.forget(object);
        object.group?.remove(object);
        this.timeline.forget(object);
        if (object.parent) this.needLayout(object);
        else this.unsettled.delete(object);
        this.onForget(object);
    }

    listen(object: LvObject, listener: (event: LvEvent) => void): void {
        this.listeners.set(object, [...(this.listeners.get(object) ?? []), listener]);
    }

    /** The object's own reaction comes first, then the listeners; both also on parents, where events rise. */
    send(target: LvObject, name: EventName, param?: unknown): LvEvent {
        const event: LvEvent = { name, target, current: target, param };
        const rises = canBubble(name);
        for (let each: LvObject | undefined = target; each && !each.isDeleted; each = rises && each.has(Flag.eventBubble) ? each.parent : undefined) {
            event.current = each;
            react(each, event);
            // Widgets of version 8 take the object where an event began for themselves.
            if (!each.isDeleted && (each === target || !this.traits.isVersion8)) each.handle(event);
            if (event.isOver) break;
            for (const listener of this.listeners.get(each) ?? []) if (!each.isDeleted) listener(event);
        }
        return event;
    }

    /** Called when objects are complete. What is in another one was so before it. */
    welcomeNewcomers(): void {
        const depthOf = (object: LvObject): number => (object.parent ? depthOf(object.parent) + 1 : 0);
        const newcomers = this.newcomers.splice(0).filter(object => object.joinsDefaultGroup);
        for (const object of newcomers.toSorted((a, b) => depthOf(b) - depthOf(a))) this.defaultGroup?.add(object);
    }

    invalidateAll(): void {
        this.dirty = [this.displayArea];
    }

    invalidate(object: LvObject, part?: Area): void {
        if (this.dirty[0] === this.displayArea || !this.frame) return;
        const { screen } = object;
        if (screen === this.screen || screen === this.topLayer) this.invalidateArea(areaOnScreen(object, part));
    }

    /** Areas that overlap, or that are cheaper to draw together, become one. */
    invalidateArea(area: Area): void {
        let added = intersect(area, this.displayArea);
        if (isEmpty(added)) return;
        for (let i = 0; i < this.dirty.length; i++) {
            const other = this.dirty[i]!;
            const both = join(added, other);
            const size = (each: Area) => widthOf(each) * heightOf(each);
            if (!touch(added, other) && size(both) > size(added) + size(other)) continue;
            this.dirty.splice(i, 1);
            added = both;
            i = -1;
        }
        this.dirty.push(widthOf(added) * heightOf(added) === this.width * this.height ? this.displayArea : added);
    }

    /** Shared styles don't know who uses them. Without a name, anything may have changed. */
    styleChanged(name?: StyleName): void {
        if (!name || layoutStyles.has(name)) {
            this.needLayout(this.screen);
            this.needLayout(this.topLayer);
        }
        this.invalidateAll();
    }

    loadScreen(screen: LvObject): void {
        this.loadScreenAnimated(screen, 0, 0, 0);
    }

    /** Lets the next screen come in one of LVGL's ways, by its number. Times are in milliseconds. */
    loadScreenAnimated(screen: LvObject, kind: number, duration: number, delay: number, deletesLast = false): void {
        if (screen === this.nextScreen) return;
        this.endScreenChange();
        const { clock, screen: last } = this;
        if (screen === last) return;
        this.nextScreen = screen;
        const begin = () => {
            if (screen.isDeleted) return;
            screen.send('SCREEN_LOAD_START');
            const transition = duration > 0 ? ScreenTransition.of(kind, this.frame) : undefined;
            this.screenChange = { screen, last, deletesLast, transition };
            this.screen = screen;
            this.needLayout(screen);
            this.invalidateAll();
            if (duration <= 0) return this.endScreenChange();
            const apply = (value: number) => transition && (transition.progress = value / (this.width * 16));
            clock.animate(this, 'screen', { from: 0, to: this.width * 16, duration, apply, done: () => this.endScreenChange() });
        };
        if (!last.isDeleted) last.send('SCREEN_UNLOAD_START');
        if (delay > 0) clock.animate(this, 'screen', { from: 0, to: 0, duration: 0, delay, apply: () => {}, done: begin });
        else begin();
    }

    /** While one screen follows another nobody can touch them. */
    get isChangingScreen(): boolean {
        return this.screenChange !== undefined;
    }

    /** Brings a change that still runs to its end, unless it leads to this screen; one that waits for its delay is forgotten. */
    endScreenChange(next?: LvObject): void {
        if (next && next === this.nextScreen) return;
        this.nextScreen = undefined;
        const { screenChange } = this;
        this.clock.stop(this, 'screen');
        if (!screenChange) return;
        this.screenChange = undefined;
        this.invalidateAll();
        const { screen, last, deletesLast } = screenChange;
        if (!screen.isDeleted) screen.send('SCREEN_LOADED');
        if (last.isDeleted) return;
        last.send('SCREEN_UNLOADED');
        if (deletesLast) last.delete();
    }

    /** What the display shows: the screen, or two of them while one follows the other. */
    get picture(): Uint8Array | Uint8ClampedArray {
        return this.screenChange?.transition?.compose(this.frame) ?? this.frame.pixels;
    }

    needLayout(object: LvObject, need: number = LayoutNeed.whole): void {
        object.layoutNeed = Math.max(object.layoutNeed, need);
        let each = object;
        while (each.parent) {
            each.parent.unsettled.add(each);
            each = each.parent;
            each.layoutNeed ||= LayoutNeed.part;
        }
        this.unsettled.add(each);
    }

    /** Gives sizes and places to all that is on the screen of an object, whether it shows or not. */
    updateLayout({ screen }: LvObject = this.screen): void {
        if (this.isMakingLayout) return;
        this.isMakingLayout = true;
        try {
            for (const each of [screen, this.topLayer]) {
                // Sizes that chase each other for ever get no further chance.
                for (let round = 0; round < MOST_ROUNDS && this.unsettled.delete(each); round++) updateLayout(each);
                this.unsettled.delete(each);
            }
        } finally {
            this.isMakingLayout = false;
        }
    }

    /** Draws what has changed. Answers whether there was anything. */
    refresh(): boolean {
        this.updateLayout();
        for (const object of this.laidOut) followScrollbars(object);
        this.laidOut.clear();
        if (this.dirty.length === 0) return this.screenChange?.transition !== undefined;
        const areas = this.dirty;
        this.dirty = [];
        for (const area of areas) {
            this.frame.within(area, () => {
                fill(this.frame, area, 0, WHITE, 255);
                drawObject(this.frame, this.screen);
                drawObject(this.frame, this.topLayer);
            });
        }
        return true;
    }

    /**
     * Time goes on. However often this is called, devices are read and whatever moves makes its next step only each
     * time that LVGL would do it. Of a long sleep only the end is lived through.
     */
    advance(time: number): void {
        const { clock } = this;
        const end = clock.now + time;
        if (time > LONGEST_SLEEP) this.nextStep = Math.ceil((end - LONGEST_SLEEP) / STEP) * STEP;
        for (; this.nextStep <= end; this.nextStep += STEP) {
            clock.now = this.nextStep;
            this.inputs.read();
            // In version 8 what moves is a step ahead of the layout.
            if (!this.traits.isVersion8) this.updateLayout();
            clock.step();
            if (this.traits.isVersion8) this.updateLayout();
        }
        clock.now = end;
    }
}
