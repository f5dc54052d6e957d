import type { AssetMap } from '../../build/common/assets/asset-map.ts';
import { FLOW_VALUE_TYPE_ARRAY } from '../../flow/common/types/flow-value-codes.ts';
import type { FlowType } from '../../flow/common/types/flow-value-types.ts';
import type { ObjectVariableType, ValueFieldDescription } from '../../flow/common/types/object-variable-types.ts';
import { FlowStream } from '../../pages/common/running/flow-stream.ts';
import { isJson } from '../../engine/common/values/containers.ts';
import { getJSObjectID } from './host-objects.ts';
import type { ReadableEngine } from './read-value.ts';
import type { ValueFunctions } from './value-functions.ts';

export interface WritableEngine extends ReadableEngine, ValueFunctions {
    /** Set by a host that has objects of its own: how their fields are found. */
    getObjectVariableType?: GetObjectVariableType;
    _malloc(size: number): number;
    _free(address: number): void;
}

/** An array, a structure or an object on its way into an engine: the number of its type, and its elements or fields in their order. */
export class TypedElements {
    constructor(
        readonly valueTypeIndex: number,
        readonly values: readonly unknown[]
    ) {}
}

/** Makes a value in the memory of an engine, and answers its address. Whoever asks frees it with `_valueFree`. */
export function createWasmValue(engine: WritableEngine, value: unknown, typeIndex?: number): number {
    switch (typeof value) {
        case 'undefined':
            return engine._createUndefinedValue();
        case 'boolean':
            return engine._createBooleanValue(value ? 1 : 0);
        case 'number':
            return (value | 0) === value ? engine._createIntValue(value) : engine._createDoubleValue(value);
        case 'string':
            return withText(engine, value, text => text && engine._createStringValue(text));
        case 'object':
            return value === null ? engine._createNullValue() : createForObject(engine, value, typeIndex);
        default:
            return engine._createNullValue();
    }
}

function createForObject(engine: WritableEngine, value: object, typeIndex?: number): number {
    if (value instanceof Error) return engine._createErrorValue();
    if (value instanceof FlowStream) return engine._createStreamValue(getJSObjectID(value, engine.wasmModuleId));
    if (value instanceof Date) return engine._createDateValue(value.getTime());
    if (value instanceof Uint8Array) {
        const block = engine._malloc(value.length);
        if (!block) return 0;
        engine.HEAPU8.set(value, block);
        return engine._createBlobValue(block, value.length);
    }
    const described = typeIndex === undefined ? value : createJsArrayValue(typeIndex, value, engine.assetsMap, engine.getObjectVariableType);
    if (described instanceof TypedElements) return createWasmArrayValue(engine, described);
    return engine._createJsonValue(getJSObjectID(value, engine.wasmModuleId));
}

/** Answers 0 when there is no room for all of it. */
export function createWasmArrayValue(engine: WritableEngine, { valueTypeIndex, values }: TypedElements): number {
    const array = engine._createArrayValue(values.length, valueTypeIndex);
    if (!array) return 0;
    for (const [index, value] of values.entries()) {
        const element = createWasmValue(engine, value);
        if (!element) {
            engine._valueFree(array);
            return 0;
        }
        engine._arrayValueSetElementValue(array, index, element);
        engine._valueFree(element);
    }
    return array;
}

/** Lends a text to a function of the engine. */
export function withText<T>(engine: Pick<WritableEngine, 'stringToNewUTF8' | '_free'>, text: string, use: (address: number) => T): T {
    const address = engine.stringToNewUTF8(text);
    try {
        return use(address);
    } finally {
        engine._free(address);
    }
}

type Descriptions = readonly ValueFieldDescription[];
type GetObjectVariableType = (valueType: string) => ObjectVariableType | undefined;
type Types = Pick<AssetMap, 'types' | 'typeIndexes'>;

/**
 * Describes a value as one of a type. Objects of the application are described by the fields that their types declare. What isn't
 * made of elements stays as it is.
 */
export function createJsArrayValue(
    valueTypeIndex: number,
    value: unknown,
    { types, typeIndexes }: Types,
    getObjectVariableType?: GetObjectVariableType
): unknown {
    const indexOf = (valueType: string) => Number(typeIndexes[valueType]);
    const describeField = (value: unknown, valueType: string, inner?: string | Descriptions) => {
        const type = types[indexOf(valueType)];
        return type ? describe(type, convertField(value, valueType), typeof inner === 'object' ? inner : undefined) : value;
    };
    /** Records inside objects are described with those. */
    const describe = (type: FlowType, value: unknown, inner?: Descriptions): unknown => {
        if (type.kind === 'object') {
            if (!value) return value;
            const descriptions = inner ?? getObjectVariableType?.(type.valueType)?.valueFieldDescriptions;
            const fields = type.fields.map(({ name, valueType }, index) => {
                const description = descriptions?.[index];
                const field = description ? description.getFieldValue(value) : (value as Record<string, unknown>)[name];
                return describeField(field, valueType, description?.valueType);
            });
            return new TypedElements(indexOf(type.valueType), fields);
        }
        if (!Array.isArray(value) || (type.kind === 'basic' && (type.valueType === 'json' || isJson(value)))) return value;
        const typeIndex = type.kind === 'array' ? indexOf(type.valueType) : FLOW_VALUE_TYPE_ARRAY;
        return new TypedElements(typeIndex, value.map(element => describe(type.kind === 'array' ? type.elementType : type, element, inner)));
    };
    const type = types[valueTypeIndex];
    return type ? describe(type, value) : value;
}

/** Hosts keep some fields in other forms than flows do. */
function convertField(value: unknown, valueType: string): unknown {
    if (typeof value === 'string') {
        if (valueType === 'float' || valueType === 'double') return parseFloat(value);
        if (valueType === 'integer') return parseInt(value, 10);
        if (valueType === 'date') return new Date(value);
    }
    if (value instanceof Date && valueType === 'string') return value.toISOString().slice(0, -1).replace('T', ' ');
    return typeof value === 'number' && valueType === 'date' ? new Date(value) : value;
}
