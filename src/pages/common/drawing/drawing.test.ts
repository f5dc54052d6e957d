/*
 * Checks the geometry behind the drawing editor with plain rectangles and points: resizing with a
 * container, routing and finding lines, zooming, snapping, dragging handles and scrolling at the
 * border. Most cases are tables of inputs and exact results, so a changed constant in a helper
 * shows up here as a changed number.
 */
import { expect, test } from 'vitest';
import { getEdgeDepth, getEdgeScroll } from './edge-scroll.ts';
import { distanceToLine } from './line-distance.ts';
import { generateConnectionLinePath } from './line-route.ts';
import { resizeRect, type ResizeHandleType } from './resize-rect.ts';
import { FIX_WIDTH, PIN_TO_BOTTOM, PIN_TO_LEFT, PIN_TO_RIGHT, PIN_TO_TOP, resizeWidget } from './resize-widget.ts';
import { dragSnap, getSnapGuides, makeSnapLines } from './snap-lines.ts';
import { Transform } from './transform.ts';

const rect = (left: number, top: number, width: number, height: number) => ({ left, top, width, height });

// The container grows from 20 × 20 to 70 × 50, by 3.5 and 2.5. Unpinned, the widget scales with
// it: left 6 × 3.5 = 21, width 8 × 3.5 = 28. A pinned edge keeps its margin of 6, so all four pins
// give 70 - 12 = 58 by 50 - 12 = 38. With fixed sizes the centre scales instead: 10 × 3.5 - 4 =
// 31.
test.each([
    ['nothing pinned', 0, 0, rect(21, 15, 28, 20)],
    ['all edges', PIN_TO_LEFT | PIN_TO_RIGHT | PIN_TO_TOP | PIN_TO_BOTTOM, 0, rect(6, 6, 58, 38)],
    ['both sizes fixed', 0, 3, rect(31, 21, 8, 8)],
    ['left, width fixed', PIN_TO_LEFT, FIX_WIDTH, rect(6, 15, 8, 20)],
    ['right, width fixed', PIN_TO_RIGHT, FIX_WIDTH, rect(56, 15, 8, 20)],
    ['left and top', PIN_TO_LEFT | PIN_TO_TOP, 0, rect(6, 6, 43, 29)],
    ['pins win over a fixed width', PIN_TO_LEFT | PIN_TO_RIGHT, FIX_WIDTH, rect(6, 15, 58, 20)]
])('a widget follows its container: %s', (_, pinToEdge, fixSize, expected) => {
    expect(resizeWidget(rect(6, 6, 8, 8), rect(0, 0, 20, 20), rect(0, 0, 70, 50), { pinToEdge, fixSize })).toEqual(expected);
});

test.each([
    ['forwards', { x: 100, y: 0 }, rect(100, -10, 10, 20), 'M0 0C24 0 30.4 0 50 0C69.6 0 76 0 100 0'],
    ['to a component close by', { x: 40, y: 1 }, rect(40, -10, 10, 20), 'M0 1C16 1 20 1 20 1C20 1 24 1 40 1'],
    ['back, below both', { x: -100, y: 0 }, rect(-100, -10, 10, 20), /^M0 0C24 0 30 4 30 20.*-100 0$/]
])('a line runs %s', (_, end, target, path) => {
    // The source's right edge lies at the start point; in each case the target's left edge lies at
    // the end point.
    const { lineShape } = generateConnectionLinePath({ x: 0, y: 0 }, rect(-10, -10, 10, 20), end, target);
    if (typeof path === 'string') expect(lineShape).toBe(path);
    else expect(lineShape).toMatch(path);
});

test('a line with a loose end is curved, less so when it is short', () => {
    expect(generateConnectionLinePath({ x: 0, y: 0 }, undefined, { x: 50, y: 0 }, undefined).lineShape).toBe('M0 0C37.5 0 12.5 0 50 0');
    // Running back, only the absence of NaN is checked, not the shape.
    expect(generateConnectionLinePath({ x: 0, y: 0 }, undefined, { x: -50, y: 0 }, undefined).lineShape).not.toContain('NaN');
});

test('the view keeps what is under the pointer, and steps through its scales', () => {
    const transform = new Transform();
    transform.clientRect = rect(100, 50, 200, 100);
    // The page's origin sits in the middle of the view: half of 200 by 100.
    expect(transform.pageToOffsetPoint({ x: 0, y: 0 })).toEqual({ x: 100, y: 50 });
    const pointer = { x: 130, y: 70 };
    const before = transform.clientToPagePoint(pointer);
    transform.zoomAt(pointer, 4);
    // Zooming must leave the page point under the pointer where it was, although the pointer isn't
    // at the centre.
    expect(transform.clientToPagePoint(pointer)).toEqual(before);
    // Scales just beside 1 count as 1, so 0.9995 and 1.001 both step to 0.9 and 1.1. Beyond either
    // end of the steps, the scale is its own neighbour on the outer side.
    const steps = [0.005, 0.7, 0.9995, 1.001, 16, 20].map(scale => {
        const { previousScale, nextScale } = new Transform({ scale });
        return [previousScale, nextScale];
    });
    expect(steps).toEqual([[0.005, 0.01], [0.67, 0.75], [0.9, 1.1], [0.9, 1.1], [15, 16], [16, 20]]);
    const other = new Transform();
    transform.linkWith(other);
    other.set({ scale: 3 });
    transform.set({ translate: { x: 1, y: 2 } });
    // The link works both ways: the scale came from the other transform, the translation went to
    // it.
    expect([transform.scale, other.translate]).toEqual([3, { x: 1, y: 2 }]);
});

test('lines are found near where they are drawn, also those that run back', () => {
    const there = generateConnectionLinePath({ x: 0, y: 0 }, rect(-10, -10, 10, 20), { x: 100, y: 0 }, rect(100, -10, 10, 20));
    expect(distanceToLine(there, { x: 50, y: 3 }, 4)).toBeCloseTo(3);
    // This line runs straight along y = 0, so the point is 5 away, beyond the limit of 4, and
    // counts as not found.
    expect(distanceToLine(there, { x: 50, y: 5 }, 4)).toBe(Infinity);
    const loose = generateConnectionLinePath({ x: 0, y: 0 }, undefined, { x: -200, y: 100 }, undefined);
    expect(distanceToLine(loose, loose.center, 4)).toBeLessThan(1);
});

// Rectangles without size give single lines, and those at 500 are far out of vertical reach. In
// the last case the box's middle moves from 112 to 110, hence left 95, and from 5 to 4, hence top
// -1.
test.each([
    ['3 units from a line', [rect(97, 500, 0, 0)], rect(100, 0, 30, 10), { left: 97, top: 0 }],
    ['not 8 units from it', [rect(92, 500, 0, 0)], rect(100, 0, 30, 10), { left: 100, top: 0 }],
    ['to the first of two that are equally far', [rect(97, 500, 0, 0), rect(103, 500, 0, 0)], rect(100, 0, 90, 10), { left: 97, top: 0 }],
    ['with its left edge before its right one', [rect(98, 500, 0, 0), rect(132, 500, 0, 0)], rect(100, 0, 30, 10), { left: 98, top: 0 }],
    ['with its middle', [rect(110, 4, 0, 0)], rect(97, 0, 30, 10), { left: 95, top: -1 }]
])('a box snaps %s', (_, rects, box, expected) => {
    expect(dragSnap(makeSnapLines(rects), box)).toEqual(expected);
});

test('guides run through the box and all that stands at the same height', () => {
    const other = rect(50, 10, 20, 20);
    const { guides, rects } = getSnapGuides(makeSnapLines([other]), rect(0, 10, 10, 4));
    // The shared height is the top edge, 10. The x values are the left and right edges of the box,
    // then of the other rectangle.
    expect(guides).toEqual([[0, 10, 50, 70].map(x => ({ x, y: 10 }))]);
    expect(rects).toEqual([other]);
});

// The opposite edge stays put and a size of at least 1 remains: dragging the top down by 90 stops
// at 29, as the bottom is at 30. Handles for one direction ignore the other part of the distance.
test.each<[ResizeHandleType, object, object]>([
    ['se-resize', { x: 5, y: -3 }, rect(10, 10, 25, 17)],
    ['nw-resize', { x: 5, y: -3 }, rect(15, 7, 15, 23)],
    ['n-resize', { x: 0, y: 90 }, rect(10, 29, 20, 1)],
    ['w-resize', { x: 90, y: 90 }, rect(29, 10, 1, 20)],
    ['e-resize', { x: -90, y: 0 }, rect(10, 10, 1, 20)]
])('%s moves its edges, never past the opposite ones', (handle, distance, expected) => {
    expect(resizeRect(rect(10, 10, 20, 20), handle, distance as { x: number; y: number }, { x: Math.round, y: Math.round })).toEqual(expected);
});

test('the view scrolls while a gesture pushes against its border', () => {
    const pointer = { clientX: 795, clientY: 300, movementX: 2, movementY: 0 };
    const { x, y } = getEdgeDepth(rect(0, 0, 800, 600), pointer);
    // The pointer is 5 before the right border and moving towards it, which gives -5.
    expect([x, y]).toEqual([-5, 0]);
    expect(getEdgeScroll(x, 1000)).toBe(-125);
    // At the rate of the line above, 60 would give 1500; the result stays at 800.
    expect(getEdgeScroll(60, 1000)).toBe(800);
    // Moving away from the border gives no depth, even at the same place.
    expect(getEdgeDepth(rect(0, 0, 800, 600), { ...pointer, movementX: -1 }).x).toBe(0);
});
