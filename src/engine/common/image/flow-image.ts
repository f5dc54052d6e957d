import { COMPONENT_TYPE_LABEL_OUT_ACTION } from '../../../flow/common/component-type-ids.ts';
import type { FlowTypes } from '../values/flow-types.ts';
import { openImage } from './open-image.ts';
import { ValueReader } from './read-value.ts';
import type { RecordReader } from './record-reader.ts';

/*
 * A built project as plain records: what `src/build` writes, read back. Everything in it goes by numbers; what they mean in the project
 * is in the map that comes with the image.
 */

export interface FlowImage {
    readonly flowCount: number;
    /** Flows are read when they are first needed. */
    readFlow(index: number): FlowData;
    readonly constants: readonly unknown[];
    readonly globalVariables: unknown[];
    readonly languages: readonly { id: string; texts: readonly string[] }[];
    /** The colours that themes change, then those that they don't. */
    readonly themes: readonly { name: string; colors: readonly number[] }[];
    readonly customColors: readonly number[];
}

export interface FlowData {
    readonly components: readonly ComponentData[];
    /** User properties, then local variables. */
    readonly localVariables: readonly unknown[];
    readonly inputs: readonly { isSequence: boolean; isOptional: boolean }[];
    readonly assignableProperties: readonly boolean[];
    /** What widgets show, by the numbers in their records; those that nothing serves have no component. */
    readonly widgetDataItems: readonly { component: number; property: number }[];
    /** What events of widgets do: they leave by an output, or start a flow where the component is -1. */
    readonly widgetActions: readonly { component: number; output: number }[];
}

export interface ComponentData {
    readonly type: number;
    readonly hasBreakpoint: boolean;
    readonly inputs: readonly number[];
    /** Each begins with the words of an expression. */
    readonly properties: readonly RecordReader[];
    readonly outputs: readonly OutputData[];
    /** The component at which the flow goes on behind a "Label OUT"; -1 when there is none. */
    readonly labelIn: number;
    /** -1 when the component doesn't give out its errors. */
    readonly errorOutput: number;
    /** What the component's class has written for itself. */
    readonly specific: RecordReader;
}

export interface OutputData {
    readonly isSequence: boolean;
    readonly lines: readonly { component: number; input: number }[];
}

const SEQUENCE_INPUT_FLAG = 1;
const OPTIONAL_INPUT_FLAG = 2;

/** Reads an image. Throws when it isn't one. */
export function readImage(image: Uint8Array<ArrayBuffer>, types: FlowTypes, jsonValues: readonly unknown[]): FlowImage {
    const { rest, has16Bits } = openImage(image);
    const values = new ValueReader(types, jsonValues);
    const flowData = rest.reference(20);
    const flows = flowData?.list(0) ?? [];
    return {
        flowCount: flows.length,
        readFlow: index => readFlow(flows[index]!, values),
        constants: flowData?.list(8).map(record => values.read(record)) ?? [],
        globalVariables: flowData?.list(16).map(record => values.read(record)) ?? [],
        languages: rest.list(24).map(language => ({ id: language.textAt(0), texts: language.list(4).map(text => text.text()) })),
        ...readColors(rest.reference(0)!, has16Bits)
    };
}

export function readColors(record: RecordReader, has16Bits: boolean): Pick<FlowImage, 'themes' | 'customColors'> {
    const readList = (owner: RecordReader, offset: number) =>
        has16Bits
            ? owner.numbers(offset, 2, (block, position) => block.uint16(position))
            : owner.numbers(offset, 4, (block, position) => block.uint32(position));
    return { themes: record.list(0).map(theme => ({ name: theme.textAt(0), colors: readList(theme, 4) })), customColors: readList(record, 8) };
}

const readUint8 = (record: RecordReader, offset: number) => record.uint8(offset);
const readUint16 = (record: RecordReader, offset: number) => record.uint16(offset);

function readFlow(flow: RecordReader, values: ValueReader): FlowData {
    return {
        components: flow.list(0).map(readComponent),
        localVariables: flow.list(8).map(record => values.read(record)),
        inputs: flow.numbers(16, 1, readUint8).map(flags => ({
            isSequence: (flags & SEQUENCE_INPUT_FLAG) !== 0,
            isOptional: (flags & OPTIONAL_INPUT_FLAG) !== 0
        })),
        assignableProperties: flow.numbers(40, 1, readUint8).map(Boolean),
        widgetDataItems: flow.list(24).map(item => ({ component: item.int16(0), property: item.int16(2) })),
        widgetActions: flow.list(32).map(item => ({ component: item.int16(0), output: item.int16(2) }))
    };
}

function readComponent(component: RecordReader): ComponentData {
    const type = component.uint16(0);
    return {
        type,
        hasBreakpoint: component.uint16(2) !== 0,
        inputs: component.numbers(4, 2, readUint16),
        properties: component.list(12),
        outputs: component.list(20).map(output => ({
            lines: output.list(0).map(line => ({ component: line.uint16(0), input: line.uint16(2) })),
            isSequence: output.uint32(8) !== 0
        })),
        labelIn: type === COMPONENT_TYPE_LABEL_OUT_ACTION ? component.int16(32) : -1,
        errorOutput: component.int16(28),
        specific: component.at(32)
    };
}
