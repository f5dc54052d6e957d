/*
 * Draws single characters of a font file with FreeType and turns them into glyphs of a project's
 * font. `start` has to finish before glyphs are asked for: it reads the file, opens the typeface
 * and fills the measures and codes. Each drawn glyph may then enlarge the font's measures, so
 * these are final only after the last one. The FreeType instance is shared, while a typeface
 * belongs to one extractor until `freeResources`.
 */
import { projectFiles } from '../../../../project/common/store/project-files.ts';
import { packCoverage } from '../glyph-bitmap.ts';
import { type ExtractFont, type FontExtractParams, type FontProperties, type GlyphProperties, makeEmptyGlyph, makeFontProperties } from './font-extract.ts';
import { type FreeType, startFreeType, type Typeface } from './freetype.ts';
import { parseFont } from './opentype.ts';

/** Points have this many pixels an inch. */
const RESOLUTION = 100;

let loadWasm: () => Promise<Uint8Array> = () => Promise.reject(new Error('FreeType is not part of this program.'));
let freeType: Promise<FreeType> | undefined;

/** Whoever makes fonts says where FreeType's WebAssembly comes from. */
export function provideFreeType(load: () => Promise<Uint8Array>): void {
    loadWasm = load;
    // Forgets the instance already started, so that the next use loads from the new place.
    freeType = undefined;
}

/** One for everything in this program. */
export function getFreeType(): Promise<FreeType> {
    freeType ??= loadWasm().then(startFreeType);
    // A failed start is forgotten, so a later call tries again; the present caller still gets the
    // error.
    freeType.catch(() => (freeType = undefined));
    return freeType;
}

export class FreeTypeExtract implements ExtractFont {
    declare fontProperties: FontProperties;
    allEncodings: readonly number[] = [];
    private typeface: Typeface | undefined;

    constructor(private readonly params: FontExtractParams) {}

    async start(): Promise<void> {
        const bytes = await projectFiles().read(this.params.absoluteFilePath);
        const { openFont } = await getFreeType();
        this.typeface = openFont(bytes, this.params.size, RESOLUTION);
        this.fontProperties = makeFontProperties(this.params, this.typeface.ascender, this.typeface.descender);
        // If this throws, the typeface is already open; `extractFont` closes it through
        // `freeResources`.
        this.allEncodings = parseFont(bytes).codes;
    }

    getGlyph(encoding: number): GlyphProperties | undefined {
        const { params, fontProperties: font } = this;
        const glyph = makeEmptyGlyph(params, encoding);
        // Comes before drawing, so `doNotAddGlyphIfNotFound` has no effect on blank glyphs.
        if (params.createBlankGlyphs) return glyph;
        const rendered = this.typeface?.render(encoding);
        if (!rendered) return params.doNotAddGlyphIfNotFound ? undefined : glyph;
        glyph.dx = Math.ceil(rendered.advance);
        const { left, top, width, height, coverage } = rendered;
        // A space has no pixels but keeps its advance.
        if (width > 0 && height > 0) {
            // `y` is the bottom edge from the base line: top 9 and height 13 give -4.
            Object.assign(glyph, { x: left, y: top - height, width, height, glyphBitmap: packCoverage(coverage, width, height, params.bpp, params.threshold) });
            font.ascent = Math.max(font.ascent, top);
            font.descent = Math.max(font.descent, height - top);
            font.height = font.ascent + font.descent;
        }
        return glyph;
    }

    freeResources(): void {
        this.typeface?.close();
        // Keeps a second call from freeing the same memory again.
        this.typeface = undefined;
    }
}
