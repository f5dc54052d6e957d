declare module 'opentype.js' {
    export interface Glyph {
        unicodes: number[];
        advanceWidth?: number;
        getBoundingBox(): { x1: number; y1: number; x2: number; y2: number };
        draw(context: CanvasRenderingContext2D, x: number, y: number, fontSize: number, options?: { hinting?: boolean }, font?: Font): void;
    }

    export interface Font {
        supported: boolean;
        unitsPerEm: number;
        ascender: number;
        descender: number;
        glyphs: { length: number; get(index: number): Glyph };
        charToGlyph(character: string): Glyph;
    }

    export function parse(buffer: ArrayBuffer): Font;
}
