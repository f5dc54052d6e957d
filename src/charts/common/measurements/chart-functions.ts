/*
 * Calculates the measurements whose result is a line: a spectrum, or two inputs combined sample by
 * sample. Each function reads its samples from `xStartIndex` on and leaves either a chart or a
 * text with the reason in `task.result`.
 */
import type { MeasurementFunctionScript, MeasurementTask } from './measurement-task.ts';
import { floorToPowerOfTwo, hasInvalid, INVALID_SAMPLES, makeNumbers, powerSpectrum } from './transform.ts';

/** A longer transform needs several gigabytes. */
const MAX_POINTS = 2 ** 24;
export const TOO_MANY_SAMPLES = 'Too many samples. Use the X-axis ruler to reduce input samples.';

const LOWEST_DECIBEL = -110;
const DEFAULT_HARMONICS = 40;
/** Rates that were calculated from times differ in their last digits. */
const RATE_TOLERANCE = 1e-9;

/** How strong each frequency is. */
export function measureFft(task: MeasurementTask): void {
    const { xStartIndex, xNumSamples, samplingRate, getSampleValueAtIndex, valueUnit, parameters } = task;
    const { xAxis = 'logarithmic', yAxis, numHarmonics = DEFAULT_HARMONICS } = parameters;
    // 1500 samples give 1024 points and so 512 bins, though the bins still lie 1/1500 of the
    // sampling rate apart.
    const points = floorToPowerOfTwo(xNumSamples);
    if (points > MAX_POINTS) {
        task.result = TOO_MANY_SAMPLES;
        return;
    }
    const samples = makeNumbers(xNumSamples, index => getSampleValueAtIndex(xStartIndex + index));
    if (hasInvalid(samples)) {
        task.result = INVALID_SAMPLES;
        return;
    }
    const isLinear = yAxis === 'linear';
    // A sine of amplitude 1 comes out as 0.5, or -6.02 decibels. The lower limit also catches a
    // power of 0, whose logarithm is -Infinity.
    const spectrum = powerSpectrum(samples, points).map(power => (isLinear ? Math.sqrt(power) / xNumSamples : Math.max(10 * Math.log10(power / xNumSamples ** 2), LOWEST_DECIBEL)));
    spectrum[0] = NaN;
    const { min, max, strongest } = findRange(spectrum);
    // Fewer than 4 samples give no bin besides the constant one.
    if (strongest === 0) {
        task.result = 'There are too few samples for a spectrum.';
        return;
    }
    const isHarmonics = xAxis === 'harmonics';
    // With 32 bins and the strongest at 7, floor(31 / 7) = 4 harmonics fit; entry 0 comes on top.
    const harmonics = Math.min(numHarmonics, Math.floor((spectrum.length - 1) / strongest));
    // The rate is in entries per unit of frequency: 1500 samples at 1000 give 1.5, so bin 30
    // stands at 20.
    task.result = {
        data: isHarmonics ? makeNumbers(harmonics + 1, harmonic => spectrum[harmonic * strongest]!) : spectrum,
        samplingRate: xNumSamples / samplingRate / (isHarmonics ? strongest : 1),
        xAxes: { unit: 'frequency', logarithmic: xAxis === 'logarithmic' },
        yAxes: { unit: isLinear ? valueUnit : 'decibel', minValue: min, maxValue: max }
    };
}

/** The constant part isn't considered; 0 stands for no other. */
function findRange(spectrum: Float64Array) {
    let min = Infinity;
    let max = -Infinity;
    let strongest = 0;
    for (let bin = 1; bin < spectrum.length; bin++) {
        if (spectrum[bin]! < min) min = spectrum[bin]!;
        // Of equally strong bins the lowest one stays.
        if (spectrum[bin]! <= max) continue;
        max = spectrum[bin]!;
        strongest = bin;
    }
    return { min, max, strongest };
}

const combine =
    (operate: (a: number, b: number) => number): MeasurementFunctionScript =>
    (task: MeasurementTask) => {
        const [a, b] = task.inputs as [MeasurementTask, MeasurementTask];
        if (Math.abs(a.samplingRate - b.samplingRate) > a.samplingRate * RATE_TOLERANCE) {
            task.result = 'Different sampling rate!';
            return;
        }
        // One index serves both inputs, which is why their rates have to agree.
        const at = (index: number) => operate(a.getSampleValueAtIndex(index), b.getSampleValueAtIndex(index));
        task.result = {
            data: makeNumbers(task.xNumSamples, i => at(task.xStartIndex + i)),
            samplingRate: a.samplingRate,
            xAxes: { unit: 'time' },
            yAxes: { unit: a.valueUnit === b.valueUnit ? a.valueUnit : 'unknown' }
        };
    };

export const measureSum = combine((a, b) => a + b);
export const measureDifference = combine((a, b) => a - b);
