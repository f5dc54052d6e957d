/** Names of value types, of which a component can use any. */
export type ExpectedTypes = string | readonly string[];

/** Nothing in place of a value that isn't of the types that the component can use. */
export function keepExpected(value: unknown, expectedTypes: ExpectedTypes = []): unknown {
    const types = typeof expectedTypes === 'string' ? [expectedTypes] : expectedTypes;
    return types.length === 0 || types.some(type => isOfType(value, type)) ? value : undefined;
}

/** Numbers have no type of their own: a whole one is as good as a fraction, and a fraction is no integer. */
function isOfType(value: unknown, type: string): boolean {
    switch (type) {
        case 'integer':
            return Number.isInteger(value);
        case 'float':
        case 'double':
            return typeof value === 'number';
        case 'boolean':
        case 'string':
            return typeof value === type;
        case 'date':
            return value instanceof Date;
        case 'blob':
            return value instanceof Uint8Array;
        case 'null':
            return value === null;
        case 'undefined':
            return value === undefined;
        case 'any':
            return true;
        default:
            return type.startsWith('array:') ? Array.isArray(value) : typeof value === 'object' && value !== null;
    }
}
