/** Color formats by the numbers that LVGL 9 gives them. */
export const ColorFormat = {
    UNKNOWN: 0x00,
    RAW: 0x01,
    RAW_ALPHA: 0x02,
    L8: 0x06,
    I1: 0x07,
    I2: 0x08,
    I4: 0x09,
    I8: 0x0a,
    A1: 0x0b,
    A2: 0x0c,
    A4: 0x0d,
    A8: 0x0e,
    RGB888: 0x0f,
    ARGB8888: 0x10,
    XRGB8888: 0x11,
    RGB565: 0x12,
    ARGB8565: 0x13,
    RGB565A8: 0x14,
    AL88: 0x15,
    ARGB8888_PREMULTIPLIED: 0x1a,
    RGB565_SWAPPED: 0x1b
} as const;

/**
 * The reverse of ColorFormat. It works because no two names there share a number.
 */
const names = new Map<number, string>(Object.entries(ColorFormat).map(([name, code]) => [code, name]));
export const nameOfFormat = (cf: number): string => names.get(cf) ?? 'UNKNOWN';
/**
 * Looks at own keys only, so a name such as "toString", which every object inherits, gives
 * undefined too.
 */
export const findFormat = (name: string): number | undefined => (Object.hasOwn(ColorFormat, name) ? ColorFormat[name as keyof typeof ColorFormat] : undefined);

/**
 * Raw formats and UNKNOWN are left out, so bpp gives 0 for them, and code that divides by it or
 * sizes a buffer with it has to treat them apart. RGB565A8 needs one more byte for each pixel than
 * its 16 bits say.
 */
const bitsPerPixel: Record<number, number> = {
    ...{ [ColorFormat.L8]: 8, [ColorFormat.I1]: 1, [ColorFormat.I2]: 2, [ColorFormat.I4]: 4, [ColorFormat.I8]: 8 },
    ...{ [ColorFormat.A1]: 1, [ColorFormat.A2]: 2, [ColorFormat.A4]: 4, [ColorFormat.A8]: 8, [ColorFormat.AL88]: 16 },
    ...{ [ColorFormat.RGB888]: 24, [ColorFormat.ARGB8888]: 32, [ColorFormat.XRGB8888]: 32, [ColorFormat.ARGB8888_PREMULTIPLIED]: 32 },
    ...{ [ColorFormat.RGB565]: 16, [ColorFormat.RGB565_SWAPPED]: 16, [ColorFormat.RGB565A8]: 16, [ColorFormat.ARGB8565]: 24 }
};

/** Of a color, without the opacity that RGB565A8 keeps apart. */
export const bpp = (cf: number): number => bitsPerPixel[cf] ?? 0;

/** How many colors the palette has that comes before the pixels. */
export const ncolors = (cf: number): number => (is_indexed(cf) ? 1 << bpp(cf) : 0);
/**
 * Relies on the numbers from I1 to I8 being consecutive, 7 to 10, with no other format between
 * them.
 */
export const is_indexed = (cf: number): boolean => cf >= ColorFormat.I1 && cf <= ColorFormat.I8;
/**
 * The same holds here for 11 to 14.
 */
export const is_alpha_only = (cf: number): boolean => cf >= ColorFormat.A1 && cf <= ColorFormat.A8;

const formatsWithAlpha: readonly number[] = [
    ColorFormat.AL88,
    ColorFormat.ARGB8888,
    ColorFormat.XRGB8888,
    ColorFormat.ARGB8565,
    ColorFormat.RGB565A8,
    ColorFormat.ARGB8888_PREMULTIPLIED
];
/**
 * Indexed formats count because each palette entry has an opacity of its own.
 */
export const has_alpha = (cf: number): boolean => is_indexed(cf) || is_alpha_only(cf) || formatsWithAlpha.includes(cf);

/**
 * Raw data has no bits per pixel in the table; the code that packs and unpacks pixels takes it as
 * 4 bytes each.
 */
export const isRaw = (cf: number): boolean => cf === ColorFormat.RAW || cf === ColorFormat.RAW_ALPHA;
