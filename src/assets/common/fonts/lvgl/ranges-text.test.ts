/*
 * Pins down how texts of character ranges are read, joined and validated. A table drives
 * getEncodings, with undefined as the expected result for texts that must be refused; the other
 * tests cover removeDuplicates and the two dialog validators.
 */
import { expect, test } from 'vitest';
import type { EncodingRange } from '../encodings.ts';
import { getEncodings, removeDuplicates, requiredRangesOrSymbols, validateRanges } from './ranges-text.ts';

// In '1=>2=>3' the second arrow makes the mapping drop out, so 1 alone is left.
test.each<[string, EncodingRange[] | undefined]>([
    ['32-127', [{ from: 32, to: 127 }]],
    ['0x20-0x7E', [{ from: 32, to: 126 }]],
    ['65=>97', [{ from: 65, to: 65, mapped_from: 97 }]],
    ['32 - 127 , 160', [{ from: 32, to: 127 }, { from: 160, to: 160 }]],
    ['1=>2=>3', [{ from: 1, to: 1 }]],
    [' ', []],
    ...['127-32', '1-2-3', 'abc', '32-127,', '5=>-1', '0x-5', '-5'].map((text): [string, undefined] => [text, undefined])
])('the ranges "%s"', (text, ranges) => {
    expect(getEncodings(text)).toEqual(ranges);
});

test('ranges that overlap become one, and characters that they hold are no symbols', () => {
    // Out of order: once sorted, 100 lies within 32-127 and extends it to 200, whereas 201 only
    // touches 200 and stays apart.
    const ranges = [[100, 200], [32, 127], [201, 210]].map(([from, to]) => ({ from: from!, to: to! }));
    expect(removeDuplicates(ranges, 'ABéé€😀')).toEqual({ encodings: [{ from: 32, to: 200 }, { from: 201, to: 210 }], symbols: 'é€😀' });
});

test('dialogs ask for ranges or symbols', () => {
    expect([{}, { ranges: '' }, { ranges: 'x' }].map(values => validateRanges(values, 'ranges'))).toEqual(['Please fill out this field.', null, 'Invalid range']);
    expect([{ ranges: '', symbols: '' }, { symbols: 'a' }].map(requiredRangesOrSymbols)).toEqual(['Either ranges or symbols are required', null]);
});
