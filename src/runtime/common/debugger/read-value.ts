import type { FlowType } from '../../../flow/common/types/flow-value-types.ts';

/** What an engine's text stands for: a value, or a container whose elements come later, each to its address. */
export type ReadValue = { value: unknown } | ReadContainer;

export interface ReadContainer {
    value: unknown[] | Record<string, unknown>;
    elements: { address: number; key: string | number }[];
}

interface ValueSources {
    types: Readonly<Record<string, FlowType>>;
    /** An object of an engine in the same page, by its id. */
    getObject?(id: number): unknown;
}

/** A text in quotes. One that can't be read stays as it came. */
export function readText(text: string): string {
    try {
        return JSON.parse(text);
    } catch {
        console.error('UNEXPECTED!', text);
        return text;
    }
}

/** Bytes of a number in hexadecimal, the lowest first: eight make a double, fewer a float. */
function readBytes(text: string): number {
    const bytes = new Uint8Array(8);
    for (let i = 0; i < 8; i++) bytes[i] = parseInt(text.slice(i * 2, i * 2 + 2), 16) || 0;
    const view = new DataView(bytes.buffer);
    return text.length === 16 ? view.getFloat64(0, true) : view.getFloat32(0, true);
}

/** Reads a value as engines write it to the debugger. */
export function readDebuggerValue(text: string, sources: ValueSources): ReadValue {
    if (text.startsWith('{')) return readContainer(text, sources.types);
    return { value: readSimpleValue(text, sources) };
}

function readSimpleValue(text: string, { getObject }: ValueSources): unknown {
    const rest = text.slice(1);
    switch (text) {
        case 'undefined':
            return undefined;
        case 'null':
            return null;
        case 'true':
        case 'false':
            return text === 'true';
    }
    switch (text[0]) {
        case '"':
            return readText(text);
        case '@':
            return `blob (size=${parseInt(rest, 10)})`;
        case '>':
            return `stream (id=${parseInt(rest, 10)})`;
        case '#':
            return getObject ? getObject(parseInt(rest, 10)) : `json (id=${parseInt(rest, 10)})`;
        case '*':
            return rest.startsWith('p') ? `widget (${rest.slice(1)})` : `widget (id=${parseInt(rest.slice(1), 10)})`;
        case '!':
            return rest.startsWith('!') ? `event (${rest.slice(1)})` : new Date(readBytes(rest));
        case 'H':
            return readBytes(rest);
        default:
            return parseFloat(text);
    }
}

/** "{address, number of elements, type, address of each element}" in hexadecimal. */
function readContainer(text: string, types: ValueSources['types']): ReadValue {
    const [, count = 0, typeIndex = -1, ...addresses] = text
        .slice(1, -1)
        .split(',')
        .map(number => parseInt(number, 16));
    const type = types[typeIndex];
    const names = type?.kind === 'object' ? type.fields.map(({ name }) => name) : undefined;
    if (!type || (names && addresses.length > names.length)) {
        console.error('UNEXPECTED!', text);
        return { value: undefined };
    }
    const elements = addresses.map((address, index) => ({ address, key: names?.[index] ?? index }));
    const isArray = type.kind === 'array' || type.valueType === 'array:any';
    // Whoever sends the text may claim any number of elements; only those with addresses can ever come.
    return { value: isArray ? new Array(Math.min(count, addresses.length)).fill(undefined) : {}, elements };
}
