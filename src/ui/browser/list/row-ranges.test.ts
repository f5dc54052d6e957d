/*
 * Checks how a click with Shift extends a selection: from none, beyond either end, and between,
 * where a tie moves the first row.
 */
import { expect, test } from 'vitest';
import { rangeTo } from './row-ranges.ts';

test.each([
    [5, [], [5]],
    [1, [3, 4], [1, 2, 3, 4]],
    [6, [3, 4], [3, 4, 5, 6]],
    [4, [3, 7], [4, 5, 6, 7]],
    [6, [3, 7], [3, 4, 5, 6]],
    [5, [3, 7], [5, 6, 7]]
])('Shift and a click on %i with %j selected', (clicked, selected, expected) => expect(rangeTo(clicked, selected)).toEqual(expected));
