/*
 * Converts one image for LVGL 8, either to C source or to a binary file with a four-byte header
 * before the data. The work is a generator that inSlices runs, so the result comes as a promise.
 * The format and the size are checked before anything is encoded or written.
 */
import type { DecodedImage } from '../../../../assets/common/bitmaps/bitmap-pixels.ts';
import { inSlices } from '../../../../project/common/work-in-slices.ts';
import { encodeImage } from './encode-image.ts';
import { type ConversionOptions, DESCRIPTORS, hasAlpha, isNotRaw, isTrueColor, OutputMode } from './image-modes.ts';
import { writeRawSource, writeSource } from './c-source.ts';

/** In width and height, for which an image has 11 bits each. */
const MOST_PIXELS = 2047;

/** Makes an image for LVGL 8: a constant of C, or the content of a file. An image that stays packed is given as its file. */
export function convertImage(image: DecodedImage | Uint8Array, options: ConversionOptions): Promise<string | Uint8Array<ArrayBuffer>> {
    return inSlices(convert(image, options));
}

function* convert(image: DecodedImage | Uint8Array, options: ConversionOptions): Generator<void, string | Uint8Array<ArrayBuffer>> {
    const { cf, dith, outputFormat, binaryFormat, overrideWidth = 0, overrideHeight = 0 } = options;
    // The depth modes have no descriptor, so they are refused here as a format of their own.
    if (!DESCRIPTORS[cf]) throw new Error(`Unhandled color format: ${cf}`);
    const isFile = image instanceof Uint8Array;
    // The two are equal in both wrong pairs: a file with a format that needs pixels, and pixels
    // with a raw format.
    if (isFile === isNotRaw(options)) throw new Error(isFile ? 'The image has to be unpacked first' : 'This color format takes the image as its file');
    const { width, height } = isFile ? { width: overrideWidth, height: overrideHeight } : image;
    if (width > MOST_PIXELS || height > MOST_PIXELS)
        throw new Error(`The image has ${width} x ${height} pixels, and LVGL 8 takes no more than ${MOST_PIXELS} in width and height`);
    if (outputFormat === OutputMode.C) return yield* isFile ? writeRawSource(image, options) : writeSource(image, options);
    // For true colour the binary format sets the depth, but cf still decides whether opacity is
    // stored.
    const data = isFile ? image : yield* encodeImage(image, isTrueColor(cf) ? binaryFormat : cf, hasAlpha(cf), dith);
    const content = new Uint8Array(4 + data.length);
    // A height of 1024 or more reaches the top bit, which makes the result of | negative; >>> 0
    // turns it back into an unsigned number.
    new DataView(content.buffer).setUint32(0, (DESCRIPTORS[cf].code | (width << 10) | (height << 21)) >>> 0, true);
    content.set(data, 4);
    return content;
}
