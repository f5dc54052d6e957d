/** Whole numbers from 0 to 255. */
export interface Rgb {
    r: number;
    g: number;
    b: number;
}

/** Hue in degrees; saturation and lightness from 0 to 1. */
export interface Hsl {
    h: number;
    s: number;
    l: number;
}

/** Hue in degrees; saturation and value from 0 to 1. */
export interface Hsv {
    h: number;
    s: number;
    v: number;
}

export function hslToRgb(h: number, s: number, l: number): Rgb {
    const chroma = s * Math.min(l, 1 - l);
    return toRgb(step => l - chroma * Math.max(-1, Math.min(step - 3, 9 - step, 1)), h, 12, [0, 8, 4]);
}

export function hsvToRgb(h: number, s: number, v: number): Rgb {
    return toRgb(step => v - v * s * Math.max(0, Math.min(step, 4 - step, 1)), h, 6, [5, 3, 1]);
}

/** Each channel follows the same curve around the circle of hues, from another start. */
function toRgb(curve: (step: number) => number, hue: number, steps: number, starts: readonly [number, number, number]): Rgb {
    const turn = (((hue % 360) + 360) % 360) / 360;
    const [r, g, b] = starts.map(start => Math.round(255 * curve((start + turn * steps) % steps))) as [number, number, number];
    return { r, g, b };
}

export function rgbToHsl(r: number, g: number, b: number): Hsl {
    const max = Math.max(r, g, b) / 255;
    const min = Math.min(r, g, b) / 255;
    const l = (max + min) / 2;
    return { h: getHue(r, g, b), s: max === min ? 0 : (max - l) / Math.min(l, 1 - l), l };
}

export function rgbToHsv(r: number, g: number, b: number): Hsv {
    const max = Math.max(r, g, b);
    return { h: getHue(r, g, b), s: max === 0 ? 0 : 1 - Math.min(r, g, b) / max, v: max / 255 };
}

/** 0 for greys. */
function getHue(r: number, g: number, b: number): number {
    const max = Math.max(r, g, b);
    const range = max - Math.min(r, g, b);
    if (range === 0) return 0;
    const sixth = max === r ? (g - b) / range : max === g ? 2 + (b - r) / range : 4 + (r - g) / range;
    return (sixth * 60 + 360) % 360;
}
