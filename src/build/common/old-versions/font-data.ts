import { joinBytes } from '../../../base/common/bytes.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import type { Glyph } from '../../../assets/common/fonts/glyph.ts';
import type { BuildMessages } from '../assets/build-messages.ts';
import { BuildException } from '../build-exception.ts';
import { type Format, layOut, Struct } from './struct.ts';

/*
 * A font as both old versions have it: its measures, the place of each character from the first to the last, and the characters.
 */

/** Stands where a character has its advance, for one that the font lacks. */
const NO_GLYPH = 255;
const NO_GLYPH_AS_ADVANCE = -1;
const HEADER_SIZE = 4;
/** The measures of a character, before its pixels. */
export const GLYPH_HEADER_SIZE = 5;
const LAST_ENCODING = 255;
/** Of a font without characters. */
const USUAL_ENCODINGS = [32, 127] as const;

export interface FontData {
    bytes: Uint8Array<ArrayBuffer>;
    /** Where each character begins. */
    starts: readonly number[];
}

export function getFontData(messages: BuildMessages, font: Font, format: Format): FontData {
    const glyphs = findGlyphs(messages, font, format);
    const encodings = glyphs.size > 0 ? [...glyphs.keys()] : USUAL_ENCODINGS;
    const [first, last] = [Math.min(...encodings), Math.max(...encodings)];
    // A descent may be given as a distance downwards or upwards.
    const header = new Struct(font, format, false).index(font.ascent, 'ascent', 1).index(font.descent, 'descent', 1).uint8(first).uint8(last);
    const records = Array.from({ length: last - first + 1 }, (_, index) => writeGlyph(messages, glyphs.get(first + index), format));

    const placeSize = font.bpp === 8 ? 4 : 2;
    const starts: number[] = [];
    let end = HEADER_SIZE + records.length * placeSize;
    for (const { length } of records) {
        starts.push(end);
        end += length;
    }
    const table = new DataView(new ArrayBuffer(records.length * placeSize));
    for (const [index, start] of starts.entries()) {
        if (placeSize === 4) table.setUint32(index * placeSize, start, true);
        else if (start <= 0xffff) table.setUint16(index * placeSize, start);
        else throw new BuildException(`The font "${font.name}" needs ${end} bytes. With ${font.bpp} bits per pixel devices of version ${format.version} hold 65536`, font);
    }
    return { bytes: joinBytes([layOut(messages, header), new Uint8Array(table.buffer), ...records]), starts };
}

/** Of several characters with one code the first counts. */
function findGlyphs(messages: BuildMessages, font: Font, { version }: Format): ReadonlyMap<number, Glyph> {
    const glyphs = new Map<number, Glyph>();
    const unknown = font.glyphs.filter(({ encoding }) => !(encoding >= 0 && encoding <= LAST_ENCODING));
    for (const glyph of font.glyphs) if (!unknown.includes(glyph) && !glyphs.has(glyph.encoding)) glyphs.set(glyph.encoding, glyph);
    if (unknown.length > 0)
        messages.reportError(
            unknown[0]!,
            `The character ${unknown[0]!.encoding} of the font "${font.name}" is left out, as are all but those from 0 to ${LAST_ENCODING}: devices of version ${version} know no others`
        );
    return glyphs;
}

function writeGlyph(messages: BuildMessages, glyph: Glyph | undefined, format: Format): Uint8Array {
    const pixels = glyph?.pixelArray;
    if (!glyph || !pixels) return Uint8Array.of(NO_GLYPH);
    if (glyph.dx === NO_GLYPH_AS_ADVANCE) messages.reportError(glyph, `An advance of -1 says to devices of version ${format.version} that there is no character`);
    const { dx, width, height, x, y } = glyph;
    const struct = new Struct(glyph, format, false)
        .int8(dx, 'advance')
        .uint8(width, 'width')
        .uint8(height, 'height')
        .int8(x, 'distance x')
        .int8(y, 'distance y')
        .bytes(Uint8Array.from(pixels));
    return layOut(messages, struct);
}
