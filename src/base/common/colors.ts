import { hslToRgb, rgbToHsl } from './color-models.ts';
import type { Rgb } from './color-models.ts';
import { HTML_COLOR_NAMES } from './color-names.ts';
import { clamp } from './numbers.ts';

/** Red, green and blue from 0 to 255, and opacity from 0 to 1. */
export interface Color extends Rgb {
    a: number;
}

const HEX = /^(?:#|0x)?([0-9a-f]{3,8})$/i;
const RGB = /^rgba?\s*\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)\s*(?:,\s*([\d.]+)\s*)?\)$/i;
const HSL = /^hsla?\s*\(\s*([\d.]+)\s*,\s*([\d.]+)%\s*,\s*([\d.]+)%\s*(?:,\s*([\d.]+)\s*)?\)$/i;

/**
 * The colour that a text names: "#f80", "ff8800", "#ff8800c0", "0xff8800", "rgb(255, 136, 0)", "rgba(255, 136, 0, 0.5)",
 * "hsl(32, 100%, 50%)" or a name of HTML; null for any other text.
 */
export function parseColorString(text: unknown): Color | null {
    if (typeof text !== 'string') return null;
    const trimmed = text.trim();
    const hex = HEX.exec(trimmed);
    if (hex) return parseDigits(hex[1]!, /^0x/i.test(trimmed));
    const rgb = RGB.exec(trimmed);
    if (rgb) {
        const [r, g, b] = rgb.slice(1, 4).map(channel => Math.min(Number(channel), 255)) as [number, number, number];
        return { r, g, b, a: parseOpacity(rgb[4]) };
    }
    const hsl = HSL.exec(trimmed);
    if (hsl) {
        const [h, s, l] = hsl.slice(1, 4).map(parseFloat) as [number, number, number];
        if (isNaN(h + s + l)) return null;
        return { ...hslToRgb(h, Math.min(s / 100, 1), Math.min(l / 100, 1)), a: parseOpacity(hsl[4]) };
    }
    const name = trimmed.toLowerCase();
    const named = HTML_COLOR_NAMES[name];
    return named ? { r: named[0], g: named[1], b: named[2], a: name === 'transparent' ? 0 : 1 } : null;
}

/** Digits of one channel each may be given once; after "0x" they may not. */
function parseDigits(digits: string, isNumber: boolean): Color | null {
    if (digits.length < 5 && !isNumber) digits = digits.replace(/./g, '$&$&');
    if (digits.length !== 6 && digits.length !== 8) return null;
    const [r, g, b, a = 255] = digits.match(/../g)!.map(pair => parseInt(pair, 16)) as [number, number, number, number?];
    return { r, g, b, a: a / 255 };
}

function parseOpacity(text: string | undefined): number {
    const opacity = text === undefined ? 1 : parseFloat(text);
    return isNaN(opacity) ? 1 : clamp(opacity, 0, 1);
}

/** Whether the text names a colour. */
export function isValid(text: unknown): boolean {
    return parseColorString(text) !== null;
}

/** As `parseColorString`, with black for a text that names no colour. */
export function getColorRGB(text: string): Color {
    return parseColorString(text) ?? { r: 0, g: 0, b: 0, a: 1 };
}

/** "#" and two digits for each channel. */
export function rgbToHexString(r: number, g: number, b: number): string {
    return `#${[r, g, b].map(channel => Math.round(clamp(channel, 0, 255)).toString(16).padStart(2, '0')).join('')}`;
}

/** The same colour with another opacity, from 0 to 1. */
export function addAlphaToColor(text: string, opacity: number): string {
    const { r, g, b } = getColorRGB(text);
    return `rgba(${r}, ${g}, ${b}, ${Number(opacity.toFixed(4))})`;
}

/** A clearly lighter form of a colour that was chosen for a white background, for a black one. */
export function lighten(text: string): string {
    const { r, g, b } = getColorRGB(text);
    const { h, s, l } = rgbToHsl(r, g, b);
    const lighter = hslToRgb(h, s, l + (1 - l) * 0.4);
    return rgbToHexString(lighter.r, lighter.g, lighter.b);
}
