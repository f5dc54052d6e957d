import collect from 'lv_font_conv/lib/collect_font_data.js';
import writeBinary from 'lv_font_conv/lib/writers/bin.js';
import writeSource from 'lv_font_conv/lib/writers/lvgl/index.js';
import { parse } from 'opentype.js';
import type { LvglConversion, LvglFont } from '../../common/fonts/lvgl/convert.ts';

const UNDERLINE_POSITION = 44;
const UNDERLINE_THICKNESS = 46;

/** The options stand in a comment, which characters of the font must not end or begin anew. */
const inComment = (text: string): string => text.replace(/\*(?=\/)|\/(?=\*)/g, '$& ').replace(/[\r\n]+/g, ' ');

/** Looking for pairs of characters takes longer than reading the font once more. */
const MANY = 1000;

/**
 * Whether the font may move characters that follow each other. The converter looks at each with each: for thousands of them that takes
 * minutes, also where there is nothing to be found.
 */
function mayHaveKerning({ bytes, ranges }: LvglConversion['sources'][number]): boolean {
    const count = ranges.reduce((sum, code, place) => sum + (place % 3 === 1 ? code - ranges[place - 1]! : 0), 0);
    if (count < MANY) return true;
    try {
        const { position, kerningPairs } = parse(bytes.slice().buffer);
        return (position.defaultKerningTables ?? Object.keys(kerningPairs)).length > 0;
    } catch {
        return true;
    }
}

/** Converts a font in this thread, which can't do anything else meanwhile. One at a time: the converter puts its FreeType away at the end. */
export async function convertHere({ sources, size, bpp, output, include, options, fallback }: LvglConversion): Promise<LvglFont> {
    const settings = {
        font: sources.map(({ path, bytes, ranges, symbols }) => ({ source_path: path, source_bin: Buffer.from(bytes), ranges: [{ range: ranges, symbols }] })),
        size,
        bpp,
        no_compress: true,
        no_kerning: !sources.some(mayHaveKerning),
        output,
        lv_include: include,
        opts_string: inComment(options),
        ...(fallback && { lv_fallback: fallback })
    };
    const font = await collect(settings);
    const binary = writeBinary(settings, font)[output]!;
    // The converter puts the thickness where the position belongs.
    binary.writeInt16LE(font.underlinePosition, UNDERLINE_POSITION);
    binary.writeUInt16LE(font.underlineThickness, UNDERLINE_THICKNESS);
    return {
        ascent: font.ascent,
        descent: font.descent,
        glyphs: font.glyphs.map(({ code, advanceWidth: advance, bbox, pixels }) => ({ code, advance, ...bbox, coverage: Uint8Array.from(pixels.flat()) })),
        binary: new Uint8Array(binary),
        source: writeSource(settings, font)[output]!
    };
}
