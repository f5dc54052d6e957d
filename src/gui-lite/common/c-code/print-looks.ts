/*
 * Writes the colours, fonts and styles of a program as constant C tables. Each of the three groups
 * begins with an enumeration, and the tables after it list their entries in the same order, so
 * that a C name serves as an index. The C names come from `names` and are matched by position with
 * the lists in `looks`, which is why neither side may be sorted or filtered alone. Fonts come
 * before styles because a style can name a font or a colour by its constant.
 */
import type { Build } from '../../../build/common/code/code-text.ts';
import type { LiteFont, LiteGlyph } from '../program/fonts.ts';
import type { Program } from '../program/program.ts';
import type { Names } from './names.ts';
import { toComment } from './print-steps.ts';

/**
 * Pads but never cuts: 10 with two digits becomes "0a", while 0x1f600 with four digits keeps all
 * five.
 */
const hex = (number: number, digits: number) => number.toString(16).padStart(digits, '0');

/** C knows no empty enumerations, and no empty arrays. */
function writeEnum(build: Build, names: readonly string[], empty: string): void {
    // The members get no numbers of their own, so C counts them from 0 and the position in `names`
    // becomes the value. `empty` is written just when there are no names.
    build.blockStart('enum {');
    for (const name of names.length > 0 ? names : [empty]) build.line(`${name},`);
    build.blockEnd('};');
}

/** The colours, fonts and styles, as the library takes them. */
export function writeLooks(build: Build, { looks }: Program, names: Names): void {
    build.line('// Colors');
    build.line('');
    writeEnum(build, names.colors, '_COLOR_NONE');
    // One table for each theme, all in the order of the colour enumeration. To change the theme,
    // the program hands another of these tables to the library; the indexes in styles stay as they
    // are.
    for (const [position, theme] of looks.colors.themes.entries()) {
        build.line('');
        build.blockStart(`static const qelgui_color_t ${names.themes[position]}[] = {`);
        for (const [number, color] of looks.colors.list.entries()) {
            // Rounded first, because a fraction would print with a point: 127.5 would be "7f.8" in
            // base 16, but as 128 it is "80".
            const digits = Object.values(looks.colors.getValue(color, theme)).map(channel => hex(Math.round(channel), 2));
            const comment = color.isThemed ? `#${digits.join('')} ` : '';
            build.line(`QELGUI_MAKE_COLOR(${digits.map(digit => `0x${digit}`).join(', ')}), // ${comment}${names.colors[number]}`);
        }
        // Fills the place that `_COLOR_NONE` counts, so that the `sizeof` division on this table
        // gives 1.
        if (looks.colors.list.length === 0) build.line('0');
        build.blockEnd('};');
    }
    build.line('');
    writeFonts(build, looks.fonts, names);
    writeStyles(build, looks.styles, names);
}

function writeFonts(build: Build, fonts: readonly LiteFont[], names: Names): void {
    build.line('// Fonts');
    build.line('');
    writeEnum(build, names.fonts, '_FONT_NONE');
    build.line('');
    // The data has to stand before the array below that takes its address. It goes by the name of
    // the constant in lower case, as C tells `FONT_BIG` from `font_big`.
    for (const [number, font] of fonts.entries()) writeFont(build, font, names.fonts[number]!.toLowerCase());
    build.blockStart(`static const qelgui_font_data_t *fonts[${Math.max(fonts.length, 1)}] = {`);
    for (const name of names.fonts) build.line(`&${name.toLowerCase()},`);
    if (fonts.length === 0) build.line('NULL');
    build.blockEnd('};');
    build.line('');
}

function writeFont(build: Build, { font, pixels, glyphs, groups, ascent, descent, bpp, encodingStart, encodingEnd }: LiteFont, name: string): void {
    build.line(toComment(`Font: ${font.name}`));
    // Without pixels the array still has one element, a 0, since its length is at least 1. The
    // glyphs below are handled likewise.
    build.line(`static const uint8_t ${name}_pixels[${Math.max(pixels.length, 1)}] = { ${pixels.length > 0 ? pixels.join(', ') : 0} };`);
    build.blockStart(`static const qelgui_glyph_data_t ${name}_glyphs[${Math.max(glyphs.length, 1)}] = {`);
    for (const glyph of glyphs) build.line(printGlyph(glyph));
    if (glyphs.length === 0) build.line('{ .dx = 0 }');
    build.blockEnd('};');
    // One entry more than there are groups. The font structure holds no count of them, so the last
    // entry, with a length of 0, marks the end: two groups make an array of three.
    build.blockStart(`static const qelgui_glyphs_group_t ${name}_groups[${groups.length + 1}] = {`);
    for (const { encoding, glyphIndex, length } of groups) build.line(`{ .encoding = ${encoding}, .glyphIndex = ${glyphIndex}, .length = ${length} },`);
    build.line('{ .length = 0 },');
    build.blockEnd('};');
    build.blockStart(`static const qelgui_font_data_t ${name} = {`);
    // The property names go into C as field names. Renaming one of them here changes the generated
    // code.
    for (const [field, value] of Object.entries({ ascent, descent, bpp, encodingStart, encodingEnd })) build.line(`.${field} = ${value},`);
    for (const field of ['groups', 'glyphs', 'pixels']) build.line(`.${field} = ${name}_${field},`);
    build.blockEnd('};');
    build.line('');
}

function printGlyph({ encoding, ...fields }: LiteGlyph): string {
    const character = encoding >= 32 && encoding <= 126 ? String.fromCharCode(encoding) : `\\u${hex(encoding, 4)}`;
    const values = Object.entries(fields).map(([name, value]) => `.${name} = ${value}`);
    return `{ ${values.join(', ')} }, // "${character}"`;
}

function writeStyles(build: Build, styles: Program['looks']['styles'], names: Names): void {
    build.line('// Styles');
    build.line('');
    writeEnum(build, names.styles, '_STYLE_NONE');
    build.line('');
    build.blockStart(`static const qelgui_style_t styles[${styles.length}] = {`);
    for (const [number, { record }] of styles.entries()) {
        build.line(`// ${names.styles[number]}`);
        build.blockStart('{');
        for (const [field, value] of Object.entries(record)) build.line(`.${field} = ${printField(field, value, names)},`);
        build.blockEnd('},');
    }
    build.blockEnd('};');
    build.line('');
}

/**
 * Lists are sets of flags, joined with `|`: A and B become `QELGUI_STYLE_FLAG_A |
 * QELGUI_STYLE_FLAG_B`. Numbers in fields that end with "color", and in `font`, are references and
 * are printed through `names`; other numbers stand as they are. A new field that refers to a
 * colour therefore has to end with "color".
 */
function printField(field: string, value: number | readonly string[], names: Names): string | number {
    if (typeof value !== 'number') return value.map(flag => `QELGUI_STYLE_FLAG_${flag}`).join(' | ');
    if (field.endsWith('color')) return names.getColor(value);
    return field === 'font' ? names.getFont(value) : value;
}
