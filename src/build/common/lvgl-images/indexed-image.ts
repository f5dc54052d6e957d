import type { DecodedImage } from '../../../assets/common/bitmaps/bitmap-pixels.ts';
import { choosePalette, COLOR_WEIGHTS } from './choose-palette.ts';
import { isPause } from './steps.ts';

/** An image by a list of colours, each with red, green, blue and opacity, and the place of each pixel's colour in it. */
export interface IndexedImage {
    palette: Uint8Array;
    indexes: Uint8Array;
}

/** From which a palette is chosen. */
const MOST_SAMPLES = 1 << 18;

/**
 * An image with few colours. One that has no more keeps them exactly. Otherwise neighbours make up for the difference between a pixel
 * and the colour that it gets. What is invisible stays so, and has no colour.
 */
export function* toIndexedImage({ width, height, data }: DecodedImage, count: number): Generator<void, IndexedImage> {
    const colors = new Uint32Array(width * height);
    const found = new Map<number, number>();
    const indexes = new Uint8Array(colors.length);
    for (let pixel = 0, from = 0; pixel < colors.length; pixel++, from += 4) {
        if (pixel % width === 0 && isPause(pixel / width, width)) yield;
        const color = data[from + 3]! === 0 ? 0 : ((data[from]! << 24) | (data[from + 1]! << 16) | (data[from + 2]! << 8) | data[from + 3]!) >>> 0;
        colors[pixel] = color;
        if (found.size > count) continue;
        let index = found.get(color);
        if (index === undefined) found.set(color, (index = found.size));
        indexes[pixel] = index;
    }
    if (found.size <= count) return { palette: toBytes([...found.keys()]), indexes };
    yield;
    const hasInvisible = colors.includes(0);
    const chosen = yield* choosePalette(takeSamples(colors), hasInvisible ? count - 1 : count);
    const palette = toBytes(hasInvisible ? [...chosen, 0] : chosen);
    return { palette, indexes: yield* mapToPalette(colors, width, palette) };
}

/** The visible colours, or every second of them and so on in a large image. */
function takeSamples(colors: Uint32Array): Uint32Array {
    const step = Math.ceil(colors.length / MOST_SAMPLES);
    const samples = new Uint32Array(Math.ceil(colors.length / step));
    let visible = 0;
    for (const color of colors) if (color !== 0 && visible++ % step === 0) samples[(visible - 1) / step] = color;
    return samples.subarray(0, Math.ceil(visible / step));
}

function toBytes(colors: readonly number[]): Uint8Array {
    const view = new DataView(new ArrayBuffer(colors.length * 4));
    colors.forEach((color, index) => view.setUint32(index * 4, color));
    return new Uint8Array(view.buffer);
}

/** Shares out each pixel's error to the next one and to the three below it. The rows are gone through to and fro, which shows no stripes. */
function* mapToPalette(colors: Uint32Array, width: number, palette: Uint8Array): Generator<void, Uint8Array> {
    const indexes = new Uint8Array(colors.length);
    const findNearest = makeSearch(palette);
    const invisible = palette.length / 4 - 1;
    // With a place more at either end.
    let errors = new Float32Array((width + 2) * 4);
    let errorsBelow = new Float32Array((width + 2) * 4);
    const wanted = new Float32Array(4);
    for (let y = 0; y * width < colors.length; y++) {
        yield;
        const step = y % 2 === 0 ? 1 : -1;
        for (let x = step === 1 ? 0 : width - 1; x >= 0 && x < width; x += step) {
            const color = colors[y * width + x]!;
            if (color === 0) {
                indexes[y * width + x] = invisible;
                continue;
            }
            const here = (x + 1) * 4;
            for (let channel = 0; channel < 4; channel++)
                wanted[channel] = Math.min(Math.max(((color >>> (24 - 8 * channel)) & 0xff) + errors[here + channel]!, 0), 255);
            const index = findNearest(wanted);
            indexes[y * width + x] = index;
            for (let channel = 0; channel < 4; channel++) {
                const error = wanted[channel]! - palette[index * 4 + channel]!;
                errors[here + 4 * step + channel]! += (error * 7) / 16;
                errorsBelow[here - 4 * step + channel]! += (error * 3) / 16;
                errorsBelow[here + channel]! += (error * 5) / 16;
                errorsBelow[here + 4 * step + channel]! += error / 16;
            }
        }
        [errors, errorsBelow] = [errorsBelow, errors.fill(0)];
    }
    return indexes;
}

/** Colours are looked at in the order of their green, from that of the wanted one on to both sides, until green alone is too far away. */
function makeSearch(palette: Uint8Array): (color: Float32Array) => number {
    const [weightR, weightG, weightB, weightA] = COLOR_WEIGHTS;
    const order = Array.from({ length: palette.length / 4 }, (_, index) => index).sort((one, other) => palette[one * 4 + 1]! - palette[other * 4 + 1]!);
    const sorted = Float64Array.from(order.flatMap(index => [...palette.subarray(index * 4, index * 4 + 4)]));
    const firstOfGreen = Uint16Array.from({ length: 256 }, (_, green) => order.filter(index => palette[index * 4 + 1]! < green).length);
    return color => {
        const [r, g, b, a] = [color[0]!, color[1]!, color[2]!, color[3]!];
        let nearest = 0;
        let least = Infinity;
        const isNearer = (at: number): boolean => {
            const dg = sorted[at + 1]! - g;
            let distance = weightG * dg * dg;
            if (distance >= least) return false;
            const [dr, db, da] = [sorted[at]! - r, sorted[at + 2]! - b, sorted[at + 3]! - a];
            distance += weightR * dr * dr + weightB * db * db + weightA * da * da;
            if (distance < least) [least, nearest] = [distance, at];
            return true;
        };
        const start = firstOfGreen[Math.floor(g)]! * 4;
        for (let at = start; at < sorted.length && isNearer(at); at += 4);
        for (let at = start - 4; at >= 0 && isNearer(at); at -= 4);
        return order[nearest >> 2]!;
    };
}
