import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawBackground } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface RectangleLook {
    width: number;
    height: number;
    style: DrawnStyle;
    /** The ground has the style's background colour, else its colour. */
    isBackground: boolean;
}

export function paintRectangle(surface: Surface, { width, height, style, isBackground }: RectangleLook): void {
    drawBackground(surface, 0, 0, width, height, style, isBackground);
}
