import type { DrawnStyle } from '../../../pages/common/device-drawing/drawn.ts';
import { drawBackground } from '../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';

const WIDTH = 2;
const SIDES = { top: WIDTH, right: WIDTH, bottom: WIDTH, left: WIDTH };

/** Marks the widget that the keys go to, where it has no text and ground whose colours could tell. */
export function paintFocusFrame(surface: Surface, style: DrawnStyle, borderColor: string): void {
    const frame = { ...style, borderSize: SIDES, borderColor, backgroundImage: undefined, opacity: 255 };
    drawBackground(surface, 0, 0, surface.width, surface.height, frame, true, 'transparent');
}
