/*
 * Checks where a page point lands after its canvas changes size. Each case keeps one transform
 * through all its measurements, so every result depends on the sizes before it.
 */
import { expect, test, vi } from 'vitest';
import { Transform } from '../../common/drawing/transform.ts';
import { updateClientRect } from './canvas-surface.tsx';

const measure = (transform: Transform, rect: object) =>
    updateClientRect({ getBoundingClientRect: () => ({ left: 200, top: 100, width: 600, height: 700, ...rect }) } as HTMLElement, transform);

test('a panel that opens below a canvas moves nothing on it, while a larger window leaves the middle in the middle', () => {
    const transform = new Transform();
    const update = (height: number, windowHeight: number) => {
        vi.stubGlobal('innerHeight', windowHeight);
        measure(transform, { height });
        return transform.pageToClientPoint({ x: 0, y: 0 }).y;
    };
    // The middle is at 100 + 700 / 2 = 450. At height 500 it would be 350, so the view moves by
    // (700 - 500) / 2 = 100. With the window changed too, nothing makes up for it: 100 + 800 / 2 =
    // 500.
    expect([update(700, 900), update(500, 900), update(700, 900), update(800, 1000)]).toEqual([450, 450, 450, 500]);
});

test.each([
    ['stays in sight while a panel opens at the side, and is back where it was when that closes', -250, [50, 20, 20, 50]],
    ['moves with the middle where there is room', -100, [200, 150, 100, 200]],
    ['stays out of sight when the user has moved it there', -400, [-100, -150, -200, -100]]
])('the left edge of a page %s', (_, x, places) => {
    const transform = new Transform({ translate: { x, y: 0 } });
    const seen = [600, 500, 400, 600].map(width => {
        measure(transform, { width });
        return transform.pageToOffsetPoint({ x: 0, y: 0 }).x;
    });
    // For -250, width 500 would put the edge at 250 - 250 = 0, so it is held at 20.
    expect(seen).toEqual(places);
});
