/*
 * Names the type of a running value by testing its form from the special cases to the general,
 * with host objects looked up last.
 */
import { isArrayType } from '../../../flow/common/types/value-type-names.ts';
import { FlowRecord, getRecordType, isJson } from './containers.ts';
import type { HostObjects } from './host-objects.ts';

const NUMBER_TYPES = ['integer', 'float', 'double'];

/** A value tells what it is. The declared type only chooses between the kinds of numbers and of arrays. */
export function typeOfValue(value: unknown, declaredType: string, hostObjects: HostObjects): string {
    if (value === null) return 'null';
    // Without a declared number type, 3 is an integer and 2.5 a double; declared as float, 3 is a
    // float.
    if (typeof value === 'number') return NUMBER_TYPES.includes(declaredType) ? declaredType : Number.isInteger(value) ? 'integer' : 'double';
    if (typeof value !== 'object') return typeof value;
    // Must precede the array test, which would give a JSON array an array type.
    if (isJson(value)) return 'json';
    if (Array.isArray(value)) return isArrayType(declaredType) ? declaredType : 'array:any';
    if (value instanceof FlowRecord) return getRecordType(value)?.valueType ?? 'json';
    if (value instanceof Date) return 'date';
    if (value instanceof Uint8Array) return 'blob';
    return hostObjects.getType(value) ?? 'any';
}
