/*
 * Turns font files into an LVGL font and hands it on in the shape that the rest of the font code
 * takes. The order of calls matters: start reads the files, waits for the converter and keeps its
 * answer, from which getAllGlyphs then yields the characters. Before start has finished,
 * fontProperties is undefined and getAllGlyphs yields nothing.
 */
import { fromBase64, toBase64 } from '../../../../base/common/base64.ts';
import { getFontVarName } from '../../../../project/common/project/asset-names.ts';
import { projectFiles } from '../../../../project/common/store/project-files.ts';
import type { EncodingRange } from '../encodings.ts';
import type { ExtractFont, FontExtractParams, FontProperties, FontSourceParams, GlyphProperties } from '../extraction/font-extract.ts';
import { convertLvglFont, type LvglFont } from './convert.ts';

/**
 * Without mapped_from a range keeps its own codes: from 32 to 127 gives 32, 127, 32. With
 * mapped_from 97, the range 65 to 70 gives 65, 70, 97.
 */
const toTriples = (ranges: readonly EncodingRange[] = []): number[] => ranges.flatMap(({ from, to, mapped_from: target = from }) => [from, to, target]);

/**
 * An embedded file wins over the one on disk, which then isn't read; its path is still passed on.
 */
async function readSource({ embeddedFontFile, absoluteFilePath, encodings, symbols = '' }: FontSourceParams) {
    const bytes = embeddedFontFile ? fromBase64(embeddedFontFile) : await projectFiles().read(absoluteFilePath);
    return { path: absoluteFilePath, bytes, ranges: toTriples(encodings), symbols };
}

/** Makes fonts for LVGL, all characters at once. */
export class LvglExtract implements ExtractFont {
    declare fontProperties: FontProperties;
    readonly allEncodings: readonly number[] = [];
    private font: LvglFont | undefined;

    constructor(private readonly params: FontExtractParams) {}

    async start(): Promise<void> {
        const { name = '', relativeFilePath: filePath, size, bpp, threshold, encodings = [], symbols = '', additionalSources = [] } = this.params;
        // The font's own file stays first, and start relies on that when it embeds sources[0]. One
        // file that can't be read rejects the whole start before anything is converted.
        const sources = await Promise.all([this.params, ...additionalSources].map(readSource));
        const font = await convertLvglFont(name, {
            sources,
            size,
            bpp,
            output: getFontVarName(name),
            include: this.params.lvglInclude ?? '',
            options: this.params.opts_string ?? '',
            ...(this.params.lv_fallback && { fallback: this.params.lv_fallback })
        });
        this.font = font;
        const { ascent, descent } = font;
        // The converter counts descent below 0, fontProperties above it: ascent 12 and descent -3
        // become height 15 and descent 3.
        this.fontProperties = {
            name,
            renderingEngine: 'LVGL',
            source: { filePath, size },
            embeddedFontFile: this.params.embeddedFontFile ?? toBase64(sources[0]!.bytes),
            ...{ bpp, threshold, height: ascent - descent, ascent, descent: -descent, glyphs: [] },
            lvglGlyphs: { encodings, symbols },
            lvglBinFile: toBase64(font.binary),
            lvglSourceFile: font.source
        };
    }

    /** With a byte for each pixel, whatever depth the font has. */
    *getAllGlyphs(): Generator<GlyphProperties> {
        const { relativeFilePath: filePath, size } = this.params;
        for (const { code: encoding, advance, coverage, ...box } of this.font?.glyphs ?? []) {
            const { width, height } = box;
            // The advance is rounded to two decimals, so 7.4375 becomes 7.44.
            yield { encoding, dx: Number(advance.toFixed(2)), ...box, glyphBitmap: { width, height, pixelArray: [...coverage] }, source: { filePath, size, encoding } };
        }
    }

    freeResources(): void {}
}
