import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawText } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

export interface TextLook {
    width: number;
    height: number;
    text: string;
    style: DrawnStyle;
}

export function paintText(surface: Surface, { width, height, text, style }: TextLook): void {
    drawText(surface, text, 0, 0, width, height, style, false);
}
