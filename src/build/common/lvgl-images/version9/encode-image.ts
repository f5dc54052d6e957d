/*
 * Encodes RGBA pixels into the data of an LVGL 9 colour format. encodeImage chooses between a
 * palette with indexes, packed opacity, and whole pixels written by the matching entry of
 * pixelForms. An indexed image can keep the palette it came with; otherwise toIndexedImage makes
 * one. The loops over pixels pause only at the start of a row.
 */
import { toIndexedImage } from '../indexed-image.ts';
import { packRows, takeAlpha } from '../pack-rows.ts';
import { isPause } from '../steps.ts';
import { bpp, ColorFormat, is_alpha_only, is_indexed, isRaw, ncolors } from './color-format.ts';
import { pixelForms } from './pixel-forms.ts';
import type { SourceImage } from './read-image.ts';

export interface EncodedImage {
    /**
     * The format really used, which is I8 when UNKNOWN was asked for.
     */
    cf: number;
    data: Uint8Array;
    /** Absent: as many bytes as the pixels of a row need. */
    stride?: number;
}

/** The data of an image in a colour format. Without one, it gets a list of colours: its own, if it has any. */
export function* encodeImage(image: SourceImage, cf: number, background: number): Generator<void, EncodedImage> {
    if (cf === ColorFormat.UNKNOWN) return { cf: ColorFormat.I8, data: yield* encodeIndexed(image, ColorFormat.I8, true) };
    if (is_indexed(cf)) return { cf, data: yield* encodeIndexed(image, cf, false) };
    if ((is_alpha_only(cf) || cf === ColorFormat.AL88) && !image.hasAlpha) throw new Error('Image has no alpha channel');
    if (is_alpha_only(cf)) {
        const alpha = takeAlpha(image.data);
        const bits = bpp(cf);
        // Below 8 bits only the highest bits of each opacity are kept: 191 at 2 bits becomes 2.
        return { cf, data: yield* packRows(bits === 8 ? alpha : alpha.map(value => value >> (8 - bits)), image.width, bits) };
    }
    if (!pixelForms[cf]) throw new Error(`missing logic for ${cf}`);
    // Raw formats have no bits per pixel to work out a stride from, so it is given here, with 4
    // bytes for each pixel.
    return { cf, data: yield* encodePixels(image, cf, background), ...(isRaw(cf) && { stride: image.width * 4 }) };
}

function* encodePixels({ width, height, data }: SourceImage, cf: number, background: number): Generator<void, Uint8Array> {
    const { isFlat, write } = pixelForms[cf]!;
    const size = isRaw(cf) ? 4 : bpp(cf) / 8;
    const count = width * height;
    const hasAlphaPlane = cf === ColorFormat.RGB565A8;
    // The opacity plane of RGB565A8 adds one byte for each pixel after the colours.
    const bytes = new Uint8Array(count * size + (hasAlphaPlane ? count : 0));
    for (let pixel = 0; pixel < count; pixel++) {
        if (pixel % width === 0 && isPause(pixel / width, width)) yield;
        const from = pixel * 4;
        const a = data[from + 3]!;
        // LVGL's own converter divides by 256 too, so that the same picture gives the same image.
        const mix = (value: number, shift: number) => (isFlat ? (value * a + (255 - a) * ((background >> shift) & 0xff)) >> 8 : value);
        // The background holds red, green and blue from the highest byte down, hence the shifts.
        // Flat formats blend it in by opacity; because of the division by 256 an opaque 255 comes
        // out as 255 * 255 >> 8 = 254.
        write(bytes, pixel * size, [mix(data[from]!, 16), mix(data[from + 1]!, 8), mix(data[from + 2]!, 0), a]);
    }
    if (hasAlphaPlane) bytes.set(takeAlpha(data), count * size);
    return bytes;
}

/**
 * White without opacity, for palette places that have no colour.
 */
const UNUSED_COLOR = [255, 255, 255, 0];

function* encodeIndexed(image: SourceImage, cf: number, isOwnPaletteKept: boolean): Generator<void, Uint8Array> {
    const count = ncolors(cf);
    // Unless the caller insists on it, the image's own palette is kept only when it fills the
    // format exactly, such as 16 colours or 64 bytes for I4.
    const own = image.palette && (isOwnPaletteKept || image.palette.length === count * 4) ? image.palette : undefined;
    const { palette, indexes } = own ? { palette: own, indexes: yield* findColors(image, own) } : yield* toIndexedImage(image, count);
    const packed = yield* packRows(indexes, image.width, bpp(cf));
    const data = new Uint8Array(count * 4 + packed.length);
    // Runs over all places of the format, not just the colours there are, because the indexes
    // start after a full palette.
    for (let index = 0; index < count; index++) {
        const [r = 0, g = 0, b = 0, a = 0] = index * 4 < palette.length ? palette.subarray(index * 4, index * 4 + 4) : UNUSED_COLOR;
        // Palette entries are stored with blue first.
        data.set([b, g, r, a], index * 4);
    }
    data.set(packed, count * 4);
    return data;
}

/** The place of each pixel's colour in the image's own list. */
function* findColors({ width, height, data }: SourceImage, palette: Uint8Array): Generator<void, Uint8Array> {
    // Packs a colour into one number to serve as a key. It may be negative, which does no harm as
    // both sides are packed the same way.
    const colorAt = (bytes: ArrayLike<number>, at: number) => (bytes[at]! << 24) | (bytes[at + 1]! << 16) | (bytes[at + 2]! << 8) | bytes[at + 3]!;
    // If the list holds a colour twice, its last place wins.
    const places = new Map(Array.from({ length: palette.length / 4 }, (_, index) => [colorAt(palette, index * 4), index]));
    const indexes = new Uint8Array(width * height);
    for (let pixel = 0; pixel < indexes.length; pixel++) {
        if (pixel % width === 0 && isPause(pixel / width, width)) yield;
        // A colour that the list lacks gets the first place.
        indexes[pixel] = places.get(colorAt(data, pixel * 4)) ?? 0;
    }
    return indexes;
}
