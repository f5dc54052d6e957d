/*
 * Checks the decoding of data logs from raw bytes to sample values, with files that are put
 * together byte by byte. Small helpers encode numbers and fields, version2 wraps them in a header,
 * and valuesOf reads a column back through decodeDlog and columnPlace. The cases cover the layout
 * of rows, both versions, the logarithmic scale and damaged or foreign input.
 */
import { describe, expect, test } from 'vitest';
import { initValuesAccesor } from '../../../charts/common/samples/waveform-model.ts';
import { DataType } from '../../../charts/common/samples/waveform-formats.ts';
import { decodeDlog, ScaleType } from './decode-dlog.ts';
import { columnPlace } from './dlog-columns.ts';
import { layOutRow } from './dlog-rows.ts';

const { DATA_TYPE_BIT: BIT, DATA_TYPE_FLOAT: FLOAT, DATA_TYPE_INT24_BE: INT24 } = DataType;

const text = (content: string) => [...new TextEncoder().encode(content)];
const numbers = (size: number, write: (view: DataView) => void) => {
    const view = new DataView(new ArrayBuffer(size));
    write(view);
    return [...new Uint8Array(view.buffer)];
};
/**
 * The header's numbers and the floats are little-endian, unlike the 24-bit integers in the rows.
 */
const uint16 = (value: number) => numbers(2, view => view.setUint16(0, value, true));
const uint32 = (value: number) => numbers(4, view => view.setUint32(0, value, true));
const float = (value: number) => numbers(4, view => view.setFloat32(0, value, true));
const double = (value: number) => numbers(8, view => view.setFloat64(0, value, true));
/**
 * The stated length includes its own two bytes and the id, hence the 3.
 */
const field = (id: number, ...content: number[]) => [...uint16(content.length + 3), id, ...content];

/**
 * Name, version, two spare bytes and the data offset make 16 bytes, so the rows begin at 16 plus
 * the length of the fields.
 */
function version2(fields: number[][], rows: number[]): Uint8Array {
    const header = fields.flat();
    return new Uint8Array([...text('QEL-DLOG'), ...uint16(2), 0, 0, ...uint32(16 + header.length), ...header, ...rows]);
}

/**
 * The whole file serves as the values, since the column's place counts from the first byte of the
 * file.
 */
const valuesOf = (bytes: Uint8Array, column: number) => {
    const dlog = decodeDlog(bytes)!;
    const { length, value } = initValuesAccesor({ ...columnPlace(dlog, column), values: bytes });
    return Array.from({ length }, (_, row) => value(row));
};

// In the first case the top bit of byte 0 is kept for validity, so the two bits get 64 and 32. The
// float then starts at byte 1 and the integer at 5, which makes 8 bytes. In the third, seven bits
// fill up byte 0 and the eighth opens byte 1 with 128. Floats alone need no such bit and start at
// 0.
test.each([
    [[BIT, BIT, FLOAT, INT24], [0, 0, 1, 5], [64, 32, 0, 0], 8],
    [[FLOAT, BIT, BIT, INT24], [1, 5, 5, 6], [0, 128, 64, 0], 9],
    [Array(8).fill(BIT), [0, 0, 0, 0, 0, 0, 0, 1], [64, 32, 16, 8, 4, 2, 1, 128], 2],
    [[FLOAT, FLOAT], [0, 4], [0, 0], 8]
])('a row with the columns %j', (types, columnDataIndexes, columnBitMask, numBytesPerRow) => {
    expect(layOutRow(types, false)).toEqual({ columnDataIndexes, columnBitMask, numBytesPerRow });
});

describe('a data log', () => {
    test('of the first version has voltage, current and power of each channel', () => {
        // Each channel has four bits in the mask: 0b0011 chooses voltage and current of the first,
        // 0b0001 the voltage of the second.
        const header = [...text('QEL-DLOG'), ...uint16(1), ...uint16(1), ...uint32(0b0001_0011), ...float(0.1), ...uint32(0), ...uint32(60)];
        // The 9 before each row's floats fills the byte of the jitter column, so a row has 1 + 3 *
        // 4 = 13 bytes.
        const bytes = new Uint8Array([...header, 9, ...float(5), ...float(0.5), ...float(-1), 9, ...float(6), ...float(0.25), ...float(2)]);
        const dlog = decodeDlog(bytes)!;
        expect(dlog.yAxes.map(({ dlogUnit, channelIndex }) => [dlogUnit, channelIndex])).toEqual([[1, 0], [3, 0], [1, 1]]);
        expect(dlog).toMatchObject({ numBytesPerRow: 13, length: 2, startTime: 60_000, xAxis: { step: 0.1 } });
        expect([valuesOf(bytes, 0), valuesOf(bytes, 2)]).toEqual([[5, 6], [-1, 2]]);
    });

    // The label is given for column 0 before any column exists, so both inherit it. Column 1 is
    // never given a type and stays a float. Id 99 is unknown and must be skipped.
    const fields = [
        field(1, ...text('Größe')),
        field(4, 1),
        field(5, ...uint32(3)),
        field(6, ...uint32(2)),
        field(11, ...float(0.25)),
        field(34, 0, ...text('Channel')),
        field(31, 2, INT24),
        field(37, 2, ...double(10)),
        field(38, 2, ...double(0.5)),
        field(35, 1, 0),
        field(99, 1, 2, 3)
    ];
    // Rows of 8 bytes: validity, a float and a 24-bit integer. 0xfffffe is -2, which the transform
    // turns into 10 - 2 * 0.5 = 9; 256 becomes 138. The second row lacks the bit 128 and reads as
    // NaN.
    const rows = [128, ...float(1), 0xff, 0xff, 0xfe, 0, ...float(2), 0, 0, 1, 128, ...float(3), 0, 1, 0];
    // Pairs of a row and the place where its text starts, then one more pair whose 8 ends the last
    // text. With the step 0.25, rows 1 and 2 stand at 0.25 and 0.5.
    const bookmarks = [...uint32(1), ...uint32(0), ...uint32(2), ...uint32(5), ...uint32(0), ...uint32(8), ...text('StartEnd')];

    test('of the second version has columns with transforms of their own, invalid rows and bookmarks', () => {
        const bytes = version2(fields, [...rows, ...bookmarks]);
        const dlog = decodeDlog(bytes)!;
        expect(dlog).toMatchObject({ comment: 'Größe', length: 3, bookmarks: [{ value: 0.25, text: 'Start' }, { value: 0.5, text: 'End' }] });
        expect(dlog.yAxes.map(({ label, channelIndex }) => [label, channelIndex])).toEqual([['Channel', -1], ['Channel', -1]]);
        expect([valuesOf(bytes, 0), valuesOf(bytes, 1)]).toEqual([[1, NaN, 3], [9, NaN, 138]]);
    });

    test('may have a logarithmic scale', () => {
        // No field states the number of rows, so it has to come from the bytes that are there.
        const bytes = version2([field(32, 1, ...float(-1)), field(33, 1, ...float(98)), field(36, 1, 1)], [...float(-1), ...float(98)]);
        expect(decodeDlog(bytes)!.yAxisScaleType).toBe(ScaleType.LOGARITHMIC);
        // The minimum -1 makes the offset 2, and the logarithms of -1 + 2 and 98 + 2 are 0 and 2.
        expect(valuesOf(bytes, 0)).toEqual([0, 2]);
    });

    // Without its last byte, the first file has 23 of 24 bytes of rows, enough for two whole ones.
    // The last is cut at byte 40, just behind the head of its fourth field.
    test.each([
        ['that was cut off has the rows that are there', version2(fields, rows.slice(0, -1)), 2],
        ['that claims too many rows', version2([field(5, ...uint32(0xffff_ffff)), field(6, ...uint32(0xffff_ffff)), field(30, 1, 1)], float(1)), 1],
        ['without columns has no rows', version2([field(5, ...uint32(7))], []), 0],
        ['whose header ends in a field', version2(fields, []).subarray(0, 40), 0]
    ])('%s', (_, bytes, length) => expect(decodeDlog(bytes)).toMatchObject({ length, bookmarks: [] }));

    test.each([[NaN], [0], [-1], [Infinity]])('has a step and ranges that can be drawn, whatever it says: %d', step => {
        const { xAxis, yAxes } = decodeDlog(version2([field(11, ...float(step)), field(12, ...float(NaN)), field(30, 1, 1), field(33, 1, ...float(Infinity))], float(1)))!;
        // One unusable limit discards the whole range: X goes back to 0 to 1, and Y has none.
        expect([xAxis.step, xAxis.range, yAxes[0]!.range]).toEqual([1, { min: 0, max: 1 }, undefined]);
    });

    // A version that isn't known, a name that is too short, and no bytes at all.
    test.each([['QEL-DLOG\x03\0'], ['QEL-DLO'], ['']])('is not %j', content => expect(decodeDlog(new Uint8Array(text(content)))).toBeUndefined());
});
