export interface Box {
    left: number;
    top: number;
    right: number;
    bottom: number;
}

export interface Size {
    width: number;
    height: number;
}

/** The side of the anchor on which a floating box prefers to stand, and the edge that both share. */
export type Placement = 'below-start' | 'below-end' | 'above-center' | 'beside';

const EDGE = 6;

/** Where the box stands in the window: on its preferred side, on the opposite one when only that has room, always inside. */
export function place(anchor: Box, box: Size, window: Size, placement: Placement, gap = 0): { left: number; top: number } {
    const beside = placement === 'beside';
    const above = placement === 'above-center';
    const side = (start: number, end: number, size: number, limit: number, first: 'before' | 'after') => {
        const before = start - gap - size;
        const after = end + gap;
        const fits = { before: before >= EDGE, after: after + size <= limit - EDGE };
        const other = first === 'before' ? 'after' : 'before';
        return (fits[first] || !fits[other] ? first : other) === 'before' ? before : after;
    };
    const left = beside
        ? side(anchor.left, anchor.right, box.width, window.width, 'after')
        : placement === 'below-end'
          ? anchor.right - box.width
          : above
            ? (anchor.left + anchor.right - box.width) / 2
            : anchor.left;
    const top = beside ? anchor.top : side(anchor.top, anchor.bottom, box.height, window.height, above ? 'before' : 'after');
    const inside = (value: number, size: number, limit: number) => Math.max(EDGE, Math.min(value, limit - size - EDGE));
    return { left: Math.round(inside(left, box.width, window.width)), top: Math.round(inside(top, box.height, window.height)) };
}
