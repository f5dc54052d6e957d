import { expect, test, vi } from 'vitest';
import { Transform } from '../../common/drawing/transform.ts';
import { updateClientRect } from './canvas-surface.tsx';

test('a panel that opens below a canvas moves nothing on it, while a larger window leaves the middle in the middle', () => {
    const transform = new Transform();
    const update = (height: number, windowHeight: number) => {
        vi.stubGlobal('innerHeight', windowHeight);
        updateClientRect({ getBoundingClientRect: () => ({ left: 200, top: 100, width: 600, height }) } as HTMLElement, transform);
        return transform.pageToClientPoint({ x: 0, y: 0 }).y;
    };
    expect([update(700, 900), update(500, 900), update(700, 900), update(800, 1000)]).toEqual([450, 450, 450, 500]);
});
