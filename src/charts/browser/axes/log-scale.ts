/** So many decades before the last whole one are shown of values that are small. */
const DECADES = 3;

/**
 * What a logarithmic axis begins with: 1, or the decade of the smallest value where that is larger. Values of which hardly any lies beyond
 * 1, as in the spectrum of a slow signal, have an axis below it.
 */
const firstValue = (last: number, smallest: number): number =>
    last >= 10 ? 10 ** Math.max(0, Math.floor(Math.log10(Math.min(smallest, last / 10)))) : 10 ** (Math.floor(Math.log10(last)) - DECADES);

/** The value that stands where a linear axis from 0 to `last` has this one. Nothing lies between 0 and `smallest`. */
export function toLogScale(place: number, last: number, smallest = 0): number {
    const first = firstValue(last, smallest);
    return first * (last / first) ** (place / last);
}

/** The reverse of `toLogScale`. */
export function fromLogScale(value: number, last: number, smallest = 0): number {
    const first = firstValue(last, smallest);
    return (Math.log10(value / first) / Math.log10(last / first)) * last;
}
