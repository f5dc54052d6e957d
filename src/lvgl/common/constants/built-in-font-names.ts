/**
 * LVGL's built-in fonts that every version has. A font's place in this list is its number for the engine; its C name is
 * "lv_font_" and the name in lower case.
 */
export const BUILT_IN_FONTS = [
    ...Array.from({ length: 21 }, (_, index) => `MONTSERRAT_${8 + index * 2}`),
    'MONTSERRAT_28_COMPRESSED',
    'DEJAVU_16_PERSIAN_HEBREW',
    'UNSCII_8',
    'UNSCII_16'
];
