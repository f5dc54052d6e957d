/*
 * Fills the whole surface with the look of one style. The caller decides through a flag which of
 * the style's two colours becomes the ground.
 */
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawBackground } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface RectangleLook {
    style: DrawnStyle;
    /** The ground has the style's background colour, else its colour. */
    isBackground: boolean;
}

export function paintRectangle(surface: Surface, { style, isBackground }: RectangleLook): void {
    drawBackground(surface, 0, 0, surface.width, surface.height, style, isBackground);
}
