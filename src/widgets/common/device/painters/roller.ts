import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawBackground } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface RollerLook {
    width: number;
    height: number;
    style: DrawnStyle;
    selectedValueStyle: DrawnStyle;
}

/** The band in the middle marks the selected value. */
export function paintRoller(surface: Surface, { width, height, style, selectedValueStyle }: RollerLook): void {
    drawBackground(surface, 0, 0, width, height, style, true);
    const { font, borderSize, padding } = selectedValueStyle;
    if (!font) return;
    const band = borderSize.top + padding.top + font.height + padding.bottom + borderSize.bottom;
    drawBackground(surface, 0, (height - band) / 2, width, band, selectedValueStyle, true);
}
