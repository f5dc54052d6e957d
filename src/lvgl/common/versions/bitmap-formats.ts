/*
 * Lists the colour formats offered for bitmaps, one table for the LVGL 8 names and one for those
 * of version 9. Each entry joins a format code with a label and, where the device shows less than
 * the source image, a sentence about the loss. The shared texts keep the wording equal in both
 * tables.
 */
import type { ColorFormatItem } from '../../../assets/common/bitmaps/color-formats.ts';
import * as format from '../constants/enumerations.ts';

/**
 * Without a loss the key is left out entirely, not set to undefined, as for TRUE COLOR ALPHA.
 */
const formats = (...all: [id: number, label: string, loss?: string][]): ColorFormatItem[] => all.map(([id, label, loss]) => ({ id, label, ...(loss && { loss }) }));

const ONE_COLOR = 'One color on the device: only the transparency is left';
const OPAQUE = 'Without transparency on the device';
/**
 * The count is text, so that it can carry a separator, as in "65,536".
 */
const colors = (count: string) => `At most ${count} colors on the device`;
const PACKED = 'The device needs a decoder for this kind of file';

export const bitmapColorFormats8 = formats(
    [format.CF_ALPHA_1_BIT, 'ALPHA 1 BIT', ONE_COLOR],
    [format.CF_ALPHA_2_BIT, 'ALPHA 2 BIT', ONE_COLOR],
    [format.CF_ALPHA_4_BIT, 'ALPHA 4 BIT', ONE_COLOR],
    [format.CF_ALPHA_8_BIT, 'ALPHA 8 BIT', ONE_COLOR],
    [format.CF_INDEXED_1_BIT, 'INDEXED 1 BIT', colors('2')],
    [format.CF_INDEXED_2_BIT, 'INDEXED 2 BIT', colors('4')],
    [format.CF_INDEXED_4_BIT, 'INDEXED 4 BIT', colors('16')],
    [format.CF_INDEXED_8_BIT, 'INDEXED 8 BIT', colors('256')],
    [format.CF_RAW, 'RAW', PACKED],
    [format.CF_RAW_CHROMA, 'RAW CHROMA', PACKED],
    [format.CF_RAW_ALPHA, 'RAW ALPHA', PACKED],
    [format.CF_TRUE_COLOR, 'TRUE COLOR', OPAQUE],
    [format.CF_TRUE_COLOR_ALPHA, 'TRUE COLOR ALPHA'],
    [format.CF_TRUE_COLOR_CHROMA, 'TRUE COLOR CHROMA', `${OPAQUE}, except in the color LV_COLOR_CHROMA_KEY`],
    [format.CF_RGB565A8, 'RGB565A8', colors('65,536')]
);

/**
 * Codes are shared with the table above but may mean something else here: CF_TRUE_COLOR_CHROMA is
 * XRGB8888 without transparency, not a format with a key colour.
 */
export const bitmapColorFormats9 = formats(
    [format.CF_L8, 'L8', 'Grey on the device, without transparency'],
    [format.CF_INDEXED_1_BIT, 'I1', colors('2')],
    [format.CF_INDEXED_2_BIT, 'I2', colors('4')],
    [format.CF_INDEXED_4_BIT, 'I4', colors('16')],
    [format.CF_INDEXED_8_BIT, 'I8', colors('256')],
    [format.CF_ALPHA_1_BIT, 'A1', ONE_COLOR],
    [format.CF_ALPHA_2_BIT, 'A2', ONE_COLOR],
    [format.CF_ALPHA_4_BIT, 'A4', ONE_COLOR],
    [format.CF_ALPHA_8_BIT, 'A8', ONE_COLOR],
    [format.CF_TRUE_COLOR_ALPHA, 'ARGB8888'],
    [format.CF_TRUE_COLOR_CHROMA, 'XRGB8888', OPAQUE],
    [format.CF_RGB565, 'RGB565', `${colors('65,536')}, without transparency`],
    [format.CF_RGB565A8, 'RGB565A8', colors('65,536')],
    [format.CF_TRUE_COLOR, 'RGB888', OPAQUE],
    [format.CF_RAW, 'RAW', PACKED],
    [format.CF_RAW_ALPHA, 'RAW ALPHA', PACKED]
);
