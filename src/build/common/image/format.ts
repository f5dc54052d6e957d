import type { CornerRadii } from '../../../pages/common/styles/style-values.ts';

/* What those who write the image of a project and those who read it must agree about. */

export const HEADER_SIZE = 12;
export const FORMAT_VERSION = 3;

/** Stands for no colour where others have their number. */
export const TRANSPARENT_COLOR_INDEX = 65535;

/** Stands where a character with pixels has its advance. */
export const EMPTY_GLYPH = -128;

export const STYLE_FLAGS_HORZ_ALIGN_LEFT = 0;
export const STYLE_FLAGS_HORZ_ALIGN_RIGHT = 1;
export const STYLE_FLAGS_HORZ_ALIGN_CENTER = 2;
export const STYLE_FLAGS_VERT_ALIGN_TOP = 0;
export const STYLE_FLAGS_VERT_ALIGN_BOTTOM = 8;
export const STYLE_FLAGS_VERT_ALIGN_CENTER = 16;
export const STYLE_FLAGS_BLINK = 64;

/** The radii of a style in their order: clockwise, and of each corner first the width. */
export const RADII: readonly (keyof CornerRadii)[] = ['topLeftX', 'topLeftY', 'topRightX', 'topRightY', 'bottomRightX', 'bottomRightY', 'bottomLeftX', 'bottomLeftY'];
