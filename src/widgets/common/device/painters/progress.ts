/*
 * Paints a progress bar in two layers: the whole surface as ground, then the finished part on top,
 * so the order of the two calls matters.
 */
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawBackground } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface ProgressLook {
    /** From 0 to 100. */
    percent: number;
    isHorizontal: boolean;
    style: DrawnStyle;
}

/** The bar has the colour of the style, and its borders and corners too. */
export function paintProgress(surface: Surface, { percent, isHorizontal, style }: ProgressLook): void {
    const { width, height } = surface;
    drawBackground(surface, 0, 0, width, height, style, true);
    const length = Math.round(((isHorizontal ? width : height) * percent) / 100);
    // At 25 percent a width of 128 gives 32 pixels from the left. A vertical bar is measured up
    // from the bottom edge.
    if (isHorizontal) drawBackground(surface, 0, 0, length, height, style, false);
    else drawBackground(surface, 0, height - length, width, length, style, false);
}
