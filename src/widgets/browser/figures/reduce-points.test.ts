import { expect, test } from 'vitest';
import { reducePoints } from './reduce-points.ts';

test('a long line keeps its ends and every peak, in a few points for each column', () => {
    const x = Array.from({ length: 100_000 }, (_, i) => new Date(i * 10));
    const y = x.map((_, i) => (i === 77_777 ? 9 : i === 33_333 ? -9 : Math.sin(i / 1000)));
    const reduced = reducePoints(x, y, 500);
    expect(reduced.x.length).toBeLessThanOrEqual(4 * 501);
    expect([reduced.x[0], reduced.x.at(-1)]).toEqual([x[0], x.at(-1)]);
    expect(reduced.y[reduced.x.indexOf(x[77_777])]).toBe(9);
    expect(reduced.y[reduced.x.indexOf(x[33_333])]).toBe(-9);
    expect([...reduced.x]).toEqual(reduced.x.toSorted((a, b) => Number(a) - Number(b)));
});

test.each([[['a', 'b', 'c', 'd', 'e', 'f']], [[1, 1, 1, 1, 1, 1]]])('places without a distance %j stay as they are', x => {
    expect(reducePoints(x, [1, 2, 3, 4, 5, 6], 1).x).toBe(x);
});
