import FFT from 'fft.js';

/** A loop makes many numbers several times faster than `Float64Array.from`. */
export function makeNumbers(length: number, numberAt: (index: number) => number): Float64Array {
    const numbers = new Float64Array(length);
    for (let index = 0; index < length; index++) numbers[index] = numberAt(index);
    return numbers;
}

/** The largest power of two that isn't larger. */
export const floorToPowerOfTwo = (count: number): number => 2 ** Math.floor(Math.log2(count));

/**
 * The power of the first frequencies, up to below half the number of points, which is a power of two. Their distance is that of a transform
 * of all samples, which isn't normalised. The first one, of what is constant, is 0.
 */
export function powerSpectrum(samples: Float64Array, points: number): Float64Array {
    const changes = withoutConstant(samples);
    return points === samples.length ? transform(changes) : transformAnyLength(changes, points);
}

/** Beside 10 MHz, what is rounded would look like a line of its own. From the first sample on, a steady signal is exactly 0. */
function withoutConstant(samples: Float64Array): Float64Array {
    const changes = makeNumbers(samples.length, index => samples[index]! - samples[0]!);
    const average = changes.reduce((sum, change) => sum + change, 0) / changes.length;
    return makeNumbers(changes.length, index => changes[index]! - average);
}

function transform(samples: Float64Array): Float64Array {
    const powers = new Float64Array(samples.length >> 1);
    if (samples.length < 2) return powers;
    const spectrum = new Float64Array(samples.length * 2);
    new FFT(samples.length).realTransform(spectrum, samples);
    for (let bin = 0; bin < powers.length; bin++) powers[bin] = spectrum[2 * bin]! ** 2 + spectrum[2 * bin + 1]! ** 2;
    return powers;
}

/** Points of the grid over which a sample is spread. Each more makes false lines 19 dB weaker; with so many they are 130 dB below the true ones. */
const SPREAD = 8;
/** The widest bell that a grid of twice the points has room for. */
const BELL = 0.735 * Math.PI * SPREAD;
/** Steps of the table from one point of the grid to the next. */
const FINENESS = 1 << 14;

/**
 * The samples fall between the points of a grid whose length is a power of two. Taking the nearest ones would show lines that aren't in the
 * signal. So each is spread over some points by a bell (Kaiser and Bessel's), whose own spectrum is known and taken out again.
 */
function transformAnyLength(samples: Float64Array, points: number): Float64Array {
    const powers = new Float64Array(points >> 1);
    if (points < 2) return powers;
    // Twice the points, as pairs that are transformed as complex numbers.
    const sums = new Float64Array(2 * points);
    new FFT(points).transform(sums, spread(samples, 2 * points));
    for (let bin = 0; bin < powers.length; bin++) {
        const [at, mirrored] = [2 * bin, 2 * ((points - bin) % points)];
        const [re, im, mirroredRe, mirroredIm] = [sums[at]!, sums[at + 1]!, sums[mirrored]!, -sums[mirrored + 1]!];
        // What the first numbers of the pairs give, and the second ones, which stand half a step later.
        const [oddRe, oddIm] = [(im - mirroredIm) / 2, (mirroredRe - re) / 2];
        const angle = (Math.PI * bin) / points;
        const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
        const sumRe = (re + mirroredRe) / 2 + cos * oddRe + sin * oddIm;
        const sumIm = (im + mirroredIm) / 2 + cos * oddIm - sin * oddRe;
        const root = Math.sqrt(BELL ** 2 - ((SPREAD / 2) * angle) ** 2);
        powers[bin] = (sumRe ** 2 + sumIm ** 2) / ((SPREAD * Math.sinh(root)) / root) ** 2;
    }
    return powers;
}

function spread(samples: Float64Array, length: number): Float64Array {
    const grid = new Float64Array(length);
    const reach = SPREAD / 2;
    const bell = makeNumbers(reach * FINENESS + 2, index => bessel(BELL * Math.sqrt(Math.max(1 - (index / FINENESS / reach) ** 2, 0))));
    for (let index = 0; index < samples.length; index++) {
        const place = (index * length) / samples.length;
        const first = Math.ceil(place - reach);
        for (let point = first; point < first + SPREAD; point++) {
            const distance = Math.abs(point - place) * FINENESS;
            const step = Math.floor(distance);
            const weight = bell[step]! + (distance - step) * (bell[step + 1]! - bell[step]!);
            // The signal goes on from its beginning.
            grid[point & (length - 1)]! += samples[index]! * weight;
        }
    }
    return grid;
}

/** The modified Bessel function of order 0. */
function bessel(x: number): number {
    let sum = 1;
    for (let term = 1, index = 1; term > sum * Number.EPSILON; index++) sum += term *= (x / 2 / index) ** 2;
    return sum;
}

export const INVALID_SAMPLES = 'Some of the samples are invalid. Use the X-axis ruler to leave them out.';

export const hasInvalid = (samples: Float64Array): boolean => samples.some(Number.isNaN);
