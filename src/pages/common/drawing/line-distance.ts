/*
 * Measures how far a point is from a connection line by plain geometry. The first query for a
 * shape cuts its cubic curves into straight pieces and keeps their corners together with a
 * bounding box; later queries with the same shape object reuse both. A query tries the box first,
 * and only a point near it is compared with the pieces one by one.
 */
import type { LineShape } from './line-route.ts';
import type { Point } from './transform.ts';

/* Lines are found by calculation: asking the page costs a hundred times as much. */

/** Straight pieces that stand for each cubic one. */
const PIECES = 6;

interface Track {
    left: number;
    top: number;
    right: number;
    bottom: number;
    /** The corners, x and y in turn. */
    corners: Float64Array;
}

/**
 * Keyed by the shape object itself, so its points must not change after the first query; a new
 * route needs a new shape.
 */
const tracks = new WeakMap<LineShape, Track>();

function trackOf(shape: LineShape): Track {
    let track = tracks.get(shape);
    if (!track) tracks.set(shape, (track = makeTrack(shape.points)));
    return track;
}

function makeTrack(points: readonly Point[]): Track {
    // The first point, then PIECES corners for each cubic: 7 points are 2 cubics, so 13 corners
    // and 26 numbers.
    const corners = new Float64Array(2 * (1 + (PIECES * (points.length - 1)) / 3));
    let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
    let count = 0;
    const add = (x: number, y: number) => {
        corners[count++] = x;
        corners[count++] = y;
        [left, top, right, bottom] = [Math.min(left, x), Math.min(top, y), Math.max(right, x), Math.max(bottom, y)];
    };
    add(points[0]!.x, points[0]!.y);
    for (let start = 0; start + 3 < points.length; start += 3) {
        const [a, b, c, d] = points.slice(start, start + 4) as [Point, Point, Point, Point];
        for (let piece = 1; piece <= PIECES; piece++) {
            const t = piece / PIECES;
            const r = 1 - t;
            const at = (axis: 'x' | 'y') => r ** 3 * a[axis] + 3 * r * r * t * b[axis] + 3 * r * t * t * c[axis] + t ** 3 * d[axis];
            add(at('x'), at('y'));
        }
    }
    return { left, top, right, bottom, corners };
}

/** How far the point is from the line; infinite beyond the reach. */
export function distanceToLine(shape: LineShape, { x, y }: Point, reach: number): number {
    const { left, top, right, bottom, corners } = trackOf(shape);
    if (x < left - reach || x > right + reach || y < top - reach || y > bottom + reach) return Infinity;
    let nearest = Infinity;
    for (let index = 0; index + 3 < corners.length; index += 2) {
        const [ax, ay] = [corners[index]!, corners[index + 1]!];
        const [dx, dy] = [corners[index + 2]! - ax, corners[index + 3]! - ay];
        const length = dx * dx + dy * dy;
        // Where the nearest place lies on the piece, from 0 to 1; `length` is squared. From (0, 0)
        // to (10, 0), the point (13, 4) gives 1.3, held to 1, and so a distance of 5. A piece
        // without length would give NaN, hence the 0.
        const along = length === 0 ? 0 : Math.max(0, Math.min(1, ((x - ax) * dx + (y - ay) * dy) / length));
        nearest = Math.min(nearest, Math.hypot(ax + along * dx - x, ay + along * dy - y));
    }
    // The widened box is only a coarse test: a point inside it can still be out of reach.
    return nearest <= reach ? nearest : Infinity;
}
