import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { fillRect, setColor } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

/** The ground on which the program of the device draws. */
export function paintCanvas(surface: Surface, { width, height, style }: { width: number; height: number; style: DrawnStyle }): void {
    setColor(style.backgroundColor);
    fillRect(surface, 0, 0, width - 1, height - 1);
}
