/*
 * Writes small files into a temporary folder and checks the message and the data length that
 * `readAttachedFile` makes of each.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { readAttachedFile } from './read-attachment.ts';

const folder = mkdtempSync(join(tmpdir(), 'attachment-'));
afterAll(() => rmSync(folder, { recursive: true }));

// The 28 bytes of text in the second file become 16 bytes of samples, while the third keeps its 7
// bytes as they are.
test.each([
    ['photo.jpg', '\xff\xd8\xff\xe0', { fileType: { ext: 'jpg', mime: 'image/jpeg' }, dataLength: 4 }],
    ['ripple.CSV', 'Time,Ripple\n(s),(V)\n\n0,1\n1,2', { fileType: { mime: 'application/qel-raw' }, dataLength: 16, waveformDefinition: { format: 8, unitName: 'volt', label: 'Ripple' } }],
    ['other.csv', '1,2\n3,4', { fileType: { ext: 'csv', mime: 'text/csv' }, dataLength: 7, waveformDefinition: { format: 4, label: 'Voltage' } }]
])('%s', (name, text, expected) => {
    const path = join(folder, name);
    // As latin1, each character becomes one byte; UTF-8 would turn the four of the picture into
    // eight.
    writeFileSync(path, text, 'latin1');
    const { message, data } = readAttachedFile(path);
    expect(JSON.parse(message)).toMatchObject({ sourceFilePath: path, state: 'success', ...expected });
    expect(data.length).toBe(expected.dataLength);
});
