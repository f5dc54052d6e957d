import type { MeasurementTask } from './measurement-task.ts';
import { floorToPowerOfTwo, hasInvalid, INVALID_SAMPLES, makeNumbers, powerSpectrum } from './transform.ts';

const MAX_POINTS = 2 ** 20;

/** The frequency that is strongest. */
export function measureFrequency(task: MeasurementTask): void {
    const { xStartIndex, xNumSamples, samplingRate, getSampleValueAtIndex } = task;
    const count = Math.min(xNumSamples, MAX_POINTS);
    const samples = makeNumbers(count, index => getSampleValueAtIndex(xStartIndex + Math.floor((index * xNumSamples) / count)));
    if (hasInvalid(samples)) {
        task.result = INVALID_SAMPLES;
        return;
    }
    const points = floorToPowerOfTwo(count);
    // Above half the samples, all frequencies come once more.
    const powers = powerSpectrum(samples, points === count ? points : 2 * points).subarray(0, Math.ceil(count / 2));
    let strongest = 1;
    for (let bin = 2; bin < powers.length; bin++) if (powers[bin]! > powers[strongest]!) strongest = bin;
    task.result = (strongest * samplingRate) / xNumSamples;
    task.resultUnit = 'frequency';
}

export function measurePeriod(task: MeasurementTask): void {
    measureFrequency(task);
    if (typeof task.result !== 'number') return;
    task.result = 1 / task.result;
    task.resultUnit = 'time';
}
