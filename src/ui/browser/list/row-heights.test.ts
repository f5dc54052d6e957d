/*
 * Checks the arithmetic that places rows of which only some have a measured height. Offsets,
 * totals and lookups are compared with sums done by hand, first by plain index, then with keys
 * that let heights move along with their rows.
 */
import { describe, expect, test } from 'vitest';
import { RowHeights } from './row-heights.ts';

const keyed = (keys: string[]) => (index: number) => keys[index];

describe('row heights', () => {
    test('unmeasured rows count with the mean of the measured ones', () => {
        const rows = new RowHeights(20, 100_000);
        // Nothing is measured yet, so the guess of 20 counts: 1,000,010 / 20 is 50,000.5, which
        // lies in row 50,000.
        expect([rows.total, rows.offsetOf(50_000), rows.indexAt(1_000_010)]).toEqual([2_000_000, 1_000_000, 50_000]);
        rows.measure(3, 30);
        expect(rows.total).toBe(3_000_000);
        rows.measure(4, 50);
        // The mean of 30 and 50 is 40, so three unknown rows make 120, then come 30, 50 and
        // another 40.
        expect([rows.offsetOf(3), rows.offsetOf(4), rows.offsetOf(5), rows.offsetOf(6)]).toEqual([120, 150, 200, 240]);
    });

    test('every offset belongs to the row that covers it', () => {
        const heights = [10, 40, 25, 0, 60, 5, 90];
        const rows = new RowHeights(20, heights.length);
        heights.forEach((height, index) => rows.measure(index, height));
        let top = 0;
        heights.forEach((height, index) => {
            expect(rows.offsetOf(index)).toBe(top);
            // A row of height 0 covers no offset: 75 is the top of rows 3 and 4, and belongs to
            // row 4.
            for (const inside of height > 0 ? [0, height - 0.5] : []) expect(rows.indexAt(top + inside)).toBe(index);
            top += height;
        });
        expect([rows.total, rows.indexAt(-5), rows.indexAt(10_000)]).toEqual([230, 0, 6]);
    });

    test('heights follow their rows when older ones come in above', () => {
        const rows = new RowHeights(20);
        rows.setRows(3, keyed(['a', 'b', 'c']));
        [30, 60, 90].forEach((height, index) => rows.measure(index, height));
        rows.setRows(5, keyed(['x', 'y', 'a', 'b', 'c']));
        // The new rows x and y count with the mean of 30, 60 and 90, so twice 60 stands above a.
        expect(rows.offsetOf(2)).toBe(120);
        expect(rows.offsetOf(4) - rows.offsetOf(2)).toBe(90);
    });

    test('rows that have left count no longer', () => {
        const rows = new RowHeights(20);
        rows.setRows(3, keyed(['a', 'b', 'c']));
        [30, 60, 9000].forEach((height, index) => rows.measure(index, height));
        rows.setRows(4, keyed(['a', 'b', 'd', 'e']));
        // Without c the mean is 45: 30 + 60 + 45 + 45. Had its 9000 stayed, d and e would count
        // 3030 each.
        expect(rows.total).toBe(180);
    });

    test('only a change is news', () => {
        const rows = new RowHeights(20, 10);
        // The first 20 equals the guess, so nothing moves and it is no news.
        expect([rows.measure(0, 20), rows.measure(1, 24), rows.measure(1, 24), rows.measure(1, 25)]).toEqual([false, true, false, true]);
    });
});
