import { expect, test } from 'vitest';
import { checkProject, openProject } from '../../../flow/common/testing/open-project.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { findFontByVarName } from '../../../project/common/project/asset-names.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { getJSON, loadProject } from '../../../project/common/store/project-text.ts';
import { type ProjectFiles, provideProjectFiles } from '../../../project/common/store/project-files.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import '../register-assets.ts';
import { formatEncoding, getEncodingRangesFromEncodingsSet } from './encodings.ts';
import { getMissingEncodings } from './font.ts';
import { giveEachFontItsFile, writeFontFilesOnce } from './fonts-in-files.ts';
import { convertGlyphBitmap, deserializePixelArray, getPixel, packCoverage, resizeGlyphBitmap, serializePixelArray, setPixel } from './glyph-bitmap.ts';

test('rows of pixels begin at a byte, the leftmost pixel in its highest bits', () => {
    // 129 and 128 lie on both sides of the threshold, so with 1 bit the first is set and the
    // second clear. With 4 bits both round to 8, since 129 * 15 / 255 is about 7.6 and 128 * 15 /
    // 255 about 7.5. Five pixels leave the last byte of a row partly unused, which shows that the
    // second row starts at a new byte.
    const coverage = [255, 0, 129, 128, 255];
    const packed = ([8, 4, 2, 1] as const).map(bpp => packCoverage([...coverage, ...coverage], 5, 2, bpp, 128).pixelArray);
    expect(packed).toEqual([
        [...coverage, ...coverage],
        [0xf0, 0x88, 0xf0, 0xf0, 0x88, 0xf0],
        [0b11001010, 0b11000000, 0b11001010, 0b11000000],
        [0b10101000, 0b10101000]
    ]);
    // From no bitmap at all, the pixel in column 2 of row 3 makes one of 3 by 4. The third column
    // is bit 0x20 of its row's byte.
    const grown = setPixel(undefined, 2, 3, 1, 1);
    expect(grown).toEqual({ width: 3, height: 4, pixelArray: [0, 0, 0, 0x20] });
    // A pixel of 1 bit is read in its place, hence 32. Columns outside the bitmap and bytes
    // missing from the array read as 0.
    expect([getPixel(grown, 2, 3, 1), getPixel(grown, 3, 3, 1), getPixel(grown, -1, 3, 1), getPixel({ ...grown, pixelArray: [] }, 2, 3, 1)]).toEqual([32, 0, 0, 0]);
    // A row of 9 pixels takes two bytes. Cut to 4 pixels it keeps the upper half of the first, and
    // the added row is clear.
    expect(resizeGlyphBitmap({ width: 9, height: 1, pixelArray: [0xff, 0x80] }, 4, 2, 1).pixelArray).toEqual([0xf0, 0]);
});

test('pixels keep their coverage from one depth to another', () => {
    const convert = (value: number, from: number, to: number) => convertGlyphBitmap({ width: 1, height: 1, pixelArray: [value] }, from, to).pixelArray[0];
    // The values stand in the highest bits: 0x80 with 4 bits is 8, and 8 * 255 / 15 is 136. Going
    // down to 1 bit, the line runs between 127 and 128. 200 becomes 2 of 3, which is 0x80 once
    // shifted to the left.
    expect([convert(0xf0, 4, 8), convert(0x80, 4, 8), convert(128, 8, 1), convert(127, 8, 1), convert(200, 8, 2), convert(0x80, 1, 8)]).toEqual([255, 136, 0x80, 0, 0x80, 255]);
});

test('bytes and codes have their texts', () => {
    expect(serializePixelArray([0, 255, 16])).toBe('00ff10');
    // An odd number of digits gives no bytes at all, and an array of numbers comes back as it is.
    expect([deserializePixelArray('00ff10'), deserializePixelArray('00ff1'), deserializePixelArray([7])]).toEqual([[0, 255, 16], [], [7]]);
    expect(getEncodingRangesFromEncodingsSet([70, 65, 66, 67])).toEqual([{ from: 65, to: 67 }, { from: 70, to: 70 }]);
    expect([formatEncoding(65), formatEncoding(0x1f600)]).toEqual(['000065/0x0041 (A)', '128512/0x1F600 (😀)']);
});

/**
 * One row of five set pixels: f8 is 11111000. Values in rest replace the defaults.
 */
const glyph = (encoding: number, rest = {}) => ({ encoding, x: 0, y: 0, width: 5, height: 1, dx: 6, glyphBitmap: { width: 5, height: 1, pixelArray: 'f8' }, ...rest });
/**
 * The texts hold A, B and é, and the German translation has no text, so code that reads texts also
 * meets the damaged case.
 */
const open = (fonts: object[], projectType = 'firmware') =>
    openProject({ projectType, fonts, texts: { languages: [], resources: [{ resourceID: 'a', translations: [{ languageID: 'en', text: 'ABé' }, { languageID: 'de' }] }] } });

test('a font file that an old project names by its whole path is found from the project', async () => {
    const project = { settings: { general: { projectType: 'firmware' }, build: {} }, fonts: [{ name: 'One', source: { filePath: '/home/me/p/sub/x.ttf' }, glyphs: [] }] };
    // Any path that is read gives this one project, so only the path passed to openFile decides
    // which folder the font file is made relative to.
    provideProjectFiles({ read: async () => new TextEncoder().encode(JSON.stringify(project)) } as Partial<ProjectFiles> as ProjectFiles);
    const store = ProjectStore.create({ type: 'read-only' });
    await store.openFile('/home/me/p/old.qel-project');
    expect(store.project!.fonts![0]!.source!.filePath).toBe('sub/x.ttf');
});

test('from a project without a file the whole path of a font file still leads there', () => {
    const [font] = open([{ name: 'One', source: { filePath: '/home/me/x.ttf' }, glyphs: [] }]).fonts!;
    expect(font!.source!.filePath).toBe('/home/me/x.ttf');
});

test('a font that LVGL is to draw has its render mode at once, not only when it is opened again', () => {
    const project = open([{ name: 'One', source: { filePath: 'x.ttf' }, glyphs: [] }], 'lvgl');
    getProjectStore(project).updateObject(project.fonts![0]!, { lvglUseFreeType: true });
    const saved = getJSON(getProjectStore(project));
    expect(JSON.parse(saved).fonts[0]).toMatchObject({ lvglUseFreeType: true, lvglFreeTypeRenderMode: 'BITMAP' });
    // A single undo is enough to clear the render mode again.
    getProjectStore(project).undoManager.undo();
    expect(project.fonts![0]!.lvglFreeTypeRenderMode).toBe(undefined);
});

test('a project finds the files of one that it imports, wherever that lies', async () => {
    // The ranges and the size make each a font that is converted, so that _lvglExtractFontParams
    // has something to answer.
    const font = (name: string, filePath: string) => ({ name, source: { filePath, size: 14 }, lvglRanges: '65', glyphs: [] });
    const settings = (imports: object[]) => ({ general: { projectType: 'lvgl', imports }, build: {} });
    const projects: Record<string, object> = {
        '/p/main.qel-project': { settings: settings([{ projectFilePath: '../lib/signs.qel-project' }]), fonts: [font('Own', 'x.ttf')] },
        '/lib/signs.qel-project': { settings: settings([]), fonts: [font('Near', 'f/x.ttf'), font('Old', '/lib/f/x.ttf')], bitmaps: [{ name: 'Sign', image: 'sign.png' }] }
    };
    provideProjectFiles({ read: async (path: string) => new TextEncoder().encode(JSON.stringify(projects[path])) } as Partial<ProjectFiles> as ProjectFiles);
    const store = ProjectStore.create({ type: 'read-only' });
    await store.openFile('/p/main.qel-project');
    const [main, signs] = store.openProjectsManager.projects;
    const pathsOf = (project = main) => project!.fonts!.map(font => font._lvglExtractFontParams!.absoluteFilePath);
    // The relative path of Near is resolved from the folder of the imported project, not from that
    // of the main one. Old names the same file by its whole path and ends at the same place.
    expect([pathsOf(), pathsOf(signs), signs!.bitmaps![0]!.imageSrc]).toEqual([['/p/x.ttf'], ['/lib/f/x.ttf', '/lib/f/x.ttf'], '/lib/sign.png']);
});

test('fonts come from files of every age and go back as one form', () => {
    const project = open([
        { name: 'One', bpp: 1, renderEngine: 'opentype', embeddedFontFile: 'file', glyphs: [glyph(65), glyph(66, { width: 0, height: 0 })] },
        { name: 'Two', embeddedFontFileIndex: 0, glyphs: [] },
        { name: 'Old', lvglGlyphs: { encodings: [{ from: 32, to: 127 }, { from: 160, to: 160 }], symbols: '€' }, glyphs: [glyph(65)] }
    ]);
    const store = getProjectStore(project);
    const [one, two, old] = project.fonts!;
    // Two has no engine in its JSON and gets freetype; its file comes from the font at index 0.
    expect([one!.renderingEngine, two!.renderingEngine, two!.embeddedFontFile]).toEqual(['opentype', 'freetype', 'file']);
    expect([old!.lvglRanges, old!.lvglSymbols]).toEqual(['32 - 127,160', '€']);
    expect(one!.glyphs[1]!.glyphBitmap).toEqual({ width: 0, height: 0, pixelArray: [] });
    // A and B have glyphs in this font, so only é, code 233, is left.
    expect(getMissingEncodings(one!)).toEqual([{ from: 233, to: 233 }]);

    // A wider character keeps its pixels.
    store.updateObject(one!.glyphs[0]!, { width: 9 });
    // Nine pixels need two bytes a row, so pixelArray gains an empty one, while the stored bitmap
    // is still 5 wide.
    expect([one!.glyphs[0]!.pixelArray, one!.glyphs[0]!.glyphBitmap!.width]).toEqual([[0xf8, 0], 5]);

    const saved = JSON.parse(getJSON(store)).fonts;
    expect([saved[0].embeddedFontFile, saved[1].embeddedFontFileIndex, saved[1].embeddedFontFile]).toEqual(['file', 0, undefined]);
    // The last font has ranges and symbols, so its glyphs are left out when saving. The first has
    // neither and keeps its pixels, written as hexadecimal text.
    expect([saved[0].glyphs[0].glyphBitmap.pixelArray, saved[2].glyphs]).toEqual(['f8', []]);
    // What is open isn't touched by saving.
    expect(one!.glyphs[0]!.glyphBitmap!.pixelArray).toEqual([0xf8]);
});

test('fonts of one file share it in the project file', () => {
    // A function, because writing and reading change the objects in place: each call gives fresh
    // ones to compare with.
    const fonts = () => ['file', 'file', undefined, 'other', 'file'].map(embeddedFontFile => ({ embeddedFontFile }));
    const written: JsonObject[] = fonts();
    writeFontFilesOnce(written, true);
    // Going through JSON drops keys whose value is undefined, so the font without a file compares
    // as an empty object.
    expect(JSON.parse(JSON.stringify(written))).toEqual([
        { embeddedFontFile: 'file' },
        { embeddedFontFileIndex: 0 },
        {},
        { embeddedFontFile: 'other' },
        { embeddedFontFileIndex: 0 }
    ]);
    giveEachFontItsFile(written);
    expect(written).toEqual(fonts());
    writeFontFilesOnce(written, false);
    expect(JSON.stringify(written)).toBe('[{},{},{},{},{}]');
});

test('there can be 255 fonts', async () => {
    // Fonts this bare may cause other messages, so only those about the greatest number are kept.
    const check = async (count: number) => (await checkProject(open(Array.from({ length: count }, (_, i) => ({ name: `F${i}`, glyphs: [] }))))).filter(text => text.startsWith('Max.'));
    expect([await check(255), await check(256)]).toEqual([[], ['Max. 255 fonts are supported']]);
});

test('a font for LVGL tells what it names and nobody has', async () => {
    provideProjectFiles({ exists: async () => false } as Partial<ProjectFiles> as ProjectFiles);
    const source = { filePath: 'gone.ttf', size: 14 };
    const converted = (name: string, lvglFallbackFont: string) => ({ name, source, lvglRanges: '65', lvglFallbackFont });
    // One falls back to Two, which exists. Two names a font that nobody has, and Old names one
    // without the ui_font_ prefix, which isn't looked up.
    const fonts = [converted('One', 'ui_font_two'), converted('Two', 'ui_font_three'), converted('Old', 'lv_font_montserrat_14'), { name: 'Drawn', source, lvglUseFreeType: true }];
    expect(await checkProject(open(fonts, 'lvgl'))).toEqual(expect.arrayContaining(['"Fallback font": "ui_font_three" not found.', "File doesn't exist"]));
    // Old is checked alone here, since the message about Two would otherwise hide whether Old
    // causes one.
    expect(await checkProject(open(fonts.slice(2, 3), 'lvgl'))).not.toContainEqual(expect.stringContaining('Fallback font'));
});

test('a font of an imported project has its own name in C, and is found by it', () => {
    const project = openProject({ projectType: 'lvgl', general: { imports: [{ projectFilePath: 'lib.qel-project', importAs: 'lib' }] }, fonts: [{ name: 'Big' }] });
    const store = getProjectStore(project);
    const library = loadProject(store, { settings: { general: { projectType: 'lvgl' }, build: {} }, fonts: [{ name: 'Digits' }, { name: 'Big' }] });
    // The library is entered by hand as an open project, tied to the main one by the import that
    // gives it the name lib.
    store.openProjectsManager.openProjects = [{ filePath: 'lib', project: library, masterOf: [], importedBy: [...project.settings.general.imports] }];
    const [digits, big] = library.fonts!;
    // Both projects have a font Big: the plain name finds the main project's own, and only the
    // name with lib in it reaches the library's. Digits exists just in the library, so both of its
    // names lead there.
    expect(['ui_font_digits', 'ui_font_lib_digits', 'ui_font_big', 'ui_font_lib_big', 'ui_font_none'].map(name => findFontByVarName(project, name))).toEqual([digits, digits, project.fonts![0], big, undefined]);
});
