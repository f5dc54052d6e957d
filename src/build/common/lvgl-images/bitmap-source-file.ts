/*
 * Converts a bitmap into C source or a binary image, through one of two converters. Versions of
 * LVGL that begin with "8." take the first, and every other version takes the second. Each path
 * looks up the bitmap's colour format in a table of its own, fetches the picture and hands both to
 * its converter. They part ways over a format that their table lacks: the first path throws, the
 * second passes undefined on.
 */
import { toBase64 } from '../../../base/common/base64.ts';
import { getFileNameWithoutExtension } from '../../../base/common/file-names.ts';
import * as format from '../../../lvgl/common/constants/enumerations.ts';
import { getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { Bitmap } from '../../../assets/common/bitmaps/bitmap.ts';
import { convertImage } from './version8/convert-image.ts';
import { DEPTH_MODES, ImageMode, isNotRaw, OutputMode } from './version8/image-modes.ts';
import { LVGLImage } from './version9/lvgl-image.ts';

/**
 * Formats that are not listed here, such as CF_L8 and CF_RGB565, make makeFile8 throw.
 */
const MODES_8: Record<number, ImageMode> = {
    [format.CF_ALPHA_1_BIT]: ImageMode.CF_ALPHA_1_BIT,
    [format.CF_ALPHA_2_BIT]: ImageMode.CF_ALPHA_2_BIT,
    [format.CF_ALPHA_4_BIT]: ImageMode.CF_ALPHA_4_BIT,
    [format.CF_ALPHA_8_BIT]: ImageMode.CF_ALPHA_8_BIT,
    [format.CF_INDEXED_1_BIT]: ImageMode.CF_INDEXED_1_BIT,
    [format.CF_INDEXED_2_BIT]: ImageMode.CF_INDEXED_2_BIT,
    [format.CF_INDEXED_4_BIT]: ImageMode.CF_INDEXED_4_BIT,
    [format.CF_INDEXED_8_BIT]: ImageMode.CF_INDEXED_8_BIT,
    [format.CF_RAW]: ImageMode.CF_RAW,
    [format.CF_RAW_CHROMA]: ImageMode.CF_RAW_CHROMA,
    [format.CF_RAW_ALPHA]: ImageMode.CF_RAW_ALPHA,
    [format.CF_TRUE_COLOR]: ImageMode.CF_TRUE_COLOR,
    [format.CF_TRUE_COLOR_ALPHA]: ImageMode.CF_TRUE_COLOR_ALPHA,
    [format.CF_TRUE_COLOR_CHROMA]: ImageMode.CF_TRUE_COLOR_CHROMA,
    [format.CF_RGB565A8]: ImageMode.CF_RGB565A8
};

/**
 * The version 9 converter takes formats by name. CF_RAW_CHROMA has no entry, so it arrives there
 * as undefined.
 */
const FORMATS_9: Record<number, string> = {
    [format.CF_L8]: 'L8',
    [format.CF_INDEXED_1_BIT]: 'I1',
    [format.CF_INDEXED_2_BIT]: 'I2',
    [format.CF_INDEXED_4_BIT]: 'I4',
    [format.CF_INDEXED_8_BIT]: 'I8',
    [format.CF_ALPHA_1_BIT]: 'A1',
    [format.CF_ALPHA_2_BIT]: 'A2',
    [format.CF_ALPHA_4_BIT]: 'A4',
    [format.CF_ALPHA_8_BIT]: 'A8',
    [format.CF_TRUE_COLOR_ALPHA]: 'ARGB8888',
    [format.CF_TRUE_COLOR_CHROMA]: 'XRGB8888',
    [format.CF_RGB565]: 'RGB565',
    [format.CF_RGB565A8]: 'RGB565A8',
    [format.CF_TRUE_COLOR]: 'RGB888',
    [format.CF_RAW]: 'RAW',
    [format.CF_RAW_ALPHA]: 'RAW_ALPHA'
};

type SourceFile = string | Uint8Array<ArrayBuffer>;

/** A bitmap as an image of the project's version of LVGL: C source with a constant of this name, or the content of an image file. */
export const getLvglBitmapSourceFile = (bitmap: Bitmap, fileName: string, isBinary = false): Promise<SourceFile> =>
    getLvglVersion(bitmap).startsWith('8.') ? makeFile8(bitmap, fileName, isBinary) : makeFile9(bitmap, fileName, isBinary);

async function makeFile8(bitmap: Bitmap, fileName: string, isBinary: boolean): Promise<SourceFile> {
    const cf = MODES_8[bitmap.bpp];
    // The type of the table promises a mode for every number, so only this check catches a gap. It
    // compares with undefined, which would let a mode numbered 0 through.
    if (cf === undefined) throw new Error(`Unhandled color format: LVGL ${getLvglVersion(bitmap)} doesn't have that of "${bitmap.name}"`);
    // Loaded for raw formats too, because the width and height below come from it.
    const image = await bitmap.loadImage();
    // Raw modes get the bytes from readImage instead of the loaded picture. A binary format
    // without an entry in DEPTH_MODES falls back to ICF_TRUE_COLOR_ARGB8888.
    return convertImage(isNotRaw({ cf }) ? image : await bitmap.readImage(), {
        cf,
        outName: fileName,
        outputFormat: isBinary ? OutputMode.BIN : OutputMode.C,
        binaryFormat: DEPTH_MODES[bitmap.lvglBinaryOutputFormat] ?? ImageMode.ICF_TRUE_COLOR_ARGB8888,
        dith: bitmap.lvglDither,
        overrideWidth: image.width,
        overrideHeight: image.height
    });
}

async function makeFile9(bitmap: Bitmap, fileName: string, isBinary: boolean): Promise<SourceFile> {
    // The converter takes a string: an embedded bitmap has one already, and for others the bytes
    // that were read are wrapped in a data URL.
    const source = bitmap.isEmbedded ? bitmap.image! : `data:image/png;base64,${toBase64(await bitmap.readImage())}`;
    // A format that only another version has becomes a list of colours.
    const image = await new LVGLImage().from_png(source, FORMATS_9[bitmap.bpp]);
    // Only the C form needs a name. Its extension is replaced, so "icon.bin" becomes "icon.c".
    return isBinary ? image.to_bin_as_buffer() : image.to_c_array_as_string(`${getFileNameWithoutExtension(fileName)}.c`);
}
