/*
 * Reads values out of an engine's memory into JavaScript. getValue takes the code in the first
 * byte of a record and lets it decide how the payload is read. Arrays and structures go on to
 * getArrayValue, which calls getValue for the records of its elements, so nested values are
 * followed down to their leaves. The same makeFields is handed through that recursion and shapes
 * structures at any depth. Reading neither counts references nor frees, so the record has to stay
 * alive during the call.
 */
import type { SharedMemory } from '../../base/common/memory.ts';
import type { AssetMap } from '../../build/common/assets/asset-map.ts';
import * as codes from '../../flow/common/types/flow-value-codes.ts';
import type { FieldsType } from '../../flow/common/types/flow-value-types.ts';
import { toFloat } from '../../flow/common/types/typed-values.ts';
import { isArrayType } from '../../flow/common/types/value-type-names.ts';
import type { TypedValue } from '../../pages/common/drawing/property-values.ts';
import { getJSObjectFromID } from './host-objects.ts';
import { ELEMENTS, PAYLOAD, RECORD_SIZE } from './value-functions.ts';

/** What is needed of an engine to find values in its memory. */
export interface ReadableEngine extends SharedMemory {
    readonly wasmModuleId: number;
    readonly assetsMap: AssetMap;
}

/** Makes a structure or an object of a type from its fields. Whoever wrote it may have left out the last ones. */
export type MakeFields = (type: FieldsType, fields: readonly unknown[]) => unknown;

/**
 * Pairs values with field names by position, so fields that were left out at the end are missing
 * from the result. There must not be more values than fields; getArrayValue cuts off a surplus
 * before it calls this.
 */
export const makePlain: MakeFields = ({ fields }, values) => Object.fromEntries(values.map((value, index) => [fields[index]!.name, value]));
/**
 * One object shared by all callers that get no value, so it must not be changed.
 */
const nothing: TypedValue = { value: undefined, valueType: 'undefined' };

/** The value of the record at an address. */
export function getValue(engine: ReadableEngine, address: number, makeFields = makePlain): TypedValue {
    const payload = address + PAYLOAD;
    // Read before the code is known: depending on it, this is a number, an address, an offset or
    // the id of a host object. For a record at 64 the payload is at 72, which is index 18 of
    // HEAP32.
    const word = engine.HEAP32[payload >> 2]!;
    const number = (value: number, valueType = 'integer'): TypedValue => ({ value, valueType });
    const text = (start: number): TypedValue => ({ value: engine.UTF8ToString(start), valueType: 'string' });
    const object = (valueType: string): TypedValue => ({ value: getJSObjectFromID(word, engine.wasmModuleId), valueType });
    const code = engine.HEAPU8[address]!;
    switch (code) {
        case codes.FLOW_VALUE_TYPE_UNDEFINED:
            return nothing;
        case codes.FLOW_VALUE_TYPE_NULL:
            return { value: null, valueType: 'null' };
        case codes.FLOW_VALUE_TYPE_BOOLEAN:
            return { value: word !== 0, valueType: 'boolean' };
        case codes.FLOW_VALUE_TYPE_INT8:
            return number(engine.HEAP8[payload]!);
        case codes.FLOW_VALUE_TYPE_UINT8:
            return number(engine.HEAPU8[payload]!);
        case codes.FLOW_VALUE_TYPE_INT16:
            return number(engine.HEAP16[payload >> 1]!);
        case codes.FLOW_VALUE_TYPE_UINT16:
            return number(engine.HEAPU16[payload >> 1]!);
        case codes.FLOW_VALUE_TYPE_INT32:
        case codes.FLOW_VALUE_TYPE_INT64:
            return number(word);
        // The word was read as signed; the shift by 0 makes it unsigned, so -1 becomes 4294967295.
        case codes.FLOW_VALUE_TYPE_UINT32:
        case codes.FLOW_VALUE_TYPE_UINT64:
        case codes.FLOW_VALUE_TYPE_POINTER:
            return number(word >>> 0);
        case codes.FLOW_VALUE_TYPE_WIDGET:
            return number(word >>> 0, 'widget');
        case codes.FLOW_VALUE_TYPE_EVENT:
            return number(word >>> 0, 'event');
        case codes.FLOW_VALUE_TYPE_FLOAT:
            return number(toFloat(engine.HEAPF32[payload >> 2]!), 'float');
        case codes.FLOW_VALUE_TYPE_DOUBLE:
            return number(engine.HEAPF64[payload >> 3]!, 'double');
        case codes.FLOW_VALUE_TYPE_DATE:
            return { value: new Date(engine.HEAPF64[payload >> 3]!), valueType: 'date' };
        case codes.FLOW_VALUE_TYPE_STRING:
            return text(word);
        // Here the word is an offset from the payload itself, not an address: a payload at 72
        // holding 40 means a text at 112.
        case codes.FLOW_VALUE_TYPE_STRING_ASSET:
            return text(payload + word);
        // The word is the address of a shared block. Its first 8 bytes hold the count of records,
        // and the address of the text follows them.
        case codes.FLOW_VALUE_TYPE_STRING_REF:
            return text(engine.HEAP32[(word + 8) >> 2]!);
        case codes.FLOW_VALUE_TYPE_ERROR:
            return { value: 'Runtime error', valueType: 'string' };
        case codes.FLOW_VALUE_TYPE_BLOB_REF: {
            const start = engine.HEAP32[(word + 8) >> 2]!;
            // The slice is a copy, so the bytes remain valid after the engine has freed its block.
            return { value: engine.HEAPU8.slice(start, start + engine.HEAP32[(word + 12) >> 2]!), valueType: 'blob' };
        }
        case codes.FLOW_VALUE_TYPE_ARRAY:
            return getArrayValue(engine, word, undefined, makeFields);
        case codes.FLOW_VALUE_TYPE_ARRAY_ASSET:
            return getArrayValue(engine, payload + word, undefined, makeFields);
        // Steps over the count at the start of the shared block, since getArrayValue expects the
        // address of the length.
        case codes.FLOW_VALUE_TYPE_ARRAY_REF:
            return getArrayValue(engine, word + 8, undefined, makeFields);
        case codes.FLOW_VALUE_TYPE_STREAM:
            return object('stream');
        case codes.FLOW_VALUE_TYPE_JSON:
            return object('json');
        default:
            console.error(`Unknown type from WASM: ${code}`);
            return nothing;
    }
}

/** The array or structure whose length stands at an address; nothing when it is of none of the expected types. */
export function getArrayValue(engine: ReadableEngine, address: number, expectedTypes?: readonly string[], makeFields = makePlain): TypedValue {
    const type = engine.assetsMap.types[engine.HEAPU32[(address + 4) >> 2]!];
    if (!type) return nothing;
    // A structure must match one of the expected names exactly. For other kinds it is enough that
    // one expected name is an array type; the types of the elements aren't compared.
    const isExpected = type.kind === 'object' ? (name: string) => name === type.valueType : isArrayType;
    if (expectedTypes && !expectedTypes.some(isExpected)) return nothing;
    // The length and the type index take 8 bytes, then come records of 16 bytes: with the length
    // at 208, element 2 is at 208 + 8 + 32 = 248.
    const elements = Array.from(
        { length: engine.HEAPU32[address >> 2]! },
        (_, index) => getValue(engine, address + ELEMENTS + index * RECORD_SIZE, makeFields).value
    );
    if (type.kind === 'object') {
        // Too few elements are reported, yet the value is still made from those that exist.
        if (elements.length < type.fields.length) console.error('Invalid array value size');
        return { value: makeFields(type, elements.slice(0, type.fields.length)), valueType: type.valueType };
    }
    return { value: elements, valueType: isArrayType(type.valueType) ? type.valueType : `array:${type.valueType}` };
}
