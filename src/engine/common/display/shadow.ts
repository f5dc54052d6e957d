import { packColor } from '../../../pages/common/device-drawing/pixel-color.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';

/** How far it can be seen around its rectangle. */
export const SHADOW_WIDTH = 9;
const OPACITY = 127;

/** Draws a soft shadow around a rectangle with round corners. What is under that isn't touched: it may shine through. */
export function paintShadow(surface: Surface, { left, top, width, height }: ObjectRect, radius: number): void {
    const { bounds } = surface;
    // The light comes from the upper left.
    const [startX, endX] = [left + 1 + radius, left + width - radius];
    const [startY, endY] = [top + 1 + radius, top + height - radius];
    for (let y = Math.max(top - SHADOW_WIDTH, bounds.top); y < Math.min(top + height + SHADOW_WIDTH, bounds.bottom); y++)
        for (let x = Math.max(left - SHADOW_WIDTH, bounds.left); x < Math.min(left + width + SHADOW_WIDTH, bounds.right); x++) {
            const distance = Math.hypot(Math.max(startX - x, x - endX, 0), Math.max(startY - y, y - endY, 0)) - radius;
            const rest = 1 - distance / SHADOW_WIDTH;
            if (distance > 0 && rest > 0) surface.drawPixel(x, y, packColor(0, 0, 0, Math.round(OPACITY * rest * rest)));
            // The rest of the row up to its other end lies inside.
            else if (distance <= 0 && x < endX - 1) x = Math.floor(endX) - 1;
        }
}
