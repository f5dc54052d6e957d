/*
 * Checks how findRowChange describes the step from one list of rows to the next, and where findRow
 * finds a row after it.
 */
import { expect, test } from 'vitest';
import { findRow, findRowChange } from './row-change.ts';

const rows = (text: string) => [...text].map(letter => JSON.stringify({ letter }));

// From abc to xab, c goes at the bottom and x comes at the top: one added, one removed, isAtTop.
test.each([
    ['abc', 'abc', '', 0, 0, false],
    ['abc', 'abcde', '', 2, 0, false],
    ['abc', 'xabc', '', 1, 0, true],
    ['abc', 'bcd', '', 1, 1, false],
    ['abc', 'xab', '', 1, 1, true],
    ['abc', 'ab', '', 0, 1, true],
    ['abc', 'axc', '1', 0, 0, false],
    ['abc', 'xyz', '012', 0, 0, false]
])('%s becomes %s by few steps', (before, after, updated, added, removed, isAtTop) =>
    expect(findRowChange(rows(before), rows(after))).toEqual({ updated: [...updated].map(Number), added, removed, isAtTop })
);

test('all else begins anew', () => {
    expect(findRowChange(rows('abc'), rows('xy'))).toBeUndefined();
    expect(findRowChange([], rows('a'))).toBeUndefined();
    expect(findRowChange(['{"a":1}'], ['{"b":1}'])).toBeUndefined();
});

// In xbya the a at the end passes for a kept row, which puts b at 1 + 3 = 4; nothing is there, so
// the search by content finds it at 1.
test.each([
    ['xyabc', 3],
    ['bcd', 0],
    ['cde', -1],
    ['axc', 1],
    ['xbya', 1],
    ['cxyb', 3],
    ['xy', -1],
    ['ac', -1]
])('the second row of abc stands in %s at %i', (after, place) => expect(findRow(1, rows('abc'), rows(after))).toBe(place));
