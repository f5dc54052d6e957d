/*
 * Draws glyphs from a real DejaVu Sans file and compares them with known pixels, measures and
 * errors. Most of the path runs unmocked: the provided reader delivers the bytes, FreeType's
 * WebAssembly draws them and `parseFont` lists the codes. The providers are state of the whole
 * module and must be set before the first extraction. Tests that swap the reader for bytes built
 * in memory put the plain one back for those that follow.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { openProject } from '../../../../flow/common/testing/open-project.ts';
import { nodeProjectFiles } from '../../../../project/node/project-files.ts';
import { provideProjectFiles } from '../../../../project/common/store/project-files.ts';
import '../../register-assets.ts';
import { changeBitsPerPixel } from '../change-depth.ts';
import { extractFont } from './font-extract.ts';
import { provideFreeType } from './freetype-extract.ts';
import { parseFont } from './opentype.ts';
import { withBitmap } from './testing/with-bitmap.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';

provideProjectFiles(nodeProjectFiles);
// Read at the first use of the engine, from the working directory, so the built `out/pages` must
// exist by then.
provideFreeType(async () => readFileSync('out/pages/freetype.wasm'));

/**
 * Bytes are read by the absolute path; the relative one is only recorded as the source of font and
 * glyphs.
 */
const file = { absoluteFilePath: `${process.cwd()}/node_modules/dejavu-fonts-ttf/ttf/DejaVuSans.ttf`, relativeFilePath: 'fonts/DejaVuSans.ttf' };
const params = { ...file, renderingEngine: 'freetype', bpp: 1, size: 12, threshold: 128, createGlyphs: true };

test('FreeType draws the characters of a range as devices hold them', async () => {
    // DejaVu Sans lacks 0x10fffd, so with `doNotAddGlyphIfNotFound` three glyphs come back for
    // four codes.
    const font = await extractFont({ ...params, encodings: [{ from: 0x48, to: 0x49 }, { from: 0x67, to: 0x67 }, { from: 0x10fffd, to: 0x10fffd }], doNotAddGlyphIfNotFound: true });
    expect(font.glyphs.map(({ encoding }) => encoding)).toEqual([0x48, 0x49, 0x67]);
    const [h, , g] = font.glyphs;
    // At 1 bit a row fills whole bytes: 11 pixels take 2, and the 5 bits left over are cut off by
    // `slice(0, width)`.
    const rows = Array.from({ length: h!.height }, (_, y) => h!.glyphBitmap.pixelArray.slice(y * 2, y * 2 + 2).map(byte => byte.toString(2).padStart(8, '0')).join('').slice(0, h!.width).replaceAll('0', '.'));
    expect(rows).toMatchInlineSnapshot(`
      [
        ".1......11.",
        ".1......11.",
        ".1......11.",
        ".1......11.",
        ".1......11.",
        ".111111111.",
        ".1......11.",
        ".1......11.",
        ".1......11.",
        ".1......11.",
        ".1......11.",
        ".1......11.",
      ]
    `);
    // It stands on the base line, and "g" reaches below it.
    expect([h!.y, Math.sign(g!.y), font.height]).toEqual([0, -1, font.ascent + font.descent]);
});

// Rows begin at a new byte and values are stretched to 0–255. At 4 bits, 0xf0 0x30 holds 15, 0 and
// 3, which become 255, 0 and 3 * 255 / 15 = 51; the last 4 bits are padding.
test.each([
    [1, [0b10100000, 0b01000000], [255, 0, 255, 0, 255, 0]],
    [4, [0xf0, 0x30, 0x0f, 0x00], [255, 0, 51, 0, 255, 0]]
])('a character is taken from a bitmap of %i bits that the file has for the size', async (depth, pixels, coverage) => {
    // Glyph 43 is "H". The bitmap must be for 17 pixels, as 12 points at 100 pixels an inch are 12
    // * 100 / 72 = 16.67, which FreeType rounds.
    const data = withBitmap(readFileSync(params.absoluteFilePath), { glyph: 43, size: 17, width: 3, height: 2, depth, pixels });
    provideProjectFiles({ ...nodeProjectFiles, read: async () => data });
    const { glyphs } = await extractFont({ ...params, bpp: 8, encodings: [{ from: 0x48, to: 0x48 }] });
    provideProjectFiles(nodeProjectFiles);
    expect(glyphs).toMatchObject([{ width: 3, height: 2, dx: 4, glyphBitmap: { pixelArray: coverage } }]);
});

test('a font has all its characters when none are named, and empty ones for those that it lacks', async () => {
    // Without `encodings` the codes come from the file itself; blank glyphs spare the drawing of
    // thousands.
    const all = await extractFont({ ...params, createBlankGlyphs: true });
    expect(all.glyphs.length).toBeGreaterThan(5000);
    expect((await extractFont({ ...params, encodings: [{ from: 0x10fffd, to: 0x10fffd }] })).glyphs).toMatchObject([{ dx: 0, width: 0 }]);
    expect((await extractFont({ ...params, createGlyphs: false })).glyphs).toEqual([]);
});

test('what is no font is refused', async () => {
    await expect(extractFont({ ...params, absoluteFilePath: `${process.cwd()}/package.json` })).rejects.toThrow('Font is not supported!');
    await expect(extractFont({ ...params, absoluteFilePath: '/nowhere.ttf' })).rejects.toThrow();
    // `openFont` and `parseFont` refuse with the same message, so this holds whichever of them
    // meets the damage first.
    const damaged = readFileSync(params.absoluteFilePath).fill(0xff, 500, 50_000);
    provideProjectFiles({ ...nodeProjectFiles, read: async () => damaged });
    await expect(extractFont(params)).rejects.toThrow('Font is not supported!');
    provideProjectFiles(nodeProjectFiles);
});

test('a font whose tables would take forever to read is read without them, or refused', () => {
    const bytes = readFileSync(params.absoluteFilePath);
    // The table directory stands at the start of the file, so the first match is the table's
    // entry. Its offset lies 8 bytes after the tag and its length 12.
    const entryOf = (tag: string) => bytes.indexOf(tag);
    // All glyphs have the same list of pairs.
    const [glyphs, pairs] = [6000, 60_000];
    // Fonts store numbers with the high byte first; each value here must fit in 16 bits.
    const numbers = (...values: number[]) => Buffer.concat(values.map(value => Buffer.from([value >> 8, value & 255])));
    const text = (tag: string) => Buffer.from(tag);
    const scripts = Buffer.concat([numbers(1), text('DFLT'), numbers(8, 4, 0, 0, 0xffff, 1, 0)]);
    const features = Buffer.concat([numbers(1), text('kern'), numbers(8, 0, 1, 0)]);
    const list = 10 + 2 * glyphs;
    // The 6000 offsets all lead to one list of 60,000 pairs, which would make 360 million pairs to
    // read. `list` is the length of the subtable's header and offsets; the coverage table there
    // takes 10 bytes, hence `list + 10` for the pairs.
    const lookups = Buffer.concat([numbers(1, 4, 2, 0, 1, 8, 1, list, 4, 0, glyphs, ...Array<number>(glyphs).fill(list + 10), 2, 1, 0, glyphs - 1, 0, pairs), Buffer.alloc(pairs * 4, 1)]);
    const table = Buffer.concat([numbers(1, 0, 10, 10 + scripts.length, 10 + scripts.length + features.length), scripts, features, lookups]);
    const shared = Buffer.concat([bytes, table]);
    shared.writeUInt32BE(bytes.length, entryOf('GPOS') + 8);
    shared.writeUInt32BE(table.length, entryOf('GPOS') + 12);
    // Passes because `prepare` blanks the tag of GPOS, so the parser doesn't enter the table.
    expect(parseFont(shared).codes.length).toBeGreaterThan(5000);

    // A `cmap` with one format 12 group from 0 to 0xffffffff: 28 bytes that name 4,294,967,296
    // characters, far above the 0x110000 that `checkRanges` lets through.
    const characters = Buffer.concat([numbers(0, 1, 3, 10, 0, 12, 12, 0, 0, 28, 0, 0, 0, 1, 0, 0, 0xffff, 0xffff, 0, 0)]);
    const endless = Buffer.concat([bytes, characters]);
    endless.writeUInt32BE(bytes.length, entryOf('cmap') + 8);
    endless.writeUInt32BE(characters.length, entryOf('cmap') + 12);
    expect(() => parseFont(endless)).toThrow('Font is not supported!');
});

test('another depth draws characters anew and converts what was drawn by hand, in one step', async () => {
    const made = await extractFont({ ...params, bpp: 8, encodings: [{ from: 0x48, to: 0x48 }] });
    const byHand = { encoding: 0xe000, width: 2, height: 1, glyphBitmap: { width: 2, height: 1, pixelArray: [200, 20] } };
    const project = openProject({ projectType: 'firmware', fonts: [{ ...made, source: undefined, glyphs: [...made.glyphs, byHand] }] });
    const store = getProjectStore(project);
    const [font] = project.fonts!;
    const file = font!.glyphs[0]!.source!;
    // The glyph's source holds the relative path, which leads to no file here, and drawing anew
    // reads the file again.
    store.updateObject(file, { filePath: params.absoluteFilePath });
    // The character stands in the place of another one.
    store.updateObject(font!.glyphs[0]!, { encoding: 0x49 });
    // Kept as text, so that later changes to the bitmaps can't alter it.
    const before = JSON.stringify(font!.glyphs.map(({ glyphBitmap }) => glyphBitmap));
    await changeBitsPerPixel(font!, 1);
    // The source still names 0x48, so an "H" is expected although the glyph now stands at 0x49.
    // The one made by hand has no source: with the threshold 128, its 200 and 20 become the bits 1
    // and 0, thus 0x80.
    const [h] = (await extractFont({ ...params, encodings: [{ from: 0x48, to: 0x48 }] })).glyphs;
    expect([font!.bpp, font!.glyphs[0]!.glyphBitmap, font!.glyphs[1]!.glyphBitmap!.pixelArray]).toEqual([1, h!.glyphBitmap, [0x80]]);
    // A single undo must bring back both the depth and the bitmaps.
    store.undoManager.undo();
    expect([font!.bpp, JSON.stringify(font!.glyphs.map(({ glyphBitmap }) => glyphBitmap))]).toEqual([8, before]);
});
