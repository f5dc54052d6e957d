/*
 * Checks how stored notes are read, how their operations become lines, and which addresses are let
 * through. The cases are tables of input and expected result and need no browser page.
 */
import { describe, expect, test } from 'vitest';
import { noteLines, parseNote, safeLink, safePicture } from './note.ts';

describe('stored notes', () => {
    // "42" is valid JSON but holds no list of operations, so it is expected back as text, just
    // like a sentence that can't be parsed.
    test.each([
        ['a list of operations', '[{"insert":"Recorded at 5 V"}]', [{ insert: 'Recorded at 5 V' }]],
        ['an object that holds the list', '{"ops":[{"insert":"a\\n"}]}', [{ insert: 'a\n' }]],
        ['no text', '', []],
        ['plain text', 'Recorded at 5 V', [{ insert: 'Recorded at 5 V' }]],
        ['a number is a text too', '42', [{ insert: '42' }]],
        ['entries that insert nothing are left out', '[null,{"retain":3},{"insert":"a"}]', [{ insert: 'a' }]]
    ])('%s', (_, note, operations) => expect(parseNote(note)).toEqual(operations));

    test('a line break says what its line is', () => {
        const bold = { bold: true };
        // The heading stands with the line break and so applies to both pieces before it.
        // "one\n\ntwo" gives three lines: the middle one has no pieces, and the last one counts
        // although no break ends it.
        expect(
            noteLines([{ insert: 'Ti' }, { insert: 'tle', attributes: bold }, { insert: '\n', attributes: { header: 1 } }, { insert: 'one\n\ntwo' }])
        ).toEqual([
            { pieces: [{ insert: 'Ti', attributes: {} }, { insert: 'tle', attributes: bold }], attributes: { header: 1 } },
            { pieces: [{ insert: 'one', attributes: {} }], attributes: {} },
            { pieces: [], attributes: {} },
            { pieces: [{ insert: 'two', attributes: {} }], attributes: {} }
        ]);
    });

    // The leading blank is trimmed before the scheme is compared, but a line break within the word
    // stays and the comparison fails. An address without a scheme is refused too.
    test.each([
        ['https://example.com', true],
        [' mailto:someone@example.com', true],
        ['javascript:alert(1)', false],
        ['java\nscript:alert(1)', false],
        ['//example.com', false],
        ['file:///etc/passwd', false],
        [{}, false]
    ])('link to %j', (address, isSafe) => expect(safeLink(address) !== undefined).toBe(isSafe));

    test.each([
        ['data:image/png;base64,AAAA', true],
        ['data:image/svg+xml;base64,AAAA', false],
        ['data:text/html;base64,AAAA', false],
        ['https://example.com/a.png', false]
    ])('picture %s', (address, isSafe) => expect(safePicture(address) !== undefined).toBe(isSafe));
});
