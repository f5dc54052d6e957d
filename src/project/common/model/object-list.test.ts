/*
 * Checks that a list takes far more elements than one splice call can carry, and keeps their
 * order.
 */
import { expect, test } from 'vitest';
import { createObjectList, insertElements } from './object-list.ts';
import type { QelObject } from './qel-object.ts';

test('a list takes the characters of any typeface at once', () => {
    const list = createObjectList();
    const elements = Array.from({ length: 200_001 }, () => ({}) as QelObject);
    insertElements(list, 0, elements.slice(0, 2));
    // Goes in as 20 splices between the first two elements, the last with 9,999.
    insertElements(list, 1, elements.slice(2));
    expect([list.length, list[1] === elements[2], list.at(-2) === elements.at(-1), list.at(-1) === elements[1]]).toEqual([200_001, true, true, true]);
});
