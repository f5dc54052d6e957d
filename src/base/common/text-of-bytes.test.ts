/*
 * Decodes every byte sequence twice, once as a whole and once fed to a reader byte by byte, and
 * expects the same text both times.
 */
import { expect, test } from 'vitest';
import { makeTextReader, textOfBytes } from './text-of-bytes.ts';

const LATIN1 = [0x35, 0xb0, 0x43];
const UTF8 = [0x35, 0xc2, 0xb0, 0x43];

test.each<[characterSet: string | undefined, bytes: number[], text: string]>([
    [undefined, UTF8, '5°C'],
    ['utf-8', LATIN1, '5�C'],
    ['ISO-8859-1', LATIN1, '5°C'],
    ['nothing known', UTF8, '5°C'],
    ['characters', [...LATIN1, 0x80], '5°C\x80'],
    ['characters', UTF8, '5Â°C'],
    ['either', UTF8, '5°C'],
    ['either', LATIN1, '5°C'],
    // The first byte of a character alone, and three that are none.
    ['either', [0x35, 0xe9], '5é'],
    ['either', [0xe0, 0x80, 0x80], '\xe0\x80\x80']
])('bytes read as %s', (characterSet, bytes, text) => {
    expect(textOfBytes(Uint8Array.from(bytes), characterSet)).toBe(text);
    const reader = makeTextReader(characterSet);
    // One byte per call splits every multi-byte character, so the reader has to hold back its
    // beginning; end() hands out what was never completed.
    expect(bytes.map(byte => reader.read(Uint8Array.of(byte))).join('') + reader.end()).toBe(text);
});
