import { fromColor16 } from '../../../base/common/device-colors.ts';

/** Decoded pixels: red, green, blue and opacity of each, row by row, colours not multiplied by the opacity. */
export interface DecodedImage {
    width: number;
    height: number;
    data: Uint8Array | Uint8ClampedArray;
}

/** The pixels of a bitmap as builds write them. */
export interface BitmapData {
    width: number;
    height: number;
    bpp: number;
    pixels: Uint8Array;
}

/** Stands for a bitmap whose image can't be shown. */
export const TRANSPARENT_PIXEL: BitmapData = { width: 1, height: 1, bpp: 32, pixels: new Uint8Array(4) };

interface Form {
    bpp: number;
    /** Blue before red. */
    isBGR: boolean;
    isLVGL: boolean;
    /** What shines through; absent: nothing. */
    background?: { r: number; g: number; b: number } | undefined;
}

export function convertPixels(image: DecodedImage, { bpp, isBGR, isLVGL, background }: Form): BitmapData {
    const { width, height } = image;
    const data = background ? drawOver(image.data, background) : image.data;
    const count = width * height;
    const bytesPerPixel = bpp === 32 ? 4 : bpp === 24 || isLVGL ? 3 : 2;
    const pixels = new Uint8Array(count * bytesPerPixel);
    const [red, blue] = isBGR ? [2, 0] : [0, 2];
    for (let pixel = 0; pixel < count; pixel++) {
        const from = pixel * 4;
        const [r, g, b, a] = [data[from]!, data[from + 1]!, data[from + 2]!, data[from + 3]!];
        if (bpp === 32 || bpp === 24) {
            const to = pixel * bytesPerPixel;
            pixels[to + red] = r;
            pixels[to + 1] = g;
            pixels[to + blue] = b;
            if (bpp === 32) pixels[to + 3] = a;
        } else {
            pixels[pixel * 2] = ((g & 0x1c) << 3) | (b >> 3);
            pixels[pixel * 2 + 1] = (r & 0xf8) | (g >> 5);
            // The opacity of all pixels follows their colours.
            if (isLVGL) pixels[count * 2 + pixel] = a;
        }
    }
    return { width, height, bpp, pixels };
}

/** What a device shows of the pixels that a build has written with red before blue. */
export function unpackPixels({ width, height, bpp, pixels }: BitmapData): DecodedImage {
    if (bpp === 32) return { width, height, data: pixels };
    const data = new Uint8Array(width * height * 4);
    for (let to = 0, from = 0; to < data.length; to += 4) {
        if (bpp === 24) data.set(pixels.subarray(from, (from += 3)), to);
        else {
            const color = fromColor16(pixels[from++]! | (pixels[from++]! << 8));
            data[to] = color >> 16;
            data[to + 1] = color >> 8;
            data[to + 2] = color;
        }
        data[to + 3] = 255;
    }
    return { width, height, data };
}

function drawOver(data: DecodedImage['data'], { r, g, b }: { r: number; g: number; b: number }): Uint8Array {
    const drawn = new Uint8Array(data.length);
    for (let at = 0; at < data.length; at += 4) {
        const opacity = data[at + 3]! / 255;
        const mix = (over: number, under: number) => Math.round(over * opacity + under * (1 - opacity));
        drawn[at] = mix(data[at]!, r);
        drawn[at + 1] = mix(data[at + 1]!, g);
        drawn[at + 2] = mix(data[at + 2]!, b);
        drawn[at + 3] = 255;
    }
    return drawn;
}
