/*
 * Reduces the samples of a task to a single number. One pass gathers everything that the four
 * measurements need, and each then picks its part.
 */
import type { MeasurementFunctionScript, MeasurementTask } from './measurement-task.ts';

/** Samples that are no numbers never count. */
function summarize({ xStartIndex, xNumSamples, getSampleValueAtIndex }: MeasurementTask) {
    // Both start at the opposite extreme, so the first ordinary sample replaces both.
    let min = Number.MAX_VALUE;
    let max = -Number.MAX_VALUE;
    let sum = 0;
    let count = 0;
    for (let index = xStartIndex; index < xStartIndex + xNumSamples; index++) {
        const value = getSampleValueAtIndex(index);
        if (Number.isNaN(value)) continue;
        if (value < min) min = value;
        if (value > max) max = value;
        sum += value;
        count++;
    }
    return { min, max, sum, count };
}

/** Nothing can be said of samples of which none is a number. */
const measureNumbers =
    (measure: (summary: ReturnType<typeof summarize>) => number): MeasurementFunctionScript =>
    task => {
        const summary = summarize(task);
        // Without a count, the average would be 0 / 0 and the minimum its starting value, so the
        // result is null.
        task.result = summary.count > 0 ? measure(summary) : null;
    };

export const measureMin = measureNumbers(({ min }) => min);
export const measureMax = measureNumbers(({ max }) => max);
export const measurePeakToPeak = measureNumbers(({ min, max }) => max - min);
export const measureAverage = measureNumbers(({ sum, count }) => sum / count);
