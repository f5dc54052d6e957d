/*
 * Paints the field of a drop-down list: the background, the text and, at the right, an arrow whose
 * size depends on the inner height alone.
 */
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { Outline } from '../../../../pages/common/device-drawing/outline.ts';
import { parsePixelColor } from '../../../../pages/common/device-drawing/pixel-color.ts';
import { drawBackground, drawText } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface DropDownListLook {
    text: string;
    style: DrawnStyle;
}

/** The arrow has the colour of the style as it is, not as the display rounds it. */
export function paintDropDownList(surface: Surface, { text, style }: DropDownListLook): void {
    const { x1, y1, x2, y2 } = drawBackground(surface, 0, 0, surface.width, surface.height, style, true);
    const [innerWidth, innerHeight] = [x2 - x1 + 1, y2 - y1 + 1];
    // The text gives up two thirds of the inner height at its right, which is where the arrow
    // begins.
    drawText(surface, text, x1, y1, innerWidth - (2 * innerHeight) / 3, innerHeight, style, false, undefined, true);
    const right = x1 + innerWidth;
    // With an inner height of 30 the arrow reaches from 20 to 10 pixels before the right edge, its
    // tip lies 6 below its ends, and the line is 2 wide.
    new Outline()
        .moveTo(right - (2 * innerHeight) / 3, y1 + 0.4 * innerHeight)
        .lineTo(right - innerHeight / 2, y1 + 0.6 * innerHeight)
        .lineTo(right - innerHeight / 3, y1 + 0.4 * innerHeight)
        .stroke(surface, innerHeight / 15, parsePixelColor(style.color));
}
