/*
 * Checks lines, polygons and arcs that are written straight into the bytes of a small picture, by
 * comparing the opacity of its pixels.
 */
import { expect, test } from 'vitest';
import { aalineRGBA, arcBarAsPolygon, filledPolygonRGBA, fillArcBar, type PixelBuffer, pixelRGBA } from './pixel-lines.ts';
import { setColor } from './qel-gui-draw.ts';

const makeBuffer = (width: number, height: number): PixelBuffer => ({ width, pixels: new Uint8Array(width * height * 4) });

/** The opacity of each pixel, row by row. */
const opacities = ({ width, pixels }: PixelBuffer) =>
    Array.from({ length: pixels.length / 4 / width }, (_, y) => Array.from({ length: width }, (_, x) => pixels[(y * width + x) * 4 + 3]).join(' '));

// From (0, 0) to (4, 2) the error grows by 0.5 a step, so columns 1 and 3 are shared by two rows
// and column 2 has one full pixel. The upright line takes the path for straight lines, which draws
// both ends whatever the flag says.
test.each([
    ['flat', [0, 0, 4, 2], false, ['255 127 0 0 0', '0 127 255 127 0', '0 0 0 127 0']],
    ['with its end', [0, 0, 4, 2], true, ['255 127 0 0 0', '0 127 255 127 0', '0 0 0 127 255']],
    ['upright', [3, 2, 3, 0], false, ['0 0 0 255 0', '0 0 0 255 0', '0 0 0 255 0']]
] as const)('a smooth line: %s', (_, [x1, y1, x2, y2], drawsEnd, expected) => {
    const buffer = makeBuffer(5, 3);
    aalineRGBA(buffer, x1, y1, x2, y2, 9, 9, 9, 255, drawsEnd);
    // A weight is counted in 256 parts.
    expect(opacities(buffer).map(row => row.replace(/\b(126|128)\b/g, '127').replace(/\b254\b/g, '255'))).toEqual(expected);
});

test('a square is filled inside of its outline', () => {
    const buffer = makeBuffer(6, 6);
    // The crossings at 0 and 4 are left out, which leaves columns 1 to 3. Rows 0 and 4 are filled
    // all the same.
    filledPolygonRGBA(buffer, [0, 4, 4, 0], [0, 0, 4, 4], 4, 9, 9, 9, 1);
    expect(opacities(buffer)).toEqual([...Array(5).fill('0 1 1 1 0 0'), '0 0 0 0 0 0']);
});

test('a quarter of an arc has 28 points, and what lies outside of the picture is dropped', () => {
    // A segment spans 7.2 degrees, so 12 steps lie strictly between 0 and 90. With both ends that
    // makes 14 points on each side.
    expect(arcBarAsPolygon(0, 0, 100, 0, 90, 10, [], [], 50)).toBe(28);
    const buffer = makeBuffer(4, 4);
    setColor('#ff0000');
    fillArcBar(buffer, 0, 4, 4, 0, 360, 2);
    // Without the check of the column, (4, 0) would land on the first pixel of the next row.
    for (const [x, y] of [[4, 0], [-1, 1], [0, 4]]) pixelRGBA(buffer, x!, y!, 0, 0, 0, 7);
    expect(opacities(buffer).join(' ')).not.toContain('7');
    expect(opacities(buffer)[0]).toMatch(/^255/);
});
