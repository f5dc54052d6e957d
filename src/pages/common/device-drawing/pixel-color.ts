import { parseColorString } from '../../../base/common/colors.ts';

/** A colour as it lies in the memory of a picture: red in the lowest byte, then green, blue and opacity. */
export type PixelColor = number;

export const TRANSPARENT: PixelColor = 0;

/** All channels from 0 to 255. */
export const packColor = (red: number, green: number, blue: number, opacity = 255): PixelColor =>
    ((opacity << 24) | (blue << 16) | (green << 8) | red) >>> 0;

/** A text that names no colour draws nothing. */
export function parsePixelColor(text: string | undefined): PixelColor {
    const color = parseColorString(text);
    return color ? packColor(color.r, color.g, color.b, Math.round(color.a * 255)) : TRANSPARENT;
}

/** The colour with a part of its opacity, from 0 to 1. */
export const withOpacity = (color: PixelColor, part: number): PixelColor =>
    part === 1 ? color >>> 0 : ((color & 0xffffff) | (Math.round((color >>> 24) * part) << 24)) >>> 0;
