/*
 * Unpacks the data of an LVGL 9 image into RGBA pixels. Formats with an entry in pixelForms are
 * read by it; indexed and opacity-only formats are taken apart bit by bit here. For RGB565A8 the
 * opacity is then filled in from its own plane.
 */
import type { DecodedImage } from '../../../../assets/common/bitmaps/bitmap-pixels.ts';
import { bpp, ColorFormat, is_alpha_only, is_indexed, isRaw, ncolors } from './color-format.ts';
import { bit_extend, pixelForms } from './pixel-forms.ts';

interface ImageData {
    cf: number;
    w: number;
    h: number;
    /**
     * In bytes, and without the opacity plane of RGB565A8.
     */
    stride: number;
    data: Uint8Array;
}

/** The pixels of an image, as far as its colour format has kept them. */
export function decodeLvglImage({ cf, w, h, stride, data }: ImageData): DecodedImage {
    const pixels = new Uint8Array(w * h * 4);
    const palette = ncolors(cf) * 4;
    const bits = isRaw(cf) ? 32 : bpp(cf);
    const form = pixelForms[cf];
    if (!form && !is_indexed(cf) && !is_alpha_only(cf)) throw new Error(`missing logic: ${cf}`);
    for (let y = 0, to = 0; y < h; y++)
        for (let x = 0; x < w; x++, to += 4) {
            const bit = x * bits;
            const at = palette + y * stride + (bit >> 3);
            if (form) pixels.set(form.read(data, at), to);
            else {
                // Pixels fill a byte from its highest bits. With 2 bits, pixel 5 starts at bit 10:
                // byte 1 of the row, shifted right by 8 - 2 - 2 = 4 and masked with 3.
                const value = (data[at]! >> (8 - bits - (bit & 7))) & ((1 << bits) - 1);
                const color = value * 4;
                // The palette opens the data with blue first. Opacity alone becomes black pixels.
                pixels.set(is_indexed(cf) ? [data[color + 2]!, data[color + 1]!, data[color]!, data[color + 3]!] : [0, 0, 0, bit_extend(value, bits)], to);
            }
            // The plane begins after h colour rows. Its rows are half as long, one byte for a
            // pixel instead of two.
            if (cf === ColorFormat.RGB565A8) pixels[to + 3] = data[h * stride + y * (stride >> 1) + x]!;
        }
    return { width: w, height: h, data: pixels };
}
