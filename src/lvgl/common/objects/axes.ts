import { Direction, Flag, ScrollSnap } from '../constants/codes.ts';

/** The sides of an object along an axis, as a finger pulls: to what it is pulled by a positive distance, and by a negative one. */
export const axes = {
    x: { from: 'x1', to: 'x2', start: 'left', end: 'right', toStart: Direction.left, toEnd: Direction.right, chain: Flag.scrollChainHor, snap: 'scrollSnapX' },
    y: { from: 'y1', to: 'y2', start: 'top', end: 'bottom', toStart: Direction.top, toEnd: Direction.bottom, chain: Flag.scrollChainVer, snap: 'scrollSnapY' }
} as const;
export type Axis = keyof typeof axes;

/** A distance along one axis. */
export const along = (axis: Axis, distance: number): [x: number, y: number] => (axis === 'x' ? [distance, 0] : [0, distance]);

/** The point between two ends that comes to rest where content snaps. */
export const snapPoint = (align: number, from: number, to: number): number =>
    align === ScrollSnap.start ? from : align === ScrollSnap.end ? to : from + Math.trunc((to - from + 1) / 2);
