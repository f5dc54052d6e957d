import { Font } from '../../../assets/common/fonts/font.ts';
import { depthOf } from '../../../assets/common/fonts/glyph-bitmap.ts';
import type { Problems } from './problems.ts';

/** In a style, in place of a font. */
export const NO_FONT = 0xff;

export interface LiteGlyph {
    readonly encoding: number;
    readonly dx: number;
    readonly w: number;
    readonly h: number;
    readonly x: number;
    readonly y: number;
    readonly pixels_index: number;
}

export interface LiteFont {
    readonly font: Font;
    readonly ascent: number;
    readonly descent: number;
    readonly bpp: number;
    readonly encodingStart: number;
    readonly encodingEnd: number;
    /** Runs of consecutive characters. */
    readonly groups: readonly { encoding: number; glyphIndex: number; length: number }[];
    readonly glyphs: readonly LiteGlyph[];
    readonly pixels: Uint8Array;
}

const LIMITS = { dx: [-128, 127], w: [0, 255], h: [0, 255], x: [-128, 127], y: [-128, 127] } as const;

export function makeFont(font: Font, problems: Problems): LiteFont {
    const sorted = font.glyphs.toSorted((a, b) => a.encoding - b.encoding);
    const bytes = sorted.map(glyph => glyph.pixelArray ?? []);
    let pixels_index = 0;
    const glyphs = sorted.map(({ encoding, dx = 0, width = 0, height = 0, x = 0, y = 0 }, position): LiteGlyph => {
        const glyph = { encoding, dx, w: bytes[position]!.length > 0 ? width : 0, h: bytes[position]!.length > 0 ? height : 0, x, y, pixels_index };
        for (const [name, [least, greatest]] of Object.entries(LIMITS)) {
            const value = glyph[name as keyof typeof LIMITS];
            if (!(value >= least && value <= greatest)) problems.report(sorted[position]!, `The device can't draw the character ${String.fromCodePoint(encoding)}: ${name} is ${value}, and must be from ${least} to ${greatest}`);
        }
        pixels_index += bytes[position]!.length;
        return glyph;
    });
    const groups: { encoding: number; glyphIndex: number; length: number }[] = [];
    for (const [glyphIndex, { encoding }] of glyphs.entries()) {
        const last = groups.at(-1);
        if (last && encoding === last.encoding + last.length) last.length++;
        else groups.push({ encoding, glyphIndex, length: 1 });
    }
    const [first] = groups;
    return {
        font,
        ascent: font.ascent ?? 0,
        descent: font.descent ?? 0,
        bpp: depthOf(font.bpp),
        encodingStart: first?.encoding ?? 0,
        encodingEnd: first ? first.encoding + first.length - 1 : 0,
        groups,
        glyphs,
        pixels: Uint8Array.from(bytes.flat())
    };
}
