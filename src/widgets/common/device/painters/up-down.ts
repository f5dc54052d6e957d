import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawText } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface UpDownLook {
    text: string;
    downButtonText?: string | undefined;
    upButtonText?: string | undefined;
    style: DrawnStyle;
    buttonsStyle: DrawnStyle;
    /** Of one that is being pressed. */
    downButtonStyle?: DrawnStyle;
    upButtonStyle?: DrawnStyle;
}

/** The size of a button follows from its font; 0: there is none. */
export const getButtonWidth = ({ font, padding }: DrawnStyle): number => (font ? padding.left + font.height + padding.right : 0);

/** The value between its buttons. Without them nothing is drawn. */
export function paintUpDown(surface: Surface, look: UpDownLook): void {
    const { width, height } = surface;
    const { text, downButtonText, upButtonText, style, buttonsStyle } = look;
    const { downButtonStyle = buttonsStyle, upButtonStyle = buttonsStyle } = look;
    const button = getButtonWidth(buttonsStyle);
    if (!button) return;
    drawText(surface, downButtonText || '<', 0, 0, button, height, downButtonStyle, false);
    drawText(surface, text, button, 0, width - 2 * button, height, style, false);
    drawText(surface, upButtonText || '>', width - button, 0, button, height, upButtonStyle, false);
}
