// Makes LVGL's built-in fonts from the typefaces that LVGL takes them from, once: `out/pages/lvgl-fonts.bin` stays until this
// file or a package changes. The file holds one font after the other: its name in 28 bytes, the number of its bytes, its bytes.
import { existsSync, mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { makePixelLetters } from './pixel-letters.mjs';

/**
 * An ES module has no `require` of its own. This one loads the font converter and finds the
 * typeface files inside their packages.
 */
const require = createRequire(import.meta.url);
const root = join(dirname(fileURLToPath(import.meta.url)), '..');
export const fontsFile = join(root, 'out/pages/lvgl-fonts.bin');

/**
 * The even sizes from 8 to 48: the last is 8 + 20 * 2.
 */
const SIZES = Array.from({ length: 21 }, (_, i) => 8 + i * 2);
const BITS_PER_PIXEL = 4;
/**
 * The longest name, DEJAVU_16_PERSIAN_HEBREW, takes 24 bytes. One of more than 28 would run into
 * the length that follows and be cut by it.
 */
const NAME_LENGTH = 28;

const MONTSERRAT = { file: '@fontsource/montserrat/files/montserrat-latin-500-normal.woff', ranges: [[0x20, 0x7e], [0xb0, 0xb0], [0x2022, 0x2022]] };
const DEJAVU = { file: 'dejavu-fonts-ttf/ttf/DejaVuSans.ttf', ranges: [[0x20, 0x7f], [0x5d0, 0x5ea], [0x600, 0x6ff], [0xfb50, 0xfdff], [0xfe70, 0xfeff]] };
const BRANDS = [0xf287, 0xf293];
const SYMBOLS = [
    0xf001, 0xf008, 0xf00b, 0xf00c, 0xf00d, 0xf011, 0xf013, 0xf015, 0xf019, 0xf01c, 0xf021, 0xf026, 0xf027, 0xf028, 0xf03e, 0xf043, 0xf048, 0xf04b, 0xf04c, 0xf04d,
    0xf051, 0xf052, 0xf053, 0xf054, 0xf067, 0xf068, 0xf06e, 0xf070, 0xf071, 0xf074, 0xf077, 0xf078, 0xf079, 0xf07b, 0xf093, 0xf095, 0xf0c4, 0xf0c5, 0xf0c7, 0xf0c9,
    0xf0e0, 0xf0e7, 0xf0ea, 0xf0f3, 0xf11c, 0xf124, 0xf15b, 0xf1eb, 0xf240, 0xf241, 0xf242, 0xf243, 0xf244, 0xf2ed, 0xf304, 0xf55a, 0xf7c2
];

/** The arrow of the "new line" key is not in the typeface of symbols. Corners for a font of 48 pixels, down from its top. */
const NEW_LINE = {
    code: 0xf8a2,
    width: 48.2,
    height: 31,
    bottom: 3,
    corners: [[0.2, 19], [13, 6.8], [15, 7.6], [15, 15.2], [40, 15.2], [40, 7.4], [46.8, 0.8], [48.1, 2], [48.1, 20.4], [45.6, 22.8], [15, 22.8], [15, 30.2], [13, 31]]
};

/** Makes the fonts when they are missing or outdated. */
export default async function makeLvglFonts() {
    const sources = [fileURLToPath(import.meta.url), join(root, 'scripts/pixel-letters.mjs'), join(root, 'package.json')];
    // One source newer than the fonts is enough to make all of them again. package.json stands for
    // the versions of the packages.
    if (existsSync(fontsFile) && !sources.some(file => statSync(file).mtimeMs > statSync(fontsFile).mtimeMs)) return;
    const parts = [];
    const add = (name, font) => {
        // The buffer begins as zeros, so these fill up a short name. The length at byte 28 lets a
        // reader step from font to font.
        const header = Buffer.alloc(NAME_LENGTH + 4);
        header.write(name);
        header.writeUInt32LE(font.length, NAME_LENGTH);
        parts.push(header, font);
    };
    for (const size of SIZES) add(`MONTSERRAT_${size}`, await makeFont(size, MONTSERRAT));
    add('DEJAVU_16_PERSIAN_HEBREW', await makeFont(16, DEJAVU));
    for (const scale of [1, 2]) add(`UNSCII_${8 * scale}`, makePixelFont(scale));
    mkdirSync(dirname(fontsFile), { recursive: true });
    // Written under a name with the process number and then renamed, so that nobody reads half a
    // file and parallel runs don't share a draft.
    const unfinished = `${fontsFile}.${process.pid}`;
    writeFileSync(unfinished, Buffer.concat(parts));
    renameSync(unfinished, fontsFile);
}

async function makeFont(size, letters) {
    const source = (file, codes) => {
        const source_path = require.resolve(file);
        return { source_path, source_bin: readFileSync(source_path), ranges: codes };
    };
    // A range is its first code, its last, and the code where it begins in the font. A symbol is
    // thus a range of one that keeps its code.
    const single = codes => codes.map(code => ({ range: [code, code, code] }));
    const settings = {
        font: [
            source(letters.file, letters.ranges.map(([first, last]) => ({ range: [first, last, first] }))),
            source('@fortawesome/fontawesome-free/webfonts/fa-solid-900.woff', single(SYMBOLS)),
            source('@fortawesome/fontawesome-free/webfonts/fa-brands-400.woff', single(BRANDS))
        ],
        size,
        bpp: BITS_PER_PIXEL,
        no_compress: true,
        output: 'font',
        opts_string: ''
    };
    const data = await require('lv_font_conv/lib/collect_font_data')(settings);
    data.glyphs.push(drawNewLine(size));
    return writeFont(settings, data);
}

/** UNSCII itself can't be had: letters of the same size stand in for it. */
function makePixelFont(scale) {
    const size = 8 * scale;
    // No typeface gives these measures, so they follow from the scale: 2 makes a size of 16 with
    // an ascent of 17.
    const metrics = { size, ascent: size + 1, descent: 0, typoAscent: size, typoDescent: 0, typoLineGap: 0, underlinePosition: 0, underlineThickness: 0 };
    return writeFont({ bpp: 1, no_compress: true, output: 'font', opts_string: '' }, { ...metrics, glyphs: makePixelLetters(scale) });
}

function writeFont(settings, data) {
    const { font } = require('lv_font_conv/lib/writers/bin')(settings, data);
    // The writer puts the thickness where the position belongs.
    font.writeInt16LE(data.underlinePosition, 44);
    // Both values are overwritten in place, so the font keeps the length that its header will
    // state.
    font.writeUInt16LE(data.underlineThickness, 46);
    return font;
}

function drawNewLine(size) {
    const scale = size / 48;
    // Rounding outwards keeps the whole outline inside the box. At size 16 the scale is 1/3:
    // bottom 1, top 12 (from 11.33) and width 17 (from 16.07).
    const bottom = Math.floor(NEW_LINE.bottom * scale);
    const top = Math.ceil((NEW_LINE.bottom + NEW_LINE.height) * scale);
    const width = Math.ceil(NEW_LINE.width * scale);
    // Turns the corners into distances from the top of the box. At size 16 a corner at 0 comes to
    // 0.67, and one at 31 to 11, the lower edge.
    const corners = NEW_LINE.corners.map(([x, y]) => [x * scale, top - (NEW_LINE.bottom + NEW_LINE.height - y) * scale]);
    const POINTS = 8;
    // Each edge crossed to the right of the point flips the answer, so an odd number means inside.
    // Level edges fail the first test, which also keeps the division from a zero.
    const isInside = (x, y) =>
        corners.reduce((inside, [x1, y1], i) => {
            const [x2, y2] = corners[(i + 1) % corners.length];
            return y1 > y !== y2 > y && x < x1 + ((y - y1) * (x2 - x1)) / (y2 - y1) ? !inside : inside;
        }, false);
    // Tests the middles of 8 by 8 squares in a pixel and scales their count to 0 to 255: 32 of 64
    // inside give 128.
    const coverage = (column, row) => {
        let count = 0;
        for (let i = 0; i < POINTS * POINTS; i++) if (isInside(column + ((i % POINTS) + 0.5) / POINTS, row + (Math.floor(i / POINTS) + 0.5) / POINTS)) count++;
        return Math.round((count * 255) / (POINTS * POINTS));
    };
    return {
        code: NEW_LINE.code,
        advanceWidth: size,
        bbox: { x: 0, y: bottom, width, height: top - bottom },
        kerning: {},
        pixels: Array.from({ length: top - bottom }, (_, row) => Array.from({ length: width }, (_, column) => coverage(column, row)))
    };
}

// Importers call the function themselves; only a direct start of the script makes the fonts here.
if (process.argv[1] === fileURLToPath(import.meta.url)) await makeLvglFonts();
