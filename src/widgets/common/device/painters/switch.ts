/*
 * Paints a switch as a rounded track with a round knob at the right when on and at the left when
 * off. The track's fill depends on the state too, while the knob keeps the style's colour.
 */
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { fillRoundedRect, setBackColor, setColor } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface SwitchLook {
    isOn: boolean;
    style: DrawnStyle;
}

/** Between the knob and the border of the track. */
const GAP = 2;

export function paintSwitch(surface: Surface, { isOn, style }: SwitchLook): void {
    const { width, height } = surface;
    const { padding } = style;
    const border = style.borderSize.left;
    const [x, y] = [padding.left, padding.top];
    const [trackWidth, trackHeight] = [width - padding.left - padding.right, height - padding.top - padding.bottom];
    setColor(style.borderColor);
    setBackColor(isOn ? style.activeBackgroundColor : style.backgroundColor);
    fillRoundedRect(surface, x, y, x + trackWidth - 1, y + trackHeight - 1, border, trackHeight / 2);

    // A track 32 high with a border of 1 gives a knob of 32 - 2 × 3 = 26. Sideways it stays one
    // pixel from the border instead of GAP.
    const knob = trackHeight - 2 * (GAP + border);
    const left = isOn ? x + trackWidth - knob - (1 + border) : x + 1 + border;
    const top = y + GAP + border;
    setBackColor(style.color);
    fillRoundedRect(surface, left, top, left + knob - 1, top + knob - 1, 1, knob / 2 + 2);
}
