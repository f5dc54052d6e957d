/*
 * Checks number formatting, rounding and units against fixed results.
 */
import { expect, test } from 'vitest';
import { formatNumber, remap, roundNumber } from './numbers.ts';
import { formatBytes, formatTransferSpeed } from './sizes.ts';

test('whole numbers are written in a fixed width', () => {
    expect(formatNumber(255, 16, 4)).toBe('00FF');
    expect(formatNumber(0x12345, 16, 4)).toBe('2345');
});

test('remap follows the line', () => {
    expect(remap(5, 0, 100, 10, 200)).toBe(150);
});

test.each([
    [123.45, 2, 123],
    [1.23456, 3, 1.23],
    [-0.5, 0, -1],
    [1.005, 3, 1], // the binary number is a little below 1.005
    [1.015625, 6, 1.01563],
    [0.000123456, 2, 0.00012],
    [1e21, 3, 1e21],
    [-Infinity, 3, -Infinity],
    [0, 3, 0]
])('%d rounded to %d digits is %d', (value, digits, result) => {
    expect(roundNumber(value, digits)).toBe(result);
});

test('sizes and speeds take the prefix that keeps them short', () => {
    // Speeds are given in bytes but shown in bits: 1000 * 8 / 1024 is 7.8. Exactly 1024 keeps the
    // smaller unit.
    expect([1000, 100, 128, 1e9].map(formatTransferSpeed)).toEqual(['7.8 Kb/s', '800 b/s', '1024 b/s', '7.5 Gb/s']);
    expect([0, 1024, 1536, 48e6].map(formatBytes)).toEqual(['0 B', '1024 B', '1.5 KB', '45.8 MB']);
});
