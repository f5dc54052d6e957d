/*
 * Checks the arithmetic of window places on plain rectangles, without opening a window: restoring
 * a saved place, choosing a display, stepping aside and centring. The two displays lie side by
 * side, the right one beginning at 1920 where the left one ends.
 */
import { expect, test } from 'vitest';
import { centre, findDisplay, moveAside, restorePlacement } from './window-placement.ts';

const rectangle = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });
const left = rectangle(0, 0, 1920, 1080);
const right = rectangle(1920, 0, 2560, 1440);
/**
 * Passing undefined for the bounds keeps the default ones, which lie on the left display.
 */
const saved = (bounds = rectangle(100, 50, 1000, 700), more = {}) => ({ bounds, isMaximized: false, isFullScreen: false, displayBounds: left, ...more });

// The least size is half of 1200 by 900 for a normal window and all of it for a maximized one. In
// the full screen case the window lies on the left display but the right one was saved, so its
// place is dropped and its mode kept. NaN is no integer, which makes the whole state count as
// damaged.
test.each([
    ['where it was', saved(), { bounds: rectangle(100, 50, 1000, 700), mode: 'normal' }],
    ['no smaller than usable', saved(rectangle(0, 0, 90, 20)), { bounds: rectangle(0, 0, 600, 450), mode: 'normal' }],
    ['maximized, with room for what follows', saved(undefined, { isMaximized: true }), { bounds: rectangle(100, 50, 1200, 900), mode: 'maximized' }],
    ['full screen on another display arrangement', saved(undefined, { isFullScreen: true, displayBounds: right }), { bounds: { width: 1200, height: 900 }, mode: 'fullscreen' }],
    ['as usual after damage to the saved state', saved(rectangle(NaN, 0, 1, 1)), { bounds: { width: 1200, height: 900 }, mode: 'normal' }],
    ['as usual when the saved state knows no display', saved(undefined, { displayBounds: null }), { bounds: { width: 1200, height: 900 }, mode: 'normal' }],
    ['as usual the first time', undefined, { bounds: { width: 1200, height: 900 }, mode: 'normal' }]
])('a window opens %s', (_, state, placement) => {
    expect(restorePlacement(state, [left, right])).toEqual(placement);
});

test('where the browser does not tell its displays, a window opens where it was', () => {
    expect(restorePlacement(saved(), []).bounds).toEqual(rectangle(100, 50, 1000, 700));
});

// The first window shows 120 of its 1000 columns on the left and 880 on the right. The second is
// 2000 away from the left display and 3920 from the right one.
test.each([
    ['showing most of the window', rectangle(1800, 0, 1000, 700), right],
    ['nearest to a window out of sight', rectangle(-3000, 0, 1000, 700), left]
])('the display is the one %s', (_, bounds, display) => {
    expect(findDisplay(bounds, [left, right])).toBe(display);
});

test('however many windows are opened, each shows beside the one before and lies within the display', () => {
    // As wide as its display, the window never fits after a step, so x alternates between 1950 and
    // 1980. Downwards it fits until y is 740, where 740 + 700 reaches the lower edge at 1440; the
    // next step goes back to 30.
    let bounds = rectangle(1920, 500, 2560, 700);
    for (let count = 0; count < 100; count++) {
        const next = moveAside(bounds, [left, right]) as typeof bounds;
        expect([next.x, next.y]).not.toEqual([bounds.x, bounds.y]);
        expect([1950, 1980]).toContain(next.x);
        expect(next.y).toBeGreaterThanOrEqual(30);
        expect(next.y).toBeLessThanOrEqual(740);
        bounds = next;
    }
    // Without displays there is no edge to begin anew at, so both steps are plain additions of 30.
    expect(moveAside(bounds, [])).toEqual({ ...bounds, x: bounds.x + 30, y: bounds.y + 30 });
});

test('a window on a small display has no part out of sight, its title bar neither', () => {
    const small = rectangle(1920, 100, 1024, 600);
    // The saved display is not this one, so the usual size is used, cut to 1024 and to 600 - 30 =
    // 570.
    const { bounds } = restorePlacement(saved(), [small]);
    expect(bounds).toEqual({ width: 1024, height: 570 });
    // Half of the spare height would be 15, too little for a title bar, so 30 is taken: y is 130
    // and the window ends at 700, just as the display does.
    expect(centre(bounds, small)).toEqual(rectangle(1920, 130, 1024, 570));
});
