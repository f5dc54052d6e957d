import { inSlices } from '../../../../project/common/work-in-slices.ts';
import { type EncodingRange, getEncodingArrayFromEncodingRanges } from '../encodings.ts';
import type { GlyphBitmap } from '../glyph-bitmap.ts';

/* Fonts are made from font files by engines: one opens a file, tells its measures and draws single characters. */

/** A font file, and what is taken from it. */
export interface FontSourceParams {
    absoluteFilePath: string;
    /** The same file from the project's folder. */
    relativeFilePath: string;
    /** The file itself in Base64; only fonts for LVGL are read from it. */
    embeddedFontFile?: string | undefined;
    /** Absent: all characters of the file. */
    encodings?: readonly EncodingRange[];
    /** Further characters of fonts for LVGL. */
    symbols?: string;
}

export interface FontExtractParams extends FontSourceParams {
    name?: string;
    renderingEngine: string;
    bpp: number;
    /** In points; for LVGL in pixels. */
    size: number;
    threshold: number;
    createGlyphs?: boolean;
    /** Characters without pixels. */
    createBlankGlyphs?: boolean;
    /** A character that the file lacks is left out instead of being empty. */
    doNotAddGlyphIfNotFound?: boolean;

    // Fonts for LVGL
    getAllGlyphs?: boolean;
    lvglVersion?: string | undefined;
    lvglInclude?: string;
    additionalSources?: readonly FontSourceParams[];
    /** How the font is made, as a command line. */
    opts_string?: string;
    lv_fallback?: string | undefined;
}

export interface GlyphProperties {
    encoding: number;
    dx: number;
    x: number;
    y: number;
    width: number;
    height: number;
    glyphBitmap: GlyphBitmap;
    source: { filePath: string; size: number; encoding: number };
}

/** A font as the `Font` of a project is made from it. */
export interface FontProperties {
    name: string;
    renderingEngine: string;
    source: { filePath: string; size: number };
    bpp: number;
    threshold: number;
    height: number;
    ascent: number;
    descent: number;
    glyphs: GlyphProperties[];

    // Fonts for LVGL
    embeddedFontFile?: string;
    lvglGlyphs?: { encodings: readonly EncodingRange[]; symbols: string };
    /** In LVGL's binary format, in Base64. */
    lvglBinFile?: string;
    /** In C. */
    lvglSourceFile?: string;
}

export interface ExtractFont {
    fontProperties: FontProperties;
    /** The codes that the file holds, in its own order. */
    allEncodings: readonly number[];
    start(): Promise<void>;
    /** Only for engines that can make one character alone. */
    getGlyph?(encoding: number): GlyphProperties | undefined;
    getAllGlyphs?(): Iterable<GlyphProperties>;
    freeResources(): void;
}

export function makeFontProperties(params: FontExtractParams, ascender: number, descender: number): FontProperties {
    const [ascent, descent] = [Math.round(ascender), Math.round(-descender)];
    const { name = '', relativeFilePath: filePath, renderingEngine, size, threshold, bpp } = params;
    return { name, renderingEngine, source: { filePath, size }, bpp, threshold, height: ascent + descent, ascent, descent, glyphs: [] };
}

export function makeEmptyGlyph({ relativeFilePath: filePath, size }: FontExtractParams, encoding: number): GlyphProperties {
    const glyphBitmap = { width: 0, height: 0, pixelArray: [] };
    return { encoding, dx: 0, x: 0, y: 0, width: 0, height: 0, glyphBitmap, source: { filePath, size, encoding } };
}

type EngineClass = new (params: FontExtractParams) => ExtractFont;

const engines = new Map<string, () => Promise<EngineClass>>([
    ['freetype', async () => (await import('./freetype-extract.ts')).FreeTypeExtract],
    ['LVGL', async () => (await import('../lvgl/lvgl-extract.ts')).LvglExtract]
]);

/** For engines that need a page. Each comes with its first use. */
export function registerFontEngine(name: string, load: () => Promise<EngineClass>): void {
    engines.set(name, load);
}

export async function createFontExtract(params: FontExtractParams): Promise<ExtractFont> {
    const load = engines.get(params.renderingEngine);
    if (!load) throw new Error(`There is nothing here that draws fonts by "${params.renderingEngine}".`);
    return new (await load())(params);
}

export async function extractFont(params: FontExtractParams): Promise<FontProperties> {
    const engine = await createFontExtract(params);
    try {
        await engine.start();
        if (params.createGlyphs) engine.fontProperties.glyphs = await inSlices(getGlyphs(engine, params));
        return engine.fontProperties;
    } finally {
        engine.freeResources();
    }
}

/** In steps: there may be tens of thousands, in a page that goes on meanwhile. */
function* getGlyphs(engine: ExtractFont, params: FontExtractParams): Generator<void, GlyphProperties[]> {
    const glyphs: GlyphProperties[] = [];
    for (const glyph of drawGlyphs(engine, params)) {
        if (glyph) glyphs.push(glyph);
        yield;
    }
    return glyphs;
}

function* drawGlyphs(engine: ExtractFont, { encodings, getAllGlyphs }: FontExtractParams): Generator<GlyphProperties | undefined> {
    if (engine.getGlyph) for (const code of encodings ? getEncodingArrayFromEncodingRanges(encodings) : engine.allEncodings) yield engine.getGlyph(code);
    else if (getAllGlyphs) yield* engine.getAllGlyphs!();
}
