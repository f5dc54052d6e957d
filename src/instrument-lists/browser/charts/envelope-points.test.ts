/*
 * Checks which neighbours vanish when a point is moved or added, with curves written as short
 * text.
 */
import { expect, test } from 'vitest';
import { insertPoint, movePoint } from './envelope-points.ts';

/**
 * "0:1 1.5:3" stands for value 1 at time 0 and value 3 at time 1.5. write turns points back into
 * such text for the comparison.
 */
const curve = (text: string) => text.split(' ').map(pair => ({ time: Number(pair.split(':')[0]), value: Number(pair.split(':')[1]) }));
const write = (points: readonly { time: number; value: number }[]) => points.map(({ time, value }) => `${time}:${value}`).join(' ');

// In the fourth case, point 3 moves from 2:5 onto 1:1. The step's lower end is the same point and
// its upper end would be left over, so both go.
test.each([
    ['between its neighbours', '0:1 1:1 2:1', 1, '1.5:3', '0:1 1.5:3 2:1'],
    ['onto the one before', '0:1 1:1 2:1', 1, '0:1', '0:1 2:1'],
    ['onto the one after', '0:1 1:1 2:1', 1, '2:1', '0:1 2:1'],
    ['onto the lower end of a step before', '0:0 1:1 1:5 2:5', 3, '1:1', '0:0 1:1'],
    ['onto the upper end of a step after', '0:0 1:1 1:5 2:5', 0, '1:5', '1:5 2:5'],
    ['to the time of a step before', '0:0 1:1 1:5 2:5', 3, '1:7', '0:0 1:1 1:7'],
    ['to the time of a step after', '0:0 0.5:0 1:1 1:5 2:5', 1, '1:0', '0:0 1:0 1:5 2:5']
])('a point is moved %s', (_, before, index, to, after) => expect(write(movePoint(curve(before), index, curve(to)[0]!))).toBe(after));

// In the second case, time 1 already has two points, so the new one replaces 1:5 and the index
// drops from 3 to 2.
test.each([
    ['0:1 2:1', 1, '1:3', '0:1 1:3 2:1', 1],
    ['0:1 1:1 1:5 2:1', 3, '1:3', '0:1 1:1 1:3 2:1', 2]
])('to "%s" at %i the point %s is added', (before, index, point, after, place) => {
    const added = insertPoint(curve(before), index, curve(point)[0]!);
    expect([write(added.curve), added.index]).toEqual([after, place]);
});
