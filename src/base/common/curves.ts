type Point = readonly [x: number, y: number];

/**
 * Splits a quadratic Bézier curve of three points, or a cubic one of four, at a position between 0 and 1. The result
 * lists x and y of the points of the first half, then of the second without the point that they share.
 */
export function splitCurveAt(
    position: number,
    x1: number,
    y1: number,
    x2: number,
    y2: number,
    x3: number,
    y3: number,
    x4?: number,
    y4?: number
): number[] {
    if (!(position > 0 && position < 1)) throw new RangeError('spliteCurveAt requires position > 0 && position < 1');
    let points: Point[] = [
        [x1, y1],
        [x2, y2],
        [x3, y3]
    ];
    if (x4 !== undefined && y4 !== undefined) points.push([x4, y4]);
    const first: Point[] = [points[0]!];
    const second: Point[] = [points.at(-1)!];
    // Each round joins neighbours; the outer points are those of the halves, and the last one is where they meet.
    while (points.length > 1) {
        points = points.slice(1).map((point, index) => interpolate(points[index]!, point, position));
        first.push(points[0]!);
        if (points.length > 1) second.unshift(points.at(-1)!);
    }
    return [...first, ...second].flat();
}

const interpolate = (a: Point, b: Point, position: number): Point => [a[0] + position * (b[0] - a[0]), a[1] + position * (b[1] - a[1])];
