import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { Point } from './transform.ts';

/** The names of the cursors over the handles of a selection. */
export const RESIZE_HANDLES = ['nw-resize', 'n-resize', 'ne-resize', 'w-resize', 'e-resize', 'sw-resize', 's-resize', 'se-resize'] as const;
export type ResizeHandleType = (typeof RESIZE_HANDLES)[number];

/** Rounds the new place of an edge, or lets it snap. */
export interface SnapEdges {
    x(value: number): number;
    y(value: number): number;
}

/** The rectangle after one of its handles was moved by the distance. No edge passes the opposite one: at least one unit remains. */
export function resizeRect({ left, top, width, height }: ObjectRect, handle: ResizeHandleType, distance: Point, snap: SnapEdges): ObjectRect {
    const sides = handle.slice(0, handle.indexOf('-'));
    let [right, bottom] = [left + width, top + height];
    if (sides.includes('n')) top = Math.min(snap.y(top + distance.y), bottom - 1);
    if (sides.includes('s')) bottom = Math.max(snap.y(bottom + distance.y), top + 1);
    if (sides.includes('w')) left = Math.min(snap.x(left + distance.x), right - 1);
    if (sides.includes('e')) right = Math.max(snap.x(right + distance.x), left + 1);
    return { left, top, width: right - left, height: bottom - top };
}
