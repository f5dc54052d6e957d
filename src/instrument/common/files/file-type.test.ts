/*
 * Checks which extension and MIME type detectFileType finds for short contents, and which messages
 * checkMime takes as a finished file. The first table pairs bytes and an optional name with the
 * expected type; the second holds state objects that become JSON text, the form that checkMime
 * parses.
 */
import { expect, it } from 'vitest';
import { checkMime } from './file-state.ts';
import { detectFileType } from './file-type.ts';

/**
 * Gives one byte per character; UTF-8 would make two of \x89 and break the signatures.
 */
const bytes = (text: string) => Uint8Array.from(text, character => character.charCodeAt(0));

// The BMP row has exactly 18 bytes, the least that isBmp accepts, with header size 40 at byte 14.
// "BMW is a car" has letters there, so its type comes from its name.
it.each([
    ['\x89PNG\r\n\x1a\n....', undefined, 'png', 'image/png'],
    ['%PDF-1.7', 'x.raw', 'pdf', 'application/pdf'],
    ['BM......\0\0\0\0\0\0\x28\0\0\0', undefined, 'bmp', 'image/bmp'],
    ['BMW is a car, not an image', 'car.txt', 'txt', 'application/octet-stream'],
    ['1,2,3\r\n\r\n4, =,6.5V\n', undefined, 'csv', 'application/qel-list'],
    ['1,2\n3,4', undefined, 'csv', 'text/csv'],
    ['1;5,5;0,5\r\n2;6;0,5', undefined, 'csv', 'application/qel-list'],
    ['\xef\xbb\xbf0,001;1,520\n0,002;1,5', 'wave.csv', 'csv', 'text/csv'],
    ['0,051\n0,170\n', undefined, 'csv', 'text/csv'],
    ['1,2,5;0\n', undefined, undefined, 'application/octet-stream'],
    ['1,2,3\n4,5,6,7\n', undefined, undefined, 'application/octet-stream'],
    ['1,2,\n', undefined, undefined, 'application/octet-stream'],
    [' \n\n', undefined, 'csv', 'text/csv'],
    ['', undefined, 'csv', 'text/csv'],
    ['0\xdao\xbb\x1e\xc9\x01\xbb', undefined, undefined, 'application/octet-stream'],
    ['abc', 'wave.RAW', 'RAW', 'application/qel-raw'],
    ['abc', 'folder.d/name', undefined, 'application/octet-stream']
])('recognises %j named %s', (text, name, ext, mime) => {
    expect(detectFileType(bytes(text), name)).toEqual({ ext, mime });
});

it.each([
    [{ state: 'success', fileType: { mime: 'text/csv' } }, true],
    [{ state: 'upload-finish', fileType: 'text/csv' }, true],
    [{ state: 'progress', fileType: 'text/csv' }, false],
    [{ state: 'success' }, false]
])('finds a finished CSV file in %j: %s', (message, found) => {
    expect(checkMime(JSON.stringify(message), ['text/csv'])).toBe(found);
    // Text that JSON.parse rejects counts as no state: the answer is false, not an exception.
    expect(checkMime('no JSON', ['text/csv'])).toBe(false);
});
