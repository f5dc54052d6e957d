/*
 * Draws shapes with `Outline` on small surfaces and reads back the opacity of single pixels, which
 * tells how much of each one was covered.
 */
import { expect, test } from 'vitest';
import { Outline } from './outline.ts';
import { packColor } from './pixel-color.ts';
import { Surface } from './surface.ts';

const BLACK = packColor(0, 0, 0);
const opacityAt = (surface: Surface, x: number, y: number) => surface.getPixel(Math.floor(x), Math.floor(y)) >>> 24;

test.each([
    ['over the top', 180, 0],
    ['back over the top', 0, 180],
    ['once around', 0, 360]
])('a wide arc has no gaps between its pieces: %s', (_, from, to) => {
    const surface = new Surface(100, 100);
    new Outline().arc(50, 50, 40, from, to).stroke(surface, 8, BLACK);
    // A width of 8 around the radius 40 covers the radii from 36 to 44. The samples stay 1.5
    // pixels inside of that, more than the diagonal of a pixel, so each must be wholly covered.
    const inside = Array.from({ length: 170 }, (_, angle) => [37.5, 40, 42.5].map(radius => opacityAt(surface, 50 + radius * Math.cos(((angle + 5) * Math.PI) / 180), 50 - radius * Math.sin(((angle + 5) * Math.PI) / 180))));
    expect(new Set(inside.flat())).toEqual(new Set([255]));
});

test('the corners of a line are whole, to either side', () => {
    for (const turn of [1, -1]) {
        const surface = new Surface(40, 40);
        new Outline().moveTo(4, 20).lineTo(20, 20).lineTo(20, 20 + 16 * turn).stroke(surface, 6, BLACK);
        // With half a width of 3, the tip of the outer corner lies at x = 23. The first point is
        // inside of that tip, the third where both pieces overlap.
        for (const [x, y] of [[22, 20 - 2 * turn], [20, 20], [18, 20 + 2 * turn], [5, 18]]) expect(opacityAt(surface, x!, y!)).toBe(255);
        expect(opacityAt(surface, 26, 20)).toBe(0);
    }
});

test('a disc covers its area, and edges between pixels cover them in part', () => {
    const surface = new Surface(60, 60);
    new Outline().arc(30, 30, 20, 0, 360).fill(surface, BLACK);
    const area = surface.pixels.reduce((sum, pixel) => sum + (pixel >>> 24) / 255, 0);
    expect(Math.abs(area - Math.PI * 400)).toBeLessThan(3);
    // The shape isn't closed, since filling joins the last point to the first. Its left edge
    // halves pixel 0: 255 / 2 rounds to 128. The disc begins at 10 and doesn't reach here.
    new Outline().moveTo(0.5, 0).lineTo(2, 0).lineTo(2, 1).lineTo(0.5, 1).fill(surface, BLACK);
    expect([0, 1, 2].map(x => opacityAt(surface, x, 0))).toEqual([128, 255, 0]);
});
