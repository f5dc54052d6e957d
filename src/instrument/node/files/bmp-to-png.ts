/*
 * Turns a Windows bitmap into a PNG without transparency. The header tells size, depth and where
 * the pixels begin; from depth and compression a function is chosen once that gives the colour at
 * a place, and the loop over the pixels calls it to fill the rows for the encoder. Compressed
 * pictures and other depths are refused with the same error as files that are too short.
 */
import { encodePng } from '../../../base/node/png.ts';

/** A picture is no larger than this, whatever its header says. */
const MAX_PIXELS = 100_000_000;

const RGB = 0;
const BITFIELDS = 3;
/**
 * The picture's header begins after these bytes, and its first field is its own length.
 */
const FILE_HEADER = 14;
/**
 * A header of this length has sizes of 16 bits, no field for compression and colours of three
 * bytes in its table.
 */
const OLD_HEADER = 12;
/**
 * The three masks follow the file header and a picture header of 40 bytes.
 */
const MASKS = 54;

interface Picture {
    file: Buffer;
    /** Where its pixels begin. */
    start: number;
    width: number;
    height: number;
    /** Bits of a pixel. */
    depth: number;
    /** Whether the first row is the upper one; usually it's the lowest. */
    isTopDown: boolean;
}

export function bmpToPng(bytes: Uint8Array): Uint8Array {
    // Shares the memory of `bytes`. The offset is needed because they may be a part of a larger
    // buffer.
    const file = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length);
    const picture = readHeader(file);
    const { start, width, height, depth, isTopDown } = picture;
    // Rows are filled up to a multiple of four bytes: 3 pixels of 24 bits are 72 bits, which take
    // three units of 32, or 12 bytes.
    const rowLength = Math.ceil((width * depth) / 32) * 4;
    // Has to come before the rows are allocated, since their size follows from what the header
    // claims.
    if (start + rowLength * height > file.length || width * height > MAX_PIXELS) throw new Error('image load failed');
    const colorAt = createReader(picture);
    // A row of a PNG begins with a byte for its filter. It stays 0, which means none, and
    // `target++` below steps over it.
    const rows = Buffer.alloc(height * (1 + width * 3));
    for (let y = 0, target = 0; y < height; y++) {
        // The result begins with the upper row, so a picture stored from the bottom is read from
        // its last row backwards.
        const row = start + rowLength * (isTopDown ? y : height - 1 - y);
        target++;
        for (let x = 0; x < width; x++, target += 3) rows.writeUIntBE(colorAt(row, x), target, 3);
    }
    return encodePng(width, height, rows);
}

function readHeader(file: Buffer): Picture {
    const start = file.readUInt32LE(10);
    if (file.readUInt32LE(FILE_HEADER) === OLD_HEADER)
        return { file, start, width: file.readUInt16LE(18), height: file.readUInt16LE(20), depth: file.readUInt16LE(24), isTopDown: false };
    // A negative height says that the upper row comes first: -2 is a picture of two rows, top
    // down.
    const height = file.readInt32LE(22);
    return { file, start, width: file.readInt32LE(18), height: Math.abs(height), depth: file.readUInt16LE(28), isTopDown: height < 0 };
}

/** Gives the colour of a pixel, of the row that begins there, as 0xRRGGBB. */
function createReader({ file, depth }: Picture): (row: number, x: number) => number {
    const headerLength = file.readUInt32LE(FILE_HEADER);
    const compression = headerLength === OLD_HEADER ? RGB : file.readUInt32LE(30);
    // The bytes are blue, green, red. Read with the lowest first they are already in the wanted
    // order: 1, 2, 3 gives 0x030201.
    if (compression === RGB && depth === 24) return (row, x) => file.readUIntLE(row + x * 3, 3);
    if (compression === RGB && [1, 2, 4, 8].includes(depth)) {
        const colorLength = headerLength === OLD_HEADER ? 3 : 4;
        const lastColor = 2 ** depth - 1;
        return (row, x) => {
            const bit = x * depth;
            // The leftmost pixel has the highest bits of its byte. With 4 bits and the byte 0x21,
            // x = 0 shifts by 4 and gives 2, x = 1 shifts by 0 and gives 1.
            const color = (file[row + (bit >> 3)]! >> (8 - depth - (bit & 7))) & lastColor;
            // The table of colours follows the header directly. Where its entries have four bytes,
            // the last one is left out.
            return file.readUIntLE(FILE_HEADER + headerLength + color * colorLength, 3);
        };
    }
    if ((compression === RGB || compression === BITFIELDS) && (depth === 16 || depth === 32)) {
        // The masks that hold when the file brings none: five bits for each colour, or eight.
        const usual = depth === 16 ? [0x7c00, 0x3e0, 0x1f] : [0xff0000, 0xff00, 0xff];
        const [red, green, blue] = usual.map((mask, index) => createScale(compression === RGB ? mask : file.readUInt32LE(MASKS + index * 4)));
        const pixelLength = depth / 8;
        return (row, x) => {
            const pixel = file.readUIntLE(row + x * pixelLength, pixelLength);
            return red!(pixel) * 0x10000 + green!(pixel) * 0x100 + blue!(pixel);
        };
    }
    throw new Error('image load failed');
}

/** The part of a pixel that the mask names, as a number up to 255. */
function createScale(mask: number): (pixel: number) => number {
    // Finds the lowest bit of the mask, by which a division moves the part down: 0x7e0 gives 0x20,
    // and `highest` is 63. `>>> 0` keeps bit 31 from making the number negative. An empty mask
    // gives 1 for both, so its colour is 0 and nothing is divided by zero.
    const lowest = (mask & -mask) >>> 0 || 1;
    const highest = mask / lowest || 1;
    // Stretches the part over the whole range: 0x8410 with the mask 0x7e0 leaves 0x400, which is
    // 32 of 63 and becomes 130.
    return pixel => Math.round((((pixel & mask) >>> 0) / lowest / highest) * 255);
}
