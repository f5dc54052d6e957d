/*
 * Pins down how the chart state keeps its samples and how often it tells views to draw, on a fake
 * clock that each test gets anew and gives back afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PlotlyLineChartExecutionState } from './line-chart-samples.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
    ['in the order of their places', [3, 1, 2], undefined, '1b 2c 3a'],
    ['anew at a place that is there', [1, 2, 3, 2], undefined, '1a 2d 3c'],
    ['twice at the last place', [1, 2, 2], undefined, '1a 2b 2c'],
    ['without those furthest behind', [5, 1, 2, 3], 2, '3d 5a'],
    ['also while few are too old', [1, 2, 3, 4, 5, 6, 7, 8, 9, 4, 1], 8, '2b 3c 4j 5e 6f 7g 8h 9i'],
    ['not at all', [1, 2], 0, '']
])('samples are kept %s', (_, places, maxPoints, expected) => {
    const state = new PlotlyLineChartExecutionState();
    // The letter tells when a sample came. In 1a 2d 3c the fourth one, d, has taken the place of b
    // at x = 2.
    for (const [index, xValue] of places.entries()) state.add({ xValue, lineValues: ['abcdefghijk'[index]] }, maxPoints);
    expect(state.values.map(({ xValue, lineValues }) => `${xValue}${lineValues[0]}`).join(' ')).toBe(expected);
});

test('a burst is drawn once, and a stream that never pauses ten times a second', () => {
    const state = new PlotlyLineChartExecutionState();
    for (let i = 0; i < 5; i++) state.noteChange();
    vi.advanceTimersByTime(15);
    expect(state.updated).toBe(0);
    vi.advanceTimersByTime(1);
    expect(state.updated).toBe(1);
    for (let time = 0; time < 1000; time += 5) {
        state.noteChange();
        vi.advanceTimersByTime(5);
    }
    // After the first draw at 16 ms the next come at 116, 216 and so on up to 1016: ten more.
    expect(state.updated).toBe(11);
    state.noteChange();
    state.onDestroy();
    expect(vi.getTimerCount()).toBe(0);
});
