import type { MeasurementTask } from './measurement-task.ts';
import { floorToPowerOfTwo, hasInvalid, INVALID_SAMPLES, makeNumbers, powerSpectrum } from './transform.ts';

/** With more samples a transform would take seconds. */
const MAX_POINTS = 2 ** 20;

/** The frequency that is strongest. */
export function measureFrequency(task: MeasurementTask): void {
    const { xStartIndex, xNumSamples, samplingRate, getSampleValueAtIndex } = task;
    const count = Math.min(xNumSamples, MAX_POINTS);
    // Where samples are left out, a fast signal looks like a slow one: so of that a part is taken as it is.
    const step = isFast(task) ? 1 : xNumSamples / count;
    const samples = makeNumbers(count, index => getSampleValueAtIndex(xStartIndex + Math.floor(index * step)));
    if (hasInvalid(samples)) {
        task.result = INVALID_SAMPLES;
        return;
    }
    const points = floorToPowerOfTwo(count);
    // Above half the samples, all frequencies come once more.
    const powers = powerSpectrum(samples, points === count ? points : 2 * points).subarray(0, Math.ceil(count / 2));
    const strongest = findStrongest(powers, 1);
    if (powers[strongest] === 0) {
        task.result = 'The signal is steady.';
        return;
    }
    task.result = (strongest * samplingRate) / (count * step);
    task.resultUnit = 'frequency';
}

function findStrongest(powers: Float64Array, first: number): number {
    let strongest = first;
    for (let bin = first + 1; bin < powers.length; bin++) if (powers[bin]! > powers[strongest]!) strongest = bin;
    return strongest;
}

/** How often a long signal is looked into, and how many samples are seen each time. */
const LOOKS = 16;
const SEEN = 2 ** 14;

/** Whether too many samples would be left out for the frequency that is strongest. */
function isFast({ xStartIndex, xNumSamples, getSampleValueAtIndex }: MeasurementTask): boolean {
    if (xNumSamples <= MAX_POINTS) return false;
    const seen = Array.from({ length: LOOKS }, (_, look) => {
        const first = xStartIndex + Math.floor((look * (xNumSamples - SEEN)) / (LOOKS - 1));
        return makeNumbers(SEEN, index => getSampleValueAtIndex(first + index));
    });
    const average = seen.reduce((sum, samples) => sum + samples.reduce((total, sample) => total + sample, 0), 0) / (LOOKS * SEEN);
    const powers = new Float64Array(SEEN / 2);
    for (const samples of seen) {
        // The ends of what is seen fade, or they would count as a fast change.
        const faded = samples.map((sample, index) => (sample - average) * (1 - Math.cos((2 * Math.PI * index) / SEEN)));
        powerSpectrum(faded, SEEN).forEach((power, bin) => (powers[bin]! += power));
    }
    return findStrongest(powers, 0) / SEEN > (0.4 * MAX_POINTS) / xNumSamples;
}

export function measurePeriod(task: MeasurementTask): void {
    measureFrequency(task);
    if (typeof task.result !== 'number') return;
    task.result = 1 / task.result;
    task.resultUnit = 'time';
}
