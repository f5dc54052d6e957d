import { getColorRGB } from './colors.ts';

/** At this luminance black and white text are equally easy to read. */
const MIDDLE_LUMINANCE = 0.179;

/** Whether black text reads better on this colour than white text. */
export function isLight(color: string): boolean {
    return getLuminance(color) > MIDDLE_LUMINANCE;
}

export function isDark(color: string): boolean {
    return !isLight(color);
}

/** The candidate with the highest contrast to the background. */
export function mostReadable(background: string, candidates: readonly string[]): string {
    const contrast = (color: string) => {
        const [dark, light] = [getLuminance(background), getLuminance(color)].sort((a, b) => a - b) as [number, number];
        return (light + 0.05) / (dark + 0.05);
    };
    return candidates.reduce((best, candidate) => (contrast(candidate) > contrast(best) ? candidate : best));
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
