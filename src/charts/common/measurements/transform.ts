import FFT from 'fft.js';

/** A loop makes many numbers several times faster than `Float64Array.from`. */
export function makeNumbers(length: number, numberAt: (index: number) => number): Float64Array {
    const numbers = new Float64Array(length);
    for (let index = 0; index < length; index++) numbers[index] = numberAt(index);
    return numbers;
}

/** The largest power of two that isn't larger. */
export const floorToPowerOfTwo = (count: number): number => 2 ** Math.floor(Math.log2(count));

/** The power of each frequency, from 0 to below half the number of samples, which is a power of two. The transform isn't normalised. */
export function powerSpectrum(samples: Float64Array): Float64Array {
    const powers = new Float64Array(samples.length >> 1);
    if (samples.length < 2) return powers;
    const spectrum = new Float64Array(samples.length * 2);
    new FFT(samples.length).realTransform(spectrum, samples);
    for (let bin = 0; bin < powers.length; bin++) powers[bin] = spectrum[2 * bin]! ** 2 + spectrum[2 * bin + 1]! ** 2;
    return powers;
}

export const INVALID_SAMPLES = 'Some of the samples are invalid. Use the X-axis ruler to leave them out.';

export const hasInvalid = (samples: Float64Array): boolean => samples.some(Number.isNaN);
