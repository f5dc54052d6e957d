import type { FlowType } from '../../../flow/common/types/flow-value-types.ts';

/*
 * The key to a built image: which number belongs to what in the project. Whoever runs a project reads it, so it is plain data. The
 * order of the keys is that of the file.
 */

export interface AssetMap {
    /** By their flow indexes; pages that are missing among those with ids leave a gap. */
    flows: (FlowEntry | null)[];
    flowIndexes: Record<string, number>;
    actionFlowIndexes: Record<string, number>;
    jsonValues: unknown[];
    constants: ConstantEntry[];
    globalVariables: { index: number; name: string; type: string }[];
    /** The components that the host runs, by the numbers that this build gave to their classes. */
    dashboardComponentTypeToNameMap: Record<number, string>;
    types: Record<string, FlowType>;
    typeIndexes: Record<string, string>;
    displayWidth: number;
    displayHeight: number;
    bitmaps: string[];
    lvglWidgetIndexes?: Record<string, number>;
    lvglWidgetGeneratedIdentifiers?: Record<string, string>;
}

export interface ConstantEntry {
    type: number;
    value: unknown;
    valueType: string;
}

export interface FlowEntry {
    flowIndex: number;
    path: string;
    readablePath: string;
    components: ComponentEntry[];
    componentIndexes: Record<string, number>;
    componentInputs: { inputIndex: number; componentIndex: number; inputName: string; inputType: string }[];
    localVariables: { index: number; name: string }[];
    widgetDataItems: { widgetDataItemIndex: number; flowIndex: number; componentIndex: number; propertyValueIndex: number }[];
    widgetActions: { widgetActionIndex: number; flowIndex: number; componentIndex: number; outputIndex: number }[];
}

export interface ComponentEntry {
    componentIndex: number;
    path: string;
    readablePath: string;
    inputIndexes: Record<string, number>;
    outputs: OutputEntry[];
    outputIndexes: Record<string, number>;
    /** `placeType`: of the variable or field that a widget's property names, where it declares one. */
    properties: { valueTypeIndex: number; placeType?: string }[];
    propertyIndexes: Record<string, number>;
    /** How many lists and grids lie around a widget in its page, if any do. */
    listCount?: number;
}

export interface OutputEntry {
    outputName: string;
    /** The action that an event starts; -1 for everything else. */
    actionFlowIndex: number;
    valueTypeIndex: number;
    connectionLines: { targetComponentIndex: number; targetInputIndex: number }[];
}
