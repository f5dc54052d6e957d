import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawText } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface UpDownLook {
    width: number;
    height: number;
    text: string;
    downButtonText?: string | undefined;
    upButtonText?: string | undefined;
    style: DrawnStyle;
    buttonsStyle: DrawnStyle;
}

/** The value between its buttons. Their size follows from their font: without one nothing is drawn. */
export function paintUpDown(surface: Surface, { width, height, text, downButtonText, upButtonText, style, buttonsStyle }: UpDownLook): void {
    const { font, padding } = buttonsStyle;
    if (!font) return;
    const button = padding.left + font.height + padding.right;
    drawText(surface, downButtonText || '<', 0, 0, button, height, buttonsStyle, false);
    drawText(surface, text, button, 0, width - 2 * button, height, style, false);
    drawText(surface, upButtonText || '>', width - button, 0, button, height, buttonsStyle, false);
}
