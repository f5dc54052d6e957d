import { packColor } from '../../../pages/common/device-drawing/pixel-color.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';

/** How far it can be seen around its rectangle. */
export const SHADOW_WIDTH = 9;
const OPACITY = 127;

/** Draws a soft shadow around a rectangle. What is under that isn't touched: it may shine through. */
export function paintShadow(surface: Surface, { left, top, width, height }: ObjectRect): void {
    const { bounds } = surface;
    for (let y = Math.max(top - SHADOW_WIDTH, bounds.top); y < Math.min(top + height + SHADOW_WIDTH, bounds.bottom); y++) {
        const isBeside = y >= top && y < top + height;
        for (let x = Math.max(left - SHADOW_WIDTH, bounds.left); x < Math.min(left + width + SHADOW_WIDTH, bounds.right); x++) {
            if (isBeside && x >= left && x < left + width) {
                x = left + width - 1;
                continue;
            }
            // The light comes from the upper left.
            const distance = Math.hypot(Math.max(left + 1 - x, x - left - width, 0), Math.max(top + 1 - y, y - top - height, 0));
            const rest = 1 - distance / SHADOW_WIDTH;
            if (rest > 0) surface.drawPixel(x, y, packColor(0, 0, 0, Math.round(OPACITY * rest * rest)));
        }
    }
}
