import type { FreeType, RenderedGlyph } from '../../../assets/common/fonts/extraction/freetype.ts';
import type { Font, Glyph } from './font.ts';

export const TypefaceStyle = { italic: 1, bold: 2 } as const;

/** Points that are pixels. */
const RESOLUTION = 72;
/** How far a pixel of height leans to the right: 12 degrees. */
const SLANT = 0.2126;
/** Bold letters are thicker by this share of their size. */
const WEIGHT = 1 / 24;

/** A font of a typeface file. Its characters are drawn when they are first needed. */
export function openTypefaceFont(freeType: FreeType, file: Uint8Array, size: number, style: number): Font {
    const typeface = freeType.openFont(file, size, RESOLUTION);
    const glyphs = new Map<number, Glyph | undefined>();
    let isOpen = true;
    const draw = (code: number): Glyph | undefined => {
        let drawn = typeface.render(code);
        if (drawn && style & TypefaceStyle.bold) drawn = embolden(drawn, size * WEIGHT);
        if (drawn && style & TypefaceStyle.italic) drawn = slant(drawn);
        return drawn && { advance: Math.round(drawn.advance * 16), width: drawn.width, height: drawn.height, x: drawn.left, y: drawn.top - drawn.height, coverage: drawn.coverage };
    };
    return {
        lineHeight: Math.round(typeface.lineHeight),
        baseLine: -Math.floor(typeface.descender),
        underlinePosition: Math.round(typeface.descender / 2),
        underlineThickness: Math.max(1, Math.round(size / 20)),
        glyph(code) {
            if (isOpen && !glyphs.has(code)) glyphs.set(code, draw(code));
            return glyphs.get(code);
        },
        kerning: () => 0,
        close() {
            if (isOpen) typeface.close();
            isOpen = false;
        }
    };
}

/** Makes a picture wider; each of its pixels follows from the row above or below the base line and the place in it. */
function redraw(glyph: RenderedGlyph, left: number, width: number, read: (row: number, column: number) => number): RenderedGlyph {
    const coverage = new Uint8Array(width * glyph.height);
    for (let row = 0; row < glyph.height; row++)
        for (let column = 0; column < width; column++) coverage[row * width + column] = Math.round(read(row, column + left - glyph.left));
    return { ...glyph, left, width, coverage };
}

/** The coverage at a place between two pixels. */
function between({ width, coverage }: RenderedGlyph, row: number, column: number): number {
    const whole = Math.floor(column);
    const pixel = (x: number) => (x >= 0 && x < width ? coverage[row * width + x]! : 0);
    return pixel(whole) + (pixel(whole + 1) - pixel(whole)) * (column - whole);
}

function embolden(glyph: RenderedGlyph, strength: number): RenderedGlyph {
    if (glyph.width === 0) return glyph;
    const steps = Math.ceil(strength);
    const thick = redraw(glyph, glyph.left, glyph.width + steps, (row, column) =>
        Math.max(...Array.from({ length: steps + 1 }, (_, step) => between(glyph, row, column - Math.min(step, strength)))));
    return { ...thick, advance: glyph.advance + Math.round(strength) };
}

function slant(glyph: RenderedGlyph): RenderedGlyph {
    if (glyph.width === 0) return glyph;
    const shift = (row: number) => (glyph.top - row - 0.5) * SLANT;
    const left = glyph.left + Math.floor(shift(glyph.height - 1));
    const right = glyph.left + glyph.width + Math.ceil(shift(0));
    return redraw(glyph, left, right - left, (row, column) => between(glyph, row, column - shift(row)));
}
