/*
 * Draws text that is broken into lines, with alignment, selection, colours per character and
 * decoration. `drawText` walks down the lines and along their characters, painting the background
 * of a selected character before `drawGlyph` puts its shape on top. The distance walked then tells
 * `decorate` how long its lines must be. Glyph pixels go straight to `mix`, so `drawGlyph` clips
 * them itself.
 */
import { advanceOf, findGlyph, type Font, widthOfUnknown } from '../text/font.ts';
import { breakLines, type Characters, type TextStyle } from '../text/lines.ts';
import { type Area, areaAt, grow, widthOf } from './area.ts';
import { fill, fillBetween } from './fill.ts';
import type { Surface } from './surface.ts';

export const TextAlign = { auto: 0, left: 1, center: 2, right: 3 } as const;
export const TextDecoration = { underline: 1, strikethrough: 2 } as const;

export interface TextLook extends TextStyle {
    color: number;
    opa: number;
    align: number;
    decoration: number;
    /** Version 8 strikes a text through the middle of its line. */
    strikesMiddle?: boolean;
    /** Marked characters, from the first up to the one before `to`. */
    selection?: { from: number; to: number; color: number; background: number } | undefined;
    /** Lines break at this width; without it, at the area's. */
    maxWidth?: number;
    /** Moves the text within its area. */
    offsetX?: number;
    offsetY?: number;
}

/** Draws a text into an area, line by line. */
export function drawText(surface: Surface, area: Area, { codes, colors }: Characters, look: TextLook): void {
    const { font, letterSpace, selection } = look;
    const height = font.lineHeight + look.lineSpace;
    let y = area.y1 + (look.offsetY ?? 0);
    for (const line of breakLines(codes, look, look.maxWidth ?? widthOf(area))) {
        if (y > surface.clip.y2) return;
        // Lines above the clip still move `y` on. One more line height is left as a margin before
        // a line counts as out of sight.
        if (y + height + font.lineHeight < surface.clip.y1) {
            y += height;
            continue;
        }
        // Negative when the line is wider than the area: centred with -5 left over, it begins 2
        // pixels left of the area.
        const rest = widthOf(area) - line.width;
        const start = area.x1 + (look.offsetX ?? 0) + (look.align === TextAlign.center ? Math.trunc(rest / 2) : look.align === TextAlign.right ? rest : 0);
        let x = start;
        for (let i = line.from; i < line.to; i++) {
            const advance = advanceOf(font, codes[i]!, codes[i + 1] ?? 0);
            const isSelected = selection !== undefined && i >= selection.from && i < selection.to;
            if (isSelected) fill(surface, areaAt(x, y, advance + letterSpace, font.lineHeight), 0, selection.background, look.opa);
            drawGlyph(surface, font, codes[i]!, x, y, isSelected ? selection.color : (colors?.[i] ?? look.color), look.opa);
            // A character without an advance adds no letter space either, so the next one starts
            // at the same place.
            if (advance > 0) x += advance + letterSpace;
        }
        decorate(surface, look, start, y, x - start);
        y += height;
    }
}

function decorate(surface: Surface, look: TextLook, x: number, y: number, width: number): void {
    const { font, color, opa, decoration } = look;
    if (!decoration || width <= 0) return;
    const thickness = Math.max(1, font.underlineThickness);
    // `top` is the middle of the stroke: with a thickness of 3 and `top` 20 it covers rows 19 to
    // 21.
    const line = (top: number) => fill(surface, areaAt(x, top - (thickness >> 1), width, thickness), 0, color, opa);
    if (decoration & TextDecoration.underline) line(y + font.lineHeight - font.baseLine - font.underlinePosition);
    // Adding half the thickness cancels the shift in `line`, so the stroke begins at the computed
    // row. With a line height of 24 and a base line of 4 that is row 13, or 12 in the middle.
    if (decoration & TextDecoration.strikethrough)
        line(y + (look.strikesMiddle ? font.lineHeight >> 1 : Math.trunc(((font.lineHeight - font.baseLine) * 2) / 3)) + (thickness >> 1));
}

/** Draws a character into the line whose upper left corner is given. */
export function drawGlyph(surface: Surface, font: Font, code: number, x: number, y: number, color: number, opa: number): void {
    if (code < 32) return;
    const glyph = findGlyph(font, code)?.glyph;
    // A character the font lacks shows as an empty frame one pixel thick, unless its width is 0.
    if (!glyph) {
        const box = areaAt(x, y, widthOfUnknown(font, code), font.lineHeight);
        if (widthOf(box) > 0) fillBetween(surface, box, 0, grow(box, -1), 0, color, opa);
        return;
    }
    const left = x + glyph.x;
    // `glyph.y` counts upwards from the base line. With a line height of 20, a base line of 4 and
    // a glyph 12 high, 0 gives rows 4 to 15 and -3 gives rows 7 to 18.
    const top = y + font.lineHeight - font.baseLine - glyph.height - glyph.y;
    const { clip } = surface;
    const x1 = Math.max(left, clip.x1);
    const x2 = Math.min(left + glyph.width - 1, clip.x2);
    const y2 = Math.min(top + glyph.height - 1, clip.y2);
    for (let row = Math.max(top, clip.y1); row <= y2; row++) {
        let at = surface.at(x1, row);
        // Skips the rows and columns of the glyph that the clip cuts off.
        let source = (row - top) * glyph.width + x1 - left;
        for (let column = x1; column <= x2; column++, at += 4, source++) {
            const coverage = glyph.coverage[source]!;
            if (coverage > 0) surface.mix(at, color, opa === 255 ? coverage : (coverage * opa) / 255);
        }
    }
}
