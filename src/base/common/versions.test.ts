/*
 * Checks the ordering of versions in both directions over a table of pairs.
 */
import { expect, test } from 'vitest';
import { compareVersions } from './versions.ts';

test.each([
    ['1.2', '1.2.1', -1],
    ['1.10', '1.9', 1],
    ['1.2.beta', '1.2.alpha', 1],
    ['1.2.beta', '1.2.3', -1],
    ['1.02', '1.2', 0],
    ['v0.9.0', 'v0.10.0', -1],
    ['V1.3', '1.2.9', 1],
    ['v1.2', '1.2', 0]
])('%s against %s', (a, b, result) => {
    expect(compareVersions(a, b)).toBe(result);
    // Subtracted from 0, since `-result` would give -0 for equal versions, which `toBe` tells from
    // 0.
    expect(compareVersions(b, a)).toBe(0 - result);
});
