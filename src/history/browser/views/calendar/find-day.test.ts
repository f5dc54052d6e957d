/*
 * Checks `findDay` on a few days with gaps between them, given by their day of the month.
 */
import { expect, test } from 'vitest';
import { findDay } from './find-day.ts';

const day = (date: number) => new Date(2024, 2, date).getTime();
/** March 31 has no 24 hours in many places. */
const DAYS = [1, 4, 11, 20, 30, 31, 32].map(day);

// ArrowDown from 11 wants 18 and takes 20; PageDown from 4 wants 34, beyond the last day, and
// stops at 32, which is April 1.
test.each([
    ['ArrowRight', 1, 4],
    ['ArrowRight', 30, 31],
    ['ArrowLeft', 32, 31],
    ['ArrowLeft', 1, 1],
    ['ArrowDown', 4, 11],
    ['ArrowDown', 11, 20],
    ['ArrowUp', 20, 11],
    ['ArrowUp', 31, 20],
    ['PageDown', 4, 32],
    ['Home', 20, 1],
    ['End', 20, 32]
])('%s leads from day %i to the next one with activity, %i', (key, from, to) => {
    expect(DAYS[findDay(DAYS, day(from), key)!]).toBe(day(to));
});

test('other keys and an empty calendar lead nowhere', () => {
    expect(findDay(DAYS, day(1), 'a')).toBeUndefined();
    expect(findDay([], day(1), 'Home')).toBeUndefined();
});
