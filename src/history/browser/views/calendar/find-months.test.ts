/*
 * Checks that `findMonths` drops duplicates and later months, sorts the rest, and limits their
 * number.
 */
import { expect, test } from 'vitest';
import { formatDate } from '../../../../base/common/dates.ts';
import { findMonths } from './find-months.ts';

test('the calendar has the months of all days up to the last one, and none between', () => {
    const days = [new Date(-271_000, 3, 21), new Date(2024, 4, 31), new Date(2024, 4, 1), new Date(275_000, 0, 1)].map(day => formatDate(day, 'YYYY-MM-DD'));
    expect(findMonths(days, new Date(2024, 7, 9))).toEqual([new Date(-271_000, 3, 1), new Date(2024, 4, 1), new Date(2024, 7, 1)]);
});

test('of very many months it has the latest', () => {
    // Index 0 is January 2024 and each further one a month earlier, so 10,000 different months go
    // in, and the limit has to cut the oldest.
    const days = Array.from({ length: 10_000 }, (_, index) => formatDate(new Date(2024, -index, 1), 'YYYY-MM-DD'));
    const months = findMonths(days, new Date(2024, 0, 9));
    expect(months.length).toBeLessThan(1000);
    expect(months.at(-1)).toEqual(new Date(2024, 0, 1));
});
