/*
 * Decodes the image address with an independent BMP reader and compares size and bytes.
 */
import nsbmp from '@cwasm/nsbmp';
import { expect, test } from 'vitest';
import { Surface } from '../../common/device-drawing/surface.ts';
import { toImageUrl } from './image-url.ts';

test('an image holds the pixels as they were drawn, from the uppermost row on', () => {
    const surface = new Surface(3, 2);
    // Six pixels of four bytes get the values 0 to 230, all different, so exchanged rows or
    // channels would show.
    surface.data.forEach((_, index) => (surface.data[index] = index * 10));
    const { width, height, data } = nsbmp.decode(Buffer.from(toImageUrl(surface).split(',')[1]!, 'base64'));
    expect([width, height, [...data]]).toEqual([3, 2, [...surface.data]]);
});
