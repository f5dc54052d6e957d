/*
 * Paints a button as a text and swaps in disabledStyle while it isn't enabled; the rest of the
 * look reaches paintText unchanged.
 */
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import { paintText, type TextLook } from './text.ts';

export function paintButton(surface: Surface, { isEnabled, disabledStyle, ...look }: TextLook & { isEnabled: boolean; disabledStyle: DrawnStyle }): void {
    paintText(surface, isEnabled ? look : { ...look, style: disabledStyle });
}
