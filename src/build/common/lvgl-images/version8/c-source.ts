/*
 * Builds the C source of an image for LVGL 8: a byte array, followed by the lv_img_dsc_t that
 * points to it. Decoded pixels go through writeSource, which encodes them once, or once for each
 * display depth if the format is true colour; a packed file goes through writeRawSource, which
 * prints its bytes as they are. Both open the array with makeHeader and close it with makeFooter.
 * The generators hand on the pauses of the encoder and the array writer, and return their text at
 * the end.
 */
import type { DecodedImage } from '../../../../assets/common/bitmaps/bitmap-pixels.ts';
import { writeArray } from '../array-text.ts';
import { allowAttributes, FIND_LVGL } from '../source-head.ts';
import { encodeImage, sizeOfPixel } from './encode-image.ts';
import { bitsOf, type ConversionOptions, DEPTH_MODES, DESCRIPTORS, type DepthMode, hasAlpha, ImageMode, isIndexed, isTrueColor } from './image-modes.ts';

/**
 * Ends inside the open brace of the array, so whatever follows has to begin with a line break of
 * its own and makeFooter has to close the brace.
 */
const makeHeader = (name: string): string => {
    const attribute = `LV_ATTRIBUTE_IMG_${name.toUpperCase()}`;
    return `${FIND_LVGL}
#if defined(LV_LVGL_H_INCLUDE_SIMPLE)
    #include "lvgl.h"
#else
    #include "lvgl/lvgl.h"
#endif


${allowAttributes(attribute)}
const LV_ATTRIBUTE_MEM_ALIGN LV_ATTRIBUTE_LARGE_CONST ${attribute} uint8_t ${name}_map[] = {`;
};

/**
 * The size may be an expression of C instead of a number, for data whose length depends on the
 * display depth. The mode needs an entry in DESCRIPTORS, which the four depth modes do not have.
 */
const makeFooter = (name: string, mode: ImageMode, width: number, height: number, size: number | string): string => `
};

const lv_img_dsc_t ${name} = {
  .header.cf = ${DESCRIPTORS[mode]!.name},
  .header.always_zero = 0,
  .header.reserved = 0,
  .header.w = ${width},
  .header.h = ${height},
  .data_size = ${size},
  .data = ${name}_map,
};
`;

/** An image as a constant of C. */
export function* writeSource(image: DecodedImage, options: ConversionOptions): Generator<void, string> {
    const { cf, outName } = options;
    const { width, height } = image;
    const header = makeHeader(outName);
    if (!isTrueColor(cf)) {
        const data = yield* encodeImage(image, cf, hasAlpha(cf), options.dith);
        // The length counts all of the encoded data, so it includes a palette or a separate plane
        // of opacity.
        return header + (yield* writeData(data, image, options)) + makeFooter(outName, cf, width, height, data.length);
    }
    // Which of them counts is known when the firmware is compiled.
    let text = header;
    for (const mode of DEPTH_MODES) text += yield* writeDepth(image, mode, options);
    // C multiplies before it divides here, as both operators rank equally and go from left to
    // right: 50 pixels at 16 bits give 50 * 16 / 8 = 100 bytes. The chroma keyed format holds no
    // opacity and so takes the plain colour size.
    const pixelSize = cf === ImageMode.CF_TRUE_COLOR_ALPHA ? 'LV_IMG_PX_SIZE_ALPHA_BYTE' : 'LV_COLOR_SIZE / 8';
    return text + makeFooter(outName, cf, width, height, `${width * height} * ${pixelSize}`);
}

const ROW = { lineStart: '\n  ', separator: ', ', lineEnd: '' };
const BYTES_IN_RAW_LINE = 13;

/** An image that stays packed: the device unpacks it. */
export function* writeRawSource(file: Uint8Array, { cf, outName, overrideWidth = 0, overrideHeight = 0 }: ConversionOptions): Generator<void, string> {
    const lines = yield* writeArray(file, { bytesInLine: BYTES_IN_RAW_LINE, lineStart: '\n    ', separator: ', ', lineEnd: '' });
    const text = file.length % BYTES_IN_RAW_LINE === 0 ? `${lines}\n    ` : lines;
    // Cuts two characters from the end. After 14 bytes that is the last separator. After 13 bytes
    // the last line is full, so the line break and four spaces added above lose two spaces
    // instead, and the comma stays, which C allows in an initializer.
    return makeHeader(outName) + text.slice(0, -2) + makeFooter(outName, cf, overrideWidth, overrideHeight, file.length);
}

/**
 * At most one of these holds for a given display, so the array gets a single block of data when it
 * is compiled.
 */
const CONDITIONS: { readonly [Mode in DepthMode]: string } = {
    [ImageMode.ICF_TRUE_COLOR_ARGB8332]: 'LV_COLOR_DEPTH == 1 || LV_COLOR_DEPTH == 8',
    [ImageMode.ICF_TRUE_COLOR_ARGB8565]: 'LV_COLOR_DEPTH == 16 && LV_COLOR_16_SWAP == 0',
    [ImageMode.ICF_TRUE_COLOR_ARGB8565_RBSWAP]: 'LV_COLOR_DEPTH == 16 && LV_COLOR_16_SWAP != 0',
    [ImageMode.ICF_TRUE_COLOR_ARGB8888]: 'LV_COLOR_DEPTH == 32'
};

const COMMENTS: { readonly [Mode in DepthMode]: readonly [opaque: string, withAlpha: string] } = {
    [ImageMode.ICF_TRUE_COLOR_ARGB8332]: ['Red: 3 bit, Green: 3 bit, Blue: 2 bit', 'Alpha 8 bit, Red: 3 bit, Green: 3 bit, Blue: 2 bit'],
    [ImageMode.ICF_TRUE_COLOR_ARGB8565]: ['Red: 5 bit, Green: 6 bit, Blue: 5 bit', 'Alpha 8 bit, Red: 5 bit, Green: 6 bit, Blue: 5 bit'],
    [ImageMode.ICF_TRUE_COLOR_ARGB8565_RBSWAP]: [
        'Red: 5 bit, Green: 6 bit, Blue: 5 bit BUT the 2 bytes are swapped',
        'Alpha 8 bit, Red: 5 bit, Green: 6 bit, Blue: 5 bit  BUT the 2  color bytes are swapped'
    ],
    [ImageMode.ICF_TRUE_COLOR_ARGB8888]: ['Fix 0xFF: 8 bit, Red: 8 bit, Green: 8 bit, Blue: 8 bit', '']
};

function* writeDepth(image: DecodedImage, mode: DepthMode, { cf, dith, swapEndian }: ConversionOptions): Generator<void, string> {
    const withAlpha = hasAlpha(cf);
    const data = yield* encodeImage(image, mode, withAlpha, dith);
    const size = sizeOfPixel(mode, withAlpha);
    // Only the colour bytes may turn round. With 16 bits and opacity a pixel has 3 bytes, of which
    // 2 are colour: 00 f8 ff becomes f8 00 ff. At 32 bits the fourth byte keeps its place whether
    // it is opacity or the fixed 0xFF. A single colour byte stays as it is.
    if (swapEndian) swapColors(data, size, mode === ImageMode.ICF_TRUE_COLOR_ARGB8888 ? 3 : size - (withAlpha ? 1 : 0));
    const comment = COMMENTS[mode][withAlpha ? 1 : 0];
    const lines = yield* writeArray(data, { ...ROW, bytesInLine: image.width * size });
    // The text for 32 bits with opacity is empty, and then the whole comment line is left out.
    return `\n#if ${CONDITIONS[mode]}${comment && `\n  /*Pixel format: ${comment}*/`}${lines}\n#endif`;
}

/** Turns round the bytes of each colour, but not its opacity. */
function swapColors(data: Uint8Array, pixelSize: number, colorSize: number): void {
    // A subarray shares its memory with the data, so reversing it changes the data in place.
    for (let at = 0; at < data.length; at += pixelSize) data.subarray(at, at + colorSize).reverse();
}

function* writeData(data: Uint8Array, { width, height }: DecodedImage, { cf, swapEndian }: ConversionOptions): Generator<void, string> {
    if (cf === ImageMode.CF_RGB565A8) {
        // Two bytes of colour for each pixel come first, and one byte of opacity for each pixel
        // fills the rest.
        const colors = data.subarray(0, width * height * 2);
        if (swapEndian) swapColors(colors, 2, 2);
        // The template below already writes the first indent, so here the indent comes after each
        // line instead of before it.
        const alpha = yield* writeArray(data.subarray(colors.length), { ...ROW, lineStart: '', lineEnd: '\n  ', bytesInLine: width });
        return `${yield* writeArray(colors, { ...ROW, bytesInLine: width * 2 })}\n  /*alpha channel*/\n  ${alpha}`;
    }
    // A palette has 4 bytes for each of its 2 ** bits colours: 8 bytes for 1 bit, 1024 for 8 bits.
    // Formats with opacity alone have none, and their rows begin at once.
    const paletteSize = isIndexed(cf) ? 4 << bitsOf(cf) : 0;
    let palette = '';
    for (let at = 0; at < paletteSize; at += 4)
        palette += `${yield* writeArray(data.subarray(at, at + 4), { ...ROW, bytesInLine: 4 })}\t/*Color of index ${at / 4}*/`;
    // Each row starts at a new byte, so its size is rounded up: 10 pixels of 1 bit take 2 bytes.
    const rows = yield* writeArray(data.subarray(paletteSize), { ...ROW, bytesInLine: Math.ceil((width * bitsOf(cf)) / 8) });
    return (palette && `${palette}\n`) + rows;
}
