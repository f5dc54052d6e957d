/*
 * Compares findKerning with the converter's own slow search on the same font and size, once for
 * each kind of kerning table.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import collect from 'lv_font_conv/lib/collect_font_data.js';
import { expect, test } from 'vitest';
import { findKerning } from './kerning.ts';

const find = createRequire(import.meta.url).resolve;

/** Without its newer tables of pairs a font has its older one. */
function readFont(name: string, hasPositions: boolean): Buffer {
    const bytes = readFileSync(find(`dejavu-fonts-ttf/ttf/${name}.ttf`));
    // The first match is the tag in the table directory. Under another tag the parser finds no
    // such table, and findKerning turns to readPairs.
    if (!hasPositions) bytes.write('none', bytes.indexOf('GPOS'));
    return bytes;
}

test.each([
    ['DejaVuSans', false],
    ['DejaVuSerif', true]
])('the pairs of %s are those that the converter finds by comparing all characters', async (name, hasPositions) => {
    const bytes = readFont(name, hasPositions);
    const font = [{ source_path: name, source_bin: bytes, ranges: [{ range: [0x20, 0x180, 0x120], symbols: '' }] }];
    const { glyphs } = await collect({ font, size: 17, bpp: 1, no_compress: true, output: '', lv_include: '', opts_string: '' });
    // The range moves 0x20 to 0x120, so 0x41 becomes 0x141; taking 0x100 away leads back to the
    // character in the source font.
    const kerning = findKerning(bytes, glyphs.map(({ code }) => ({ code, source: code - 0x100 })), 17);
    expect(Object.fromEntries(kerning)).toEqual(Object.fromEntries(glyphs.map(glyph => [glyph.code, glyph.kerning])));
});
