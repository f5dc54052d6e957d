/*
 * Turns columns or single samples at hand into a minimum, maximum and mean for each pixel. Exact
 * columns are copied one to one, shifted by whole columns; otherwise each pixel is merged from the
 * first candidate that holds its start. Pixels that nothing covers stay NaN.
 */
import type { SamplesAtHand, ShownRange, ShownSamples } from './shown-samples.ts';

/** For each pixel the smallest, largest and average sample; no number where there is none. */
export interface PixelColumns {
    min: Float64Array;
    max: Float64Array;
    mean: Float64Array;
}

/** The columns of a range, from what is at hand: each from the best samples that hold it. */
export function toPixelColumns(shown: ReturnType<ShownSamples['get']>, range: ShownRange): PixelColumns {
    const { pixels, from, samplesPerPixel } = range;
    const columns = { min: new Float64Array(pixels).fill(NaN), max: new Float64Array(pixels).fill(NaN), mean: new Float64Array(pixels).fill(NaN) };
    if ('exact' in shown && shown.exact.fields > 1) {
        // From sample 51000 at a width of 100, with 450 as the first column, the offset is 510 -
        // 450 = 60: pixel 0 reads column 60.
        copyColumns(columns, shown.exact, Math.round(from / shown.exact.width) - shown.exact.first);
        return columns;
    }
    const candidates = 'exact' in shown ? [shown.exact] : shown.others;
    for (let pixel = 0; pixel < pixels; pixel++) {
        const start = from + pixel * samplesPerPixel;
        const best = candidates.find(({ first, count, width }) => start >= first * width && start < (first + count) * width);
        if (best) merge(columns, pixel, best, start, start + samplesPerPixel);
    }
    return columns;
}

function copyColumns({ min, max, mean }: PixelColumns, { numbers, fields, count }: SamplesAtHand, offset: number): void {
    // With an offset of -3 the first three pixels lie before the columns and are left out.
    for (let pixel = Math.max(-offset, 0); pixel < min.length && pixel + offset < count; pixel++) {
        const field = (pixel + offset) * fields;
        min[pixel] = numbers[field]!;
        max[pixel] = numbers[field + 1]!;
        mean[pixel] = numbers[field + 2]!;
    }
}

function merge({ min, max, mean }: PixelColumns, pixel: number, { numbers, fields, first, count, width }: SamplesAtHand, from: number, to: number): void {
    const start = Math.floor(from / width) - first;
    // A pixel from 250 to 350 over columns of width 100 takes columns 2 and 3 whole. At least one
    // column is aimed at, but none beyond count.
    const end = Math.min(Math.max(Math.ceil(to / width) - first, start + 1), count);
    let sum = 0;
    for (let column = start; column < end; column++) {
        const low = numbers[column * fields]!;
        const high = fields > 1 ? numbers[column * fields + 1]! : low;
        // Comparing with NaN is false, so the negated form lets the first value replace the NaN.
        if (!(min[pixel]! <= low)) min[pixel] = low;
        if (!(max[pixel]! >= high)) max[pixel] = high;
        sum += fields > 2 ? numbers[column * fields + 2]! : low;
    }
    mean[pixel] = sum / (end - start);
}
