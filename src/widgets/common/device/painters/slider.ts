/*
 * Paints a slider as a thin rounded track with a round knob over it. The geometry comes from
 * getSliderTrack, which is exported so that other code can use the same positions.
 */
import { clamp } from '../../../../base/common/numbers.ts';
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { fillRoundedRect, setBackColor } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface SliderLook {
    value: number;
    min: number;
    max: number;
    style: DrawnStyle;
}

/** Where the middle of the knob can go, and the size of that. */
export function getSliderTrack({ width, height }: { width: number; height: number }, { padding }: DrawnStyle) {
    // The knob fills the height between the paddings. Without padding, 200 × 20 gives a knob of 20
    // whose middle starts at 10 and has 180 pixels to move in.
    const knob = height - padding.top - padding.bottom;
    return { start: padding.left + knob / 2, length: width - padding.left - padding.right - knob, knob };
}

export function paintSlider(surface: Surface, { value, min, max, style }: SliderLook): void {
    const { padding } = style;
    const { start, length, knob } = getSliderTrack(surface, style);
    const thickness = (8 * knob) / 20;
    const top = padding.top + (knob - thickness) / 2;
    setBackColor(style.backgroundColor);
    fillRoundedRect(surface, start - thickness / 2, top, start + length + thickness / 2 - 1, top + thickness - 1, 0, thickness / 2);

    // Values outside the range stay at the ends. With that track, 25 of 0 to 100 puts the middle
    // at 10 + 0.25 × 179 = 54.75.
    const center = start + clamp((value - min) / (max - min), 0, 1) * (length - 1);
    // Without a range there is no place for the knob.
    if (!Number.isFinite(center)) return;
    setBackColor(style.color);
    fillRoundedRect(surface, center - knob / 2, padding.top, center - knob / 2 + knob - 1, padding.top + knob - 1, 0, knob / 2);
}
