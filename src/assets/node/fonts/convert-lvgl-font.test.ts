/*
 * Takes the outlines from a font that has some, and checks that the failed conversion ends in an
 * error with the file's name and bitmap size.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect, test } from 'vitest';
import { withBitmap } from '../../common/fonts/extraction/testing/with-bitmap.ts';
import { convertHere } from './convert-lvgl-font.ts';

test('a font that has only bitmaps is refused, with the sizes that it has', async () => {
    const outlines = readFileSync(createRequire(import.meta.url).resolve('dejavu-fonts-ttf/ttf/DejaVuSans.ttf'));
    const bytes = withBitmap(outlines, { glyph: 43, size: 17, width: 3, height: 2, depth: 1, pixels: [0, 0] });
    // An entry of the table directory has its length 12 bytes after its tag. With 0 there,
    // findBitmapSizes passes over the outlines and lists the bitmaps.
    bytes.writeUInt32BE(0, bytes.indexOf('glyf') + 12);
    const source = { path: '/fonts/old.ttf', bytes, ranges: [0x48, 0x48, 0x48], symbols: '' };
    const converted = convertHere({ sources: [source], size: 17, bpp: 1, output: 'f', include: '', options: '' });
    await expect(converted).rejects.toThrow('"old.ttf" has no outlines, only bitmaps of 17 pixels');
});
