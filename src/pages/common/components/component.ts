import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeClassInfo, type ObjectRect } from '../../../project/common/model/class-info.ts';
import { getClassByName, registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { BuildAssets, ImageWriter } from '../build/image-writer.ts';
import type { ComponentGeometry } from '../drawing/component-geometry.ts';
import type { ElementStyle, FlowContext } from '../drawing/flow-context.ts';
import './component-class-info.ts';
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
        return [...this.customInputs];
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

    /** The top left corner on the page. */
    get absolutePositionPoint(): { x: number; y: number } {
        const { left, top } = this.relativePosition;
        return { x: left, y: top };
    }

    get componentWidth(): number {
        const isMeasured = this.autoSize === 'width' || this.autoSize === 'both';
        return isMeasured ? (this.geometry?.width ?? this.width) : this.width;
    }

    get componentHeight(): number {
        const isMeasured = this.autoSize === 'height' || this.autoSize === 'both';
        return isMeasured ? (this.geometry?.height ?? this.height) : this.height;
    }

    /** Relative to the parent. */
    get rect(): ObjectRect {
        return { ...this.relativePosition, width: this.componentWidth, height: this.componentHeight };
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
        properties: [
            { name: 'type', type: PropertyType.String, hideInPropertyGrid: true },
            { name: 'left', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'top', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'width', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'height', type: PropertyType.Number, propertyGridGroup: 'geometry' },
            { name: 'customInputs', type: PropertyType.Array, typeClass: CustomInput, propertyGridGroup: 'flow' },
            { name: 'customOutputs', type: PropertyType.Array, typeClass: CustomOutput, propertyGridGroup: 'flow' },
            { name: 'catchError', type: PropertyType.Boolean, checkboxStyleSwitch: true, propertyGridGroup: 'flow' }
        ],
        // The type of widgets is often stored without the end of the class's name.
        getClass: (store, { type }, declaredClass) =>
            type ? (getClassByName(store, `${type}Widget`) ?? getClassByName(store, String(type))) : declaredClass,
        getRect: component => component.rect,
        isMoveable: () => true,
        isSelectable: () => true
    });
}
registerClass('Component', Component);
cacheGetters(Component, ['inputs', 'outputs', 'rect', 'absolutePositionPoint']);

const errorOutput: ComponentOutput = { name: ERROR_OUTPUT, type: 'any', isSequenceOutput: false, isOptionalOutput: false };
