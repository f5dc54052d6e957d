/*
 * Turns a font into flat records for the device: glyphs sorted by encoding, their pixels in one
 * array, and runs of consecutive characters that point into the glyphs. getLiteFont keeps one MobX
 * computed for each font and makeFont does the work in it. What is out of range is not cut off or
 * thrown, but listed in the faults for the caller to report.
 */
import { computed, type IComputedValue } from 'mobx';
import type { Font } from '../../../assets/common/fonts/font.ts';
import { depthOf } from '../../../assets/common/fonts/glyph-bitmap.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';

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
    /** What the library's records have no room for. */
    readonly faults: readonly { object: QelObject; text: string }[];
}

const LIMITS = { dx: [-128, 127], w: [0, 255], h: [0, 255], x: [-128, 127], y: [-128, 127] } as const;

const known = new WeakMap<Font, IComputedValue<LiteFont>>();

/** A preview asks with each of its pictures: the font is read anew only when it changes. */
export function getLiteFont(font: Font): LiteFont {
    // The key is held weakly, so a font that is no longer used can be collected together with its
    // computed.
    let made = known.get(font);
    if (!made) known.set(font, (made = computed(() => makeFont(font))));
    return made.get();
}

function makeFont(font: Font): LiteFont {
    const faults: { object: QelObject; text: string }[] = [];
    if (Math.max(font.ascent ?? 0, font.descent ?? 0) > 255) faults.push({ object: font, text: 'The device has no room for fonts of that height' });
    // The runs below need ascending encodings; toSorted leaves the font's own order alone.
    const sorted = font.glyphs.toSorted((a, b) => a.encoding - b.encoding);
    const bytes = sorted.map(glyph => glyph.pixelArray ?? []);
    let pixels_index = 0;
    const glyphs = sorted.map(({ encoding, dx = 0, width = 0, height = 0, x = 0, y = 0 }, position): LiteGlyph => {
        // A glyph without pixels gets no size but keeps its dx. With 6, 0 and 4 bytes, the indexes
        // are 0, 6 and 6.
        const glyph = { encoding, dx, w: bytes[position]!.length > 0 ? width : 0, h: bytes[position]!.length > 0 ? height : 0, x, y, pixels_index };
        for (const [name, [least, greatest]] of Object.entries(LIMITS)) {
            const value = glyph[name as keyof typeof LIMITS];
            // Written as a negation so that NaN, which fails both comparisons, is a fault too.
            if (!(value >= least && value <= greatest)) faults.push({ object: sorted[position]!, text: `The device can't draw the character ${String.fromCodePoint(encoding)}: ${name} is ${value}, and must be from ${least} to ${greatest}` });
        }
        pixels_index += bytes[position]!.length;
        return glyph;
    });
    const groups: { encoding: number; glyphIndex: number; length: number }[] = [];
    for (const [glyphIndex, { encoding }] of glyphs.entries()) {
        // The encodings 32, 33, 34 and 65 give a run of 3 from glyph 0 and a run of 1 from glyph
        // 3. A repeated encoding starts a new run.
        const last = groups.at(-1);
        if (last && encoding === last.encoding + last.length) last.length++;
        else groups.push({ encoding, glyphIndex, length: 1 });
    }
    // encodingStart and encodingEnd describe only the first run, 32 to 34 in that example; without
    // glyphs both are 0.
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
        pixels: Uint8Array.from(bytes.flat()),
        faults
    };
}
