import type { DrawnBitmap, DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import {
    styleIsHorzAlignLeft,
    styleIsHorzAlignRight,
    styleIsVertAlignBottom,
    styleIsVertAlignTop
} from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

interface BitmapLook {
    style: DrawnStyle;
    /** Absent while it is being loaded. */
    bitmap?: DrawnBitmap | undefined;
}

/** Draws the picture in its own size. Of one that is too large the left upper part can be seen. */
export function paintBitmap(surface: Surface, { style, bitmap }: BitmapLook): void {
    if (!bitmap) return;
    const { width, height } = surface;
    const { top, right, bottom, left } = style.padding;
    let x = Math.floor((width - bitmap.width) / 2);
    if (styleIsHorzAlignLeft(style)) x = left;
    else if (styleIsHorzAlignRight(style)) x = width - 1 - right - bitmap.width;
    let y = Math.floor((height - bitmap.height) / 2);
    if (styleIsVertAlignTop(style)) y = top;
    else if (styleIsVertAlignBottom(style)) y = height - 1 - bottom - bitmap.height;
    [x, y] = [Math.max(x, 0), Math.max(y, 0)];
    surface.drawBitmap(bitmap, x, y);
}
