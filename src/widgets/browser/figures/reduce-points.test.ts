/*
 * Checks that reducePoints thins long lines without losing ends, peaks or order, both for the
 * whole line and for a view.
 */
import { expect, test } from 'vitest';
import { reducePoints } from './reduce-points.ts';

test('a long line keeps its ends and every peak, in a few points for each column', () => {
    const places = Array.from({ length: 100_000 }, (_, i) => i * 10);
    const values = places.map((_, i) => (i === 77_777 ? 9 : i === 33_333 ? -9 : Math.sin(i / 1000)));
    const kept = reducePoints(places, values, 500);
    // The last place falls exactly on column 500, so columns 0 to 500 make 501, with up to four
    // points each.
    expect(kept.length).toBeLessThanOrEqual(4 * 501);
    expect([kept[0], kept.at(-1)]).toEqual([0, 99_999]);
    expect(kept).toEqual(expect.arrayContaining([33_333, 77_777]));
    expect(kept).toEqual([...new Set(kept)].toSorted((a, b) => a - b));
});

test('a view into a long line has every point of a narrow part, and the line keeps its extent', () => {
    const places = Array.from({ length: 100_000 }, (_, i) => i * 10);
    const values = places.map(i => Math.sin(i / 7));
    const kept = reducePoints(places, values, 500, [500_001, 504_999]);
    // The view takes in one neighbour on either side, 50,000 and 50,500. These 501 points spread
    // over 500 columns, one step each, so none is dropped.
    expect(kept.filter(i => i >= 50_000 && i <= 50_500)).toEqual(Array.from({ length: 501 }, (_, i) => 50_000 + i));
    expect([kept[0], kept.at(-1)]).toEqual([0, 99_999]);
    expect(kept).toEqual([...new Set(kept)].toSorted((a, b) => a - b));
    for (const view of [[-9, -5], [2e6, 3e6], [700, 700], [9, 5]] as const) expect(reducePoints(places, values, 500, view).at(-1)).toBe(99_999);
});
