import { compareShallow, compareStructural, computed, createAtom, runInAction, untracked } from 'mobx';
import { rectEqual } from '../../../base/common/geometry.ts';
import type { LvglModule } from '../../../lvgl/common/module/lvgl-module.ts';
import { getLvglStylePropCode } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { getLvglIdentifiers } from '../names/lvgl-identifiers.ts';
import { isLvglWidget } from '../names/page-widgets.ts';
import { colorEngineStyles, createEngineStyles, isColor } from '../styles/apply-styles.ts';
import { lvglPropertiesMap, type StylePropertyInfo } from '../styles/catalog.ts';
import { entriesOf, type StyleMap } from '../styles/lvgl-styles-definition.ts';
import { getStylePropDefaultValue } from '../styles/read-style.ts';
import type { LVGLWidget, Unit } from '../widgets/lvgl-widget.ts';
import { createPage } from './create-page.ts';
import { LVGLPageRuntime } from './lvgl-page-runtime.ts';
import { PagePieces } from './page-pieces.ts';

const isSamePoint = (a: Point, b: Point): boolean => a.x === b.x && a.y === b.y;

/** Where each widget was last seen. */
const previews = new WeakMap<LVGLWidget, LVGLPageEditorRuntime>();
const builds = createAtom('pages that LVGL shows');

/** What a widget looks like right now, followed as it changes; nothing while no preview shows it. */
export function readShownStyle(widget: LVGLWidget, part: string, state: string, info: StylePropertyInfo): unknown {
    builds.reportObserved();
    return previews.get(widget)?.readStyle(widget, part, state, info);
}

/** An object whose place and size say nothing about anything else: when they change, it needn't be made anew. */
interface Movable {
    object: number;
    rect: ObjectRect;
}

/** Keyframes begin where the widget is, and a local style may say more of its place or size. */
function isMovable(widget: LVGLWidget): boolean {
    const { x, y, width, height } = widget.localStyles.definition?.MAIN?.DEFAULT ?? {};
    return widget.type !== 'LVGLScreenWidget' && widget.timeline.length === 0 && [x, y, width, height].every(value => value === undefined);
}

/** What lies inside may depend on the size, and a group of spans may have one of its own. */
const isResizable = ({ type, children }: LVGLWidget): boolean => children.length === 0 && type !== 'LVGLSpanWidget';

/**
 * Whether the place or size of the widget follows from what LVGL has made of others before: as a part or the rest of what is as large as its
 * contents, or where keyframes begin.
 */
function isEntangled(widget: LVGLWidget, parent: LVGLWidget | undefined, takesRest: boolean): boolean {
    const { leftUnit, topUnit, widthUnit, heightUnit } = widget;
    const isPart = (parentUnit: Unit | undefined, ...own: Unit[]) => parentUnit === 'content' && (takesRest || own.includes('%'));
    const isMoving = widget.timeline.length > 0 && [leftUnit, topUnit, widthUnit, heightUnit].some(unit => unit !== 'px');
    return isMoving || isPart(parent?.widthUnit, leftUnit, widthUnit) || isPart(parent?.heightUnit, topUnit, heightUnit);
}

/** The values of a style, all colours black. */
function toPlain(definition: StyleMap | undefined): StyleMap {
    const plain = structuredClone(definition ?? {});
    for (const { part, state, propertyName } of entriesOf(definition)) if (isColor(propertyName)) plain[part]![state]![propertyName] = '#000000';
    return plain;
}

/** Shows a page while it is being edited: expressions are what they are, and nothing answers the user. */
export class LVGLPageEditorRuntime extends LVGLPageRuntime {
    readonly isEditor = true;
    /** Large pages are made in several steps. */
    isComplete = false;
    private screen = 0;
    private added: LVGLWidget | undefined;
    private readonly objects = new Map<LVGLWidget, number>();
    private readonly movables = new Map<LVGLWidget, Movable>();
    /** The place and size that the objects were last given. */
    private readonly given = new WeakMap<LVGLWidget, ObjectRect>();
    private readonly shifted = new Set<LVGLWidget>();
    private offset: Point = { x: 0, y: 0 };
    private readonly pieces = new PagePieces(this, () => this.createScreen(), (widget, object) => {
        // One that stands elsewhere now may have its new object already.
        if (this.objects.get(widget) !== object) return;
        this.objects.delete(widget);
        this.movables.delete(widget);
    });
    /** Where LVGL ends depends on how often it has begun: then it always begins anew. */
    private isEntangled = false;
    private readonly made = createAtom('the objects of a page');
    /** What objects are made with. The colours of named styles come later, so that other ones don't make them anew. */
    private readonly plainStyles = computed(() => new Map(getLvglIdentifiers(this.page).styles.map(style => [style, toPlain(style.fullDefinition)])), {
        equals: (a, b) => compareShallow([...a.keys()], [...b.keys()]) && compareStructural([...a.values()], [...b.values()])
    });

    override recordObject(widget: LVGLWidget | QelObject, object: number): void {
        if (!isLvglWidget(widget)) return;
        this.objects.set(widget, object);
        previews.set(widget, this);
    }

    override readRect(widget: LVGLWidget, object: number): ObjectRect {
        this.isEntangled ||= isEntangled(widget, this.findParent(widget), this.takesRest(widget)) || this.hasOwnParts(widget, object);
        // What is on its way to the page is made again at each step.
        const isFollowed = this.added || this.isInsideUserWidget || !isMovable(widget);
        const rect = isFollowed ? super.readRect(widget, object) : this.readMovable(widget, object);
        this.given.set(widget, rect);
        return rect;
    }

    private readMovable(widget: LVGLWidget, object: number): ObjectRect {
        const size = untracked(() => isResizable(widget)) ? untracked(() => widget.getLvglSize()) : widget.getLvglSize();
        const rect = { ...untracked(() => widget.getLvglPosition()), ...size };
        this.movables.set(widget, { object, rect });
        return rect;
    }

    /** Untracked, because one that gets another parent is made anew. */
    private findParent(widget: LVGLWidget): LVGLWidget | undefined {
        return untracked(() => widget.parentWidget) ?? this.userWidgetsStack.at(-1);
    }

    private takesRest({ localStyles, styleTemplate }: LVGLWidget): boolean {
        const named = styleTemplate && this.plainStyles.get().get(styleTemplate);
        return [localStyles.definition, named].some(look => look?.MAIN?.DEFAULT?.flex_grow);
    }

    /** Whether it is as large as its contents, of which LVGL has put some there that take the rest of the place. */
    private hasOwnParts({ widthUnit, heightUnit }: LVGLWidget, object: number): boolean {
        return [widthUnit, heightUnit].includes('content') && this.call('lv_obj_get_child_count', object) > 0;
    }

    readStyle(widget: LVGLWidget, part: string, state: string, info: StylePropertyInfo): unknown {
        const object = this.objects.get(widget);
        return object && getStylePropDefaultValue(this, object, part, state, info);
    }

    /**
     * Makes the page's objects as the project has them now: those that have changed, or all. A reaction that calls it runs again when something
     * changes, and when it wasn't complete within its time.
     */
    build(milliseconds = Infinity): void {
        this.showNew(undefined);
        this.isComplete = this.pieces.update(() => this.isEntangled, this.isEntangled ? Infinity : milliseconds);
        this.runPostCreateCallbacks();
        for (const [style, ofEngine] of this.styleObjMap) colorEngineStyles(this, style, style.fullDefinition, ofEngine);
        // Whoever follows all objects does so once, not after each step.
        if (!this.isComplete) return;
        this.fonts.freeReplaced();
        untracked(() => this.placeMoved());
        // What is being dragged may have changed meanwhile.
        this.shift([...this.shifted], this.offset);
        this.made.reportChanged();
        builds.reportChanged();
    }

    /** In place of the one before. */
    private createScreen(): number {
        const { wasm, screen, styleObjMap } = this;
        this.isEntangled = false;
        wasm._lvglClearTimeline!();
        this.createStyles();
        this.screen = createPage(this.page, this);
        this.runPostCreateCallbacks();
        wasm._lvglScreenLoad!(0, this.screen);
        if (screen) wasm._lvglDeleteObject!(screen);
        this.deleteStyles(styleObjMap);
        return this.screen;
    }

    /** It goes with the piece for which it is made: users type many. */
    override stringLiteral(text: string): number {
        return this.allocateUTF8(text, true);
    }

    override createStyles(): void {
        this.styleObjMap = new Map([...this.plainStyles.get()].map(([style, look]) => [style, createEngineStyles(this, style, look)]));
    }

    override createInside(object: number, getWidgets: () => readonly LVGLWidget[]): void {
        if (this.added || this.isInsideUserWidget) super.createInside(object, getWidgets);
        else this.pieces.fill(object, getWidgets);
    }

    /** Gives the objects of widgets that have only moved, or another size, since they were made the place that these have now. Answers whether there was one. */
    moveWidgets(): boolean {
        this.made.reportObserved();
        const hasMoved = this.placeMoved();
        if (hasMoved && this.isEntangled) untracked(() => this.build());
        else if (hasMoved) builds.reportChanged();
        return hasMoved;
    }

    private placeMoved(): boolean {
        let hasMoved = false;
        for (const [widget, movable] of this.movables) {
            const { object, rect } = movable;
            const now = widget.getLvglCreateRect();
            if (rectEqual(rect, now)) continue;
            movable.rect = now;
            this.given.set(widget, now);
            this.call('lv_obj_set_pos', object, now.left, now.top);
            if (rect.width !== now.width || rect.height !== now.height) this.call('lv_obj_set_size', object, now.width, now.height);
            hasMoved = true;
        }
        return hasMoved;
    }

    /** Shows a widget that is on its way to the page, and stands nowhere yet. */
    showNew(widget: LVGLWidget | undefined): void {
        if (this.added) {
            this.wasm._lvglDeleteObject!(this.objects.get(this.added)!);
            for (const inside of untracked(() => [...visitObjects(this.added!)])) this.objects.delete(inside as LVGLWidget);
            this.freePointers(this.pointers.splice(0));
        }
        this.added = this.screen ? widget : undefined;
        if (!widget || !this.added) return;
        widget.lvglCreate(this, this.screen);
        this.runPostCreateCallbacks();
        untracked(() => this.placeWidgets([widget]));
    }

    /** Shows widgets away from where the project has them. */
    shift(widgets: readonly LVGLWidget[], offset: Point): void {
        const { x, y } = (this.offset = offset);
        for (const widget of widgets) this.shifted.add(widget);
        for (const object of widgets.flatMap(widget => this.objects.get(widget) ?? [])) {
            const set = (name: string, value: number) =>
                this.wasm._lvglObjSetLocalStylePropNum!(object, getLvglStylePropCode(this.page, lvglPropertiesMap.get(name)!.lvglStyleProp.code)!, Math.round(value), 0);
            set('translate_x', x);
            set('translate_y', y);
        }
    }

    /** Shows them where they are again. */
    endShift(): void {
        this.pieces.outdate(this.shifted);
        this.shifted.clear();
        this.build();
    }

    /** All that are shown; a reaction that asks runs again when others are. */
    get widgets(): Iterable<LVGLWidget> {
        this.made.reportObserved();
        return this.objects.keys();
    }

    /** Shows the contents of widgets where the user has scrolled them, as far as there are any. Answers whether one has moved. */
    scrollWidgets(): boolean {
        const { wasm } = this;
        let hasMoved = false;
        for (const widget of this.widgets) {
            const { shownScroll } = widget;
            if (!shownScroll) continue;
            const object = this.objects.get(widget)!;
            const read = () => ({ x: wasm._lvglGetScrollX!(object), y: wasm._lvglGetScrollY!(object) });
            const before = read();
            wasm._lvglScrollTo!(object, shownScroll.x, shownScroll.y, 0);
            const now = read();
            hasMoved ||= !isSamePoint(before, now);
            if (!isSamePoint(shownScroll, now)) runInAction(() => (widget.shownScroll = now));
        }
        return hasMoved;
    }

    /** The selection and its handles stand where LVGL has put the objects. */
    placeWidgets(widgets: Iterable<LVGLWidget> = this.objects.keys()): void {
        const { wasm } = this;
        if (!this.screen) return;
        wasm._lv_obj_update_layout!(this.screen);
        const placeOf = findPlaces(wasm);
        runInAction(() => {
            for (const widget of widgets) {
                const object = this.objects.get(widget)!;
                const place = placeOf(object);
                const parent = placeOf(this.objects.get(widget.parentWidget!) ?? this.screen);
                const size = { width: wasm._lv_obj_get_width!(object), height: wasm._lv_obj_get_height!(object) };
                const rect = { left: place.x - parent.x, top: place.y - parent.y, ...size };
                if (!widget.shownRect || !rectEqual(widget.shownRect, rect)) widget.shownRect = rect;
                widget._shownFrom = this.given.get(widget);
            }
        });
    }
}

/** Tells where objects are on the screen: between those of two widgets LVGL may have put others, such as the contents of a tab view. */
function findPlaces(wasm: LvglModule): (object: number) => Point {
    const known = new Map<number, Point>([[0, { x: 0, y: 0 }]]);
    const placeOf = (object: number): Point => {
        let place = known.get(object);
        if (!place) {
            const { x, y } = placeOf(wasm._lv_obj_get_parent!(object));
            known.set(object, (place = { x: x + wasm._lvglGetObjRelX!(object), y: y + wasm._lvglGetObjRelY!(object) }));
        }
        return place;
    };
    return placeOf;
}
