/*
 * Checks the table of curves as a whole, its order and the ends of each curve, and then single
 * values in between.
 */
import { expect, test } from 'vitest';
import { easingFunctions } from './easing.ts';

test('every curve goes from 0 to 1, in the order of the engines\' numbers', () => {
    const names = [...easingFunctions.keys()];
    expect(names).toHaveLength(31);
    // After "linear" each family takes three places, so the fifth one, Sine, begins at 1 + 3 * 4 =
    // 13.
    expect([names[0], names[1], names[13], names[24], names[30]]).toEqual(['linear', 'easeInQuad', 'easeInSine', 'easeInOutBack', 'easeInOutBounce']);
    // Rounding can leave -0, which `toEqual` tells apart from 0; adding 0 removes the sign.
    for (const ease of [...easingFunctions.values()]) expect([ease(0), ease(1)].map(value => Number(value.toFixed(3)) + 0)).toEqual([0, 1]);
});

test.each([
    ['easeInQuad', 0.5, 0.25],
    ['easeOutQuad', 0.5, 0.75],
    ['easeInOutCubic', 0.25, 0.0625],
    ['easeInOutExpo', 0.75, 0.984],
    ['easeInBack', 0.5, -0.088],
    ['easeInOutBack', 0.25, -0.1],
    ['easeOutElastic', 0.5, 1.016],
    ['easeOutBounce', 0.5, 0.766],
    ['easeInOutBounce', 0.25, 0.117]
])('%s of %f', (name, progress, expected) => expect(easingFunctions.get(name)!(progress)).toBeCloseTo(expected, 3));
