/*
 * Tries `findDropPlace` on a small tree written as text, where indentation gives the levels and
 * the letters say what is allowed.
 */
import { expect, test } from 'vitest';
import { findDropPlace } from './drop-place.ts';

/** One row a line; its spaces are its level. Nothing may go beside rows with "!" or into rows in small letters. */
const TREE = ['A', ' B', '  c', '  d', ' E!', 'F', ' g!', '  h'];
/**
 * The position of the first character that is no space, so " B" is at level 1.
 */
const level = (row: string) => row.search(/\S/);
/**
 * The nearest row above with a lower level; for a top row `findLastIndex` gives the -1 that stands
 * for no parent.
 */
const parentAt = (index: number) => TREE.findLastIndex((row, at) => at < index && level(row) < level(TREE[index]!));

// With an indent of 10, "h" at -15 passes label 0, skips "g", which refuses at -10, and stops at
// "F", whose label is at -20.
test.each([
    ['the upper half of a row is before it', 'c', 'upper', 0, 'before c'],
    ['the lower half of an open branch is before its first row', 'A', 'lower', 100, 'before B'],
    ['but nowhere if that refuses', 'F', 'lower', 26, undefined],
    ['far to the right is after a row too, if nothing may go into it', 'c', 'lower', 26, 'before d'],
    ['at the end of a branch the label is after the last row', 'd', 'lower', 5, 'after d'],
    ['further left is after the branch, which is before the next row there', 'd', 'lower', -5, undefined],
    ['at the very end every branch around can be followed', 'h', 'lower', 5, 'after h'],
    ['past one that refuses', 'h', 'lower', -15, 'after F'],
    ['far to the right of another one is inside', 'E', 'lower', 30, 'inside E']
])('%s', (_, under, half, x, expected) => {
    const name = (index: number | undefined) => TREE[index!]!.trim()[0];
    const row = TREE.findIndex(each => each.trim()[0] === under);
    const place = findDropPlace({
        count: TREE.length,
        parentAt,
        row,
        isUpperHalf: half === 'upper',
        x,
        indent: 10,
        // Capital letters equal their own upper case, so only those rows take something inside.
        canDrop: ({ index, position }) => (position === 'inside' ? name(index) === name(index)!.toUpperCase() : !TREE[index!]!.includes('!'))
    });
    expect(place && `${place.position} ${name(place.index)}`).toBe(expected);
});
