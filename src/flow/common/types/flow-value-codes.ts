/*
 * Turns the name of a value type into the number that stands for it in a built project.
 * Enumerations, arrays and structures are recognised by the form of their names first; other names
 * are looked up in a table, with a fallback for those it lacks.
 */
import { isArrayType, isEnumType, isStructType } from './value-type-names.ts';

/** The codes of values in built projects: the places of `basicFlowValueTypes`. */
export const FLOW_VALUE_TYPE_UNDEFINED = 0;
export const FLOW_VALUE_TYPE_NULL = 1;
export const FLOW_VALUE_TYPE_BOOLEAN = 2;
export const FLOW_VALUE_TYPE_INT8 = 3;
export const FLOW_VALUE_TYPE_UINT8 = 4;
export const FLOW_VALUE_TYPE_INT16 = 5;
export const FLOW_VALUE_TYPE_UINT16 = 6;
export const FLOW_VALUE_TYPE_INT32 = 7;
export const FLOW_VALUE_TYPE_UINT32 = 8;
export const FLOW_VALUE_TYPE_INT64 = 9;
export const FLOW_VALUE_TYPE_UINT64 = 10;
export const FLOW_VALUE_TYPE_FLOAT = 11;
export const FLOW_VALUE_TYPE_DOUBLE = 12;
export const FLOW_VALUE_TYPE_STRING = 13;
export const FLOW_VALUE_TYPE_STRING_ASSET = 14;
export const FLOW_VALUE_TYPE_ARRAY = 15;
export const FLOW_VALUE_TYPE_ARRAY_ASSET = 16;
export const FLOW_VALUE_TYPE_STRING_REF = 17;
export const FLOW_VALUE_TYPE_ARRAY_REF = 18;
export const FLOW_VALUE_TYPE_BLOB_REF = 19;
export const FLOW_VALUE_TYPE_STREAM = 20;
export const FLOW_VALUE_TYPE_DATE = 21;
/**
 * The numbers jump here because they are places in the list: 27 is the place of `_t6`, and 22 to
 * 26 have no constant.
 */
export const FLOW_VALUE_TYPE_ERROR = 27;
export const FLOW_VALUE_TYPE_POINTER = 29;
export const FLOW_VALUE_TYPE_WIDGET = 34;
export const FLOW_VALUE_TYPE_JSON = 35;
export const FLOW_VALUE_TYPE_EVENT = 37;

/**
 * Several names share no wording with their code: `integer` gives 7, and `string` gives 14, the
 * asset code, rather than 13.
 */
const CODES: Record<string, number | undefined> = {
    undefined: FLOW_VALUE_TYPE_UNDEFINED,
    null: FLOW_VALUE_TYPE_NULL,
    integer: FLOW_VALUE_TYPE_INT32,
    float: FLOW_VALUE_TYPE_FLOAT,
    double: FLOW_VALUE_TYPE_DOUBLE,
    boolean: FLOW_VALUE_TYPE_BOOLEAN,
    string: FLOW_VALUE_TYPE_STRING_ASSET,
    date: FLOW_VALUE_TYPE_DATE,
    widget: FLOW_VALUE_TYPE_WIDGET,
    json: FLOW_VALUE_TYPE_JSON,
    event: FLOW_VALUE_TYPE_EVENT
};

/** The code under which an image stores values of a type. */
export function getValueType(valueType: string): number {
    // Members are numbers, so an enumeration is stored like an `integer`, with code 7.
    if (isEnumType(valueType)) return FLOW_VALUE_TYPE_INT32;
    // Both give 16, so the code alone can't tell a structure from an array.
    if (isArrayType(valueType) || isStructType(valueType)) return FLOW_VALUE_TYPE_ARRAY_ASSET;
    // `??` matters because `undefined` has code 0, which `||` would turn into the fallback 8.
    return CODES[valueType] ?? FLOW_VALUE_TYPE_UINT32;
}
