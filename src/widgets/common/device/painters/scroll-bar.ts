/*
 * Paints a scroll bar as a button at each end, a track between them and a thumb on the track. The
 * longer side of the surface sets the direction, and a square surface counts as vertical. The
 * thumb goes on after the track, which would otherwise cover it.
 */
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawText, fillRect, setColor } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

export interface ScrollState {
    numItems: number;
    position: number;
    itemsPerPage: number;
}

interface ScrollBarLook {
    state: ScrollState;
    leftButtonText?: string | undefined;
    rightButtonText?: string | undefined;
    /** Its colour is that of the track. */
    style: DrawnStyle;
    thumbStyle: DrawnStyle;
    buttonsStyle: DrawnStyle;
}

/** The thumb isn't shorter than a button. */
export function getThumb({ numItems, position, itemsPerPage }: ScrollState, track: number, button: number): { start: number; length: number } {
    // With 100 items, 20 a page and position 25, a track of 200 has its thumb at 50 with length
    // 40. Zero items make this a division by zero, so the painter uses the result only when there
    // are items.
    return { start: Math.floor((position * track) / numItems), length: Math.max(Math.floor((itemsPerPage * track) / numItems), button) };
}

export function paintScrollBar(surface: Surface, look: ScrollBarLook): void {
    const { width, height } = surface;
    const { style, thumbStyle, buttonsStyle } = look;
    if (!buttonsStyle.font) return;
    const isHorizontal = width > height;
    // Buttons are squares on the shorter side.
    const button = isHorizontal ? height : width;
    const length = isHorizontal ? width : height;
    const drawButton = (text: string, at: number) => drawText(surface, text, isHorizontal ? at : 0, isHorizontal ? 0 : at, button, button, buttonsStyle, false);
    // The corners given to fillRect are inclusive, hence the - 1.
    const fillPart = (from: number, size: number, color: string | undefined) => {
        setColor(color);
        if (isHorizontal) fillRect(surface, from, 0, from + size - 1, height - 1);
        else fillRect(surface, 0, from, width - 1, from + size - 1);
    };

    drawButton(look.leftButtonText || '<', 0);
    const track = length - 2 * button;
    fillPart(button, track, style.color);
    const thumb = getThumb(look.state, track, button);
    if (look.state.numItems) fillPart(button + thumb.start, thumb.length, thumbStyle.color);
    drawButton(look.rightButtonText || '>', length - button);
}
