/*
 * Pins how latestVersion chooses from a release list: version parts compare as numbers, some tags
 * are passed over, and input without versions gives undefined.
 */
import { expect, test } from 'vitest';
import { latestVersion } from './about.ts';

test.each([
    [['nightly-build', 'v0.9.0', 'v0.10.0', '0.2'], '0.10.0'],
    [['V1.02', '1.2'], '1.02'],
    [['nightly-build', undefined], undefined],
    [[], undefined]
])('the newest of %j is %s', (tags, version) => {
    expect(latestVersion(tags.map(tag_name => ({ tag_name })))).toBe(version);
});

test('an answer that is no list has no version', () => {
    expect(latestVersion({ message: 'Not found' })).toBeUndefined();
});
