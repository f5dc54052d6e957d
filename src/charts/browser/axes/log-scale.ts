/** So many decades before the last whole one are shown of values that are small. */
const DECADES = 3;

/** What a logarithmic axis begins with: 1, unless hardly anything lies beyond it, as in the spectrum of a slow signal. */
const firstValue = (last: number): number => (last >= 10 ? 1 : 10 ** (Math.floor(Math.log10(last)) - DECADES));

/** The value that stands where a linear axis from 0 to `last` has this one. */
export function toLogScale(place: number, last: number): number {
    const first = firstValue(last);
    return first * (last / first) ** (place / last);
}

/** The reverse of `toLogScale`. */
export function fromLogScale(value: number, last: number): number {
    const first = firstValue(last);
    return (Math.log10(value / first) / Math.log10(last / first)) * last;
}
