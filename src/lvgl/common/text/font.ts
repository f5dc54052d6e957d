/** The picture of one character. */
export interface Glyph {
    /** In sixteenths of a pixel. */
    advance: number;
    width: number;
    height: number;
    x: number;
    /** The lower edge above the base line. */
    y: number;
    /** 0 to 255, row by row. */
    coverage: Uint8Array;
}

/** What texts are drawn with. Characters that it doesn't have come from the fallback font. */
export interface Font {
    readonly lineHeight: number;
    /** From the bottom of the line up to the base line. */
    readonly baseLine: number;
    readonly underlinePosition: number;
    readonly underlineThickness: number;
    readonly fallback?: Font;
    glyph(code: number): Glyph | undefined;
    /** In sixteenths of a pixel. */
    kerning(code: number, next: number): number;
    /** Gives back what the font holds outside the engine. */
    close?(): void;
}

/** A glyph with the font that has it. */
export function findGlyph(font: Font, code: number): { glyph: Glyph; font: Font } | undefined {
    for (let from: Font | undefined = font; from; from = from.fallback) {
        const glyph = from.glyph(code);
        if (glyph) return { glyph, font: from };
    }
    return undefined;
}

const TAB = 9;

/** An unknown character shows as an empty box, unless it is one that joins or parts others. */
export const widthOfUnknown = (font: Font, code: number) => (code === 0x200b || code === 0x200c || code === 0x200d ? 0 : font.lineHeight >> 1);

/** Pixels from one character to the next. */
export function advanceOf(font: Font, code: number, next: number): number {
    if (code < 32 && code !== TAB) return 0;
    const found = findGlyph(font, code === TAB ? 32 : code);
    if (!found) {
        const width = widthOfUnknown(font, code);
        return width > 0 ? width + 2 : 0;
    }
    const advance = found.glyph.advance * (code === TAB ? 2 : 1);
    return (advance + found.font.kerning(code, next) + 8) >> 4;
}
