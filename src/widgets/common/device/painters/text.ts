/*
 * Writes a text with the whole surface as its box, leaving its look to the style; the toggle
 * button is painted through it too.
 */
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawText } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

export interface TextLook {
    text: string;
    style: DrawnStyle;
}

export function paintText(surface: Surface, { text, style }: TextLook): void {
    drawText(surface, text, 0, 0, surface.width, surface.height, style, false);
}
