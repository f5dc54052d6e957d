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
    expect(parseCsvData('1.5V,2\r\n\r\n3,=\r\n', columns)).toEqual({ voltage: [1.5, 3], current: [2] });
    for (const text of ['1,2\n3', '1,x', '1,2,3']) expect(parseCsvData(text, columns)).toBeUndefined();
});
