import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import { paintText, type TextLook } from './text.ts';

export function paintInput(surface: Surface, { text, unit, ...look }: TextLook & { unit: string }): void {
    paintText(surface, { ...look, text: unit ? `${text} ${unit}` : text });
}
