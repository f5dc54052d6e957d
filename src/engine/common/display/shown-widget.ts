import { type Point, rectEqual, rectExpand } from '../../../base/common/geometry.ts';
import type { DrawnBitmap, DrawnStyle } from '../../../pages/common/device-drawing/drawn.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import { getTimelineRect, getTimelineValue, type Keyframe } from '../../../pages/common/timeline/interpolation.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { PageData, WidgetData } from '../image/widget-image.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';
import { contains, type Damage, intersect, isEmpty } from './damage.ts';
import { paintFocusFrame } from './focus-frame.ts';
import { readKeyframes } from './keyframes.ts';
import { paintShadow, SHADOW_WIDTH } from './shadow.ts';
import { type MakeEvent, sendWidgetEvent } from './widget-event.ts';
import { getWidgetKind, type WidgetKind } from './widget-kind.ts';
import type { WidgetLook, WidgetStyles } from './widget-styles.ts';
import { type ReportError, WidgetValues } from './widget-values.ts';

/** The display as its widgets see it. */
export interface WidgetScreen {
    readonly width: number;
    readonly height: number;
    readonly engine: Engine;
    readonly styles: WidgetStyles;
    readonly damage: Damage;
    readonly reportError: ReportError;
    /** The page, then what stands above it. */
    readonly layers: ShownWidget[];
    /** What the user presses, and what the keys go to. */
    readonly pressed: ShownWidget | undefined;
    readonly focused: ShownWidget | undefined;
    /** Whoever uses the pointer sees where he is. */
    readonly isFocusVisible: boolean;
    /** By its number, which counts from 1, or by its name. */
    getBitmap(bitmap: unknown): DrawnBitmap | undefined;
    getPage(page: unknown): { page: PageData; flowIndex: number } | undefined;
}

const NOWHERE: ObjectRect = { left: 0, top: 0, width: 0, height: 0 };
const EVERYWHERE: ObjectRect = { left: -1e6, top: -1e6, width: 2e6, height: 2e6 };

/** A widget on the display. For one record there are as many as it is repeated, such as in a list. */
export class ShownWidget {
    /** On the display, in whole pixels. */
    rect = NOWHERE;
    isShown = false;
    inside: readonly ShownWidget[] = [];
    private readonly values: WidgetValues;
    private readonly keyframes: readonly Keyframe[];
    /** What can be seen of the widget, and of those inside. */
    private seen = NOWHERE;
    private clip = EVERYWHERE;
    private opacity = 1;
    private isStale = false;
    private showsFocus = false;
    /** When the widget was last drawn; nothing when it doesn't blink. */
    private lastBlink: number | undefined;
    private kept: unknown;

    constructor(
        readonly screen: WidgetScreen,
        readonly data: WidgetData,
        readonly state: FlowState,
        /** Of the list and grid items around, the innermost first. */
        readonly indexes: readonly number[],
        readonly parent?: ShownWidget,
        readonly kind: WidgetKind = getWidgetKind(data)
    ) {
        this.values = new WidgetValues(screen.engine, state, indexes, screen.reportError);
        this.keyframes = readKeyframes(data.timeline);
    }

    /** What the widget knows beyond its project: how far it is scrolled, what is being typed. */
    keep<T>(make: () => T): T {
        return (this.kept ??= make()) as T;
    }

    /** Of the flow around the widget, by its number. */
    getComponent(index: number): FlowComponent {
        return this.screen.engine.getFlow(this.state.flowIndex)!.components[index]!;
    }

    // What it shows

    get width(): number {
        return this.rect.width;
    }

    get height(): number {
        return this.rect.height;
    }

    /** Of a data item of the record. With an index it is the value for one of several things in the widget. */
    getValue(item = this.data.data, index?: number): unknown {
        return this.values.get(item, index);
    }

    getNumber(item: number, otherwise: number): number {
        const value = this.getValue(item);
        return typeof value === 'number' ? value : otherwise;
    }

    /** Only texts and numbers are written. */
    getText(item = this.data.data, index?: number): string {
        const value = this.getValue(item, index);
        return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
    }

    isTrue(item: number, otherwise = false): boolean {
        return item === 0 ? otherwise : Boolean(this.getValue(item));
    }

    /** The value need not be looked at more often than in so many milliseconds. */
    slowDown(interval: number): void {
        if (interval !== 0) this.values.slowDown(this.data.data, this.getValue(interval));
    }

    getStyle(index = this.data.style, look?: WidgetLook): DrawnStyle {
        const { styles } = this.screen;
        const style = styles.get(index, look);
        if (style.blink) this.lastBlink = styles.blinks;
        return style;
    }

    /** Of a widget that is a button as a whole: its colours tell what the user does. */
    get look(): WidgetLook {
        this.showsFocus = true;
        return this.isPressed ? 'active' : this.hasVisibleFocus ? 'focused' : undefined;
    }

    get isPressed(): boolean {
        return this.screen.pressed === this;
    }

    private get hasVisibleFocus(): boolean {
        return this.screen.isFocusVisible && this.screen.focused === this;
    }

    // What it does

    /** Puts a value where that of the data item comes from. One that is computed stays as it is. */
    assign(value: unknown, item = this.data.data): void {
        this.values.assign(item, value);
        this.lookAgain();
    }

    assignField(field: string, value: unknown): void {
        this.values.assignField(this.data.data, field, value);
        this.lookAgain();
    }

    /** The next thing that the user does may come before the next frame. */
    private lookAgain(): void {
        if (this.values.refresh()) this.invalidate();
    }

    /** Tells the flow that the user has done what the widget is there for. */
    sendEvent(makeEvent?: MakeEvent): void {
        sendWidgetEvent(this.screen.engine, this.state, this.data.action, this.indexes, makeEvent);
    }

    get isEnabled(): boolean {
        return this.kind.isEnabled?.(this) ?? true;
    }

    get isInteractive(): boolean {
        return this.data.action < 0 || this.kind.click !== undefined || this.kind.drag !== undefined;
    }

    // Where it is

    /** In its parent, as the timeline has it now. */
    get ownRect(): ObjectRect {
        const { data, keyframes, state } = this;
        return keyframes.length ? getTimelineRect(keyframes, data, state.timelinePosition, true) : data;
    }

    /** Brings the widget and all that is inside up to date, in a rectangle that counts from the corner of its parent. */
    show(place: ObjectRect, elapsed: number): void {
        const hasChanged = this.values.refresh();
        const { kind, screen } = this;
        if (!this.isTrue(this.data.visible, true) || kind.isVisible?.(this) === false) return this.hide();
        if (kind.isAbove) screen.layers.push(this);
        const hasMoved = this.move(place);
        kind.move?.(this, elapsed);
        const hasBlinked = this.lastBlink !== undefined && this.lastBlink !== screen.styles.blinks;
        if (hasMoved || hasChanged || hasBlinked || this.isStale) screen.damage.add(this.drawn);
        this.isStale = false;
        kind.arrange?.(this, elapsed);
    }

    /** Answers whether the widget is seen in another way than before. */
    private move({ left, top, width, height }: ObjectRect): boolean {
        const { parent, keyframes, kind } = this;
        const [x, y] = [(parent?.rect.left ?? 0) + left, (parent?.rect.top ?? 0) + top];
        const corner = { left: Math.round(x), top: Math.round(y) };
        const rect = { ...corner, width: Math.round(x + width) - corner.left, height: Math.round(y + height) - corner.top };
        const seen = intersect(rect, parent?.clip ?? EVERYWHERE);
        const own = keyframes.length ? getTimelineValue(keyframes, 'opacity', 1, this.state.timelinePosition) : 1;
        const opacity = own * (parent?.opacity ?? 1);
        if (this.isShown && rectEqual(rect, this.rect) && rectEqual(seen, this.seen) && opacity === this.opacity) return false;
        if (this.isShown) this.screen.damage.add(this.drawn);
        Object.assign(this, { rect, seen, opacity, isShown: true, clip: kind.clips ? seen : (parent?.clip ?? EVERYWHERE) });
        return true;
    }

    hide(): void {
        if (!this.isShown) return;
        this.isShown = false;
        this.screen.damage.add(this.drawn);
        for (const widget of this.inside) widget.hide();
    }

    /** Says which widgets are inside. Those that were there before leave the display. */
    hold(inside: readonly ShownWidget[]): void {
        if (inside === this.inside) return;
        const staying = new Set(inside);
        for (const widget of this.inside) if (!staying.has(widget)) widget.hide();
        this.inside = inside;
    }

    /** The widget looks different although none of its values has changed. */
    invalidate(): void {
        this.isStale = true;
    }

    private get drawn(): ObjectRect {
        return this.kind.hasShadow ? rectExpand(this.seen, SHADOW_WIDTH) : this.seen;
    }

    /** Draws what lies in the area, except for widgets inside that stand above the page. */
    paint(surface: Surface, area: ObjectRect): void {
        if (!this.isShown) return;
        const { kind, rect, opacity } = this;
        const part = intersect(this.drawn, area);
        if (isEmpty(part)) return this.paintInside(surface, area);
        const seen = surface.part(part.left, part.top, part.width, part.height);
        seen.alpha = opacity;
        const place = { ...rect, left: rect.left - part.left, top: rect.top - part.top };
        if (kind.hasShadow) paintShadow(seen, place, this.getStyle().borderRadius.topLeftX);
        const own = seen.part(place.left, place.top, place.width, place.height);
        kind.paint?.(own, this);
        this.paintInside(surface, area);
        if (this.hasVisibleFocus && !this.showsFocus) paintFocusFrame(own, this.getStyle(), this.screen.styles.getFocusColor(this.data.style));
    }

    private paintInside(surface: Surface, area: ObjectRect): void {
        for (const widget of this.inside) if (!widget.kind.isAbove) widget.paint(surface, area);
    }

    /** This widget and those inside in the order in which the pointer meets them, except for those that stand above the page. */
    *under(point: Point): Generator<ShownWidget> {
        if (!this.isShown) return;
        for (const widget of [...this.inside].reverse()) if (!widget.kind.isAbove) yield* widget.under(point);
        if (contains(this.seen, point)) yield this;
    }
}
