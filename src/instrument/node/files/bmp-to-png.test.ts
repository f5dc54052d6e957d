/*
 * Makes bitmap files byte by byte, converts them and compares the pixels unpacked from the
 * resulting PNG. The pictures are all 3 by 2 pixels, so that a mistake in the order of rows, the
 * padding or the order of colours changes the result. The second table holds files that must be
 * refused.
 */
import { inflateSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { bmpToPng } from './bmp-to-png.ts';

/**
 * Writes numbers with the lowest byte first: [54, 4] gives 54, 0, 0, 0. Shifts count modulo 32, so
 * a length above 4 suits zeros alone, as in the gaps of the headers.
 */
const little = (...numbers: [value: number, length: number][]) => numbers.flatMap(([value, length]) => Array.from({ length }, (_, i) => (value >> (8 * i)) & 255));

/** A file of 3 by 2 pixels. */
const bmp = (depth: number, rows: number[], { height = 2, compression = 0, extra = [] as number[] } = {}) => {
    // The pixels follow 14 bytes of file header, 40 of picture header and whatever is in `extra`,
    // a table of colours or the masks.
    const start = 54 + extra.length;
    return new Uint8Array([
        ...[0x42, 0x4d, ...little([0, 8], [start, 4])],
        ...little([40, 4], [3, 4], [height, 4], [1, 2], [depth, 2], [compression, 4], [0, 20]),
        ...extra,
        ...rows
    ]);
};
/**
 * Three colours of four bytes, blue first: 30, 20, 10, 0 is 0a141e in the results.
 */
const PALETTE = [0, 0, 0, 0, 30, 20, 10, 0, 60, 50, 40, 0];

/** The rows as hexadecimal colours. */
function colorsOf(png: Uint8Array): string[] {
    // In a PNG the width is at byte 16 and the height at 20. The length of a chunk stands in the
    // four bytes before its name. Unpacked, a row is one filter byte and nine bytes of colour, 20
    // hexadecimal digits, of which the first two are skipped.
    const data = Buffer.from(png);
    const place = data.indexOf('IDAT');
    expect([data.readUInt32BE(16), data.readUInt32BE(20)]).toEqual([3, 2]);
    const pixels = inflateSync(data.subarray(place + 4, place + 4 + data.readUInt32BE(place - 4))).toString('hex');
    return [pixels.slice(2, 20), pixels.slice(22)];
}

// Unless the height is negative, the first row in the file comes out second. A row is filled up to
// four bytes: 9 bytes of 24-bit pixels take 12. With 16 bits, 0x8410 has 16 of 31 in red and blue
// and 32 of 63 in green, hence 848284.
test.each([
    ['24 bits', bmp(24, [1, 2, 3, 4, 5, 6, 7, 8, 9, 0, 0, 0, 11, 12, 13, 14, 15, 16, 17, 18, 19, 0, 0, 0]), ['0d0c0b100f0e131211', '030201060504090807']],
    ['the upper row first', bmp(24, [1, 2, 3, 4, 5, 6, 7, 8, 9, 0, 0, 0, 11, 12, 13, 14, 15, 16, 17, 18, 19, 0, 0, 0], { height: -2 }), ['030201060504090807', '0d0c0b100f0e131211']],
    ['a table of colours', bmp(8, [0, 1, 2, 0, 2, 1, 0, 0], { extra: PALETTE }), ['28323c0a141e000000', '0000000a141e28323c']],
    ['two pixels in a byte', bmp(4, [0x01, 0x20, 0, 0, 0x21, 0x00, 0, 0], { extra: PALETTE }), ['28323c0a141e000000', '0000000a141e28323c']],
    ['eight pixels in a byte', bmp(1, [0x40, 0, 0, 0, 0xa0, 0, 0, 0], { extra: PALETTE }), ['0a141e0000000a141e', '0000000a141e000000']],
    [
        '16 bits, 6 of them green',
        bmp(16, [...little([0xf800, 2], [0x07e0, 2], [0x001f, 2], [0, 2], [0xffff, 2], [0, 2], [0x8410, 2], [0, 2])], { compression: 3, extra: little([0xf800, 4], [0x7e0, 4], [0x1f, 4]) }),
        ['ffffff000000848284', 'ff000000ff000000ff']
    ],
    ['32 bits', bmp(32, little([0x010203, 4], [0x040506, 4], [0x070809, 4], [0, 4], [0xffffff, 4], [0, 4])), ['000000ffffff000000', '010203040506070809']]
])('converts a picture with %s', (_, file, rows) => {
    expect(colorsOf(bmpToPng(file))).toEqual(rows);
});

// The first has 3 bytes where two rows need 24. The second is long enough, and is refused for its
// compression. The third must fail by its size before memory is reserved for it.
test.each([
    ['is cut off', bmp(24, [1, 2, 3])],
    ['is compressed', bmp(8, [0, 0, 0, 0, 0, 0, 0, 0], { compression: 1 })],
    ['claims to be huge', bmp(24, [], { height: 2 ** 31 - 1 })]
])('refuses a picture that %s', (_, file) => {
    expect(() => bmpToPng(file)).toThrow('image load failed');
});
