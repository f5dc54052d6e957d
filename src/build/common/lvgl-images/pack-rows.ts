import { isPause } from './steps.ts';

/** Numbers of a few bits one after the other, the first in the highest bits. Each row begins with a byte of its own. */
export function* packRows(values: Uint8Array, width: number, bits: number): Generator<void, Uint8Array> {
    if (bits === 8) return values;
    const height = values.length / Math.max(width, 1);
    const stride = Math.ceil((width * bits) / 8);
    const mask = (1 << bits) - 1;
    const packed = new Uint8Array(stride * height);
    for (let y = 0, pixel = 0; y < height; y++) {
        if (isPause(y, width)) yield;
        for (let x = 0; x < width; x++, pixel++) {
            const bit = x * bits;
            packed[y * stride + (bit >> 3)]! |= (values[pixel]! & mask) << (8 - bits - (bit & 7));
        }
    }
    return packed;
}

/** The opacity of each pixel, alone. */
export function takeAlpha(data: ArrayLike<number>): Uint8Array {
    const alpha = new Uint8Array(data.length / 4);
    for (let pixel = 0; pixel < alpha.length; pixel++) alpha[pixel] = data[pixel * 4 + 3]!;
    return alpha;
}
