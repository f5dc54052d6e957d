/*
 * Checks how keys choose a row, with plain indexes and times and no browser. One part maps
 * movement keys to an index, the other feeds typed letters to a search that remembers what was
 * typed shortly before.
 */
import { describe, expect, test } from 'vitest';
import { rowForKey, TypeAhead } from './row-keys.ts';

// The index -1 means no current row: down then enters at the first row, up at the last. Moves stop
// at the ends, so PageUp from 3 by four rows gives 0, not -1. Undefined marks a key that moves
// nothing.
test.each([
    ['ArrowDown', -1, 0],
    ['ArrowDown', 9, 9],
    ['ArrowUp', -1, 9],
    ['ArrowUp', 0, 0],
    ['PageDown', 3, 7],
    ['PageDown', 8, 9],
    ['PageUp', 3, 0],
    ['Home', 5, 0],
    ['End', 5, 9],
    ['ArrowLeft', 5, undefined]
])('%s from row %i of ten leads to %s', (key, current, expected) => {
    expect(rowForKey(key, current, 10, 4)).toBe(expected);
});

describe('type-ahead', () => {
    const names = ['Alpha', 'beta', 'Bravo', 'base', 'Charlie two', 'b'];
    const type = (typing: [string, number][], current: number) => {
        const search = new TypeAhead();
        // The row found is where the next key starts; without a match the current one stays.
        for (const [key, time] of typing) current = search.find(key, time, current, names.length, index => names[index]) ?? current;
        return names[current];
    };
    // Four times b from beta passes Bravo, base and b, then comes round to beta. With b and a 100
    // ms apart the search is for "ba", which skips Bravo.
    test.each<[string, [string, number][], number, string]>([
        ['a letter finds the next row that begins with it', [['b', 0]], 1, 'Bravo'],
        ['the same letter goes on, and round', [['b', 0], ['b', 100], ['b', 200], ['b', 300]], 1, 'beta'],
        ['letters in quick succession belong together', [['b', 0], ['a', 100]], 0, 'base'],
        ['after a pause a new word begins', [['c', 0], ['a', 2000]], 0, 'Alpha'],
        ['a space belongs to a word that was begun', [...'charlie t'].map((key, index) => [key, index * 50]), 0, 'Charlie two'],
        ['without a row yet, the first row counts too', [['a', 0]], -1, 'Alpha']
    ])('%s', (_, typing, current, expected) => expect(type(typing, current)).toBe(expected));

    test('in a list without rows there is nothing to find', () => {
        const search = new TypeAhead();
        // Throws for an index outside the names, such as -1 or NaN, so a search that asks for a
        // row here fails the test.
        const nameOf = (index: number) => names[index]!.trim();
        expect([search.find('a', 0, -1, 0, nameOf), search.find('b', 1, -1, 0, nameOf)]).toEqual([undefined, undefined]);
    });
});
