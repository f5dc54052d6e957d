import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { LVGLWidget } from './lvgl-widget.ts';

const DIRECTIONS = [
    { start: 'left', size: 'width', near: 'LEFT', far: 'RIGHT' },
    { start: 'top', size: 'height', near: 'TOP', far: 'BOTTOM' }
] as const;

/**
 * What a widget has to say to be seen in the rectangle that is wanted, or in a part of it. LVGL places objects by alignments and layouts, so
 * that follows from what the last picture was made of; the widget may have changed since. What is given in per cent, or follows from the
 * content, is no matter of dragging.
 */
export function toStoredRect(widget: LVGLWidget, wanted: Partial<ObjectRect>): Partial<ObjectRect> {
    const { autoSize, rect: shown, shownFrom: from } = widget;
    const align = widget.getMainStyle('align');
    const stored: Partial<ObjectRect> = {};
    for (const { start, size, near, far } of DIRECTIONS) {
        const isSized = widget[`${size}Unit`] === 'px' && autoSize !== size && autoSize !== 'both';
        const sizeNow = isSized ? shown[size] + widget[size] - from[size] : shown[size];
        const wantedSize = isSized ? (wanted[size] ?? sizeNow) : sizeNow;
        // An alignment moves the corner of what becomes larger.
        const getShift = (before: number) => getAlignedPart(align, near, far, wantedSize) - getAlignedPart(align, near, far, before);
        const place = wanted[start];
        if (widget[`${start}Unit`] === 'px')
            stored[start] = place === undefined ? widget[start] + getShift(sizeNow) : place + from[start] - shown[start] + getShift(shown[size]);
        // What is shown may have another size than the widget says.
        if (isSized && wanted[size] !== undefined) stored[size] = wanted[size] === shown[size] ? from[size] : wanted[size];
    }
    return stored;
}

/** How much of its size lies before the point at which an object is aligned. */
function getAlignedPart(align: unknown, near: string, far: string, size: number): number {
    const name = typeof align === 'string' && !align.startsWith('OUT_') ? align : 'DEFAULT';
    if (name === 'DEFAULT' || name.includes(near)) return 0;
    return name.includes(far) ? size : Math.floor(size / 2);
}
