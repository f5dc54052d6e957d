import * as format from '../../../lvgl/common/constants/enumerations.ts';
import type { DecodedImage } from '../../../pages/common/bitmaps/bitmap-pixels.ts';

/** The order of the bytes of a colour: its depth in bits, with the two bytes of 16 bits swapped or not. */
export type ColorDepth = 8 | 16 | 'swapped 16' | 24 | 32;

/** The data of an image, and how many bytes a row of it takes. */
export interface ImageData {
    bytes: Uint8Array;
    stride: number;
}

const BITS: Record<number, number> = {
    ...{ [format.CF_ALPHA_1_BIT]: 1, [format.CF_ALPHA_2_BIT]: 2, [format.CF_ALPHA_4_BIT]: 4, [format.CF_ALPHA_8_BIT]: 8 },
    ...{ [format.CF_INDEXED_1_BIT]: 1, [format.CF_INDEXED_2_BIT]: 2, [format.CF_INDEXED_4_BIT]: 4, [format.CF_INDEXED_8_BIT]: 8 }
};

export const isAlphaOnly = (code: number): boolean => code <= format.CF_ALPHA_8_BIT;
export const isIndexed = (code: number): boolean => code >= format.CF_INDEXED_1_BIT && code <= format.CF_INDEXED_8_BIT;
export const isRaw = (code: number): boolean => code >= format.CF_RAW;

/** Numbers of a few bits one after the other, each row from a byte of its own, the leftmost in the highest bits. */
function packRows(width: number, height: number, bits: number, valueAt: (pixel: number) => number): ImageData {
    const stride = Math.ceil((width * bits) / 8);
    const bytes = new Uint8Array(stride * height);
    for (let y = 0; y < height; y++)
        for (let x = 0; x < width; x++) {
            const bit = x * bits;
            bytes[y * stride + (bit >> 3)]! |= valueAt(y * width + x) << (8 - bits - (bit & 7));
        }
    return { bytes, stride };
}

export function toAlpha({ width, height, data }: DecodedImage, code: number): ImageData {
    const bits = BITS[code]!;
    return packRows(width, height, bits, pixel => data[pixel * 4 + 3]! >> (8 - bits));
}

export function toLuminance({ width, height, data }: DecodedImage): ImageData {
    const at = (pixel: number) => Math.round(data[pixel * 4]! * 0.299 + data[pixel * 4 + 1]! * 0.587 + data[pixel * 4 + 2]! * 0.114);
    return packRows(width, height, 8, at);
}

/** The palette, then for each pixel its place there. Where there are too many colours, those that are nearly the same become one. */
export function toIndexed({ width, height, data }: DecodedImage, code: number): ImageData {
    const bits = BITS[code]!;
    const words = new Uint32Array(width * height);
    for (let pixel = 0; pixel < words.length; pixel++) {
        const from = pixel * 4;
        const a = data[from + 3]!;
        words[pixel] = a ? ((a << 24) | (data[from]! << 16) | (data[from + 1]! << 8) | data[from + 2]!) >>> 0 : 0;
    }
    let palette = new Map<number, number>();
    let mask = 0xffffffff;
    for (let kept = 8; kept > 0; kept--) {
        mask = (((0xff << (8 - kept)) & 0xff) * 0x01010101) >>> 0;
        palette = new Map();
        for (const word of words) {
            const color = (word & mask) >>> 0;
            if (!palette.has(color)) palette.set(color, palette.size);
            if (palette.size > 1 << bits) break;
        }
        if (palette.size <= 1 << bits) break;
    }
    const indexes = packRows(width, height, bits, pixel => palette.get((words[pixel]! & mask) >>> 0) ?? 0);
    const bytes = new Uint8Array(4 * (1 << bits) + indexes.bytes.length);
    const view = new DataView(bytes.buffer);
    for (const [color, index] of palette) if (index < 1 << bits) view.setUint32(index * 4, color, true);
    bytes.set(indexes.bytes, 4 * (1 << bits));
    return { bytes, stride: indexes.stride };
}

/** Colours with or without their opacity, which stands behind each or behind all of them. */
export function toColors({ width, height, data }: DecodedImage, depth: ColorDepth, alpha: 'none' | 'each' | 'last'): ImageData {
    const colorBytes = depth === 8 ? 1 : depth === 24 ? 3 : depth === 32 ? (alpha === 'each' ? 3 : 4) : 2;
    const size = colorBytes + (alpha === 'each' ? 1 : 0);
    const count = width * height;
    const bytes = new Uint8Array(count * size + (alpha === 'last' ? count : 0));
    for (let pixel = 0, to = 0; pixel < count; pixel++, to += size) {
        const from = pixel * 4;
        const [r, g, b, a] = [data[from]!, data[from + 1]!, data[from + 2]!, data[from + 3]!];
        if (depth === 8) bytes[to] = (r & 0xe0) | ((g & 0xe0) >> 3) | (b >> 6);
        else if (depth === 16 || depth === 'swapped 16') {
            const low = depth === 16 ? to : to + 1;
            bytes[low] = ((g & 0x1c) << 3) | (b >> 3);
            bytes[depth === 16 ? to + 1 : to] = (r & 0xf8) | (g >> 5);
        } else {
            bytes[to] = b;
            bytes[to + 1] = g;
            bytes[to + 2] = r;
            if (colorBytes === 4) bytes[to + 3] = 0xff;
        }
        if (alpha === 'each') bytes[to + colorBytes] = a;
        if (alpha === 'last') bytes[count * size + pixel] = a;
    }
    return { bytes, stride: width * size };
}
