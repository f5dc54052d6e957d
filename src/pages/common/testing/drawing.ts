import type { DrawnFont, DrawnGlyph, DrawnStyle } from '../device-drawing/drawn.ts';
import { Surface } from '../device-drawing/surface.ts';
import { getRadiusSpec, getRect } from '../styles/style-values.ts';

/* For tests of what is drawn on plain pixels. */

type DrawnStyleTexts = Partial<Omit<DrawnStyle, 'padding'>> & { border?: string; radius?: string; padding?: string };

/** A style as the editor would give it: black on white, texts in the middle. */
export function drawnStyle({ border = '0', radius = '0', padding = '0', ...style }: DrawnStyleTexts = {}): DrawnStyle {
    return {
        color: '#000000',
        backgroundColor: '#ffffff',
        borderColor: '#0000ff',
        borderSize: getRect(border).rect,
        borderRadius: getRadiusSpec(radius).spec,
        padding: getRect(padding).rect,
        opacity: 255,
        alignHorizontal: 'center',
        alignVertical: 'center',
        ...style
    };
}

/** Each character is a block without gaps, as wide as told. */
export function blockFont(widths: Record<string, number>, height = 4, bpp = 1): DrawnFont {
    const glyphs = new Map(
        Object.entries(widths).map(([character, width]): [number, DrawnGlyph] => {
            const pixels = new Uint8Array(Math.ceil((width * bpp) / 8) * height).fill(255);
            return [character.charCodeAt(0), { x: 0, y: 0, width, height, dx: width, pixels }];
        })
    );
    return { ascent: height, height, bpp, getGlyph: encoding => glyphs.get(encoding) };
}

const hexOf = (color: number) => (color >>> 24 ? [0, 8, 16].map(shift => ((color >>> shift) & 255).toString(16).padStart(2, '0')).join('') : '');

/** The colours of a row: "ff0000×3 ×2" for three red pixels and two that nothing was drawn on. */
export function describeRow(surface: Surface, y: number): string {
    const runs: { color: string; count: number }[] = [];
    for (let x = 0; x < surface.width; x++) {
        const color = hexOf(surface.getPixel(x, y));
        if (runs.at(-1)?.color === color) runs.at(-1)!.count++;
        else runs.push({ color, count: 1 });
    }
    return runs.map(({ color, count }) => `${color}×${count}`).join(' ');
}

export function describeColumn(surface: Surface, x: number): string {
    const turned = new Surface(surface.height, 1);
    for (let y = 0; y < surface.height; y++) turned.setPixel(y, 0, surface.getPixel(x, y));
    return describeRow(turned, 0);
}
