import { runInAction } from 'mobx';
import { LVGL_REACTIVE_FLAGS, LVGL_REACTIVE_STATES } from '../../../lvgl/common/constants/object-codes.ts';
import { getLvglCoord, getLvglEvents } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { getComponentName } from '../../../pages/common/components/component-names.ts';
import type { ElementStyle, FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { KeyframeProperty } from '../../../pages/common/timeline/timeline-keyframe.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, type JsonObject, makeDerivedClassInfo, type ObjectRect, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfoLvglProperties } from '../lvgl-class-info.ts';
import { getClassInfo, getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { findLvglStyle } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { LVGLCode } from '../code/lvgl-code.ts';
import '../groups/lvgl-groups.ts';
import type { LVGLPageRuntime } from '../pages/lvgl-page-runtime.ts';
import { isExpression, makeLvglExpressionProperty } from '../properties/lvgl-expression-property.ts';
import { localStylesMenu } from '../styles/local-styles-menu.ts';
import type { LVGLStyle } from '../styles/lvgl-style.ts';
import { getStyleItems } from '../styles/styled-types.ts';
import { LVGLStylesDefinition } from '../styles/lvgl-styles-definition.ts';
import { getInPixels, keepRectInOtherUnits } from './change-units.ts';
import { checkLvglWidget } from './check-lvgl-widget.ts';
import { createWidget } from './create-widget.ts';
import { keepPlace } from './keep-place.ts';
import { convertFlagsAndStates, joinNames, splitNames } from './flags.ts';
import { toStoredRect } from './stored-rect.ts';

export type Unit = 'px' | '%' | 'content';
export const CONTENT_SIZE = { widthUnit: 'content', heightUnit: 'content' } as const satisfies { widthUnit: Unit; heightUnit: Unit };

/** It is where its page is, and as large. */
const isScreen = ({ type }: LVGLWidget) => type === 'LVGLScreenWidget';

/** A number with its unit, in one row. */
const length = <Name extends 'left' | 'top' | 'width' | 'height'>(name: Name, displayName: string, units: Unit[]) => [
    { name, displayName, type: PropertyType.Number, propertyGridGroup: 'geometry', propertyGridColumnComponent: 'lvgl-length', hideInPropertyGrid: isScreen },
    { name: `${name}Unit` as const, type: PropertyType.Enum, enumItems: units.map(id => ({ id, label: id })), enumDisallowUndefined: true, propertyGridGroup: 'geometry', hideInPropertyGrid: true }
];
const choice = <Name extends string>(name: Name, displayName: string, ids: string) => ({
    name,
    displayName,
    type: PropertyType.Enum,
    enumItems: ids.split(' ').map(id => ({ id, label: id.toUpperCase() })),
    propertyGridGroup: 'lvgl-flags'
});
const reactive = <Name extends string>(name: Name, displayName: string, propertyGridGroup: string, flowKind: 'input' | 'assignable' = 'input') =>
    makeLvglExpressionProperty(name, 'boolean', flowKind, ['literal', 'expression'], { displayName, propertyGridGroup });
const SNAPS = 'none start end center';

/** Numbers and choices that older files don't have yet are as in new widgets. */
function addMissing(widget: LVGLWidget, json: JsonObject): void {
    const { properties, defaultValue = {} } = getClassInfo(widget);
    for (const { name, type, enumDisallowUndefined, propertyGridGroup } of properties)
        if (propertyGridGroup === 'specific' && name in defaultValue && (type === PropertyType.Number || enumDisallowUndefined)) json[name] ??= defaultValue[name];
}

/** An element of an LVGL screen. Each class says in `toLVGLCode` what its object is and how it follows expressions. */
export abstract class LVGLWidget extends Widget {
    declare identifier?: string;
    declare leftUnit: Unit;
    declare topUnit: Unit;
    declare widthUnit: Unit;
    declare heightUnit: Unit;
    declare children: LVGLWidget[];
    /** Names of LVGL's flags, joined by "|". */
    declare widgetFlags: string;
    declare hiddenFlag?: boolean | string;
    declare hiddenFlagType: string;
    declare clickableFlag?: boolean | string;
    declare clickableFlagType: string;
    declare flagScrollbarMode?: string;
    declare flagScrollDirection?: string;
    declare scrollSnapX?: string;
    declare scrollSnapY?: string;
    declare checkedState?: boolean | string;
    declare checkedStateType: string;
    declare disabledState?: boolean | string;
    declare disabledStateType: string;
    /** Names of further states that the object begins in. */
    declare states: string;
    declare useStyle?: string;
    declare localStyles: LVGLStylesDefinition;
    declare group?: string;
    declare groupIndex: number;
    /** Where LVGL has put the object, relative to its parent; nothing while no preview shows it. */
    declare shownRect?: ObjectRect;
    /** The place and size of the widget itself from which that came: it may have others since. */
    _shownFrom: ObjectRect | undefined = undefined;
    /** How far the user has scrolled the contents in the preview. */
    declare shownScroll?: Point;

    abstract toLVGLCode(code: LVGLCode): void;

    lvglCreate(runtime: LVGLPageRuntime, parentObject: number): number {
        return createWidget(this, runtime, parentObject);
    }

    /** The page whose widgets stand in this one: only user widgets have such. */
    get innerPage(): Page | undefined {
        return undefined;
    }

    /** The widget in whose `children` this one stands. */
    get parentWidget(): LVGLWidget | undefined {
        const owner = getParent(getParent(this)!);
        return owner instanceof LVGLWidget ? owner : undefined;
    }

    /** Whether the parent's object makes this one, or has to know of it. */
    get isPart(): boolean {
        return false;
    }

    /** The place among its siblings. */
    get position(): number {
        return (getParent(this) as LVGLWidget[]).indexOf(this);
    }

    /** In the numbers of the project's LVGL. */
    getLvglCreateRect(): ObjectRect {
        return { ...this.getLvglPosition(), ...this.getLvglSize() };
    }

    getLvglPosition(): { left: number; top: number } {
        return { left: this.toLvglLength(this.left, this.leftUnit), top: this.toLvglLength(this.top, this.topUnit) };
    }

    getLvglSize(): { width: number; height: number } {
        return { width: this.toLvglLength(this.width, this.widthUnit), height: this.toLvglLength(this.height, this.heightUnit) };
    }

    private toLvglLength(value: number, of: Unit): number {
        if (of === '%') return getLvglCoord(this).LV_PCT(Math.round(value));
        return of === 'content' ? getLvglCoord(this).LV_SIZE_CONTENT : Math.round(value);
    }

    get defaultFlags(): string[] {
        return splitNames(getClassInfoLvglProperties(this).defaultFlags);
    }

    /** An expression takes over later: until then the object has the flag as LVGL gives it. */
    get allFlags(): string {
        const has = (flag: string) => {
            const name = `${flag.toLowerCase()}Flag` as 'hiddenFlag' | 'clickableFlag';
            return isExpression(this, name) ? this.defaultFlags.includes(flag) : this[name] === true;
        };
        return joinNames(new Set([...splitNames(this.widgetFlags), ...LVGL_REACTIVE_FLAGS.filter(has)]));
    }

    get allStates(): string {
        const has = (state: string) => {
            const name = `${state.toLowerCase()}State` as 'checkedState' | 'disabledState';
            return !isExpression(this, name) && this[name] === true;
        };
        return joinNames(new Set([...splitNames(this.states), ...LVGL_REACTIVE_STATES.filter(has)]));
    }

    /** Its own, or the one that the project gives to all widgets of the type. */
    get styleTemplate(): LVGLStyle | undefined {
        const project = getProject(this);
        return findLvglStyle(project, this.useStyle || project.lvglStyles?.defaultStyles[this.type]);
    }

    /** A value that the main part has in its usual state, of its own or from its named style. */
    getMainStyle(name: string): unknown {
        const definitions = [this.localStyles.definition, this.styleTemplate?.fullDefinition];
        return definitions.map(definition => definition?.MAIN?.DEFAULT?.[name]).find(value => value !== undefined);
    }

    /** Keyframes are in pixels. LVGL counts scales in parts of 256, and opacities up to 255. */
    override getRestingValue(name: KeyframeProperty): number {
        const style = (usual: number, ...names: string[]) => Number(names.map(each => this.getMainStyle(each)).find(value => value !== undefined) ?? usual);
        if (name === 'scale') return style(256, 'transform_zoom', 'transform_scale_x');
        if (name === 'rotate') return style(0, 'transform_angle', 'transform_rotation');
        if (name === 'opacity') return style(255, 'opa') / 255;
        return name === 'scaleX' || name === 'scaleY' ? 1 : getInPixels(this, name);
    }

    /** LVGL places objects by alignments and layouts too, so the canvas follows what it shows. */
    override get relativePosition(): { left: number; top: number } {
        const { left, top } = this.shownRect ?? this;
        return { left, top };
    }

    override get rect(): ObjectRect {
        return this.shownRect ?? { left: this.left, top: this.top, width: this.width, height: this.height };
    }

    /** What the widget said when that was drawn; what it says now while nothing is shown. */
    get shownFrom(): ObjectRect {
        return (this.shownRect && this._shownFrom) ?? this;
    }

    override get isRectKnown(): boolean {
        return this.shownRect !== undefined;
    }

    override fromRelativePosition(left: number, top: number): { left: number; top: number } {
        return { left: this.left, top: this.top, ...toStoredRect(this, { left, top }) };
    }

    /** Per cent count of what is around the widget. */
    override getPlaceBeside({ x, y }: Point): { left: number; top: number } {
        const around = this.parentWidget?.rect;
        const add = (value: number, unit: Unit, distance: number, whole = 0) => value + (unit === 'px' ? distance : Math.ceil((distance * 100) / (whole || 100)));
        return { left: add(this.left, this.leftUnit, x, around?.width), top: add(this.top, this.topUnit, y, around?.height) };
    }

    override get componentWidth(): number {
        return this.rect.width;
    }

    override get componentHeight(): number {
        return this.rect.height;
    }

    /** LVGL also knows the size of what nobody has given one, such as a tab. */
    override styleHook(style: ElementStyle, flowContext: FlowContext): void {
        super.styleHook(style, flowContext);
        if (this.autoSize !== 'none') Object.assign(style, { width: this.componentWidth, height: this.componentHeight });
    }

    override setRect(rect: Partial<ObjectRect>): void {
        const changes = Object.entries(toStoredRect(this, rect)).filter(([name, value]) => this[name as keyof ObjectRect] !== value);
        if (changes.length > 0) getProjectStore(this).updateObject<LVGLWidget>(this, Object.fromEntries(changes));
    }

    override moveBy({ x, y }: Point): void {
        const { left, top } = this.shownFrom;
        super.moveBy({ x: x + this.left - left, y: y + this.top - top });
    }

    override get canScrollContents(): boolean {
        return this.children.length > 0 && splitNames(this.widgetFlags).includes('SCROLLABLE');
    }

    override scrollContents(x: number, y: number): void {
        const now = this.shownScroll ?? { x: 0, y: 0 };
        runInAction(() => (this.shownScroll = { x: now.x + x, y: now.y + y }));
    }

    /** LVGL draws them, so no style sheet does. */
    override get styles(): readonly [] {
        return [];
    }

    override getClassName(): string {
        return 'qel-widget lvgl-widget';
    }

    static override classInfo: ClassInfo<LVGLWidget> = makeDerivedClassInfo(Widget.classInfo, {
        transient: ['shownRect', 'shownScroll'],
        childWidgets: 'children',
        // Any object can hold others, and cuts them off at its edges: few are there for it.
        findWidgetPlace: () => undefined,
        widgetEvents: widget => getLvglEvents(widget),
        enabledInComponentPalette: (projectType: string) => projectType === 'lvgl',
        properties: [
            { name: 'identifier', displayName: 'Name', type: PropertyType.String, isOptional: true, uniqueInProject: true, isUniqueByOwnRule: true, propertyGridGroup: 'general' },
            ...length('left', 'X', ['px', '%']),
            ...length('top', 'Y', ['px', '%']),
            ...length('width', 'W', ['px', '%', 'content']),
            ...length('height', 'H', ['px', '%', 'content']),
            { name: 'children', type: PropertyType.Array, typeClass: 'LVGLWidget', hideInPropertyGrid: true, defaultValue: [] },
            { name: 'widgetFlags', displayName: 'Flags', type: PropertyType.String, propertyGridGroup: 'lvgl-flags', propertyGridRowComponent: 'lvgl-flags' },
            ...reactive('hiddenFlag', 'Hidden', 'lvgl-flags'),
            ...reactive('clickableFlag', 'Clickable', 'lvgl-flags'),
            choice('flagScrollbarMode', 'Scrollbar mode', 'off on active auto'),
            choice('flagScrollDirection', 'Scroll direction', 'none left right top bottom hor ver all'),
            choice('scrollSnapX', 'Scroll snap X', SNAPS),
            choice('scrollSnapY', 'Scroll snap Y', SNAPS),
            ...reactive('checkedState', 'Checked', 'lvgl-states', 'assignable'),
            ...reactive('disabledState', 'Disabled', 'lvgl-states'),
            { name: 'states', type: PropertyType.String, propertyGridGroup: 'lvgl-states', propertyGridRowComponent: 'lvgl-states' },
            {
                name: 'useStyle',
                type: PropertyType.ObjectReference,
                referencedObjectCollectionPath: 'allLvglStyles',
                enumItems: widget => getStyleItems(widget, widget.type),
                propertyMenu: localStylesMenu,
                propertyGridGroup: 'lvgl-style'
            },
            { name: 'localStyles', type: PropertyType.Object, typeClass: LVGLStylesDefinition, propertyGridGroup: 'lvgl-style', enumerable: false },
            { name: 'group', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'lvglGroups/groups', propertyGridGroup: 'general' },
            { name: 'groupIndex', type: PropertyType.Number, propertyGridGroup: 'general', hideInPropertyGrid: ({ group }) => !group },
            // LVGL's own layouts and alignments say how widgets follow their parent.
            { name: 'resizing', type: PropertyType.Any, hideInPropertyGrid: true },
            { name: 'style', type: PropertyType.Object, typeClass: 'Style', isOptional: true, hideInPropertyGrid: true } as PropertyInfo & { name: 'style' }
        ],
        label: ({ type, identifier }) => getComponentName(type) + (identifier ? ` [${identifier}]` : ''),
        beforeLoadHook: (widget, json, project?: Project) => {
            for (const name of ['leftUnit', 'topUnit', 'widthUnit', 'heightUnit']) json[name] ??= 'px';
            convertFlagsAndStates(widget, json, project);
            addMissing(widget, json);
            json.groupIndex ??= 0;
        },
        updateObjectValueHook: keepRectInOtherUnits,
        deleteObjectRefHook: (widget, options) => {
            Widget.classInfo.deleteObjectRefHook!(widget, options);
            if (options?.dropPlace) keepPlace(widget, options.dropPlace);
        },
        check: checkLvglWidget
    });
}
registerClass('LVGLWidget', LVGLWidget);
// It stays the same when others come and go beside the widget.
cacheGetters(LVGLWidget, ['parentWidget']);
