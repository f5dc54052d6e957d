import type { ColorFormatItem } from '../../../assets/common/bitmaps/color-formats.ts';
import * as format from '../constants/enumerations.ts';

const formats = (...all: [number, string][]): ColorFormatItem[] => all.map(([id, label]) => ({ id, label }));

export const bitmapColorFormats8 = formats(
    [format.CF_ALPHA_1_BIT, 'ALPHA 1 BIT'],
    [format.CF_ALPHA_2_BIT, 'ALPHA 2 BIT'],
    [format.CF_ALPHA_4_BIT, 'ALPHA 4 BIT'],
    [format.CF_ALPHA_8_BIT, 'ALPHA 8 BIT'],
    [format.CF_INDEXED_1_BIT, 'INDEXED 1 BIT'],
    [format.CF_INDEXED_2_BIT, 'INDEXED 2 BIT'],
    [format.CF_INDEXED_4_BIT, 'INDEXED 4 BIT'],
    [format.CF_INDEXED_8_BIT, 'INDEXED 8 BIT'],
    [format.CF_RAW, 'RAW'],
    [format.CF_RAW_CHROMA, 'RAW CHROMA'],
    [format.CF_RAW_ALPHA, 'RAW ALPHA'],
    [format.CF_TRUE_COLOR, 'TRUE COLOR'],
    [format.CF_TRUE_COLOR_ALPHA, 'TRUE COLOR ALPHA'],
    [format.CF_TRUE_COLOR_CHROMA, 'TRUE COLOR CHROMA'],
    [format.CF_RGB565A8, 'RGB565A8']
);

export const bitmapColorFormats9 = formats(
    [format.CF_L8, 'L8'],
    [format.CF_INDEXED_1_BIT, 'I1'],
    [format.CF_INDEXED_2_BIT, 'I2'],
    [format.CF_INDEXED_4_BIT, 'I4'],
    [format.CF_INDEXED_8_BIT, 'I8'],
    [format.CF_ALPHA_1_BIT, 'A1'],
    [format.CF_ALPHA_2_BIT, 'A2'],
    [format.CF_ALPHA_4_BIT, 'A4'],
    [format.CF_ALPHA_8_BIT, 'A8'],
    [format.CF_TRUE_COLOR_ALPHA, 'ARGB8888'],
    [format.CF_TRUE_COLOR_CHROMA, 'XRGB8888'],
    [format.CF_RGB565, 'RGB565'],
    [format.CF_RGB565A8, 'RGB565A8'],
    [format.CF_TRUE_COLOR, 'RGB888'],
    [format.CF_RAW, 'RAW'],
    [format.CF_RAW_ALPHA, 'RAW ALPHA']
);
