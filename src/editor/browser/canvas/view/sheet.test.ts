/*
 * Calls placeSheet with its own last answer each time, so the order of the rows matters.
 */
import { expect, test } from 'vitest';
import type { Rect } from '../../../../base/common/geometry.ts';
import { placeSheet } from './sheet.ts';

const rect = (left: number, top: number, width: number, height: number): Rect => ({ left, top, width, height });

test('a sheet holds what is drawn on it with some room around, and follows only when it has to', () => {
    const whole = rect(0, 0, 2000, 1000);
    // The first area grows by 100 on each side, to 200 through 450 downwards; the grid of 20 moves
    // the end to 460, hence the height of 260.
    const places = [
        [rect(500, 300, 100, 50), rect(400, 200, 300, 260)],
        [rect(590, 390, 100, 50), rect(400, 200, 300, 260)],
        [rect(650, 300, 100, 50), rect(540, 200, 320, 260)],
        [rect(-900, -50, 3000, 2000), whole],
        [rect(3000, 0, 10, 10), whole],
        [rect(1990, 0, 100, 50), rect(1880, 0, 120, 160)]
    ] as const;
    let place: Rect | undefined;
    for (const [area, expected] of places) expect((place = placeSheet(place, area, whole))).toEqual(expected);
});
