const INTEGER = /^[+-]?\d+$/;
const FLOAT = /^[+-]?(Infinity|\d+(\.\d+)?([eE][+-]?\d+)?)$/;

/** The number, when the whole text is an optional sign and digits; else NaN. */
export function filterInteger(value: unknown): number {
    return INTEGER.test(String(value)) ? Number(value) : NaN;
}

/** The number, when the whole text is one in decimal form, such as "-1.5e3"; else NaN. ".5" and "5." are none. */
export function filterFloat(value: unknown): number {
    return FLOAT.test(String(value)) ? Number(value) : NaN;
}

export const filterNumber = filterFloat;
