/*
 * Compares the joined pieces with what JSON.stringify writes, with and without indentation.
 */
import { expect, test } from 'vitest';
import { stringifyInPieces } from './stringify-in-pieces.ts';

test('text that is written in pieces is that of JSON.stringify', () => {
    const inner = { 'a "name"': 'two\nlines, {"b": [1]}', none: undefined, list: [undefined, null, [], {}, 1.5e300], empty: {}, undone: { none: undefined }, many: Array.from({ length: 70 }, (_, i) => [i]) };
    // The same values stand at several depths, so they are written both item by item and whole.
    // The 70 lists make groups of 32, 32 and 6.
    const value = { 10: inner, pages: [[[[[[inner]]]]], [inner.many], [inner, { fonts: [{ glyphs: [inner, inner] }] }]], none: undefined, gaps: Array(2), last: true };
    for (const indentation of [0, 2])
        for (const length of [1, 100, 1e6]) expect([...stringifyInPieces(value, indentation, length)].join('')).toBe(JSON.stringify(value, undefined, indentation));
});
