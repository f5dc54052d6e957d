/*
 * Turns single characters of a font file into packed bitmaps with opentype.js. start has to finish
 * first: it parses the file, keeps its character codes and makes the one canvas that all glyphs
 * share. getGlyph then scales a glyph's box to whole pixels, draws the outline and packs the
 * opacity found inside the box.
 */
import type { Font } from 'opentype.js';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import { packCoverage } from '../../common/fonts/glyph-bitmap.ts';
import { type ExtractFont, type FontExtractParams, type FontProperties, type GlyphProperties, makeEmptyGlyph, makeFontProperties } from '../../common/fonts/extraction/font-extract.ts';
import { parseFont } from '../../common/fonts/extraction/opentype.ts';

/** Characters are drawn in the middle of a square with sides of this many pixels. */
const CANVAS_SIZE = 1024;
const ORIGIN = CANVAS_SIZE / 2;
const PIXELS_PER_POINT = 1.333;

/** Draws the outlines of characters on a canvas of the page. */
export class OpenTypeExtract implements ExtractFont {
    declare fontProperties: FontProperties;
    allEncodings: readonly number[] = [];
    private codes = new Set<number>();
    private font: Font | undefined;
    private context: OffscreenCanvasRenderingContext2D | undefined;
    private readonly fontSize: number;

    constructor(private readonly params: FontExtractParams) {
        this.fontSize = PIXELS_PER_POINT * params.size;
    }

    async start(): Promise<void> {
        const { font, codes } = parseFont(await projectFiles().read(this.params.absoluteFilePath));
        this.font = font;
        this.allEncodings = codes;
        this.codes = new Set(codes);
        this.context = new OffscreenCanvas(CANVAS_SIZE, CANVAS_SIZE).getContext('2d', { willReadFrequently: true })!;
        this.fontProperties = makeFontProperties(this.params, font.ascender * this.scale, font.descender * this.scale);
    }

    private get scale(): number {
        // Pixels per font unit: size 12 is 15.996 pixels, so with 2048 units a unit is about
        // 0.0078 pixels.
        return this.fontSize / (this.font!.unitsPerEm || 1000);
    }

    getGlyph(encoding: number): GlyphProperties | undefined {
        const { params, context, scale, fontSize } = this;
        const result = makeEmptyGlyph(params, encoding);
        // For a missing character opentype.js would return its placeholder glyph, so the codes are
        // asked first.
        const glyph = this.codes.has(encoding) ? this.font!.charToGlyph(String.fromCodePoint(encoding)) : undefined;
        if (!glyph) return params.doNotAddGlyphIfNotFound ? undefined : result;
        const box = glyph.getBoundingBox();
        // Rounded outwards, so that partly covered edges aren't cut: 0.4 to 7.2 becomes 0 to 8.
        const [x1, y1, x2, y2] = [Math.floor(box.x1 * scale), Math.floor(box.y1 * scale), Math.ceil(box.x2 * scale), Math.ceil(box.y2 * scale)];
        const [width, height] = [x2 - x1, y2 - y1];
        Object.assign(result, { dx: Math.ceil((glyph.advanceWidth ?? 0) * scale), x: x1, y: y1, width, height });
        // A space ends here: it has an advance but an empty box.
        if (params.createBlankGlyphs || width <= 0 || height <= 0) return result;
        context!.clearRect(0, 0, CANVAS_SIZE, CANVAS_SIZE);
        glyph.draw(context as unknown as CanvasRenderingContext2D, ORIGIN, ORIGIN, fontSize, { hinting: true }, this.font);
        // Fonts count y upwards and the canvas downwards, so the top row is ORIGIN - y2: for y2 =
        // 12, row 500.
        const { data } = context!.getImageData(ORIGIN + x1, ORIGIN - y2, width, height);
        // The fourth byte of each pixel is its opacity, which on a cleared canvas is how far the
        // outline covers it.
        const coverage = Uint8Array.from({ length: width * height }, (_, pixel) => data[pixel * 4 + 3]!);
        result.glyphBitmap = packCoverage(coverage, width, height, params.bpp, params.threshold);
        return result;
    }

    freeResources(): void {}
}
