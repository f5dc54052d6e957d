/*
 * Splits a font's bytes into named tables and makes a Font from them that looks up a character's
 * glyph id, then its picture or kerning. The character map is built at once, but pictures are
 * decoded on demand and then kept. The tables are views and not copies, so the bytes must stay
 * unchanged as long as the font is in use. Offsets count from the start of a table, including the
 * 8 bytes of its size and name.
 */
import type { Font, Glyph } from './font.ts';

/**
 * Reads a font in LVGL's binary format: the tables `head`, `cmap`, `loca`, `glyf` and, with kerning, `kern`. Glyphs are
 * unpacked when they are first drawn.
 */
export function readBinaryFont(bytes: Uint8Array, fallback?: Font): Font {
    const tables = findTables(bytes);
    const head = tables.get('head');
    const glyphTable = tables.get('glyf');
    const locations = tables.get('loca');
    const characters = tables.get('cmap');
    if (!head || !glyphTable || !locations || !characters) throw new Error('This is not a font in the binary format of LVGL.');

    const format = readFormat(head);
    const ids = readCharacters(characters);
    const kerning = readKerning(tables.get('kern'), format);
    const glyphs = new Map<number, Glyph | undefined>();
    const count = locations.getUint32(8, true);
    const locate = (id: number) => (format.hasLongLocations ? locations.getUint32(12 + id * 4, true) : locations.getUint16(12 + id * 2, true));

    // With 11 at byte 16 and -3 at byte 18, the line is 14 high and its base line lies 3 above the
    // bottom.
    return {
        lineHeight: head.getInt16(16, true) - head.getInt16(18, true),
        baseLine: -head.getInt16(18, true),
        underlinePosition: head.getInt16(44, true),
        underlineThickness: head.getInt16(46, true),
        ...(fallback ? { fallback } : {}),
        glyph(code) {
            const id = ids.get(code);
            // An undefined glyph lets findGlyph go on to the fallback font.
            if (id === undefined || id >= count) return undefined;
            // Asks with has, since a glyph that can't be read is remembered as undefined and
            // shouldn't be decoded again.
            if (!glyphs.has(id)) glyphs.set(id, readGlyph(glyphTable, locate(id), format));
            return glyphs.get(id);
        },
        kerning(code, next) {
            const left = ids.get(code);
            const right = ids.get(next);
            // A scale of 16 leaves the stored value as it is. The shift rounds down: -5 with a
            // scale of 24 gives -8.
            return left === undefined || right === undefined ? 0 : (kerning(left, right) * format.kerningScale) >> 4;
        }
    };
}

function findTables(bytes: Uint8Array): Map<string, DataView> {
    const tables = new Map<string, DataView>();
    // The bytes may be a part of a larger buffer, as those from BuiltInFonts are, hence the
    // offset.
    const all = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
    for (let at = 0; at + 8 <= bytes.length;) {
        const size = all.getUint32(at, true);
        // A size below 8 can't even hold the table's own header, and a size of 0 would keep the
        // loop in place forever.
        if (size < 8 || at + size > bytes.length) break;
        tables.set(String.fromCharCode(...bytes.subarray(at + 4, at + 8)), new DataView(bytes.buffer, bytes.byteOffset + at, size));
        at += size;
    }
    return tables;
}

type Format = ReturnType<typeof readFormat>;

/**
 * The advance unit brings advances to sixteenths of a pixel: with 0 at byte 36 they count whole
 * pixels, so 9 becomes 144.
 */
const readFormat = (head: DataView) => ({
    defaultAdvance: head.getUint16(30, true),
    kerningScale: head.getUint16(32, true),
    hasLongLocations: head.getUint8(34) !== 0,
    hasLongIds: head.getUint8(35) !== 0,
    advanceUnit: head.getUint8(36) === 0 ? 16 : 1,
    bitsPerPixel: head.getUint8(37),
    positionBits: head.getUint8(38),
    sizeBits: head.getUint8(39),
    advanceBits: head.getUint8(40),
    compression: head.getUint8(41)
});

const MOST_CHARACTERS = 0x110000;

const CharacterFormat = { full: 0, sparse: 1, fullTiny: 2, sparseTiny: 3 } as const;

function readCharacters(table: DataView): Map<number, number> {
    const ids = new Map<number, number>();
    const count = table.getUint32(8, true);
    let named = 0;
    for (let i = 0; i < count; i++) {
        const header = 12 + i * 16;
        const data = table.getUint32(header, true);
        const first = table.getUint32(header + 4, true);
        const firstId = table.getUint16(header + 10, true);
        const entries = table.getUint16(header + 12, true);
        const format = table.getUint8(header + 14);
        // Checked before the entries are read, because a header of 16 bytes can name thousands of
        // characters without any data behind it.
        if ((named += entries) > MOST_CHARACTERS) throw new Error('This font names more characters than there are.');
        for (let entry = 0; entry < entries; entry++) {
            if (format === CharacterFormat.fullTiny) ids.set(first + entry, firstId + entry);
            else if (format === CharacterFormat.full) {
                const delta = table.getUint8(data + entry);
                // A delta of 0 marks a gap, except at the first entry. With first 32, firstId 1
                // and the deltas 0, 0, 1, code 32 gets id 1, 33 gets none and 34 gets id 2.
                if (delta > 0 || entry === 0) ids.set(first + entry, firstId + delta);
            } else {
                const code = first + table.getUint16(data + entry * 2, true);
                // The sparse format keeps its id deltas in a second list behind all the codes: for
                // 3 entries the codes are at 0, 2 and 4, the deltas at 6, 8 and 10. Otherwise the
                // ids simply count up.
                const delta = format === CharacterFormat.sparse ? table.getUint16(data + (entries + entry) * 2, true) : entry;
                ids.set(code, firstId + delta);
            }
        }
    }
    return ids;
}

/** Answers the kerning of two glyph ids, in the font's own scale. */
function readKerning(table: DataView | undefined, format: Format): (left: number, right: number) => number {
    if (!table) return () => 0;
    if (table.getUint8(8) === 0) {
        const pairs = new Map<number, number>();
        const count = table.getUint32(12, true);
        const size = format.hasLongIds ? 4 : 2;
        const id = (at: number) => (format.hasLongIds ? table.getUint16(at, true) : table.getUint8(at));
        // All pairs come first, then all values: 3 pairs of short ids take bytes 16 to 21, and
        // their values begin at 22.
        for (let i = 0; i < count; i++) pairs.set((id(16 + i * size) << 16) | id(16 + i * size + size / 2), table.getInt8(16 + count * size + i));
        return (left, right) => pairs.get((left << 16) | right) ?? 0;
    }
    const entries = table.getUint16(12, true);
    const rightClasses = table.getUint8(15);
    return (left, right) => {
        if (left >= entries || right >= entries) return 0;
        const leftClass = table.getUint8(16 + left);
        const rightClass = table.getUint8(16 + entries + right);
        // Class 0 means no kerning, so the rows and columns of the value table count from class 1.
        // With 100 entries and 5 right classes, left class 2 and right class 3 lead to byte 16 +
        // 200 + 5 + 2 = 223.
        return leftClass && rightClass ? table.getInt8(16 + entries * 2 + (leftClass - 1) * rightClasses + rightClass - 1) : 0;
    };
}

/** No character is larger. A damaged file, or one that a stranger keeps beside his project, may say anything. */
const MOST_PIXELS = 1 << 20;

/**
 * The fields are packed without gaps and the picture follows directly, so the order of these reads
 * must stay.
 */
function readGlyph(table: DataView, offset: number, format: Format): Glyph | undefined {
    const bits = new Bits(table, offset);
    const advance = format.advanceBits === 0 ? format.defaultAdvance : bits.read(format.advanceBits);
    const x = bits.readSigned(format.positionBits);
    const y = bits.readSigned(format.positionBits);
    const width = bits.read(format.sizeBits);
    const height = bits.read(format.sizeBits);
    // Has to come before the picture is unpacked, which reserves a byte for each pixel.
    if (width * height > MOST_PIXELS) return undefined;
    const values = format.compression === 0 ? readPlain(bits, width * height, format.bitsPerPixel) : readRepeated(bits, width * height, format.bitsPerPixel);
    // The lines of a filtered picture hold what differs from the line above.
    if (format.compression === 1) for (let i = width; i < values.length; i++) values[i]! ^= values[i - width]!;
    // Stretches the values to 0 to 255: with 4 bits the scale is 17, so 8 becomes 136 and 15
    // becomes 255.
    const scale = 255 / ((1 << format.bitsPerPixel) - 1);
    return { advance: advance * format.advanceUnit, x, y, width, height, coverage: values.map(value => value * scale) };
}

const readPlain = (bits: Bits, count: number, size: number) => Uint8Array.from({ length: count }, () => bits.read(size));

/** After two equal values single bits say whether the value goes on; eleven of them announce a counter. */
function readRepeated(bits: Bits, count: number, size: number): Uint8Array {
    const MOST_BITS = 11;
    const COUNTER_BITS = 6;
    const values = new Uint8Array(count);
    let at = 0;
    // No value that is read can be -1, so the first one never counts as a repetition.
    let before = -1;
    while (at < count) {
        const value = bits.read(size);
        values[at++] = value;
        if (value !== before) {
            before = value;
            continue;
        }
        let repeats = 0;
        while (repeats < MOST_BITS && bits.read(1) === 1) repeats++;
        // The counter follows the eleventh set bit directly, without a closing zero bit. A counter
        // of 4 makes 11 + 4 - 1 = 14 repetitions.
        if (repeats === MOST_BITS) repeats += bits.read(COUNTER_BITS) - 1;
        values.fill(value, at, Math.min(count, at + repeats));
        at += repeats;
        // A run is over here: the next value starts afresh, even if it is the same.
        before = -1;
    }
    return values;
}

/**
 * A reading position that counts single bits, the highest bit of each byte first.
 */
class Bits {
    private at: number;

    constructor(
        private readonly data: DataView,
        offset: number
    ) {
        this.at = offset * 8;
    }

    read(count: number): number {
        let value = 0;
        for (let i = 0; i < count; i++, this.at++) {
            const byte = this.at >> 3;
            // Beyond the end of the table zero bits are read, so a picture that is cut short is
            // filled up with zeros.
            value = value * 2 + (byte < this.data.byteLength ? (this.data.getUint8(byte) >> (7 - (this.at & 7))) & 1 : 0);
        }
        return value;
    }

    /**
     * Two's complement in any number of bits: with 4 bits, 7 stays 7 and 13 becomes -3.
     */
    readSigned(count: number): number {
        const value = this.read(count);
        return count > 0 && value >= 2 ** (count - 1) ? value - 2 ** count : value;
    }
}
