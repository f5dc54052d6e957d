/*
 * Compares the found places as pieces of the text, which also proves the offsets right beside
 * characters of two code units.
 */
import { expect, test } from 'vitest';
import { findText } from './search-text.ts';

test.each([
    ['VOLT? volt', 'volt', ['VOLT', 'volt']],
    ['1.5 V (max)', '.5 V (', ['.5 V (']],
    ['MEAS:VOLT? (@1), MEAS:CURR? (@2)', 'meas%(@_)', ['MEAS:VOLT? (@1)', 'MEAS:CURR? (@2)']],
    ['set to 50', '%to%', ['to']],
    ['50 %', '%', []],
    ['😀 on 😀 off', '_ o', ['😀 o', '😀 o']]
])('in %j, %j finds %j', (text, searched, expected) => {
    expect(findText(text, searched).map(({ start, end }) => text.slice(start, end))).toEqual(expected);
});

// The digits occur everywhere but "x" never does, so a single backtracking pattern would try
// countless combinations.
test('a text of many parts that a long answer doesn\'t hold is given up at once', () => {
    expect(findText('0.5213 '.repeat(100_000), '5%2%1%3%x')).toEqual([]);
});
