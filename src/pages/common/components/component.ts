import type { Point } from '../../../base/common/geometry.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeClassInfo, type ObjectRect } from '../../../project/common/model/class-info.ts';
import { findClass, registerClass } from '../../../project/common/model/class-registry.ts';
import { getParent, movesWithin, type QelNode } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { hasNotFlowSupport, isQelGuiLiteProject } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { BuildAssets, ImageWriter } from '../build/image-writer.ts';
import type { ComponentGeometry } from './component-geometry.ts';
import type { ElementStyle, FlowContext } from './flow-context.ts';
import { addBreakpointMenuItems } from './breakpoint-menu.ts';
import { getFlowAround } from './component-around.ts';
import { checkComponent } from './component-check.ts';
import { getComponentClass } from './component-class.ts';
import './component-class-info.ts';
import { convertOldComponent } from './component-conversions.ts';
import { getComponentName } from './component-names.ts';
import { type BuildOutput, type ComponentInput, type ComponentOutput, ERROR_OUTPUT } from './connectors.ts';
import { CustomInput, CustomOutput } from './custom-connectors.ts';

/** Which sides of its box a component sizes by its content. */
export type AutoSize = 'none' | 'width' | 'height' | 'both';

/**
 * What stands on a page or in a flow: a step of a program (`ActionComponent`) or an element of a screen (`Widget`). Concrete
 * classes derive from one of these two. How a component looks is registered apart, for its class: `pages/browser/views`.
 */
export abstract class Component extends QelObject {
    /** The class's name as the file has it; some have short forms. */
    declare type: string;
    declare left: number;
    declare top: number;
    declare width: number;
    declare height: number;
    declare customInputs: CustomInput[];
    declare customOutputs: CustomOutput[];
    /** The component has an output for its errors. */
    declare catchError?: boolean;

    /** Where the canvas has drawn the component and its connectors; nothing while no view shows it. */
    declare geometry?: ComponentGeometry;

    /** In the order in which they are shown. Subclasses put their own before these. */
    getInputs(): ComponentInput[] {
        return this.customInputs.slice();
    }

    getOutputs(): ComponentOutput[] {
        return [...this.customOutputs, ...(this.catchError ? [errorOutput] : [])];
    }

    get inputs(): readonly ComponentInput[] {
        return this.getInputs();
    }

    get outputs(): readonly ComponentOutput[] {
        return this.getOutputs();
    }

    /** The connectors as the engine numbers them. */
    get buildInputs(): readonly ComponentInput[] {
        return this.inputs;
    }

    get buildOutputs(): readonly BuildOutput[] {
        return this.outputs.map(({ name, type }) => ({ name, type: 'output', valueType: type }));
    }

    get autoSize(): AutoSize {
        return 'none';
    }

    get relativePosition(): { left: number; top: number } {
        return { left: this.left, top: this.top };
    }

    /** What is stored for a position; the other way round than `relativePosition`. */
    fromRelativePosition(left: number, top: number): { left: number; top: number } {
        return { left, top };
    }

    /** Where tabs show the component, in page coordinates; nothing for one that stands where it says. */
    get rectInTab(): ObjectRect | undefined {
        return undefined;
    }

    /** What is stored for a rectangle in which the component is seen in its parent. */
    fromSeenRect(rect: ObjectRect): ObjectRect {
        return rect;
    }

    /** The top left corner on the page. */
    get absolutePositionPoint(): { x: number; y: number } {
        const { left, top } = this.relativePosition;
        const { x, y } = this.parentOrigin;
        return { x: x + left, y: y + top };
    }

    /** The point of the page from which the component's own position counts. */
    get parentOrigin(): { x: number; y: number } {
        return this.componentAround?.absolutePositionPoint ?? { x: 0, y: 0 };
    }

    /** The component in which this one stands. */
    get componentAround(): Component | undefined {
        for (let node: QelNode | undefined = getParent(this); node; node = getParent(node)) if (node instanceof Component) return node;
        return undefined;
    }

    /** The ids of the component and of all others inside it. */
    get idsInside(): readonly string[] {
        return Array.from(visitObjects(this), ({ objID }) => objID);
    }

    /** Expressions of the component may be empty even where they aren't optional. */
    get mayLackExpressions(): boolean {
        return false;
    }

    /** The editor doesn't draw the component, nor the lines that end at it. */
    get isHiddenInEditorDeep(): boolean {
        return false;
    }

    /** Files may lack the size of what sizes itself. */
    get componentWidth(): number {
        const isMeasured = this.autoSize === 'width' || this.autoSize === 'both';
        return (isMeasured ? this.geometry?.width : undefined) ?? this.width ?? 0;
    }

    get componentHeight(): number {
        const isMeasured = this.autoSize === 'height' || this.autoSize === 'both';
        return (isMeasured ? this.geometry?.height : undefined) ?? this.height ?? 0;
    }

    /** Relative to the parent. */
    get rect(): ObjectRect {
        return { ...this.relativePosition, width: this.componentWidth, height: this.componentHeight };
    }

    /** Whether `rect` is true. What others place, as LVGL does, has no place of its own before they have drawn it. */
    get isRectKnown(): boolean {
        return true;
    }

    /** What is stored for a place so far from the present one. It needs no rectangle. */
    getPlaceBeside({ x, y }: Point): { left: number; top: number } {
        return { left: this.left + x, top: this.top + y };
    }

    /** What the component sizes itself isn't stored. */
    setRect({ left = this.rect.left, top = this.rect.top, width = this.width, height = this.height }: Partial<ObjectRect>): void {
        const { autoSize } = this;
        const position = this.fromRelativePosition(left, top);
        const values = {
            ...position,
            width: autoSize === 'width' || autoSize === 'both' ? this.width : width,
            height: autoSize === 'height' || autoSize === 'both' ? this.height : height
        };
        const changed = Object.entries(values).filter(([name, value]) => this[name as keyof ObjectRect] !== value);
        if (changed.length) getProjectStore(this).updateObject<Component>(this, Object.fromEntries(changed));
    }

    /** From the place that the component has now: what is shown of it may be older. */
    moveBy({ x, y }: Point): void {
        this.setRect({ left: this.rect.left + x, top: this.rect.top + y });
    }

    /** Handles in per cent of the box, with the name of a cursor. */
    getResizeHandlers(): { x: number; y: number; type: string }[] | undefined {
        return undefined;
    }

    /** Names for style sheets. */
    getClassName(_flowContext: FlowContext): string {
        return '';
    }

    /** Adjusts the style of the component's element before it is drawn. */
    styleHook(_style: ElementStyle, _flowContext: FlowContext): void {}

    /** Writes what follows the common part of the component's record in the flow data. */
    buildFlowComponentSpecific(_assets: BuildAssets, _writer: ImageWriter): void {}

    static override classInfo: ClassInfo<Component> = makeClassInfo({
        transient: ['geometry'],
        objectsToClipboardData: components => getFlowAround(components[0]!)!.objectsToClipboardData(components),
        properties: [
            { name: 'type', type: PropertyType.String, hideInPropertyGrid: true, hideInDocumentation: 'all' },
            { name: 'left', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'top', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'width', type: PropertyType.Number, propertyGridGroup: 'geometry', hideInPropertyGrid: ({ autoSize }) => autoSize === 'width' || autoSize === 'both' },
            { name: 'height', type: PropertyType.Number, propertyGridGroup: 'geometry', hideInPropertyGrid: ({ autoSize }) => autoSize === 'height' || autoSize === 'both' },
            {
                name: 'customInputs',
                displayName: 'Inputs',
                type: PropertyType.Array,
                typeClass: CustomInput,
                propertyGridGroup: 'flow',
                enumerable: false,
                partOfNavigation: false,
                disabled: hasNotFlowSupport
            },
            {
                name: 'customOutputs',
                displayName: 'Outputs',
                type: PropertyType.Array,
                typeClass: CustomOutput,
                propertyGridGroup: 'flow',
                enumerable: false,
                partOfNavigation: false,
                disabled: hasNotFlowSupport
            },
            {
                name: 'catchError',
                type: PropertyType.Boolean,
                checkboxStyleSwitch: true,
                propertyGridGroup: 'flow',
                disabled: hasNotFlowSupport,
                // Nothing fails on the smallest devices. Who has it in an older file can switch it off.
                hideInPropertyGrid: component => isQelGuiLiteProject(component) && !component.catchError
            }
        ],
        label: ({ type }) => getComponentName(type),
        isPropertyMenuSupported: true,
        getClass: getComponentClass,
        beforeLoadHook: convertOldComponent,
        check: checkComponent,
        getRect: component => component.rect,
        setRect: (component, rect) => component.setRect(rect),
        // Alone or with others, it is pasted as a piece of a flow: that knows where each component belongs.
        pasteItemHook: (target, clipboard) => findClass('FlowFragment')!.classInfo.pasteItemHook!(target, clipboard),
        isMoveable: () => true,
        isSelectable: () => true,
        extendContextMenu: (component, _context, _objects, menuItems) => addBreakpointMenuItems(component, menuItems),
        updateObjectValueHook: (component, values) => {
            if (component.catchError && 'catchError' in values && !values.catchError)
                getFlowAround(component)?.deleteConnectionLinesFromOutput(component, ERROR_OUTPUT);
        },
        deleteObjectsRefHook: components => getFlowAround(components[0]!)?.deleteConnectionLinesOfAll(components),
        deleteObjectRefHook: (component, options) => {
            const flow = getFlowAround(component);
            if (!flow || movesWithin(flow, options)) return;
            flow.deleteConnectionLines(component);
            flow.removeComponentFromGroups(component);
        }
    });
}
registerClass('Component', Component);
cacheGetters(Component, ['inputs', 'outputs', 'rect', 'absolutePositionPoint']);

const errorOutput: ComponentOutput = { name: ERROR_OUTPUT, type: 'any', isSequenceOutput: false, isOptionalOutput: false };
