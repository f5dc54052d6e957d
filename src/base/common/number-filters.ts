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

const TYPED = /^[+-]?(Infinity|\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;

/** A number as people type it, ".5", "5." and spaces around it too; NaN unless the whole text is one. */
export function readNumber(text: unknown): number {
    const trimmed = String(text ?? '').trim();
    return TYPED.test(trimmed) ? parseFloat(trimmed) : NaN;
}
