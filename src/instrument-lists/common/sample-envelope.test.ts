/*
 * Tests how envelopes become table steps: sharing out the samples, joining level stretches,
 * keeping to the dwell limits and ending at the duration. Each case names only the fields that
 * matter to it and the columns it expects.
 */
import { expect, test } from 'vitest';
import type { EnvelopeData, TableData } from './list-data.ts';
import { sampleEnvelope } from './sample-envelope.ts';

const LIMITS = { minDwell: 0.0001, maxDwell: 65535 };
const curve = (...points: [time: number, value: number][]) => points.map(([time, value]) => ({ time, value }));
const level = (duration: number) => curve([0, 1], [duration, 1]);
/**
 * Dwells and values come from divisions and sums, so tiny floating-point differences are rounded
 * away before comparing.
 */
const rounded = (values: number[]) => values.map(value => Number(value.toFixed(9)));

// In the sudden change, the second point at 1 moves to 1.0001, the shortest dwell away. Two level
// pieces take one step each of the 10, and the 8 left share 0.0001, which gives 0.0000125 each. In
// the last case the single sample is shared by lengths of 0.3, 0.3 and 0.4; each share is below a
// half and rounds to 0.
test.each<[string, Partial<EnvelopeData>, Partial<TableData>]>([
    ['a ramp in equal steps, each at its middle', { voltage: curve([0, 0], [1, 10]), numSamples: 4 }, { dwell: [0.25, 0.25, 0.25, 0.25], voltage: [1.25, 3.75, 6.25, 8.75] }],
    ['what is level as one step, however many there may be', { voltage: curve([0, 2], [0.25, 2], [1, 2]) }, { dwell: [0.25, 0.75], voltage: [2, 2] }],
    [
        'a sudden change as the shortest dwell that there is',
        { duration: 2, voltage: curve([0, 1], [1, 1], [1, 5], [2, 5]), current: level(2) },
        { dwell: [1, ...new Array(8).fill(0.0000125), 0.9999], voltage: [1, 1.25, 1.75, 2.25, 2.75, 3.25, 3.75, 4.25, 4.75, 5] }
    ],
    ['long levels as the longest dwells that there are', { duration: 150_000, voltage: level(150_000), current: level(150_000) }, { dwell: [65535, 65535, 18930] }],
    ['nothing after the end', { voltage: curve([0, 0], [2, 20]), current: level(2), numSamples: 2 }, { dwell: [0.5, 0.5], voltage: [2.5, 7.5] }],
    ['the last values up to the end', { duration: 3, voltage: level(1) }, { dwell: [1, 2], voltage: [1, 1], current: [1, 1] }],
    ['nothing that has no step left', { voltage: curve([0, 0], [0.3, 1], [0.6, 0], [1, 1]), numSamples: 1 }, { dwell: [] }]
])('sampling gives %s', (_, envelope, expected) => {
    const table = sampleEnvelope({ duration: 1, numSamples: 10, voltage: level(1), current: level(1), ...envelope }, LIMITS);
    for (const [column, values] of Object.entries(expected)) expect(rounded(table[column as keyof TableData]), column).toEqual(values);
});

test('a duration beyond all measure still ends', () => {
    const duration = 1e15;
    // Dwells of 65535 would need some 15 billion pieces here. `MAX_PIECES` stretches the longest
    // dwell to 1e10 instead, which leaves about 100,000 level pieces with one step each.
    expect(sampleEnvelope({ duration, numSamples: 4, voltage: level(duration), current: level(duration) }, LIMITS).dwell.length).toBeLessThan(200_000);
});
