/*
 * Checks foldText by the pieces that stay visible and by the text that all pieces make together.
 * The table holds texts over the limits, with and without a searched place; the last test holds
 * texts that are not folded.
 */
import { expect, test } from 'vitest';
import { foldText } from './fold-text.ts';

/**
 * The end is left out, and no line break follows the last line: lines(0, 3) is x0, x1 and x2.
 */
const lines = (from: number, to: number, text = 'x') => Array.from({ length: to - from }, (_, i) => `${text}${from + i}`).join('\n');

test.each([
    ['many lines', lines(0, 40), undefined, [lines(0, 8), lines(36, 40)]],
    ['one long line', `${'a'.repeat(900)}${'b'.repeat(900)}`, undefined, ['a'.repeat(480), 'b'.repeat(200)]],
    ['long lines stay whole', lines(0, 20, 'y'.repeat(150)), undefined, [lines(0, 3, 'y'.repeat(150)), `${'y'.repeat(150)}19`]],
    ['a place in the middle', lines(0, 40), 'x20', [lines(0, 8), lines(18, 23), lines(36, 40)]],
    ['a place in a long line', `${'a'.repeat(900)}here${'b'.repeat(900)}`, 'here', ['a'.repeat(480), `${'a'.repeat(200)}here${'b'.repeat(200)}`, 'b'.repeat(200)]],
    ['a place near an end', lines(0, 40), 'x8', [`${lines(0, 8)}`, `\n${lines(8, 11)}`, lines(36, 40)]],
    ['a place at an end', lines(0, 40), 'x3', [lines(0, 8), lines(36, 40)]]
])('both ends of a long text are shown: %s', (_, text, searched, shown) => {
    const start = searched === undefined ? -1 : text.indexOf(searched);
    // Each text in the table exceeds a limit, so there are always pieces.
    const pieces = foldText(text, start < 0 ? undefined : { start, end: start + searched!.length })!;
    // For 'x8' the two lines before it belong to the start already. The middle piece is therefore
    // cut off there and begins with the line break.
    expect(pieces.filter(({ isHidden }) => !isHidden).map(piece => piece.text)).toEqual(shown);
    // Hidden pieces count too: nothing may be lost or shown twice.
    expect(pieces.map(piece => piece.text).join('')).toBe(text);
});

test('what is short enough is shown whole', () => {
    // Sixteen lines are still within the limit.
    expect(foldText(lines(0, 16))).toBeUndefined();
    expect(foldText('')).toBeUndefined();
});
