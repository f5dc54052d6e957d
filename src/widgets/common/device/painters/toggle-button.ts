import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import { paintText } from './text.ts';

interface ToggleButtonLook {
    width: number;
    height: number;
    isChecked: boolean;
    text1: string;
    style: DrawnStyle;
    /** These belong to a checked button. */
    text2: string;
    checkedStyle: DrawnStyle;
}

export function paintToggleButton(surface: Surface, { width, height, isChecked, text1, text2, style, checkedStyle }: ToggleButtonLook): void {
    paintText(surface, { width, height, ...(isChecked ? { text: text2, style: checkedStyle } : { text: text1, style }) });
}
