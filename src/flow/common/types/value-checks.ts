/*
 * Tells whether a value suits a declared type, without converting it, and makes the short labels
 * for values. The check tries the basic types first and then hands arrays, structures and
 * enumerations to a helper each. The helpers for arrays and structures call the check again for
 * what is inside, and each level adds its place to the message. The first mismatch ends the
 * search, and null means that there was none.
 */
import { toDate } from '../expression/dynamic-values.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getEnumFromType, getStructureFromType } from './project-value-types.ts';
import {
    getArrayElementTypeFromType,
    getEnumTypeNameFromType,
    isArrayType,
    isEnumType,
    isStructType
} from './value-type-names.ts';

/** How the message begins about a whole number that four bytes can't hold, with or without a sign. */
export const TOO_LARGE = 'too large for an integer';
/**
 * Fractions, infinities and anything but numbers are never too large, as they aren't whole
 * numbers.
 */
const isTooLarge = (value: unknown) => Number.isInteger(value) && ((value as number) < -(2 ** 31) || (value as number) >= 2 ** 32);

/** What a whole number becomes that an integer of a running project can't hold. */
export function findOverflow(value: unknown): { text: string; isLost: boolean } | undefined {
    // `| 0` wraps to 32 bits with a sign, so a number that stays equal fits.
    if (!Number.isInteger(value) || value === ((value as number) | 0)) return undefined;
    // 4294967295 becomes -1 but keeps its 32 bits, so it isn't lost; 4294967296 becomes 0 and is.
    return { text: `An integer has 32 bits: ${value} becomes ${(value as number) | 0}`, isLost: isTooLarge(value) };
}

/**
 * Null when the value suits the type, else a message. `valueType` is the type that the expression language found for the value; it
 * matters for JSON alone.
 */
export function isValueTypeOf(project: Project, value: unknown, valueType: string, type: string): string | null {
    // Has to come before the basic match, which takes whole numbers of any size for integers.
    if (type === 'integer' && isTooLarge(value)) return TOO_LARGE;
    // A missing value suits every type, even one that the project doesn't have.
    if (value === undefined || value === null || isBasicMatch(value, valueType, type)) return null;
    if (isArrayType(type) && Array.isArray(value)) return checkElements(project, value, type);
    if (isStructType(type) && typeof value === 'object') return checkFields(project, value, type);
    if (isEnumType(type)) return checkMember(project, value, type);
    return `not a ${type}`;
}

function isBasicMatch(value: unknown, valueType: string, type: string): boolean {
    switch (type) {
        case 'integer':
            return Number.isInteger(value);
        case 'float':
        case 'double':
            return typeof value === 'number';
        case 'boolean':
            // Any whole number passes as a boolean, not just 0 and 1.
            return typeof value === 'boolean' || Number.isInteger(value);
        case 'string':
            return typeof value === 'string';
        case 'date':
            // Texts and numbers count as dates when they convert to a valid one; other kinds of
            // values are refused without a try.
            return ['string', 'number'].includes(typeof value) || value instanceof Date ? !Number.isNaN(toDate(value).getTime()) : false;
        case 'json':
            return valueType === 'json';
        default:
            return false;
    }
}

/**
 * One level of array is taken off the type per call, so the inner arrays of "array:array:integer"
 * come back here. An empty array suits any element type.
 */
function checkElements(project: Project, elements: unknown[], type: string): string | null {
    for (const [index, element] of elements.entries()) {
        const message = isValueTypeOf(project, element, 'any', getArrayElementTypeFromType(type));
        // Elements are counted from one for the reader: in [1, 2.5] the 2.5 has index 1 and is
        // called element 2.
        if (message) return `${message} => array element ${index + 1} is not an ${type}`;
    }
    return null;
}

function checkFields(project: Project, record: object, type: string): string | null {
    const structure = getStructureFromType(project, type);
    if (!structure) return `'${type}' not found`;
    // Goes by the fields of the record, not of the structure, so a field that is left out isn't
    // reported.
    for (const [name, value] of Object.entries(record)) {
        const field = structure.fieldsMap.get(name);
        if (!field) return `unknown field '${name}'`;
        const message = isValueTypeOf(project, value, 'any', field.type);
        if (message) return `${message} => field '${name}' should be of type '${field.type}'`;
    }
    return null;
}

function checkMember(project: Project, value: unknown, type: string): string | null {
    // Members are known by their numbers alone here; the name of a member as a text ends at this
    // line.
    if (!Number.isInteger(value)) return 'not an integer';
    const name = getEnumTypeNameFromType(type);
    if (!name) return 'enum name expected';
    const namedEnum = getEnumFromType(project, type);
    if (!namedEnum) return `enum '${name}' not found`;
    return namedEnum.membersByValue.has(value as number) ? null : `value not in enum '${name}'`;
}

/** The short text by which the debugger and the canvas show a value. */
export function getValueLabel(project: Project, value: unknown, type: string): string {
    if (value === undefined) return 'undefined';
    if (value === null) return 'null';
    // Comes before the general cases so that a number shows as its member. A text is looked up by
    // its number, so "2" finds the member with the value 2.
    const member = getEnumFromType(project, type)?.membersByValue.get((typeof value === 'string' ? Number(value) : value) as number);
    // Number() is lenient: " 2 " finds that member too, but its text differs, so it is shown as
    // the text it is.
    if (member && String(member.value) === String(value)) return member.name;
    // Arrays and dates are objects as well, so both must be handled before the general case for
    // objects.
    if (Array.isArray(value)) return `${value.length} element(s)`;
    if (value instanceof Date) return value.toString();
    if (typeof value === 'object') return isStream(value) ? 'stream' : '';
    // The quotes tell the text "5" from the number 5.
    if (typeof value === 'string') return JSON.stringify(value);
    return type === 'json' ? 'json' : String(value);
}

function isStream(value: object): boolean {
    const { pipe, getReader } = value as { pipe?: unknown; getReader?: unknown };
    // Node.js streams have `pipe`, web streams have `getReader`.
    return typeof pipe === 'function' || typeof getReader === 'function';
}
