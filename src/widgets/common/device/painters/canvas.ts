import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { fillRect, setColor } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

/** The ground on which the program of the device draws. */
export function paintCanvas(surface: Surface, { style }: { style: DrawnStyle }): void {
    setColor(style.backgroundColor);
    fillRect(surface, 0, 0, surface.width - 1, surface.height - 1);
}
