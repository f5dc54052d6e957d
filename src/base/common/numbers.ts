export function clamp(value: number, min: number, max: number): number {
    return value < min ? min : value > max ? max : value;
}

/** Carries x over from the line through (x0, y0) and (x1, y1). */
export function remap(x: number, x0: number, y0: number, x1: number, y1: number): number {
    return y0 + ((x - x0) * (y1 - y0)) / (x1 - x0);
}

/** A whole number in the given base and exactly that many digits; leading digits that don't fit are lost. @contract */
export function formatNumber(value: number, base: number, digits: number): string {
    return value.toString(base).toUpperCase().padStart(digits, '0').slice(-digits);
}

/** What a calculation leaves of a number's digits. */
const MEANT_DIGITS = 15;

/**
 * Rounds to that many significant digits, halves away from zero, but never left of the decimal point:
 * 123.45 with 2 digits gives 123.
 */
export function roundNumber(value: number, digits: number): number {
    if (value === 0 || !isFinite(value)) return value;
    const decimals = digits - (Math.floor(Math.log10(Math.abs(value))) + 1);
    // `toFixed` works on the exact decimal value, and leaves numbers of 1e21 and more alone: those have digits that mean nothing.
    return Number(Math.abs(value) < 1e21 ? value.toFixed(clamp(decimals, 0, 32)) : value.toPrecision(MEANT_DIGITS));
}

/** The nearest multiple of the step. Without one, the value as it is. */
export const roundToStep = (value: number, step: number): number => (step > 0 ? roundNumber(Math.round(value / step) * step, 12) : value);
