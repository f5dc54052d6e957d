import { type EncodingRange, getEncodingArrayFromEncodingRanges } from '../encodings.ts';
import type { GlyphBitmap } from '../glyph-bitmap.ts';

/* Fonts are made from font files by engines: one opens a file, tells its measures and draws single characters. */

export interface FontExtractParams {
    name?: string;
    absoluteFilePath: string;
    /** The same file from the project's folder. */
    relativeFilePath: string;
    renderingEngine: string;
    bpp: number;
    /** In points. */
    size: number;
    threshold: number;
    createGlyphs?: boolean;
    /** Absent: all characters of the file. */
    encodings?: readonly EncodingRange[];
    /** Characters without pixels. */
    createBlankGlyphs?: boolean;
    /** A character that the file lacks is left out instead of being empty. */
    doNotAddGlyphIfNotFound?: boolean;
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
}

export interface ExtractFont {
    fontProperties: FontProperties;
    /** The codes that the file holds, in its own order. */
    allEncodings: readonly number[];
    start(): Promise<void>;
    getGlyph(encoding: number): GlyphProperties | undefined;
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

const engines = new Map<string, () => Promise<EngineClass>>([['freetype', async () => (await import('./freetype-extract.ts')).FreeTypeExtract]]);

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
        if (params.createGlyphs) {
            const codes = params.encodings ? getEncodingArrayFromEncodingRanges(params.encodings) : engine.allEncodings;
            engine.fontProperties.glyphs = codes.flatMap(code => engine.getGlyph(code) ?? []);
        }
        return engine.fontProperties;
    } finally {
        engine.freeResources();
    }
}
