import { copyFileSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join, relative } from 'node:path';
import { expect, test } from 'vitest';
import { fromBase64 } from '../../base/common/base64.ts';
import { openPage } from '../../pages/common/testing/open-page.ts';
import { type LvglConversion, provideLvglConverter } from '../../assets/common/fonts/lvgl/convert.ts';
import { FontsCacheStore } from '../../assets/common/fonts/lvgl/fonts-cache.ts';
import { convertHere } from '../../assets/node/fonts/convert-lvgl-font.ts';
import { provideProjectDialogs } from '../../project/common/dialogs/project-dialogs.ts';
import { provideProjectFiles } from '../../project/common/store/project-files.ts';
import { nodeProjectFiles } from '../../project/node/project-files.ts';
import { readBinaryFont } from '../common/text/binary-font.ts';

provideProjectFiles(nodeProjectFiles);
const notes: string[] = [];
const errors: string[] = [];
provideProjectDialogs({ error: text => errors.push(text), showProgress: text => (notes.push(text), { succeed: note => notes.push(note), fail: note => notes.push(note) }) });

const filePath = `${process.cwd()}/node_modules/dejavu-fonts-ttf/ttf/DejaVuSans.ttf`;

function open(rest: object, general = {}) {
    const font = { name: 'My font', bpp: 4, threshold: 128, source: { filePath, size: 20 }, lvglRanges: '65-67', lvglSymbols: '+*/', ...rest };
    const { project, store } = openPage({}, { projectType: 'lvgl', general, fonts: [font] });
    return { font: project.fonts![0]!, store };
}

/** Converts as always, and keeps what was asked for. */
function listen(convert = convertHere) {
    const asked: LvglConversion[] = [];
    provideLvglConverter(conversion => (asked.push(conversion), convert(conversion)));
    return asked;
}

const hasCharacter = (binary: string, character: string) => readBinaryFont(fromBase64(binary)).glyph(character.charCodeAt(0)) !== undefined;

test('a font of a project becomes one that LVGL reads, whatever engine it names', async () => {
    listen();
    const { font } = open({ renderingEngine: 'freetype', lvglFallbackFont: 'lv_font_montserrat_14' });
    expect(font.getLvglBinFile()).toBeUndefined();
    const binary = await font.getLvglBinFileAsync();
    const read = readBinaryFont(fromBase64(binary!));
    expect([read.lineHeight, read.glyph(65)!.height, read.glyph(0x2a)?.width, read.glyph(68)]).toEqual([16, 14, 10, undefined]);
    expect([font.getLvglBinFile() === binary, read.underlineThickness]).toEqual([true, 1]);

    const source = (await font.getLvglSourceFile())!;
    expect(source).toContain('const lv_font_t ui_font_my_font');
    expect(source).toContain('--symbols +* / --range 65-67 --lv-fallback lv_font_montserrat_14');
});

test('characters of billions of pixels, as a file from elsewhere may have them, are missing; a font that names billions is refused', async () => {
    listen();
    const bytes = fromBase64((await open({}).font.getLvglBinFileAsync())!);
    const BITS_OF_SIZES = 39;
    bytes[BITS_OF_SIZES] = 30;
    expect([65, 66, 67].map(code => readBinaryFont(bytes).glyph(code))).toEqual([undefined, undefined, undefined]);

    const [start, ranges] = [Buffer.from(bytes).indexOf('cmap') - 4, 1000];
    const characters = Buffer.alloc(12 + ranges * 16, 0xff);
    characters.writeUInt32LE(characters.length);
    characters.write('cmap', 4);
    characters.writeUInt32LE(ranges, 8);
    const WITHOUT_LIST = 2;
    for (let range = 0; range < ranges; range++) characters[12 + range * 16 + 14] = WITHOUT_LIST;
    const length = new DataView(bytes.buffer).getUint32(start, true);
    const endless = Buffer.concat([bytes.subarray(0, start), characters, bytes.subarray(start + length)]);
    expect(() => readBinaryFont(endless)).toThrow('more characters than there are');
});

test('a changed recipe is converted once, and only its latest form stays', async () => {
    const asked = listen();
    const { font, store } = open({});
    const [first] = [font.getLvglBinFileAsync(), font.getLvglBinFileAsync()];
    store.updateObject(font, { lvglRanges: '97-99' });
    expect(hasCharacter((await first)!, 'a')).toBe(true);
    expect(hasCharacter(font.getLvglBinFile()!, 'a')).toBe(true);
    expect(asked.map(({ sources }) => sources[0]!.ranges)).toEqual([[65, 67, 65], [97, 99, 97]]);
    store.updateObject(font, { lvglUseFreeType: true });
    expect([await font.getLvglBinFileAsync(), font.getLvglBinFile()]).toEqual([undefined, undefined]);
});

test('converted fonts are kept beside the project while it wants that', async () => {
    const asked = listen();
    const folder = mkdtempSync(join(tmpdir(), 'brivon-fonts-'));
    const openAgain = () => {
        const { font, store } = open({}, { cacheFonts: true });
        store.filePath = join(folder, 'watch.qel-project');
        store.updateObject(font.source!, { filePath: relative(folder, filePath) });
        return { font, store, cache: (store.fontsCacheStore = new FontsCacheStore(store)) };
    };
    const first = openAgain();
    const [binary, source] = [await first.font.getLvglBinFileAsync(), await first.font.getLvglSourceFile()];
    await first.cache.save();

    const second = openAgain();
    expect([(await second.font.getLvglBinFileAsync()) === binary, (await second.font.getLvglSourceFile()) === source, asked.length]).toEqual([true, true, 1]);
    second.store.updateObject(second.font, { bpp: 1 });
    await second.font.getLvglBinFileAsync();
    expect(asked.length).toBe(2);

    second.store.updateObject(second.store.project!.settings.general, { cacheFonts: false });
    provideProjectFiles({ ...nodeProjectFiles, remove: () => Promise.reject(new Error('EPERM: operation not permitted')) });
    await second.cache.save();
    expect(errors).toEqual(['Failed to delete fonts cache file: You have no right to write there.']);
    provideProjectFiles(nodeProjectFiles);
    await second.cache.save();
    expect(readdirSync(folder)).toEqual([]);
    rmSync(folder, { recursive: true });
});

test('a font file that was replaced is converted anew, also where converted fonts are kept; one that has gone does no harm', async () => {
    const asked = listen();
    const folder = mkdtempSync(join(tmpdir(), 'brivon-fonts-'));
    const added = join(folder, 'added.ttf');
    const replaceFile = (name: string) => copyFileSync(join(dirname(filePath), name), added);
    const openAgain = () => {
        const { font, store } = open({ lvglAdditionalSources: [{ filePath: 'added.ttf', lvglRanges: '100-101', lvglSymbols: '' }] }, { cacheFonts: true });
        store.filePath = join(folder, 'watch.qel-project');
        store.updateObject(font.source!, { filePath: relative(folder, filePath) });
        return { font, cache: (store.fontsCacheStore = new FontsCacheStore(store)) };
    };
    replaceFile('DejaVuSans.ttf');
    const { font, cache } = openAgain();
    const first = await font.getLvglBinFileAsync();
    replaceFile('DejaVuSans-Bold.ttf');
    const [second, again] = await Promise.all([font.getLvglBinFileAsync(), font.getLvglBinFileAsync()]);
    expect([second === first, again === second, asked.length]).toEqual([false, true, 2]);
    await cache.save();

    rmSync(added);
    expect(await openAgain().font.getLvglBinFileAsync()).toBe(second);
    replaceFile('DejaVuSans.ttf');
    expect(await openAgain().font.getLvglBinFileAsync()).toBe(first);
    expect(asked.length).toBe(3);
    rmSync(folder, { recursive: true });
});

test('a font that could not be made is tried again when its file has come, or has become whole', async () => {
    listen();
    const folder = mkdtempSync(join(tmpdir(), 'brivon-fonts-'));
    const file = join(folder, 'late.ttf');
    const { font } = open({ source: { filePath: file, size: 20 } });
    expect(await font.getLvglBinFileAsync()).toBeUndefined();
    writeFileSync(file, 'half');
    expect(await font.getLvglBinFileAsync()).toBeUndefined();
    copyFileSync(filePath, file);
    expect(await font.getLvglBinFileAsync()).toBeDefined();
    rmSync(folder, { recursive: true });
});

test('the characters of a converted font can be seen, with a byte for each pixel', async () => {
    listen();
    const { font, store } = open({});
    await font.reloadLvglGlyphs();
    const glyph = font.glyphsMap.get(65)!;
    expect([font.glyphs.length, glyph.font === font, glyph.pixelArray!.length]).toEqual([6, true, glyph.width * glyph.height]);
    expect([Math.max(...glyph.pixelArray!), store.undoManager.canUndo]).toEqual([255, false]);
});

test('the user hears of what fails, and nothing stays of it', async () => {
    notes.length = 0;
    listen();
    expect(await open({ lvglRanges: '0x10fff0', lvglSymbols: '' }).font.getLvglBinFileAsync()).toBeUndefined();
    expect(notes).toEqual(['Extracting font "My font"...', expect.stringContaining(`Font "My font" extraction failed: Font "${filePath}" doesn't have any characters`)]);
});
