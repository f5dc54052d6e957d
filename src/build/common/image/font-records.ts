/*
 * Writes the fonts of an image: the measures of each font, its runs of codes, then its characters.
 * writeFont sorts the characters by code, findRuns groups the sorted list, and writeGlyph writes
 * the characters in that same order. The positions in the runs count in this list, so both have to
 * come from the same sorted array.
 */
import type { Font } from '../../../assets/common/fonts/font.ts';
import type { Glyph } from '../../../assets/common/fonts/glyph.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { RecordWriter } from './data-buffer.ts';
import { EMPTY_GLYPH } from './format.ts';
import { writeByte, writeSignedByte } from './write-byte.ts';

/** Codes that follow one another, and where their characters begin in the list. */
interface Run {
    encoding: number;
    /**
     * Counts in the sorted list: the character of code c in this run stands at position + c -
     * encoding.
     */
    position: number;
    length: number;
}

/** Writes the list of fonts, each with its characters in the order of their codes. */
export function writeFonts(assets: Assets, writer: RecordWriter): void {
    writer.writeArray(assets.lists.fonts as Font[], font => writeFont(assets, writer, font));
}

function writeFont(assets: Assets, writer: RecordWriter, font: Font): void {
    // The sort works on a copy and is stable, so characters with the same code stay in the order
    // of the font.
    const glyphs = font.glyphs.toSorted((a, b) => a.encoding - b.encoding);
    const runs = findRuns(glyphs);
    // A font without characters gets the codes 0 to 0 here and an empty list of runs.
    const { encoding: first, length } = runs[0] ?? { encoding: 0, length: 1 };
    writeByte(assets, writer, font, 'ascent', font.ascent);
    writeByte(assets, writer, font, 'descent', font.descent);
    writer.writeUint8(0);
    writer.writeUint8(0);
    // The codes of the first run, in which a device looks first.
    writer.writeUint32(first);
    writer.writeUint32(first + length - 1);
    writer.writeArray(runs, ({ encoding, position, length }) => {
        writer.writeUint32(encoding);
        writer.writeUint32(position);
        writer.writeUint32(length);
    });
    writer.writeArray(glyphs, glyph => writeGlyph(assets, writer, glyph));
}

/**
 * Needs glyphs sorted by code. The codes 32, 33, 176, 176 give the runs 32 at 0 with length 2, 176
 * at 2 and 176 at 3, each with length 1: a repeated code is not the next one, so it opens a run of
 * its own.
 */
function findRuns(glyphs: readonly Glyph[]): Run[] {
    const runs: Run[] = [];
    for (const [position, { encoding }] of glyphs.entries()) {
        const last = runs.at(-1);
        if (last && encoding === last.encoding + last.length) last.length++;
        else runs.push({ encoding, position, length: 1 });
    }
    return runs;
}

function writeGlyph(assets: Assets, writer: RecordWriter, glyph: Glyph): void {
    const { pixelArray } = glyph;
    // A character without pixels is this one byte and nothing more.
    if (!pixelArray) return writer.writeInt8(EMPTY_GLYPH);
    // The limit passed is -127, which keeps -128 free as the mark of a character without pixels.
    writeSignedByte(assets, writer, glyph, 'advance', glyph.dx, EMPTY_GLYPH + 1);
    writeByte(assets, writer, glyph, 'width', glyph.width);
    writeByte(assets, writer, glyph, 'height', glyph.height);
    writeSignedByte(assets, writer, glyph, 'distance x', glyph.x);
    writeSignedByte(assets, writer, glyph, 'distance y', glyph.y);
    // Fills the five bytes above up to eight, where the pixels begin.
    for (let i = 0; i < 3; i++) writer.writeUint8(0);
    writer.writeUint8Array(pixelArray);
}
