import { addAlphaToColor, parseColorString, rgbToHexString } from './colors.ts';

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

/** What a display with 16 bits per pixel shows of a colour. A text that names no colour stays as it is. */
export function to16bitsColor(text: string): string {
    const color = parseColorString(text);
    if (!color) return text;
    // The missing low bits repeat the high ones, so that white stays white.
    const widen = (channel: number, bits: number) => (channel & (0xff << (8 - bits))) | (channel >> bits);
    const reduced = rgbToHexString(widen(color.r, 5), widen(color.g, 6), widen(color.b, 5));
    return color.a === 1 ? reduced : addAlphaToColor(reduced, color.a);
}
