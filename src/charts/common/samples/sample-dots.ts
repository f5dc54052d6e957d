import type { SampleAccess } from './waveform-model.ts';

/** A plot of so many pixels, and what it shows. */
export interface DotArea {
    from: number;
    samplesPerPixel: number;
    width: number;
    height: number;
    /** The value at the lower edge, and pixels per value. */
    lowest: number;
    pixelsPerValue: number;
}

const MAX_COUNT = 255;
const PIECE = 65_536;

/** How many samples have their dot, two pixels wide and high, on each pixel; row by row from the top. */
export function countDots(samples: SampleAccess, { from, samplesPerPixel, width, height, lowest, pixelsPerValue }: DotArea): Uint8Array {
    const first = Math.max(Math.round(from), 0);
    const end = Math.min(Math.round(from + width * samplesPerPixel), samples.length);
    const counts = new Uint32Array(width * height);
    const piece = new Float64Array(PIECE);
    for (let start = first; start < end; start += PIECE) {
        const values = piece.subarray(0, Math.min(PIECE, end - start));
        samples.read(values, start);
        for (let i = 0; i < values.length; i++) {
            const x = Math.round((start + i - from) / samplesPerPixel);
            const y = height - Math.round((values[i]! - lowest) * pixelsPerValue);
            if (x >= 0 && x < width && y >= 0 && y < height) counts[y * width + x]!++;
        }
    }
    return spread(counts, width);
}

/** Each dot also covers the pixels to the left and above. */
function spread(counts: Uint32Array, width: number): Uint8Array {
    const dots = new Uint8Array(counts.length);
    for (let pixel = 0; pixel < counts.length; pixel++) {
        const hasRight = (pixel + 1) % width !== 0;
        const below = pixel + width;
        const sum = counts[pixel]! + (hasRight ? counts[pixel + 1]! : 0) + (counts[below] ?? 0) + (hasRight ? (counts[below + 1] ?? 0) : 0);
        dots[pixel] = Math.min(sum, MAX_COUNT);
    }
    return dots;
}
