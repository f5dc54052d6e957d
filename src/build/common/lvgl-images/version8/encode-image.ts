/*
 * Turns decoded RGBA pixels into the bytes that LVGL 8 expects. encodeImage picks the path by
 * mode: opacity alone, indexes behind a palette, or colours rounded to the bits of a depth by one
 * ColorChannel for each of red, green and blue. RGB565A8 joins the 16-bit colours and a plane of
 * opacity. Long work pauses between rows.
 */
import { joinBytes } from '../../../../base/common/bytes.ts';
import type { DecodedImage } from '../../../../assets/common/bitmaps/bitmap-pixels.ts';
import { toIndexedImage } from '../indexed-image.ts';
import { packRows, takeAlpha } from '../pack-rows.ts';
import { isPause } from '../steps.ts';
import { ColorChannel } from './color-channel.ts';
import { bitsOf, type DepthMode, type ImageMode, ImageMode as Mode, isAlphaOnly, isIndexed } from './image-modes.ts';

/** The data of an image, as LVGL holds it in its memory. True colour is asked for by depth. */
export function* encodeImage(image: DecodedImage, mode: ImageMode, hasAlpha: boolean, isDithered: boolean): Generator<void, Uint8Array> {
    if (isAlphaOnly(mode)) return yield* encodeAlpha(image, bitsOf(mode));
    if (isIndexed(mode)) return yield* encodeIndexed(image, bitsOf(mode));
    // Any mode left at this point is taken as a depth mode, so callers have to replace the true
    // colour formats with a depth before they call.
    if (mode !== Mode.CF_RGB565A8) return yield* encodeColors(image, mode as DepthMode, hasAlpha, isDithered);
    // Opacity is switched off here because it follows as a plane after all the colours, not inside
    // each pixel.
    const colors = yield* encodeColors(image, Mode.ICF_TRUE_COLOR_ARGB8565, false, isDithered);
    return joinBytes([colors, takeAlpha(image.data)]);
}

/**
 * Keeps the highest bits of each opacity: 0x9f at 4 bits becomes 9.
 */
function encodeAlpha({ width, data }: DecodedImage, bits: number): Generator<void, Uint8Array> {
    const alpha = takeAlpha(data);
    // Of a single bit, the middle belongs to what is transparent.
    return packRows(bits === 1 ? alpha.map(value => (value > 128 ? 1 : 0)) : alpha.map(value => value >> (8 - bits)), width, bits);
}

function* encodeIndexed(image: DecodedImage, bits: number): Generator<void, Uint8Array> {
    const { palette, indexes } = yield* toIndexedImage(image, 1 << bits);
    // The palette has its full size even if the image uses fewer colours, as the indexes have to
    // start at a fixed place. Unused entries stay 0.
    const colors = new Uint8Array(4 << bits);
    // From red, green, blue, opacity to blue, green, red, opacity.
    for (let at = 0; at < palette.length; at += 4) colors.set([palette[at + 2]!, palette[at + 1]!, palette[at]!, palette[at + 3]!], at);
    return joinBytes([colors, yield* packRows(indexes, image.width, bits)]);
}

const BITS: { readonly [Mode in DepthMode]: readonly [red: number, green: number, blue: number] } = {
    [Mode.ICF_TRUE_COLOR_ARGB8332]: [3, 3, 2],
    [Mode.ICF_TRUE_COLOR_ARGB8565]: [5, 6, 5],
    [Mode.ICF_TRUE_COLOR_ARGB8565_RBSWAP]: [5, 6, 5],
    [Mode.ICF_TRUE_COLOR_ARGB8888]: [8, 8, 8]
};

/** How many bytes a pixel takes. */
export const sizeOfPixel = (mode: DepthMode, hasAlpha: boolean): number =>
    mode === Mode.ICF_TRUE_COLOR_ARGB8888 ? 4 : (mode === Mode.ICF_TRUE_COLOR_ARGB8332 ? 1 : 2) + (hasAlpha ? 1 : 0);

function* encodeColors({ width, height, data }: DecodedImage, mode: DepthMode, hasAlpha: boolean, isDithered: boolean): Generator<void, Uint8Array> {
    const size = sizeOfPixel(mode, hasAlpha);
    const bytes = new Uint8Array(width * height * size);
    // Each channel keeps its own rounding errors, so they can't share one.
    const [red, green, blue] = BITS[mode].map(bits => new ColorChannel(bits, width, isDithered)) as [ColorChannel, ColorChannel, ColorChannel];
    for (let y = 0, from = 0, to = 0; y < height; y++) {
        if (isPause(y, width)) yield;
        // Clears what the last pixel of the row above passed to its right; what it left for the
        // row below is kept.
        for (const channel of [red, green, blue]) channel.startRow();
        for (let x = 0; x < width; x++, from += 4, to += size) {
            // When dithering, each call depends on the one before it, so pixels have to be visited
            // from left to right and once each. The levels have their low bits clear, which lets
            // the code below join them with | alone. White at 8 bits is 224 | 224 >> 3 | 192 >> 6
            // = 255.
            const r = red.toLevel(data[from]!, x);
            const g = green.toLevel(data[from + 1]!, x);
            const b = blue.toLevel(data[from + 2]!, x);
            if (mode === Mode.ICF_TRUE_COLOR_ARGB8888) {
                bytes[to] = b;
                bytes[to + 1] = g;
                bytes[to + 2] = r;
                // Stands for opaque, and is overwritten below if the image keeps its opacity.
                bytes[to + 3] = 255;
            } else if (mode === Mode.ICF_TRUE_COLOR_ARGB8332) bytes[to] = r | (g >> 3) | (b >> 6);
            else {
                const isSwapped = mode === Mode.ICF_TRUE_COLOR_ARGB8565_RBSWAP;
                // The six bits of green are split: the lower three go above blue in this byte, the
                // upper three below red in the other. Pure red is 00 f8, or f8 00 when swapped.
                bytes[isSwapped ? to + 1 : to] = ((g << 3) & 0xe0) | (b >> 3);
                bytes[isSwapped ? to : to + 1] = r | (g >> 5);
            }
            // Opacity is the last byte of a pixel in each depth.
            if (hasAlpha) bytes[to + size - 1] = data[from + 3]!;
        }
    }
    return bytes;
}
