export interface Point {
    x: number;
    y: number;
}

export interface Rect {
    left: number;
    top: number;
    width: number;
    height: number;
}

/** The distance of two points, or of one from the origin. */
export function pointDistance(a: Point, b: Point = { x: 0, y: 0 }): number {
    return Math.hypot(a.x - b.x, a.y - b.y);
}

/** @contract */
export function pointTranslate(point: Point, dx: number, dy: number): Point {
    return { x: point.x + dx, y: point.y + dy };
}

/** @contract */
export function midPoint(a: Point, b: Point): Point {
    return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 };
}

/** The point of the segment from a to b that is nearest to the given one. */
export function closestPointOnSegment(point: Point, a: Point, b: Point): Point {
    const dx = b.x - a.x;
    const dy = b.y - a.y;
    const squaredLength = dx * dx + dy * dy;
    if (squaredLength === 0) return { x: a.x, y: a.y };
    const along = ((point.x - a.x) * dx + (point.y - a.y) * dy) / squaredLength;
    const position = Math.max(0, Math.min(1, along));
    return { x: a.x + position * dx, y: a.y + position * dy };
}

/** The border belongs to the rectangle. */
export function pointInRect({ x, y }: Point, { left, top, width, height }: Rect): boolean {
    return x >= left && x <= left + width && y >= top && y <= top + height;
}

/** @contract */
export function rectClone({ left, top, width, height }: Rect): Rect {
    return { left, top, width, height };
}

/** The rectangle grown by the amount on every side. */
export function rectExpand({ left, top, width, height }: Rect, amount: number): Rect {
    return { left: left - amount, top: top - amount, width: width + 2 * amount, height: height + 2 * amount };
}

export function rectEqual(a: Rect, b: Rect): boolean {
    return a.left === b.left && a.top === b.top && a.width === b.width && a.height === b.height;
}

/** Whether the inner rectangle lies within the outer one; their borders may touch. */
export function rectContains(outer: Rect, inner: Rect): boolean {
    return (
        inner.left >= outer.left &&
        inner.top >= outer.top &&
        inner.left + inner.width <= outer.left + outer.width &&
        inner.top + inner.height <= outer.top + outer.height
    );
}

/** `rectContains` with the inner rectangle first. @contract */
export function isRectInsideRect(inner: Rect, outer: Rect): boolean {
    return rectContains(outer, inner);
}

/** What two rectangles share; nothing when that is no more than a border. */
export function rectIntersection(a: Rect, b: Rect): Rect | undefined {
    if (!rectOverlap(a, b)) return undefined;
    const [left, top] = [Math.max(a.left, b.left), Math.max(a.top, b.top)];
    return {
        left,
        top,
        width: Math.min(a.left + a.width, b.left + b.width) - left,
        height: Math.min(a.top + a.height, b.top + b.height) - top
    };
}

/** Whether two rectangles share more than a border. */
export function rectOverlap(a: Rect, b: Rect): boolean {
    return a.left < b.left + b.width && b.left < a.left + a.width && a.top < b.top + b.height && b.top < a.top + a.height;
}
