/*
 * Checks that `makeCsvData` and `parseCsvData` undo each other apart from rounding, and which
 * foreign spellings the reader accepts. Both get the same two columns, whose order decides which
 * field belongs to which id.
 */
import { expect, test } from 'vitest';
import { makeCsvData, parseCsvData } from './csv.ts';

const columns = [
    { id: 'voltage', digits: 3 },
    { id: 'current', digits: 2 }
];

test('columns of different length are written and read back', () => {
    const text = makeCsvData({ voltage: [1.23456, 2], current: [5] }, columns);
    expect(text).toBe('1.23,5\n2,=');
    expect(parseCsvData(text, columns)).toEqual({ voltage: [1.23, 2], current: [5] });
    expect(makeCsvData({}, columns)).toBe('');
});

test('other line ends, empty lines and units are accepted; anything else that does not fit gives nothing', () => {
    expect(parseCsvData('1.5V,200 mA\r\n\r\n3,=\r\n', columns)).toEqual({ voltage: [1.5, 3], current: [0.2] });
    // One unfit field or line rejects the whole text. "1,2\r3,4" fails because a lone "\r" ends no
    // line, which leaves three fields for two columns.
    for (const text of ['1,2\n3', '1,x', '1,2,3', '1,500mm', '1.000,5;2', '1 5,2', '1,2\r3,4']) expect(parseCsvData(text, columns)).toBeUndefined();
});

test.each(['5,5;0,5\n1;2,25', '5.5;0.5\n1;2.25', '5,5\t0,5\r\n1\t2,25', '5.5,.5\n1,2.25'])('spreadsheets write the same numbers as %j', text => {
    expect(parseCsvData(text, columns)).toEqual({ voltage: [5.5, 1], current: [0.5, 2.25] });
});
