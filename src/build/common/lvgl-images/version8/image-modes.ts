/** The forms of images. Raw images with and without a colour that stands for transparency are one. */
export const ImageMode = {
    ICF_TRUE_COLOR_ARGB8332: 0,
    ICF_TRUE_COLOR_ARGB8565: 1,
    ICF_TRUE_COLOR_ARGB8565_RBSWAP: 2,
    ICF_TRUE_COLOR_ARGB8888: 3,
    CF_ALPHA_1_BIT: 4,
    CF_ALPHA_2_BIT: 5,
    CF_ALPHA_4_BIT: 6,
    CF_ALPHA_8_BIT: 7,
    CF_INDEXED_1_BIT: 8,
    CF_INDEXED_2_BIT: 9,
    CF_INDEXED_4_BIT: 10,
    CF_INDEXED_8_BIT: 11,
    CF_RAW: 12,
    CF_RAW_CHROMA: 12,
    CF_RAW_ALPHA: 13,
    CF_TRUE_COLOR: 14,
    CF_TRUE_COLOR_ALPHA: 15,
    CF_TRUE_COLOR_CHROMA: 16,
    CF_RGB565A8: 17
} as const;
export type ImageMode = (typeof ImageMode)[keyof typeof ImageMode];

/** True colour has another form for each depth of the display. */
export const DEPTH_MODES = [
    ImageMode.ICF_TRUE_COLOR_ARGB8332,
    ImageMode.ICF_TRUE_COLOR_ARGB8565,
    ImageMode.ICF_TRUE_COLOR_ARGB8565_RBSWAP,
    ImageMode.ICF_TRUE_COLOR_ARGB8888
] as const;
export type DepthMode = (typeof DEPTH_MODES)[number];

export const OutputMode = { C: 0, BIN: 1 } as const;

export interface ConversionOptions {
    cf: ImageMode;
    /** The name of the image in C. */
    outName: string;
    outputFormat: (typeof OutputMode)[keyof typeof OutputMode];
    /** The form of true colour in a file. */
    binaryFormat: DepthMode;
    /** In C, whether the bytes of a colour are written the other way round. */
    swapEndian?: boolean;
    /** Whether neighbours make up for what a colour loses when it is rounded. */
    dith: boolean;
    /** The size of an image that stays packed. */
    overrideWidth?: number;
    overrideHeight?: number;
}

export const isTrueColor = (mode: ImageMode): boolean => mode >= ImageMode.CF_TRUE_COLOR && mode <= ImageMode.CF_TRUE_COLOR_CHROMA;
export const isNotRaw = ({ cf }: Pick<ConversionOptions, 'cf'>): boolean => cf !== ImageMode.CF_RAW && cf !== ImageMode.CF_RAW_ALPHA;
export const isAlphaOnly = (mode: ImageMode): boolean => mode >= ImageMode.CF_ALPHA_1_BIT && mode <= ImageMode.CF_ALPHA_8_BIT;
export const isIndexed = (mode: ImageMode): boolean => mode >= ImageMode.CF_INDEXED_1_BIT && mode <= ImageMode.CF_INDEXED_8_BIT;

/** Of a pixel in the forms that pack several into a byte. */
export const bitsOf = (mode: ImageMode): number => 1 << (mode % 4);

export const hasAlpha = (mode: ImageMode): boolean => isAlphaOnly(mode) || mode === ImageMode.CF_TRUE_COLOR_ALPHA || mode === ImageMode.CF_RGB565A8;

interface Descriptor {
    name: string;
    /** In files. */
    code: number;
}

/** What images say of themselves. */
export const DESCRIPTORS: { readonly [mode: number]: Descriptor } = {
    [ImageMode.CF_RAW_ALPHA]: { name: 'LV_IMG_CF_RAW_ALPHA', code: 2 },
    [ImageMode.CF_RAW_CHROMA]: { name: 'LV_IMG_CF_RAW_CHROMA_KEYED', code: 3 },
    [ImageMode.CF_TRUE_COLOR]: { name: 'LV_IMG_CF_TRUE_COLOR', code: 4 },
    [ImageMode.CF_TRUE_COLOR_ALPHA]: { name: 'LV_IMG_CF_TRUE_COLOR_ALPHA', code: 5 },
    [ImageMode.CF_TRUE_COLOR_CHROMA]: { name: 'LV_IMG_CF_TRUE_COLOR_CHROMA_KEYED', code: 6 },
    [ImageMode.CF_INDEXED_1_BIT]: { name: 'LV_IMG_CF_INDEXED_1BIT', code: 7 },
    [ImageMode.CF_INDEXED_2_BIT]: { name: 'LV_IMG_CF_INDEXED_2BIT', code: 8 },
    [ImageMode.CF_INDEXED_4_BIT]: { name: 'LV_IMG_CF_INDEXED_4BIT', code: 9 },
    [ImageMode.CF_INDEXED_8_BIT]: { name: 'LV_IMG_CF_INDEXED_8BIT', code: 10 },
    [ImageMode.CF_ALPHA_1_BIT]: { name: 'LV_IMG_CF_ALPHA_1BIT', code: 11 },
    [ImageMode.CF_ALPHA_2_BIT]: { name: 'LV_IMG_CF_ALPHA_2BIT', code: 12 },
    [ImageMode.CF_ALPHA_4_BIT]: { name: 'LV_IMG_CF_ALPHA_4BIT', code: 13 },
    [ImageMode.CF_ALPHA_8_BIT]: { name: 'LV_IMG_CF_ALPHA_8BIT', code: 14 },
    [ImageMode.CF_RGB565A8]: { name: 'LV_IMG_CF_RGB565A8', code: 20 }
};
