/*
 * Paints a toggle button as a plain text over the whole surface. The checked state picks text and
 * style together, so one state's text never appears in the other's style.
 */
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import { paintText } from './text.ts';

interface ToggleButtonLook {
    isChecked: boolean;
    text1: string;
    style: DrawnStyle;
    /** These belong to a checked button. */
    text2: string;
    checkedStyle: DrawnStyle;
}

export function paintToggleButton(surface: Surface, { isChecked, text1, text2, style, checkedStyle }: ToggleButtonLook): void {
    paintText(surface, isChecked ? { text: text2, style: checkedStyle } : { text: text1, style });
}
