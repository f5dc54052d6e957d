import type { SamplePyramid } from './sample-pyramid.ts';
import type { SampleAccess } from './waveform-model.ts';

/** The numbers of one column: smallest and largest sample, and the average. Without any sample they are no numbers. */
export const COLUMN_FIELDS = 3;

/**
 * Columns of `width` samples each, which needn't be whole: the first begins at sample `first * width`. A sample that
 * stands in two columns counts for both.
 */
export function readColumns(samples: SampleAccess, pyramid: SamplePyramid, { first, width, count }: { first: number; width: number; count: number }): Float64Array {
    const columns = new Float64Array(count * COLUMN_FIELDS).fill(NaN);
    for (let column = 0; column < count; column++) {
        const from = Math.max((first + column) * width, 0);
        const to = Math.min((first + column + 1) * width, samples.length);
        const firstSample = Math.floor(from);
        const lastSample = Math.ceil(to) - 1;
        if (lastSample < firstSample) continue;
        const { min, max, sum } = pyramid.summarize(firstSample, lastSample + 1);
        const field = column * COLUMN_FIELDS;
        if (min <= max) {
            columns[field] = min;
            columns[field + 1] = max;
        }
        columns[field + 2] = (sum - cut(samples, firstSample, from - firstSample) - cut(samples, lastSample, lastSample + 1 - to)) / (to - from);
    }
    return columns;
}

/** What a sample adds to the sum with the part of it that lies outside. One that is outside as good as whole isn't read. */
const cut = (samples: SampleAccess, index: number, part: number): number => (part === 0 ? 0 : samples.value(index) * part);

/** The samples of a range; beyond the last there are none. */
export function readSamples(samples: SampleAccess, from: number, to: number): Float64Array {
    const start = Math.min(Math.max(from, 0), samples.length);
    const numbers = new Float64Array(Math.max(Math.min(to, samples.length) - start, 0));
    samples.read(numbers, start);
    return numbers;
}
