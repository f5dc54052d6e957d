import { type Font, parse } from 'opentype.js';

/** Reads a font file, and the codes of its characters in the file's order. */
export function parseFont(bytes: Uint8Array): { font: Font; codes: number[] } {
    const font = tryToParse(bytes);
    if (!font?.supported) throw new Error('Font is not supported!');
    const codes: number[] = [];
    for (let index = 0; index < font.glyphs.length; index++) {
        // Characters that look alike share their drawing: a no-break space that of the space.
        codes.push(...font.glyphs.get(index).unicodes);
    }
    return { font, codes };
}

/** The parser fails at damaged files in ways that tell users nothing. */
function tryToParse(bytes: Uint8Array): Font | undefined {
    try {
        return parse(bytes.slice().buffer);
    } catch (error) {
        console.warn('A font file could not be read:', error);
        return undefined;
    }
}
