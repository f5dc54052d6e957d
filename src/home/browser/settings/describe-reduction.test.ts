/*
 * Checks that the smaller the saved share, the more digits it gets: 4567 of a million bytes is
 * 0.4567 %, shown as 0.46.
 */
import { expect, test } from 'vitest';
import { describeReduction } from './describe-reduction.ts';

test.each([
    [0, 'or 0 %'],
    [4567, 'or 0.46 %'],
    [31_416, 'or 3.1 %'],
    [427_000, 'or 43 %']
])('%i bytes of a million', (saved, text) => {
    expect(describeReduction({ sizeBefore: 1_000_000, sizeAfter: 1_000_000 - saved })).toContain(text);
});

test('an empty file can lose nothing', () => expect(describeReduction({ sizeBefore: 0, sizeAfter: 0 })).toBe('0 B or 0 %'));
