/*
 * Resamples pictures with bilinear interpolation, and keeps the latest result for each source
 * bitmap. Surface.drawBitmap takes the picture from getStretched and reads it through toPixels as
 * 32-bit values, the form in which a surface blends. The cache holds its sources weakly, so a
 * result can go when its source does.
 */
import { clamp } from '../../../base/common/numbers.ts';
import type { DrawnBitmap } from './drawn.ts';
import { packColor, type PixelColor, TRANSPARENT } from './pixel-color.ts';

/** Screens are drawn again and again, with their pictures in the same sizes. */
const stretched = new WeakMap<DrawnBitmap, DrawnBitmap>();

export function getStretched(bitmap: DrawnBitmap, width: number, height: number): DrawnBitmap {
    if (width === bitmap.width && height === bitmap.height) return bitmap;
    // One size is kept for each source: drawing the same picture in two sizes by turns stretches
    // it anew each time.
    const known = stretched.get(bitmap);
    if (known?.width === width && known.height === height) return known;
    const made = stretch(bitmap, Math.max(width, 0), Math.max(height, 0));
    stretched.set(bitmap, made);
    return made;
}

/** The picture's pixels as those of a surface. */
export function toPixels({ data }: DrawnBitmap): Uint32Array {
    // A part of a larger array may begin anywhere.
    const aligned = data.byteOffset % 4 === 0 ? data : data.slice();
    return new Uint32Array(aligned.buffer, aligned.byteOffset, aligned.length >> 2);
}

function stretch(bitmap: DrawnBitmap, width: number, height: number): DrawnBitmap {
    const pixels = new Uint32Array(width * height);
    if (bitmap.width && bitmap.height)
        for (let row = 0; row < height; row++)
            for (let column = 0; column < width; column++)
                pixels[row * width + column] = mixPixels(bitmap, ((column + 0.5) * bitmap.width) / width - 0.5, ((row + 0.5) * bitmap.height) / height - 0.5);
    return { width, height, data: new Uint8Array(pixels.buffer) };
}

/** The colour between the four pixels around a place. */
function mixPixels({ data, width, height }: DrawnBitmap, column: number, row: number): PixelColor {
    // Places are measured between pixel centres, so they can lie outside. From 2 columns to 4,
    // column 0 maps to -0.25 and is clamped to 0; column 1 maps to 0.25 and takes 3/4 of the left
    // pixel.
    const x = clamp(column, 0, width - 1);
    const y = clamp(row, 0, height - 1);
    const left = Math.floor(x);
    const top = Math.floor(y);
    let red = 0;
    let green = 0;
    let blue = 0;
    let opacity = 0;
    for (let corner = 0; corner < 4; corner++) {
        const isRight = corner & 1;
        const isLower = corner >> 1;
        const share = (isRight ? x - left : 1 - x + left) * (isLower ? y - top : 1 - y + top);
        // On the last column or row the outer share is 0, and skipping it avoids reading past the
        // edge.
        if (share === 0) continue;
        const at = ((top + isLower) * width + left + isRight) * 4;
        // Weighting by opacity keeps the hidden colour of transparent pixels out of the mix.
        const part = share * data[at + 3]!;
        red += data[at]! * part;
        green += data[at + 1]! * part;
        blue += data[at + 2]! * part;
        opacity += part;
    }
    if (!opacity) return TRANSPARENT;
    return packColor(Math.round(red / opacity), Math.round(green / opacity), Math.round(blue / opacity), Math.round(opacity));
}
