import { expect, test } from 'vitest';
import { foldText } from './fold-text.ts';

const lines = (count: number, text = 'x') => Array.from({ length: count }, (_, i) => `${text}${i}`).join('\n');

test.each([
    ['many lines', lines(40), lines(8), 'x36\nx37\nx38\nx39'],
    ['one long line', `${'a'.repeat(900)}${'b'.repeat(900)}`, 'a'.repeat(480), 'b'.repeat(200)],
    ['long lines stay whole', lines(20, 'y'.repeat(150)), lines(3, 'y'.repeat(150)), `${'y'.repeat(150)}19`]
])('both ends of a long text are shown: %s', (_, text, start, end) => {
    const folded = foldText(text)!;
    expect(folded).toMatchObject({ start, end });
    expect(folded.start + folded.hidden + folded.end).toBe(text);
});

test('what is short enough is shown whole', () => {
    expect(foldText(lines(16))).toBeUndefined();
    expect(foldText('')).toBeUndefined();
});
