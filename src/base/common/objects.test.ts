/*
 * Checks copying and comparing by JSON text.
 */
import { observable } from 'mobx';
import { expect, test } from 'vitest';
import { objectClone, objectEqual } from './objects.ts';

test('a clone is independent, observable no more, and without fields of memory', () => {
    const source = observable({ $qel_noser_cache: 1, _qel_temp: 2, list: [{ $id: 3, name: 'a', price$: 4 }], date: new Date(0) });
    const clone = objectClone(source);
    // Changing the source after the copy shows that nested objects are not shared.
    source.list[0]!.name = 'b';
    expect(clone).toEqual({ list: [{ name: 'a', price$: 4 }], date: '1970-01-01T00:00:00.000Z' });
    expect(objectClone(undefined)).toBeUndefined();
});

test('records are equal whatever the order of their fields', () => {
    // `d` is undefined and so has no place in the JSON text, as if it were absent.
    expect(objectEqual({ a: 1, b: { c: [1, 2], d: undefined } }, { b: { c: [1, 2] }, a: 1 })).toBe(true);
    expect(objectEqual({ a: [1, 2] }, { a: [2, 1] })).toBe(false);
    expect(objectEqual({ a: 1 }, { a: '1' })).toBe(false);
    // Objects list integer-like names first, however they were written.
    expect(objectEqual({ 10: 1, b: 2 }, { b: 2, 10: 1 })).toBe(true);
    expect(objectEqual(undefined, null)).toBe(false);
});
