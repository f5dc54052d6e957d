/*
 * Checks the geometry on small cases worked out by hand: nearest points, rectangles that contain
 * or overlap others, a growing bounding rectangle, and split curves. The tests share nothing but
 * the `rect` shorthand.
 */
import { expect, test } from 'vitest';
import { BoundingRectBuilder } from './bounding-rect-builder.ts';
import { splitCurveAt } from './curves.ts';
import { closestPointOnSegment, pointDistance, pointInRect, rectContains, rectExpand, rectOverlap } from './geometry.ts';

const rect = (left: number, top: number, width: number, height: number) => ({ left, top, width, height });

test('the nearest point of a segment', () => {
    const closest = (x: number, y: number) => closestPointOnSegment({ x, y }, { x: 0, y: 0 }, { x: 10, y: 10 });
    // The positions along the segment are 100 / 200 = 0.5, then -0.25 and 2.5, which are clamped
    // to its ends.
    expect([closest(0, 10), closest(-5, 0), closest(20, 30)]).toEqual([
        { x: 5, y: 5 },
        { x: 0, y: 0 },
        { x: 10, y: 10 }
    ]);
    // A segment without length would otherwise divide by zero.
    expect(closestPointOnSegment({ x: 3, y: 4 }, { x: 1, y: 1 }, { x: 1, y: 1 })).toEqual({ x: 1, y: 1 });
    expect(pointDistance({ x: 3, y: 4 })).toBe(5);
});

test('places of rectangles', () => {
    const page = rect(0, 0, 100, 50);
    expect([pointInRect({ x: 100, y: 50 }, page), pointInRect({ x: 50, y: 51 }, page)]).toEqual([true, false]);
    expect([rect(0, 0, 100, 50), rect(90, 10, 20, 20), rect(10, 60, 10, 10)].map(other => rectContains(page, other))).toEqual([true, false, false]);
    // An empty rectangle inside the page still overlaps it, while one that begins at its right
    // border, 100, does not.
    expect([rect(90, 10, 20, 20), rect(10, 10, 0, 0), rect(100, 0, 10, 10), rect(0, -20, 10, 10)].map(other => rectOverlap(page, other))).toEqual([
        true,
        true,
        false,
        false
    ]);
    expect(rectExpand(page, 5)).toEqual(rect(-5, -5, 110, 60));
});

test('a bounding rectangle holds everything that was added', () => {
    const builder = new BoundingRectBuilder();
    // This unit rectangle stands only for "nothing added": it does not widen the later results.
    expect(builder.getRect()).toEqual(rect(0, 0, 1, 1));
    builder.addPoint(5, 7);
    expect(builder.getRect()).toEqual(rect(5, 7, 0, 0));
    builder.addRect(rect(-10, 20, 5, 5));
    builder.addRect(undefined);
    // Left to right is -10 to 5, top to bottom 7 to 25.
    expect(builder.getRect()).toEqual(rect(-10, 7, 15, 18));
});

test('a curve is split into halves of the same kind', () => {
    // Both halves share the middle point, here (1, 1), so three points become five and, below,
    // four become seven.
    expect(splitCurveAt(0.5, 0, 0, 1, 2, 2, 0)).toEqual([0, 0, 0.5, 1, 1, 1, 1.5, 1, 2, 0]);
    expect(splitCurveAt(0.5, 0, 0, 0, 8, 8, 8, 8, 0)).toEqual([0, 0, 0, 4, 2, 6, 4, 6, 6, 6, 8, 4, 8, 0]);
    for (const position of [0, 1, NaN]) expect(() => splitCurveAt(position, 0, 0, 1, 2, 2, 0)).toThrow(RangeError);
});
