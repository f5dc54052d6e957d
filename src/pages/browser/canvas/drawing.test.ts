/*
 * Checks from which note on a Drawing tells its share, on a faked clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Drawing } from './drawing.ts';

beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }));
afterEach(() => void vi.useRealTimers());

test.each([
    ['is told from then on', [0, 20, 40, 80, 100], [undefined, undefined, 0.4, 0.8, undefined]],
    ['but will soon be done is not', [0, 40, 80, 90, 100], [undefined, undefined, undefined, undefined, undefined]],
    ['because it comes at once is not', [100], [undefined]]
])('what takes more than a moment %s', (_, drawn, told) => {
    const drawing = new Drawing();
    const components = {};
    const shares = drawn.map(count => {
        // Notes come 300 ms apart. In the first row the third comes at 600, past the 500 of
        // patience, with 40 drawn and 60 missing: 0.4. In the second it is 0.8 already.
        drawing.note(components, { shown: 900 + count, all: 1000, areLines: false });
        vi.advanceTimersByTime(300);
        return drawing.share;
    });
    expect(shares).toEqual(told);
});
