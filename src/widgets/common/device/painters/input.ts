/*
 * Paints an input field, either at rest with the unit behind the text, or during typing without
 * the unit but with a caret.
 */
import { decodeEscapes } from '../../../../base/common/text.ts';
import { drawBackground, drawText, drawVLine, measureStr, placeText, setColor } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import { paintText, type TextLook } from './text.ts';

export function paintInput(surface: Surface, { text, unit, ...look }: TextLook & { unit: string }): void {
    paintText(surface, { ...look, text: unit ? `${text} ${unit}` : text });
}

/** A text that is being typed, with the caret behind it. */
export function paintTypedText(surface: Surface, { text, style }: TextLook): void {
    const inner = drawBackground(surface, 0, 0, surface.width, surface.height, style, true);
    const { x1, y1, x2, y2 } = inner;
    drawText(surface, text, x1, y1, x2 - x1 + 1, y2 - y1 + 1, style, false, undefined, true);
    const { font } = style;
    if (!font) return;
    // The caret's place follows from the decoded characters, not from the escapes as they were
    // typed.
    const textWidth = measureStr(decodeEscapes(text), font);
    const { left, top } = placeText(inner, textWidth, font.height, style);
    setColor(style.color);
    surface.lineWidth = 1;
    // Behind a text that is wider than the field the caret would be out of sight, so it stops at
    // the last inner column.
    drawVLine(surface, Math.min(left + textWidth, x2), top, font.height - 1);
}
