/*
 * Converts a decoded image into what LVGL reads, either as C source or as a binary file. Both ways
 * first pick the pixel data by the bitmap's colour format and then put the header of the LVGL
 * version before or behind it. Formats that don't depend on the display's colours go through
 * toPlainData for both versions. Versions that don't begin with "9." are treated as version 8.
 */
import * as format from '../../../lvgl/common/constants/enumerations.ts';
import type { Bitmap } from '../../../pages/common/bitmaps/bitmap.ts';
import type { DecodedImage } from '../../../pages/common/bitmaps/bitmap-pixels.ts';
import { dumpData } from '../code/code-text.ts';
import { type ColorDepth, type ImageData, isAlphaOnly, isIndexed, isRaw, toAlpha, toColors, toIndexed, toLuminance } from './image-formats.ts';

/**
 * The compiler picks the path of the header where it knows __has_include. Elsewhere a program can
 * define LV_LVGL_H_INCLUDE_SIMPLE itself to get the short one.
 */
const INCLUDE = `#ifdef __has_include
    #if __has_include("lvgl.h")
        #ifndef LV_LVGL_H_INCLUDE_SIMPLE
            #define LV_LVGL_H_INCLUDE_SIMPLE
        #endif
    #endif
#endif
#if defined(LV_LVGL_H_INCLUDE_SIMPLE)
    #include "lvgl.h"
#else
    #include "lvgl/lvgl.h"
#endif
`;

interface Format {
    /** In C, and as a number in files. */
    name: string;
    /**
     * Goes into the low bits of the first header word in version 8, and into the second byte in
     * version 9.
     */
    code: number;
}

/**
 * Keyed by the `bpp` of a bitmap, which holds a format constant here rather than a number of bits.
 */
const FORMATS_9: Record<number, Format> = {
    [format.CF_RAW]: { name: 'RAW', code: 0x01 },
    [format.CF_RAW_ALPHA]: { name: 'RAW_ALPHA', code: 0x02 },
    [format.CF_L8]: { name: 'L8', code: 0x06 },
    [format.CF_INDEXED_1_BIT]: { name: 'I1', code: 0x07 },
    [format.CF_INDEXED_2_BIT]: { name: 'I2', code: 0x08 },
    [format.CF_INDEXED_4_BIT]: { name: 'I4', code: 0x09 },
    [format.CF_INDEXED_8_BIT]: { name: 'I8', code: 0x0a },
    [format.CF_ALPHA_1_BIT]: { name: 'A1', code: 0x0b },
    [format.CF_ALPHA_2_BIT]: { name: 'A2', code: 0x0c },
    [format.CF_ALPHA_4_BIT]: { name: 'A4', code: 0x0d },
    [format.CF_ALPHA_8_BIT]: { name: 'A8', code: 0x0e },
    [format.CF_TRUE_COLOR]: { name: 'RGB888', code: 0x0f },
    [format.CF_TRUE_COLOR_ALPHA]: { name: 'ARGB8888', code: 0x10 },
    [format.CF_TRUE_COLOR_CHROMA]: { name: 'XRGB8888', code: 0x11 },
    [format.CF_RGB565]: { name: 'RGB565', code: 0x12 },
    [format.CF_RGB565A8]: { name: 'RGB565A8', code: 0x14 }
};

const FORMATS_8: Record<number, Format> = {
    [format.CF_RAW]: { name: 'RAW', code: 1 },
    [format.CF_RAW_ALPHA]: { name: 'RAW_ALPHA', code: 2 },
    [format.CF_RAW_CHROMA]: { name: 'RAW_CHROMA_KEYED', code: 3 },
    [format.CF_TRUE_COLOR]: { name: 'TRUE_COLOR', code: 4 },
    [format.CF_TRUE_COLOR_ALPHA]: { name: 'TRUE_COLOR_ALPHA', code: 5 },
    [format.CF_TRUE_COLOR_CHROMA]: { name: 'TRUE_COLOR_CHROMA_KEYED', code: 6 },
    [format.CF_INDEXED_1_BIT]: { name: 'INDEXED_1BIT', code: 7 },
    [format.CF_INDEXED_2_BIT]: { name: 'INDEXED_2BIT', code: 8 },
    [format.CF_INDEXED_4_BIT]: { name: 'INDEXED_4BIT', code: 9 },
    [format.CF_INDEXED_8_BIT]: { name: 'INDEXED_8BIT', code: 10 },
    [format.CF_ALPHA_1_BIT]: { name: 'ALPHA_1BIT', code: 11 },
    [format.CF_ALPHA_2_BIT]: { name: 'ALPHA_2BIT', code: 12 },
    [format.CF_ALPHA_4_BIT]: { name: 'ALPHA_4BIT', code: 13 },
    [format.CF_ALPHA_8_BIT]: { name: 'ALPHA_8BIT', code: 14 },
    [format.CF_RGB565A8]: { name: 'RGB565A8', code: 20 }
};

function findFormat({ bpp, name }: Bitmap, formats: Record<number, Format>, version: string): Format {
    // The tables differ: CF_RGB565 is found only for version 9 and CF_RAW_CHROMA only for version
    // 8. Failing here stops the build before a header with a wrong format is written.
    const found = formats[bpp];
    if (!found) throw new Error(`LVGL ${version} has no such color format as "${name}" has`);
    return found;
}

/** What doesn't depend on the colours of the display. */
function toPlainData(image: DecodedImage, file: Uint8Array, code: number): ImageData | undefined {
    // Raw formats keep the bytes of the image file as they are, without using the decoded pixels.
    if (isRaw(code)) return { bytes: file, stride: 0 };
    if (code === format.CF_L8) return toLuminance(image);
    if (isAlphaOnly(code)) return toAlpha(image, code);
    if (isIndexed(code)) return toIndexed(image, code);
    // Undefined tells the caller that the depth of the colours is still to be chosen.
    return code === format.CF_RGB565A8 ? toColors(image, 16, 'last') : undefined;
}

function toData9(image: DecodedImage, file: Uint8Array, code: number): ImageData {
    // Formats with alpha and XRGB8888 both end up at 32 bits; the two differ in whether each pixel
    // brings its alpha.
    const depth = code === format.CF_RGB565 ? 16 : code === format.CF_TRUE_COLOR ? 24 : 32;
    return toPlainData(image, file, code) ?? toColors(image, depth, code === format.CF_TRUE_COLOR_ALPHA ? 'each' : 'none');
}

const defineMap = (name: string, data: Uint8Array) => `static const uint8_t ${name}_map[] = {${dumpData(data)}};\n`;

/** An image as the C source of the version. */
export function toImageSource(bitmap: Bitmap, image: DecodedImage, file: Uint8Array, name: string, version: string): string {
    const { width, height } = image;
    // The compiler works out the size with sizeof, because the map can differ in length between
    // the colour depths of version 8.
    const describe = (header: string[]) =>
        `\nconst lv_img_dsc_t ${name} = {\n${[...header, `.header.w = ${width}`, `.header.h = ${height}`, `.data_size = sizeof(${name}_map)`, `.data = ${name}_map`].map(line => `    ${line},\n`).join('')}};\n`;
    if (version.startsWith('9.')) {
        const { bytes, stride } = toData9(image, file, bitmap.bpp);
        const { name: formatName } = findFormat(bitmap, FORMATS_9, version);
        const header = ['.header.magic = LV_IMAGE_HEADER_MAGIC', `.header.cf = LV_COLOR_FORMAT_${formatName}`, `.header.stride = ${stride}`];
        return `${INCLUDE}\n${defineMap(name, bytes)}${describe(header)}`;
    }
    const { name: formatName } = findFormat(bitmap, FORMATS_8, version);
    const plain = toPlainData(image, file, bitmap.bpp);
    const inDepth = (depth: ColorDepth) => defineMap(name, toColors(image, depth, bitmap.bpp === format.CF_TRUE_COLOR_ALPHA ? 'each' : 'none').bytes);
    // Version 8 stores colours the way the display has them, which is known only when the program
    // is compiled. So the source holds the pixels four times and the preprocessor keeps one.
    const map = plain
        ? defineMap(name, plain.bytes)
        : `#if LV_COLOR_DEPTH == 8\n${inDepth(8)}#elif LV_COLOR_DEPTH == 16 && LV_COLOR_16_SWAP == 0\n${inDepth(16)}#elif LV_COLOR_DEPTH == 16\n${inDepth('swapped 16')}#else\n${inDepth(32)}#endif\n`;
    return `${INCLUDE}\n${map}${describe([`.header.cf = LV_IMG_CF_${formatName}`, '.header.always_zero = 0', '.header.reserved = 0'])}`;
}

/**
 * The order matters: lvglBinaryOutputFormat is an index into it, so 2 means swapped 16 bits. An
 * index outside the list falls back to 32.
 */
const DEPTHS: readonly ColorDepth[] = [8, 16, 'swapped 16', 32];
/**
 * The first byte of a version 9 file.
 */
const MAGIC_9 = 0x19;

/** An image as a file that the version reads. */
export function toImageFile(bitmap: Bitmap, image: DecodedImage, file: Uint8Array, version: string): Uint8Array<ArrayBuffer> {
    const { width, height } = image;
    const join = (header: readonly number[], bytes: Uint8Array) => {
        const whole = new Uint8Array(header.length * 4 + bytes.length);
        // Words are written with the lowest byte first, whatever the machine that builds. `>>> 0`
        // makes words unsigned that shifting has turned negative, as happens with a height of 1024
        // in version 8.
        header.forEach((word, index) => new DataView(whole.buffer).setUint32(index * 4, word >>> 0, true));
        whole.set(bytes, header.length * 4);
        return whole;
    };
    if (version.startsWith('9.')) {
        const { bytes, stride } = toData9(image, file, bitmap.bpp);
        // Three words, 12 bytes in all. An A8 image of 64 by 32 begins with 0x0e19, followed by
        // 0x00200040 for its size.
        return join([MAGIC_9 | (findFormat(bitmap, FORMATS_9, version).code << 8), width | (height << 16), stride], bytes);
    }
    const { code } = findFormat(bitmap, FORMATS_8, version);
    // A file can't leave the depth to the compiler as the C source does, so the setting of the
    // bitmap decides. Plain formats ignore it.
    const depth = DEPTHS[bitmap.lvglBinaryOutputFormat] ?? 32;
    const { bytes } = toPlainData(image, file, bitmap.bpp) ?? toColors(image, depth, bitmap.bpp === format.CF_TRUE_COLOR_ALPHA ? 'each' : 'none');
    // A single word: format from bit 0, width from bit 10, height from bit 21. That leaves 11 bits
    // for each side, up to 2047. TRUE_COLOR with 100 by 50 pixels gives 4 + 102400 + 104857600 =
    // 104960004.
    return join([code | (width << 10) | (height << 21)], bytes);
}
