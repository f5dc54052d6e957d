declare module 'opentype.js' {
    export interface Glyph {
        advanceWidth?: number;
        getBoundingBox(): { x1: number; y1: number; x2: number; y2: number };
        draw(context: CanvasRenderingContext2D, x: number, y: number, fontSize: number, options?: { hinting?: boolean }, font?: Font): void;
    }

    export interface Font {
        supported: boolean;
        unitsPerEm: number;
        ascender: number;
        descender: number;
        numGlyphs: number;
        /** Where the glyph of each character stands. */
        tables: { cmap: { glyphIndexMap: Record<number, number> } };
        charToGlyph(character: string): Glyph;
    }

    /** With `lowMemory`, glyphs are read when they are asked for. */
    export function parse(buffer: ArrayBuffer, options?: { lowMemory?: boolean }): Font;
}
