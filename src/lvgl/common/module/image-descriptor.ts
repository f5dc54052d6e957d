/*
 * Turns an image descriptor in a module's memory into an ImageSource with red, green, blue and
 * alpha bytes. readDescriptor checks the header layout of the version, and read copies the pixels
 * row by row. The two kinds of failure differ: undefined means that no descriptor stands there, so
 * that Host.imageAt reads a text instead, while an unusable image becomes one transparent pixel.
 */
import type { Memory } from '../../../base/common/memory.ts';
import { ImageSource } from '../draw/image.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';

const MAGIC_9 = 0x19;
const Format8 = { opaque: 4, alpha: 5 } as const;
const Format9 = { rgb888: 15, argb8888: 16 } as const;

/** Reads an image that a caller has written: a descriptor, and the pixels with blue first. Anything else gives nothing. */
export function readDescriptor(memory: Memory, version: LvglVersion, address: number): ImageSource | undefined {
    // Counts 32-bit words from the address, which is right only for multiples of 4, hence the
    // check before the first use.
    const word = (index: number) => memory.unsignedWords[(address >> 2) + index]!;
    if (address % 4 !== 0) return undefined;
    const header = word(0);
    if (version === '8.4.0') {
        const format = header & 0x1f;
        const width = (header >>> 10) & 0x7ff;
        const height = header >>> 21;
        const isImage = (format === Format8.opaque || format === Format8.alpha) && word(1) >= width * height * 3 && word(2) === address + 12;
        // A height of 0 makes this stride infinite or NaN, but read returns for an empty image
        // before it uses the stride.
        return isImage ? read(memory, word(2), width, height, word(1) / height, format === Format8.alpha) : undefined;
    }
    const format = (header >>> 8) & 0xff;
    // A header of 0x1019 passes: its low byte is 0x19 and the next, 0x10, is format 16, with
    // alpha.
    if ((header & 0xff) !== MAGIC_9 || format < Format9.rgb888) return undefined;
    const size = word(1);
    return read(memory, word(4), size & 0xffff, size >>> 16, word(2) & 0xffff, format === Format9.argb8888);
}

const nothing = () => ImageSource.fromPixels(1, 1, [0, 0, 0, 0]);

/** An image without pixels, or whose pixels would lie beyond the memory, shows nothing. */
function read({ bytes }: Memory, data: number, width: number, height: number, stride: number, hasAlpha: boolean): ImageSource {
    if (width === 0 || height === 0 || data + height * Math.max(stride, width * 3) > bytes.length) return nothing();
    // The stride decides the pixel size: at width 10, a stride of 40 means 4 bytes and a stride of
    // 32 means 3 with padding.
    const pixelSize = stride >= width * 4 ? 4 : 3;
    const pixels = new Uint8Array(width * height * 4);
    for (let y = 0, to = 0; y < height; y++) {
        for (let x = 0, from = data + y * stride; x < width; x++, from += pixelSize, to += 4) {
            pixels[to] = bytes[from + 2]!;
            pixels[to + 1] = bytes[from + 1]!;
            pixels[to + 2] = bytes[from]!;
            pixels[to + 3] = hasAlpha ? bytes[from + 3]! : 255;
        }
    }
    return ImageSource.fromPixels(width, height, pixels);
}
