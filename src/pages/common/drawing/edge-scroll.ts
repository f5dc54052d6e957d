import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { Point } from './transform.ts';

/** How wide the zone inside the border is in which a gesture scrolls the view, in pixels. */
const ZONE = 10;
/** Pixels a second at the zone's inner edge, and this far beyond it. */
const SLOWEST = 50;
const FASTEST = 800;
const FULL_SPEED_AT = 50;

export interface EdgePointer {
    clientX: number;
    clientY: number;
    /** Of the last move that went anywhere: only who moves towards a border scrolls. */
    movementX: number;
    movementY: number;
}

/** How deep the pointer is in the zones; positive at the left and the top, 0 outside. */
export function getEdgeDepth({ left, top, width, height }: ObjectRect, pointer: EdgePointer): Point {
    return {
        x: depth(left, left + width, pointer.clientX, pointer.movementX),
        y: depth(top, top + height, pointer.clientY, pointer.movementY)
    };
}

function depth(start: number, end: number, place: number, movement: number): number {
    if (place < start + ZONE && movement < 0) return start + ZONE - place;
    if (place > end - ZONE && movement > 0) return end - ZONE - place;
    return 0;
}

/** The way of the view in this many milliseconds. */
export function getEdgeScroll(depth: number, time: number): number {
    if (depth === 0) return 0;
    const speed = SLOWEST + (Math.min(Math.abs(depth), FULL_SPEED_AT) / FULL_SPEED_AT) * (FASTEST - SLOWEST);
    return (Math.sign(depth) * speed * time) / 1000;
}
