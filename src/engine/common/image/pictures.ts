import { EMPTY_GLYPH } from '../../../build/common/image/format.ts';
import { unpackPixels } from '../../../assets/common/bitmaps/bitmap-pixels.ts';
import type { DrawnBitmap, DrawnFont, DrawnGlyph } from '../../../pages/common/device-drawing/drawn.ts';
import type { RecordReader } from './record-reader.ts';

const GLYPH_HEADER = 8;
const DEPTHS = [8, 4, 2, 1];

const sizeOfPixels = (glyph: RecordReader, bpp: number): number => ((glyph.uint8(1) * bpp + 7) >> 3) * glyph.uint8(2);

/**
 * The pixels of a font have one depth, which no field tells: it is the one with which each character ends where the next one begins.
 * Where that leaves a choice it is 8, which the fonts of such projects are made with.
 */
function findDepth(glyphs: readonly RecordReader[]): number {
    const sizeOf = (glyph: RecordReader, bpp: number) => (glyph.int8(0) === EMPTY_GLYPH ? 4 : GLYPH_HEADER + ((sizeOfPixels(glyph, bpp) + 3) & ~3));
    return DEPTHS.find(bpp => glyphs.every((glyph, index) => index === glyphs.length - 1 || glyph.start + sizeOf(glyph, bpp) === glyphs[index + 1]!.start)) ?? 8;
}

export function readFont(font: RecordReader): DrawnFont {
    const ascent = font.uint8(0);
    const runs = font.list(12).map(run => ({ encoding: run.uint32(0), position: run.uint32(4), length: run.uint32(8) }));
    const glyphs = font.list(20);
    const bpp = findDepth(glyphs);
    const known = new Map<number, DrawnGlyph | undefined>();
    const read = (encoding: number) => {
        // Of several characters with one code the last one counts.
        const run = runs.findLast(({ encoding: first, length }) => first <= encoding && encoding < first + length);
        return run && readGlyph(glyphs[run.position + encoding - run.encoding]!, bpp);
    };
    return {
        ascent,
        height: ascent + font.uint8(1),
        bpp,
        getGlyph(encoding) {
            if (!known.has(encoding)) known.set(encoding, read(encoding));
            return known.get(encoding);
        }
    };
}

function readGlyph(glyph: RecordReader, bpp: number): DrawnGlyph | undefined {
    const dx = glyph.int8(0);
    if (dx === EMPTY_GLYPH) return undefined;
    const pixels = glyph.bytes(GLYPH_HEADER, sizeOfPixels(glyph, bpp));
    return { dx, width: glyph.uint8(1), height: glyph.uint8(2), x: glyph.int8(3), y: glyph.int8(4), pixels };
}

/** The pixels come as red, green and blue in this order, as they are built for a run. */
export function readBitmap(bitmap: RecordReader): DrawnBitmap {
    const [width, height, bpp] = [bitmap.int16(0), bitmap.int16(2), bitmap.int16(4)];
    const bytesPerPixel = bpp === 32 ? 4 : bpp === 24 ? 3 : 2;
    return unpackPixels({ width, height, bpp, pixels: bitmap.bytes(12, width * height * bytesPerPixel) });
}
