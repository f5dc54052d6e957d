/*
 * Tests toIndexedImage with a picture that has far more colours than allowed, which must match on
 * average, and with one whose colours all fit, which must keep them. The conversion is a
 * generator, so atOnce runs it through to its result.
 */
import { expect, test } from 'vitest';
import { atOnce } from '../../../project/common/work-in-slices.ts';
import { toIndexedImage } from './indexed-image.ts';

const SIZE = 64;

/** Thousands of colours between four corners, with a hole in the middle. */
function drawGradient() {
    const data = new Uint8Array(SIZE * SIZE * 4);
    // Red and green climb from 0 to 252 in steps of 4, and pixels less than 10 from the centre get
    // opacity 0.
    for (let y = 0, at = 0; y < SIZE; y++)
        for (let x = 0; x < SIZE; x++, at += 4) data.set([x * 4, y * 4, 128, Math.hypot(x - 32, y - 32) < 10 ? 0 : 255], at);
    return { width: SIZE, height: SIZE, data };
}

/** The mean colour of a square, in which single pixels don't count. */
function meanOf(x: number, y: number, colorAt: (pixel: number) => ArrayLike<number>): number[] {
    const sum = [0, 0, 0, 0];
    for (let pixel = 0; pixel < 64; pixel++) {
        // Walks a square of 8 by 8: pixel 10 is row 1, column 2.
        const color = colorAt((y + (pixel >> 3)) * SIZE + x + (pixel & 7));
        for (let channel = 0; channel < 4; channel++) sum[channel]! += color[channel]! / 64;
    }
    return sum;
}

// The number of colours, and the limit that the mean error of each channel must stay below.
test.each([
    [16, 12],
    [256, 4]
])('%i colours look like thousands from afar', (count, most) => {
    const image = drawGradient();
    const { palette, indexes } = atOnce(toIndexedImage(image, count));
    expect(palette.length).toBeLessThanOrEqual(count * 4);
    const getDrawn = (pixel: number) => palette.subarray(indexes[pixel]! * 4, indexes[pixel]! * 4 + 4);
    // These squares lie clear of the hole, so all their pixels are opaque.
    for (const [x, y] of [[8, 8], [48, 8], [8, 48], [48, 48]] as const) {
        const wanted = meanOf(x, y, pixel => image.data.subarray(pixel * 4, pixel * 4 + 4));
        const errors = meanOf(x, y, getDrawn).map((value, channel) => Math.abs(value - wanted[channel]!));
        expect(Math.max(...errors)).toBeLessThan(most);
    }
    // Nothing is scattered into what is transparent, nor out of it.
    const isVisible = (pixel: number) => getDrawn(pixel)[3]! > 0;
    expect([...indexes.keys()].every(pixel => isVisible(pixel) === (image.data[pixel * 4 + 3] === 255))).toBe(true);
});

test('an image with few colours keeps them exactly', () => {
    // Exactly as many colours as allowed. Two differ only in opacity and must stay apart, while
    // the invisible one loses its 9s and comes back as four zeros.
    const colors = [[1, 2, 3, 4], [250, 2, 3, 255], [1, 2, 3, 5], [9, 9, 9, 0]];
    const { palette, indexes } = atOnce(toIndexedImage({ width: 4, height: 1, data: Uint8Array.from(colors.flat()) }, 4));
    expect([[...palette], [...indexes]]).toEqual([[1, 2, 3, 4, 250, 2, 3, 255, 1, 2, 3, 5, 0, 0, 0, 0], [0, 1, 2, 3]]);
});
