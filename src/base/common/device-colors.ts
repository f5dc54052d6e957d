import { addAlphaToColor, parseColorString } from './colors.ts';

/** The colour as devices with 16 bits per pixel hold it: 5 bits red, 6 green, 5 blue. NaN for a text that names no colour. */
export function strToColor16(text: unknown): number {
    const color = parseColorString(text);
    return color ? ((color.r >> 3) << 11) | ((color.g >> 2) << 5) | (color.b >> 3) : NaN;
}

/** The colour as devices with 32 bits per pixel hold it: 0xAARRGGBB. NaN for a text that names no colour. */
export function strToColor32(text: unknown): number {
    const color = parseColorString(text);
    return color ? ((Math.round(color.a * 255) << 24) | (color.r << 16) | (color.g << 8) | color.b) >>> 0 : NaN;
}

/** 0xRRGGBB, as a display shows a colour of 16 bits: the missing low bits repeat the high ones, so that white stays white. */
export function fromColor16(color: number): number {
    const [red, green, blue] = [color >> 11, (color >> 5) & 0x3f, color & 0x1f];
    return (((red << 3) | (red >> 2)) << 16) | (((green << 2) | (green >> 4)) << 8) | (blue << 3) | (blue >> 2);
}

/** "#" and six digits for 0xRRGGBB; what stands above the red is left out. */
export const toHexString = (color: number): string => `#${(color & 0xffffff).toString(16).padStart(6, '0')}`;

/** What a display with 16 bits per pixel shows of a colour. A text that names no colour stays as it is. */
export function to16bitsColor(text: string): string {
    const color = parseColorString(text);
    if (!color) return text;
    const reduced = toHexString(fromColor16(strToColor16(text)));
    return color.a === 1 ? reduced : addAlphaToColor(reduced, color.a);
}
