/*
 * Checks the starts that align and distribute work out, with plain pairs of start and size.
 */
import { expect, test } from 'vitest';
import { align, distribute, type Edge } from './arrange-boxes.ts';

const spans = (...pairs: [start: number, size: number][]) => pairs.map(([start, size]) => ({ start, size }));

// Together the spans take the room from 0 to 21, so the shorter one has 11 to spare: none, half or
// all of it goes before it.
test.each<[Edge, number[]]>([
    ['start', [0, 0]],
    ['center', [6, 0]],
    ['end', [11, 0]]
])('aligned by their %s', (edge, expected) => expect(align(spans([0, 10], [0, 21]), edge)).toEqual(expected));

// In the unordered case 60 is left between the three, 30 for each gap, so the middle one starts at
// 10 + 30 = 40.
test.each<[string, Edge | 'gap', [number, number][], number[]]>([
    ['left edges', 'start', [[0, 10], [10, 10], [100, 10]], [0, 50, 100]],
    ['gaps', 'gap', [[0, 10], [10, 10], [100, 10]], [0, 50, 100]],
    ['gaps between unequal ones, selected in any order', 'gap', [[100, 20], [0, 10], [5, 30]], [100, 0, 40]],
    ['right edges of unequal ones', 'end', [[0, 10], [12, 30], [90, 20]], [0, 30, 90]],
    ['centres of ones that overlap', 'center', [[0, 50], [10, 20], [20, 30]], [0, 20, 20]],
    ['nothing between two', 'start', [[0, 10], [10, 10]], [0, 10]]
])('distributed by %s', (_, by, pairs, expected) => expect(distribute(spans(...pairs), by)).toEqual(expected));
