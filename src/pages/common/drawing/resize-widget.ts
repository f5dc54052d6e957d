import type { ObjectRect } from '../../../project/common/model/class-info.ts';

/** How a widget follows when its parent is resized: bits of its edges, and of its sides. */
export interface Resizing {
    pinToEdge?: number;
    fixSize?: number;
}

export const PIN_TO_LEFT = 1;
export const PIN_TO_RIGHT = 2;
export const PIN_TO_TOP = 4;
export const PIN_TO_BOTTOM = 8;
export const FIX_WIDTH = 1;
export const FIX_HEIGHT = 2;

interface Side {
    start: number;
    size: number;
}

/** Pinned edges keep their distance, the others scale; a fixed size stays with the pinned edge, or around the middle. */
function resizeSide({ start, size }: Side, before: number, after: number, isStartPinned: boolean, isEndPinned: boolean, isFixed: boolean): Side {
    // A container that was designed without any size can't say how anything scales.
    const scale = before === 0 ? 1 : after / before;
    const end = after - (before - (start + size));
    if (isStartPinned && isEndPinned) return { start, size: end - start };
    if (isFixed) return { start: isStartPinned ? start : isEndPinned ? end - size : (start + size / 2) * scale - size / 2, size };
    const from = isStartPinned ? start : start * scale;
    return { start: from, size: (isEndPinned ? end : (start + size) * scale) - from };
}

/** Where a widget goes in a container that is shown at another size than the one it was designed at. */
export function resizeWidget(widget: ObjectRect, before: ObjectRect, after: ObjectRect, { pinToEdge = 0, fixSize = 0 }: Resizing = {}): ObjectRect {
    const has = (flags: number, flag: number) => (flags & flag) !== 0;
    const horizontal = resizeSide(
        { start: widget.left, size: widget.width },
        before.width,
        after.width,
        has(pinToEdge, PIN_TO_LEFT),
        has(pinToEdge, PIN_TO_RIGHT),
        has(fixSize, FIX_WIDTH)
    );
    const vertical = resizeSide(
        { start: widget.top, size: widget.height },
        before.height,
        after.height,
        has(pinToEdge, PIN_TO_TOP),
        has(pinToEdge, PIN_TO_BOTTOM),
        has(fixSize, FIX_HEIGHT)
    );
    return { left: horizontal.start, top: vertical.start, width: horizontal.size, height: vertical.size };
}
