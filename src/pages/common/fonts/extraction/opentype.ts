import { type Font, parse } from 'opentype.js';

/** Reads a font file, and the codes of its characters in the file's order. */
export function parseFont(bytes: Uint8Array): { font: Font; codes: number[] } {
    const font = parse(bytes.slice().buffer);
    if (!font.supported) throw new Error('Font is not supported!');
    const codes: number[] = [];
    for (let index = 0; index < font.glyphs.length; index++) {
        const { unicode } = font.glyphs.get(index);
        if (unicode !== undefined) codes.push(unicode);
    }
    return { font, codes };
}
