import { hslToRgb, rgbToHsl } from './color-models.ts';
import { getColorRGB, rgbToHexString } from './colors.ts';

/** At this luminance black and white text are equally easy to read. */
const MIDDLE_LUMINANCE = 0.179;

/** Whether black text reads better on this colour than white text. */
export function isLight(color: string): boolean {
    return getLuminance(color) > MIDDLE_LUMINANCE;
}

/** @contract */
export function isDark(color: string): boolean {
    return !isLight(color);
}

/** The candidate with the highest contrast to the background. */
export function mostReadable(background: string, candidates: readonly string[]): string {
    return candidates.reduce((best, candidate) => (contrast(candidate, background) > contrast(best, background) ? candidate : best));
}

/** The colour itself or, where its contrast to the background is too low, the same hue as much lighter or darker as it takes. */
export function makeReadable(color: string, background: string, minContrast: number): string {
    if (contrast(color, background) >= minContrast) return color;
    const { r, g, b } = getColorRGB(color);
    const { h, s, l } = rgbToHsl(r, g, b);
    const [end, step] = isLight(background) ? [0, -0.02] : [1, 0.02];
    for (let lightness = l + step; Math.abs(lightness - end) > 0.02; lightness += step) {
        const changed = hslToRgb(h, s, lightness);
        const text = rgbToHexString(changed.r, changed.g, changed.b);
        if (contrast(text, background) >= minContrast) return text;
    }
    return end === 0 ? '#000000' : '#ffffff';
}

/** From 1 for the same brightness to 21 for black and white. */
function contrast(a: string, b: string): number {
    const [dark, light] = [getLuminance(a), getLuminance(b)].sort((x, y) => x - y) as [number, number];
    return (light + 0.05) / (dark + 0.05);
}

/** How bright a colour appears, from 0 for black to 1 for white. */
function getLuminance(color: string): number {
    const { r, g, b } = getColorRGB(color);
    const [red, green, blue] = [r, g, b].map(channel => {
        const part = channel / 255;
        return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
    }) as [number, number, number];
    return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}
