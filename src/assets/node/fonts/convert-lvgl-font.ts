import collect from 'lv_font_conv/lib/collect_font_data.js';
import Ranger from 'lv_font_conv/lib/ranger.js';
import writeBinary from 'lv_font_conv/lib/writers/bin.js';
import writeSource from 'lv_font_conv/lib/writers/lvgl/index.js';
import { getFileName } from '../../../base/common/file-names.ts';
import { groupBy } from '../../../base/common/group-by.ts';
import type { LvglConversion, LvglFont } from '../../common/fonts/lvgl/convert.ts';
import { findBitmapSizes } from './bitmap-sizes.ts';
import { findKerning } from './kerning.ts';

const UNDERLINE_POSITION = 44;
const UNDERLINE_THICKNESS = 46;

/** The options stand in a comment, which characters of the font must not end or begin anew. */
const inComment = (text: string): string => text.replace(/\*(?=\/)|\/(?=\*)/g, '$& ').replace(/[\r\n]+/g, ' ');

/**
 * Says which characters move when others follow them. The converter would look at each character with each other, which takes minutes for
 * thousands of them; the fonts list the pairs.
 */
function addKerning({ glyphs }: ConvertedFont, { sources, size }: LvglConversion) {
    const origins = new Ranger();
    for (const { path, ranges, symbols } of sources) {
        for (let place = 0; place < ranges.length; place += 3) origins.add_range(path, ranges[place]!, ranges[place + 1]!, ranges[place + 2]!);
        origins.add_symbols(path, symbols);
    }
    const originOf = origins.get();
    for (const [path, characters] of groupBy(glyphs, ({ code }) => originOf[code]!.font)) {
        const { bytes } = sources.find(source => source.path === path)!;
        const kerning = findKerning(bytes, characters.map(({ code }) => ({ code, source: originOf[code]!.code })), size);
        for (const glyph of characters) glyph.kerning = kerning.get(glyph.code)!;
    }
}

/** The converter draws outlines, and says of a font without them only that it has no such size. */
function refuseBitmaps(path: string, file: Buffer) {
    const sizes = findBitmapSizes(file);
    if (sizes.length) throw new Error(`"${getFileName(path)}" has no outlines, only bitmaps of ${sizes.join(', ')} pixels. Fonts for LVGL need outlines`);
}

/** Converts a font in this thread, which can't do anything else meanwhile. One at a time: the converter puts its FreeType away at the end. */
export async function convertHere(conversion: LvglConversion): Promise<LvglFont> {
    const { sources, size, bpp, output, include, options, fallback } = conversion;
    const settings = {
        font: sources.map(({ path, bytes, ranges, symbols }) => ({ source_path: path, source_bin: Buffer.from(bytes), ranges: [{ range: ranges, symbols }] })),
        size,
        bpp,
        no_compress: true,
        output,
        lv_include: include,
        opts_string: inComment(options),
        ...(fallback && { lv_fallback: fallback })
    };
    const font = await collect({ ...settings, no_kerning: true }).catch(error => {
        for (const { source_path: path, source_bin: file } of settings.font) refuseBitmaps(path, file);
        throw error;
    });
    addKerning(font, conversion);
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
