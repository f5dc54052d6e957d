/*
 * Checks the sample code from stored bytes to what a chart draws. Small byte arrays, number lists
 * and CSV texts go through `initValuesAccesor`, and the accessor it returns is compared with known
 * numbers or handed on to `SamplePyramid`, `readColumns` and `countDots`. Expected values are
 * worked out by hand or by plain loops over the same numbers. Gaps appear as NaN throughout, which
 * `toEqual` takes as equal to itself.
 */
import { describe, expect, test } from 'vitest';
import { csvFormat } from './csv-format.ts';
import type { IWaveformDlogParams } from './dlog-column.ts';
import { readColumns } from './sample-columns.ts';
import { countDots } from './sample-dots.ts';
import { SamplePyramid } from './sample-pyramid.ts';
import { DataType, WaveformFormat } from './waveform-formats.ts';
import { initValuesAccesor } from './waveform-model.ts';

const text = (content: string) => new TextEncoder().encode(content);
/**
 * Takes the whole buffer, so the array must own it and not be a view of a part.
 */
const bytesOf = (numbers: Float32Array | Float64Array) => new Uint8Array(numbers.buffer);
const open = (format: WaveformFormat, values: Uint8Array | number[], offset = 0, scale = 1) => initValuesAccesor({ format, values, offset, scale });
const numbers = (...values: number[]) => open(WaveformFormat.NUMBER_ARRAY, values);
/**
 * `value` is taken off its object here, so it has to work without `this`.
 */
const all = ({ length, value }: ReturnType<typeof open>) => Array.from({ length }, (_, i) => value(i));

describe('reading samples', () => {
    // In the third case the bytes begin at offset 1 of their buffer, where a `Float64Array` can't
    // be laid over them because 8 doesn't divide the offset. The word 1, 2 is 1 + 2 * 256 = 513,
    // and the odd 9 at the end is dropped.
    test.each([
        ['32-bit floats', WaveformFormat.FLOATS_32BIT, bytesOf(new Float32Array([1.5, -2])), [1.5, -2]],
        ['64-bit floats with bytes left over', WaveformFormat.FLOATS_64BIT, new Uint8Array([...bytesOf(new Float64Array([0.1])), 1, 2]), [0.1]],
        ['bytes that begin anywhere', WaveformFormat.FLOATS_64BIT, new Uint8Array([7, ...bytesOf(new Float64Array([0.1]))]).subarray(1), [0.1]],
        ['words, the low byte first', WaveformFormat.RIGOL_WORD, new Uint8Array([1, 2, 255, 255, 9]), [513, 65_535]],
        ['one line of numbers', WaveformFormat.CSV_STRING, text('1,2,3'), [1, 2, 3]],
        ['one line with its end', WaveformFormat.CSV_STRING, text('1,2,3\r\n'), [1, 2, 3]],
        ['the first number of each line', WaveformFormat.CSV_STRING, text('1,9\n x\n3\n'), [1, NaN, 3]],
        ['numbers with decimal commas', WaveformFormat.CSV_STRING, text('0,05\n1,5\n'), [0.05, 1.5]],
        ['the first of two columns', WaveformFormat.CSV_STRING, text('0,5;7\n1;8'), [0.5, 1]],
        ['no text', WaveformFormat.CSV_STRING, text(''), []],
        ['an unknown format', WaveformFormat.UNKNOWN, text('12'), []]
    ])('%s', (_, format, bytes, expected) => {
        const samples = open(format, bytes);
        expect(all(samples)).toEqual(expected);
        // Reading in bulk must give the same as asking for one sample after the other.
        const read = new Float64Array(samples.length);
        samples.read(read, 0);
        expect([...read]).toEqual(expected);
    });

    test('values have offset and scale, and the numbers of oscilloscopes can be had without them', () => {
        // The second sample is -5 + 200 * 0.1 = 15, while `waveformData` gives the byte 200.
        const samples = open(WaveformFormat.RIGOL_BYTE, new Uint8Array([0, 200]), -5, 0.1);
        expect([samples.value(1), samples.waveformData(1)]).toEqual([15, 200]);
    });

    const column: IWaveformDlogParams = {
        dataType: DataType.DATA_TYPE_INT24_BE,
        dataOffset: 1,
        numBytesPerRow: 4,
        columnDataIndex: 1,
        bitMask: 0,
        dataContainsSampleValidityBit: true,
        transformOffset: 0,
        transformScale: 1,
        logOffset: 0
    };
    // The leading 9 fills the place before `dataOffset`. Each row is a byte with the validity bit,
    // then the number with its high byte first: -2 becomes 128, 255, 255, 254. A row without a
    // sample has that bit clear.
    const rows = (...values: (number | undefined)[]) =>
        new Uint8Array([9, ...values.flatMap(value => (value === undefined ? [0, 0, 0, 0] : [128, (value >> 16) & 255, (value >> 8) & 255, value & 255]))]);

    test.each([
        ['gives what is there', false, [NaN, 5, NaN, NaN, -2], [NaN, 5, NaN, NaN, -2]],
        ['can fill gaps with the nearest sample', true, [NaN, 5, NaN, NaN, -2], [5, 5, 5, -2, -2]],
        ['has nothing to fill them with', true, [NaN, NaN], [NaN, NaN]]
    ])('a column of a data log %s', (_, interpolate, stored, expected) => {
        // NaN has to become undefined first: the bit operations would turn it into 0, in a row
        // marked as valid.
        const values = rows(...stored.map(value => (Number.isNaN(value) ? undefined : value)));
        const samples = initValuesAccesor({ format: WaveformFormat.QEL_DLOG, values, offset: 0, scale: 1, dlog: column, length: stored.length }, interpolate);
        expect(all(samples)).toEqual(expected);
    });

    test('a data log that claims more rows than it has ends with no numbers', () => {
        const samples = initValuesAccesor({ format: WaveformFormat.QEL_DLOG, values: rows(1), offset: 0, scale: 1, dlog: column, length: 3 });
        expect(all(samples)).toEqual([1, NaN, NaN]);
    });
});

describe('a pyramid of samples', () => {
    // Not a multiple of 64: the last entry holds 49 samples, an odd number, and there are four
    // levels above the samples.
    const LENGTH = 70_001;
    const values = Float64Array.from({ length: LENGTH }, (_, i) => Math.sin(i * 12.9898) * 100);
    const samples = initValuesAccesor({ format: WaveformFormat.NUMBER_ARRAY, values, offset: 0, scale: 1 });
    const pyramid = SamplePyramid.build(samples);

    // From 63 to 65 no entry is filled, so samples are read singly; 1024 to 2048 is exactly one
    // entry of the second level; 17 to 65_537 needs single samples at both ends and entries of
    // several levels between.
    test.each([
        [0, LENGTH],
        [0, 1],
        [63, 65],
        [1, 1023],
        [1024, 2048],
        [17, 65_537],
        [65_536, LENGTH]
    ])('finds what stands from %i to %i', (from, to) => {
        const range = values.subarray(from, to);
        const { min, max, sum } = pyramid.summarize(from, to);
        expect([min, max]).toEqual([range.reduce((a, b) => Math.min(a, b)), range.reduce((a, b) => Math.max(a, b))]);
        // The pyramid adds in another order than the loop, so rounding may differ in the last
        // digits.
        expect(sum).toBeCloseTo(range.reduce((a, b) => a + b), 5);
    });

    // With a negative scale the largest byte is the smallest sample, so the two must change
    // places.
    test.each([0.5, -2])('finds the same in single bytes, scaled by %d', scale => {
        const bytes = Uint8Array.from(values, value => value + 128);
        const whole = Float64Array.from(bytes, byte => 3 + byte * scale);
        const [own, other] = [open(WaveformFormat.RIGOL_BYTE, bytes, 3, scale), open(WaveformFormat.NUMBER_ARRAY, whole as never)].map(given => SamplePyramid.build(given));
        expect(own!.fields).toEqual(other!.fields);
    });

    test('gives columns with each sample in at least one, and averages by how much of a sample a column holds', () => {
        const few = numbers(0, 10, 4, NaN);
        const columns = readColumns(few, SamplePyramid.build(few), { first: 0, width: 1.5, count: 4 });
        // The first column holds sample 0 and half of sample 1: (0 + 5) / 1.5 = 10 / 3. The third
        // has only the NaN, and the fourth begins at 4.5, beyond the end.
        expect([...columns]).toEqual([0, 10, 10 / 3, 4, 10, (5 + 4) / 1.5, NaN, NaN, NaN, NaN, NaN, NaN]);
    });
});

test('dots are two pixels wide and high, and count on each pixel', () => {
    // The samples fall on x = 0, 1 and 1, as 0.5 is rounded up, and on y = 3 - 1 = 2. Each dot
    // also covers the pixel to the left and the row above, so the left pixels count 1 + 2.
    const dots = countDots(numbers(1, 1, 1), { from: 0, samplesPerPixel: 2, width: 3, height: 3, lowest: 0, pixelsPerValue: 1 });
    expect([...dots]).toEqual([0, 0, 0, 1 + 2, 2, 0, 1 + 2, 2, 0]);
});

test.each([
    ['en-US', ',', 1.5e-12, '0.0000000000015'],
    ['de-DE', ';', -0.1, '-0,1'],
    ['sv-SE', ';', -2.5e22, '-25000000000000000000000'],
    ['en-US', ',', NaN, 'NaN']
])('numbers in CSV files of %s', (locale, separator, value, written) => {
    const format = csvFormat(locale);
    expect([format.separator, format.write(value)]).toEqual([separator, written]);
    // `parseFloat` knows only the decimal point. `toBe` compares with `Object.is`, so the NaN case
    // passes too.
    expect(parseFloat(format.write(value).replace(',', '.'))).toBe(value);
});
