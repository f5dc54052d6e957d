/*
 * Turns a project into the code text of version 1: enums, declarations, and byte arrays for fonts,
 * bitmaps, styles and the document. `buildVersion1` lays out styles and document first, then runs
 * the builders whose names were asked for. Data goes from records to bytes and from there to the
 * text of an array. Three bytes 0x21 in a row are met in two ways: in styles and document they
 * lead to a warning, while in fonts and bitmaps bytes are changed.
 */
import type { Bitmap } from '../../../../assets/common/bitmaps/bitmap.ts';
import type { Font } from '../../../../assets/common/fonts/font.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import type { Project } from '../../../../project/common/project/project.ts';
import type { BuildOption } from '../../assets/asset-lists.ts';
import { defineBytes } from '../../code/byte-arrays.ts';
import { makeEnum, NamingConvention, TAB } from '../../code/code-text.ts';
import { Identifiers } from '../../code/identifiers.ts';
import { convertBitmap } from '../../image/bitmap-records.ts';
import { getFontData, GLYPH_HEADER_SIZE } from '../font-data.ts';
import { placeStructs, type Struct, writeStructs } from '../struct.ts';
import { findCommands, fixDataForMegaBootloader } from './boot-loader.ts';
import { buildDocument } from './document.ts';
import { buildStyles } from './styles.ts';
import { Version1Assets } from './version1-assets.ts';

const { UnderscoreLowerCase, UnderscoreUpperCase } = NamingConvention;

const BITMAPS_DECL = `struct Bitmap {
    uint16_t w;
    uint16_t h;
    const uint8_t *pixels;
};

extern Bitmap bitmaps[];`;

/** Pixels have no place for their depth. */
const BITS_PER_PIXEL = 16;

/** The pieces of code that templates can name in projects of the first version. */
export function* buildVersion1(project: Project, option: BuildOption, names: ReadonlySet<string>): Generator<void, Map<string, string>> {
    // One `assets` serves all steps, so errors and warnings of all of them go the same way.
    const assets = new Version1Assets(project, option);
    // Styles and document are laid out even if no section of theirs is named, so what is wrong
    // with them is reported in any case.
    const styles = yield* write(assets, buildStyles(assets));
    const document = yield* write(assets, yield* buildDocument(assets));
    // Portrait and landscape get the same text. As a function it costs nothing until one of them
    // is named.
    const defineDocument = () => defineData('// DOCUMENT DEFINITION', 'document', document);
    // Entries are functions, so that fonts and bitmaps are converted just when their section is
    // named. The order here is also that of the resulting map.
    const builders: Record<string, () => string | Generator<void, string>> = {
        GUI_FONTS_ENUM: () => buildEnum(assets, 'FontsEnum', 'FONT_ID_', project.fonts, 'FONT_ID_NONE'),
        GUI_BITMAPS_ENUM: () => buildEnum(assets, 'BitmapsEnum', 'BITMAP_ID_', project.bitmaps, 'BITMAP_ID_NONE'),
        GUI_STYLES_ENUM: () => buildEnum(assets, 'StylesEnum', 'STYLE_ID_', project.allStyles, 'STYLE_ID_NONE'),
        // Pages have no entry for none, so the first page is 0, while the first font, bitmap or
        // style is 1.
        GUI_PAGES_ENUM: () => buildEnum(assets, 'PagesEnum', 'PAGE_ID_', assets.pages),
        GUI_FONTS_DECL: () => 'extern const uint8_t *fonts[];',
        GUI_FONTS_DEF: () => defineFonts(assets),
        GUI_BITMAPS_DECL: () => BITMAPS_DECL,
        GUI_BITMAPS_DEF: () => defineBitmaps(assets),
        GUI_STYLES_DECL: () => 'extern const uint8_t styles[];',
        GUI_STYLES_DEF: () => defineData('// STYLES DEFINITION', 'styles', styles),
        GUI_DOCUMENT_DECL: () => 'extern const uint8_t document[];',
        GUI_DOCUMENT_PORTRAIT_DEF: defineDocument,
        GUI_DOCUMENT_LANDSCAPE_DEF: defineDocument
    };
    const sections = new Map<string, string>();
    for (const [name, build] of Object.entries(builders)) {
        if (!names.has(name)) continue;
        const text = build();
        // Short sections come as a string at once, long ones as a generator that pauses on its
        // way.
        sections.set(name, typeof text === 'string' ? text : yield* text);
        yield;
    }
    return sections;
}

/**
 * Placing must be finished before writing, since a record may point to one that comes after it.
 */
function* write(assets: Version1Assets, root: Struct): Generator<void, Uint8Array> {
    const structs = yield* placeStructs(root);
    const data = yield* writeStructs(assets, structs);
    for (const position of findCommands(data)) {
        // The position is that of the third byte: for a run at 8, 9 and 10 it is 10. The records
        // are in the order of their addresses and the root is at 0, so the last one that begins at
        // or before 10 exists and holds that byte.
        const { owner } = structs.findLast(({ address }) => address <= position)!;
        assets.reportWarning(owner, 'The data of this has three bytes 0x21 in a row, as "!!!" has: some boards can\'t load that');
    }
    return data;
}

function* defineData(title: string, name: string, data: Uint8Array): Generator<void, string> {
    return `${title}\n${yield* defineBytes(name, data)}`;
}

/** Where there is an entry for none, numbers count from 1. */
function buildEnum(assets: Version1Assets, name: string, prefix: string, objects: readonly QelObject[] = [], none?: string): string {
    // The name for none is handed over beforehand, as it stands in the same enum as the names made
    // from objects.
    const identifiers = new Identifiers(assets, none ? [none] : []);
    const entries = objects.map(object => identifiers.make(prefix, object, UnderscoreUpperCase));
    return makeEnum(name, none ? [none, ...entries] : entries);
}

function* defineFonts(assets: Version1Assets): Generator<void, string> {
    const identifiers = new Identifiers(assets);
    const arrays: string[] = [];
    const entries: string[] = [];
    for (const font of assets.project.fonts ?? []) {
        const name = identifiers.make('font_data_', font, UnderscoreLowerCase);
        const array = yield* defineBytes(name, buildFont(assets, font));
        const entry = `${TAB}${name},`;
        const { screenOrientation = 'all' } = font;
        // An orientation of 'portrait' gives `#if DISPLAY_ORIENTATION ==
        // DISPLAY_ORIENTATION_PORTRAIT`.
        const condition = `#if DISPLAY_ORIENTATION == DISPLAY_ORIENTATION_${screenOrientation.toUpperCase()}`;
        const isForAll = screenOrientation === 'all';
        arrays.push(isForAll ? array : `${condition}\n${array}\n#endif`);
        // A font for another orientation leaves a 0 in its place. Without it the fonts after it
        // would move up, and their numbers would no longer lead to them.
        entries.push(isForAll ? entry : `${condition}\n${entry}\n#else\n${TAB}0,\n#endif`);
    }
    // C has no arrays without elements.
    if (entries.length === 0) entries.push(`${TAB}0`);
    return ['// FONT DEFINITIONS', ...arrays, `const uint8_t *fonts[] = {\n${entries.join('\n')}\n};`].join('\n\n');
}

/** Whatever isn't a pixel must not change. */
function buildFont(assets: Version1Assets, font: Font): Uint8Array {
    const { bytes, starts } = getFontData(assets, font, assets.format);
    // With one character the header has 4 bytes and the table 2, so the character begins at 6 and
    // its pixels at 11. A run that ends at 8 lies in the measures, one that ends at 12 counts as
    // pixels. Before the first character the start is `Infinity`, so header and table are never
    // taken for pixels. Looking at the third byte is enough, because the repair changes no other
    // byte of the run.
    const isPixel = (position: number) => position >= (starts.findLast(start => start <= position) ?? Infinity) + GLYPH_HEADER_SIZE;
    if (!findCommands(bytes).every(isPixel))
        assets.reportError(font, `The measures of the font "${font.name}" have three bytes 0x21 in a row, which boards can't load. With other characters or another size it works`);
    return fixDataForMegaBootloader(bytes);
}

/**
 * The names in the entries must be those of the arrays, so both come from the same loop. Width and
 * height stand in the entry, and the array has nothing but pixels.
 */
function* defineBitmaps(assets: Version1Assets): Generator<void, string> {
    const bitmaps: readonly Bitmap[] = assets.project.bitmaps ?? [];
    // An entry without pixels stands in when there are no bitmaps, for the same reason as the 0
    // among the fonts.
    if (bitmaps.length === 0) return `Bitmap bitmaps[] = {\n${TAB}{ 0, 0, NULL }\n};`;
    const identifiers = new Identifiers(assets);
    const arrays: string[] = [];
    const entries: string[] = [];
    for (const bitmap of bitmaps) {
        const name = identifiers.make('bitmap_pixel_data_', bitmap, UnderscoreLowerCase);
        // A bitmap whose depth is missing or 0 passes without an error. After an error the bitmap
        // is converted all the same, so that the numbers of the others stay as they are.
        if (bitmap.bpp && bitmap.bpp !== BITS_PER_PIXEL) assets.reportError(bitmap, `The bitmap has ${bitmap.bpp} bits per pixel. Devices of version 1 show those with ${BITS_PER_PIXEL}`);
        const { width, height, pixels } = convertBitmap(assets, bitmap);
        // Any byte may change here, so no check of positions is needed as it is for fonts.
        arrays.push(yield* defineBytes(name, fixDataForMegaBootloader(pixels)));
        entries.push(`${TAB}{ ${width}, ${height}, ${name} }`);
    }
    return ['// BITMAP DEFINITIONS', ...arrays, `Bitmap bitmaps[] = {\n${entries.join(',\n')}\n};`].join('\n\n');
}
