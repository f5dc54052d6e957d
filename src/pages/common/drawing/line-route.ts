/*
 * Turns two end points, and the rectangles of the components they belong to, into a curve as path
 * data, points and a label position. With both rectangles known, the way is first laid out as four
 * or six corners and then smoothed into cubics; otherwise a simpler curve is made from the ends
 * alone, looping when the end isn't to the right of the start. Both ways finish in the same
 * function, which writes the path from the points, so the two always describe one line.
 */
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { Point } from './transform.ts';

/* The shapes of connection lines. They leave and enter components horizontally, and keep clear of both when they run back. */

export interface LineShape {
    /** Path data. */
    lineShape: string;
    /** Where a label is centred. */
    center: Point;
    /** The line in cubic pieces: a start, then two pulls and an end for each. */
    points: readonly Point[];
}

/** The longest straight piece at a connector, and the distance that is kept from components. */
const SPACE = 30;
/** How tightly corners are taken: beside connectors, and between. */
const OUTER = 0.8;
/**
 * Fractions of the way towards a corner at which a pull is set: the nearer to 1, the sharper the
 * turn.
 */
const INNER = 0.98;
/** Of the curve for lines with a loose end. */
const NODE_WIDTH = 100;
const CURVE_SCALE = 0.75;

const point = (x: number, y: number): Point => ({ x, y });
export const pointOnSegment = (p: Point, q: Point, fraction: number): Point => point(p.x + fraction * (q.x - p.x), p.y + fraction * (q.y - p.y));
const middle = (p: Point, q: Point): Point => pointOnSegment(p, q, 0.5);
const write = ({ x, y }: Point): string => `${round(x)} ${round(y)}`;
/**
 * Two decimals, for the path text only; `points` keeps the exact values.
 */
const round = (value: number): number => Math.round(value * 100) / 100;

export function generateConnectionLinePath(start: Point, source: ObjectRect | undefined, end: Point, target: ObjectRect | undefined): LineShape {
    if (source && target) return smooth(route(start, source, end, target));
    return generateFallbackLinkPath(start, end, Math.max(source?.height ?? 0, target?.height ?? 0));
}

/** The corners of the way. */
function route(start: Point, source: ObjectRect, end: Point, target: ObjectRect): Point[] {
    // Ends that are level to within one unit give a straight line, without a tiny step; the line
    // then starts at the height of its end.
    if (start.x < end.x && Math.abs(start.y - end.y) <= 1) start = point(start.x, end.y);
    const [sourceBottom, targetBottom] = [source.top + source.height, target.top + target.height];
    const areSideBySide = sourceBottom >= target.top && source.top <= targetBottom;
    if (start.x + SPACE < end.x || (areSideBySide && start.x < end.x)) {
        // Where less than two full stubs fit, they meet halfway: a gap of 40 gives stubs of 20,
        // one of 100 gives 30 each and leaves 40 for the crossing.
        const stub = Math.min(SPACE, (end.x - start.x) / 2);
        return [start, point(start.x + stub, start.y), point(end.x - stub, end.y), end];
    }
    // Out to the right, up or down to `first`, back across to `second`, and into the end from the
    // left. The crossing is level only if both heights are equal.
    const around = (first: number, second: number) => [
        start,
        point(start.x + SPACE, start.y),
        point(start.x + SPACE, first),
        point(end.x - SPACE, second),
        point(end.x - SPACE, end.y),
        end
    ];
    if (areSideBySide) {
        // Passes on the side where the edges lie closer together. Tops at 0 and 10 with bottoms at
        // 50 and 100 differ by 10 and 50, so the line runs above, at -30; a tie goes below.
        const isAbove = Math.abs(source.top - target.top) < Math.abs(sourceBottom - targetBottom);
        const y = isAbove ? Math.min(source.top, target.top) - SPACE : Math.max(sourceBottom, targetBottom) + SPACE;
        return around(y, y);
    }
    if (start.y > end.y) {
        // The rectangles don't overlap in height, so the line passes between them. With 40 between
        // them the gap is 20 and both heights coincide; with 100 it is 30, and the crossing
        // slants.
        const gap = Math.min(SPACE, (source.top - targetBottom) / 2);
        return around(source.top - gap, targetBottom + gap);
    }
    const gap = Math.min(SPACE, (target.top - sourceBottom) / 2);
    return around(sourceBottom + gap, target.top - gap);
}

/**
 * The curve touches the ends and the middles of the inner segments, while corners only pull at it.
 * Both pulls beside such a middle lie on one segment, so the pieces join without a kink.
 */
function smooth(corners: readonly Point[]): LineShape {
    const on = pointOnSegment;
    const [p0, p1, p2, p3, p4, p5] = corners as [Point, Point, Point, Point, Point?, Point?];
    let points: Point[];
    if (!p4 || !p5) {
        const m = middle(p1, p2);
        points = [p0, on(p0, p1, OUTER), on(m, p1, INNER), m, on(m, p2, INNER), on(p3, p2, OUTER), p3];
    } else {
        const [m1, m2, m3] = [middle(p1, p2), middle(p2, p3), middle(p3, p4)];
        points = [
            ...[p0, on(p0, p1, OUTER), on(m1, p1, OUTER), m1, on(m1, p2, INNER), on(m2, p2, INNER), m2],
            ...[on(m2, p3, INNER), on(m3, p3, INNER), m3, on(m3, p4, OUTER), on(p5, p4, OUTER), p5]
        ];
    }
    // Four corners make 7 points and six make 13; index 3 or 6 is the joint halfway.
    return shapeOf(points, points[points.length === 7 ? 3 : 6]!);
}

/**
 * Needs one start and then whole groups of three, since each group becomes one `C` command.
 */
function shapeOf(points: readonly Point[], center: Point): LineShape {
    const pieces = [];
    for (let index = 1; index < points.length; index += 3) pieces.push(`C${points.slice(index, index + 3).map(write).join(' ')}`);
    return { lineShape: `M${write(points[0]!)}${pieces.join('')}`, center, points };
}

/** A line of which one end hangs loose. */
export function generateFallbackLinkPath(start: Point, end: Point, nodeHeight: number): LineShape {
    const [dx, dy] = [end.x - start.x, end.y - start.y];
    if (dx > 0) {
        const distance = Math.hypot(dx, dy);
        // Grows with the distance up to 100, then stays at 75: ends 40 apart get a pull of 30.
        const pull = NODE_WIDTH * (distance < NODE_WIDTH ? (CURVE_SCALE * distance) / NODE_WIDTH : CURVE_SCALE);
        return shapeOf([start, point(start.x + pull, start.y), point(end.x - pull, end.y), end], middle(start, end));
    }
    return loopBack(start, end, nodeHeight);
}

function loopBack(start: Point, end: Point, nodeHeight: number): LineShape {
    const [dx, dy] = [end.x - start.x, end.y - start.y];
    // From 0.2 to 0.4, by the smaller of the two distances: 50 gives 0.3, so the loop reaches 30
    // units out at either end.
    const scale = 0.4 - 0.2 * Math.max(0, (NODE_WIDTH - Math.min(Math.abs(dx), Math.abs(dy))) / NODE_WIDTH);
    const half = nodeHeight / 2;
    const isDown = dy > 0;
    const sign = isDown ? 1 : -1;
    // Lets the same formulas serve both directions: `nearer` picks the height closer to the start,
    // `farther` the one closer to the end.
    const [nearer, farther] = isDown ? [Math.min, Math.max] : [Math.max, Math.min];
    // Between level ends there is no height to halve, so the loop hangs one node height below
    // them.
    const mid = point(Math.floor(end.x - dx / 2), dy === 0 ? end.y + nodeHeight : Math.floor(end.y - dy / 2));
    const between = (end.y + mid.y) / 2;
    // The turns stand half a node from their ends, but no farther than halfway to the middle. For
    // heights 0 and 200 with a node of 60, they are at 30 and 170.
    const top = point(start.x + NODE_WIDTH * scale, nearer(between - dy / 2, start.y + sign * half));
    const bottom = point(end.x - NODE_WIDTH * scale, farther(between, end.y - sign * half));
    const x = (start.x + top.x) / 2;
    const first = point(x, start.y);
    let second = point(top.x, farther(start.y, top.y - sign * half));
    let third = point(x, nearer(mid.y, top.y + sign * half));
    let fourth = point(bottom.x, farther(mid.y, bottom.y - sign * half));
    // True when the middle didn't cut the pull short; the comparison is exact because `nearer`
    // returns one of its arguments unchanged. Pulls are then halved unless the ends are far apart,
    // and the third goes straight below or above the turn.
    if (third.y === top.y + sign * half) {
        if (Math.abs(dy) < half * 10) {
            second = point(second.x, top.y - (sign * half) / 2);
            fourth = point(fourth.x, bottom.y - (sign * half) / 2);
        }
        third = point(top.x, third.y);
    }
    const last = point((end.x + bottom.x) / 2, end.y);
    // Each piece goes on in the direction in which the one before it ends.
    const mirrored = (pull: Point, end: Point) => point(2 * end.x - pull.x, 2 * end.y - pull.y);
    // Four cubics in 13 points, joined at `top`, `mid` and `bottom`.
    const points = [
        ...[start, first, second, top],
        ...[mirrored(second, top), third, mid],
        ...[mirrored(third, mid), fourth, bottom],
        ...[mirrored(fourth, bottom), last, end]
    ];
    return shapeOf(points, mid);
}
