/*
 * Supplies the array and JSON operations of the expression language as rows that defineFunctions
 * turns into numbered records. When an implementation runs, its array, integer and string
 * arguments are already converted, while those declared any or json arrive as they came. Reading
 * inside a JSON value goes through getMember, and parsing goes through parseJSON, which turns
 * failures into errors of the expression language.
 */
import { areLooselyEqual, getElement, toText } from '../dynamic-values.ts';
import { ExpressionError } from '../expression-error.ts';
import { defineFunctions } from './define-functions.ts';

/**
 * Replaces the result type that defineFunctions reads from the signature: a slice of an
 * array:integer stays array:integer instead of becoming array:any. Only the first argument's type
 * counts, whatever is appended or inserted.
 */
const sameType = { getValueType: (array: string) => array };

/** Walks the members that a path such as "list.0.name" names; "\" makes the next character part of a name. */
function getMember(value: unknown, path: string): unknown {
    // Starts with one empty name, which the characters fill until a dot opens the next: "a\.b.0"
    // becomes "a.b" and "0".
    const members = [''];
    for (const [part] of path.matchAll(/\\?[^]|\\$/g)) {
        if (part === '.') members.push('');
        else members[members.length - 1] += part.replace(/^\\/, '');
    }
    // The first falsy value ends the walk and is the result, so a path through a missing member
    // doesn't look further into null or undefined.
    for (const member of members) {
        if (!value) return value;
        value = getElement(value, member);
    }
    return value;
}

function parseJSON(text: string): unknown {
    try {
        return JSON.parse(text);
    } catch (error) {
        // The prefix tells the user which function failed, as the parser's own message doesn't.
        throw new ExpressionError(`JSON.parse: ${(error as Error).message}`);
    }
}

/** None of these changes the array that it is given. */
export const arrayFunctions = defineFunctions(160, [
    ['Array.length(array: array:any): integer', 'The number of elements.', (_, array) => array.length],
    [
        'Array.slice(array: array:any, start: integer, end?: integer): array:any',
        'The elements from a position on, up to but not including another; negative positions count from the end.',
        (_, array, start, end) => array.slice(start, end),
        sameType
    ],
    [
        'Array.append(array: array:any, element: any): array:any',
        'The array with one more element at its end.',
        (_, array, element) => [...array, element],
        sameType
    ],
    [
        'Array.insert(array: array:any, position: integer, element: any): array:any',
        'The array with one more element at a position.',
        (_, array, position, element) => array.toSpliced(Math.max(position, 0), 0, element),
        sameType
    ],
    [
        'Array.remove(array: array:any, position: integer): array:any',
        'The array without the element at a position.',
        (_, array: unknown[], position) => array.filter((_element, index) => index !== position),
        sameType
    ],
    [
        'Array.concat(array: array:any, other: array:any): array:any',
        'Two arrays, one after the other.',
        (_, array, other) => [...array, ...other],
        sameType
    ],
    ['Array.reverse(array: array:any): array:any', 'The elements from last to first.', (_, array) => array.toReversed(), sameType],
    [
        'Array.indexOf(array: array:any, element: any): integer',
        'The position of the first equal element; -1 when there is none.',
        (_, array: unknown[], element) => array.findIndex(candidate => areLooselyEqual(candidate, element))
    ],
    [
        'Array.join(array: array:any, separator: string): string',
        'The elements as one text.',
        (_, array: unknown[], separator) => array.map(toText).join(separator)
    ]
]);

/**
 * Operation numbers follow the order of the rows, here 192 to 194, and built projects hold them,
 * so a new function belongs at the end. JSON.stringify gives undefined for undefined itself; the
 * empty text keeps the declared result a string.
 */
export const jsonFunctions = defineFunctions(192, [
    [
        'JSON.get(json: json, path: string): any',
        'A value inside a JSON value: JSON.get(answer, "items.0.name").',
        (_, json, path) => getMember(json, path)
    ],
    ['JSON.parse(text: string): json', 'The value that a JSON text holds.', (_, text) => parseJSON(text)],
    ['JSON.stringify(value: any): string', 'The value as a JSON text.', (_, value) => JSON.stringify(value) ?? '']
]);
