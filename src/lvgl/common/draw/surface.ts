import { type Area, areaAt, intersect, isEmpty } from './area.ts';

/** How a pixel meets what is under it, by LVGL's own numbers. */
export const BlendMode = { normal: 0, additive: 1, subtractive: 2, multiply: 3, difference: 4 } as const;

/**
 * Pixels with red, green, blue and opacity, one byte each, the colours already multiplied by the opacity. The surface
 * may stand for a part of the screen: `area` says which. Nothing is drawn outside `clip`.
 */
export class Surface {
    readonly pixels: Uint8ClampedArray;
    private readonly words: Uint32Array;
    readonly area: Area;
    readonly width: number;
    readonly height: number;
    clip: Area;

    constructor(area: Area) {
        this.area = area;
        this.clip = area;
        this.width = area.x2 - area.x1 + 1;
        this.height = area.y2 - area.y1 + 1;
        this.pixels = new Uint8ClampedArray(this.width * this.height * 4);
        this.words = new Uint32Array(this.pixels.buffer);
    }

    static sized = (width: number, height: number) => new Surface(areaAt(0, 0, width, height));

    /** The position of a pixel's first byte. */
    at(x: number, y: number): number {
        return ((y - this.area.y1) * this.width + x - this.area.x1) * 4;
    }

    /** Runs a piece of drawing with a smaller clip. */
    within(area: Area, draw: () => void): void {
        const before = this.clip;
        this.clip = intersect(before, area);
        if (!isEmpty(this.clip)) draw();
        this.clip = before;
    }

    /** Fills pixels of one row with a colour; the caller has clipped them. */
    span(x: number, y: number, count: number, color: number, opa: number): void {
        if (opa <= 2 || count <= 0) return;
        let at = this.at(x, y);
        if (opa >= 253) {
            const from = at >> 2;
            this.words.fill(0xff000000 | ((color & 255) << 16) | (color & 0xff00) | (color >> 16), from, from + count);
            return;
        }
        const { pixels } = this;
        const rest = 255 - opa;
        const red = (color >> 16) * opa + 127;
        const green = ((color >> 8) & 255) * opa + 127;
        const blue = (color & 255) * opa + 127;
        const alpha = 255 * opa + 127;
        for (const end = at + count * 4; at < end; at += 4) {
            pixels[at] = ((red + pixels[at]! * rest) / 255) | 0;
            pixels[at + 1] = ((green + pixels[at + 1]! * rest) / 255) | 0;
            pixels[at + 2] = ((blue + pixels[at + 2]! * rest) / 255) | 0;
            pixels[at + 3] = ((alpha + pixels[at + 3]! * rest) / 255) | 0;
        }
    }

    /** Mixes one pixel in; it may lie outside the clip. */
    dot(x: number, y: number, color: number, opa: number): void {
        const { clip } = this;
        if (x < clip.x1 || x > clip.x2 || y < clip.y1 || y > clip.y2) return;
        this.mix(this.at(x, y), color, opa);
    }

    /** Mixes a colour into the pixel at a position that `at` gave. */
    mix(at: number, color: number, opa: number): void {
        if (opa <= 0) return;
        const { pixels } = this;
        const rest = 255 - opa;
        pixels[at] = (((color >> 16) * opa + pixels[at]! * rest + 127) / 255) | 0;
        pixels[at + 1] = ((((color >> 8) & 255) * opa + pixels[at + 1]! * rest + 127) / 255) | 0;
        pixels[at + 2] = (((color & 255) * opa + pixels[at + 2]! * rest + 127) / 255) | 0;
        pixels[at + 3] = ((255 * opa + pixels[at + 3]! * rest + 127) / 255) | 0;
    }

    /** Draws a pixel of another surface, whose colours are multiplied already, over the one at a position. */
    mixMultiplied(at: number, red: number, green: number, blue: number, alpha: number, opa: number, mode: number = BlendMode.normal): void {
        if (alpha === 0 || opa === 0) return;
        const { pixels } = this;
        if (mode !== BlendMode.normal) {
            const color = mode === BlendMode.multiply ? [red, green, blue] : [(red * 255) / alpha, (green * 255) / alpha, (blue * 255) / alpha];
            const strength = (alpha * opa) / 65025;
            for (let i = 0; i < 3; i++) pixels[at + i] = pixels[at + i]! * (1 - strength) + blend(mode, color[i]!, pixels[at + i]!) * strength;
            return;
        }
        const rest = 255 - (alpha * opa) / 255;
        pixels[at] = (red * opa + pixels[at]! * rest) / 255;
        pixels[at + 1] = (green * opa + pixels[at + 1]! * rest) / 255;
        pixels[at + 2] = (blue * opa + pixels[at + 2]! * rest) / 255;
        pixels[at + 3] = (alpha * opa + pixels[at + 3]! * rest) / 255;
    }
}

function blend(mode: number, over: number, under: number): number {
    if (mode === BlendMode.additive) return Math.min(255, over + under);
    if (mode === BlendMode.subtractive) return Math.max(0, under - over);
    if (mode === BlendMode.multiply) return (over * under) / 255;
    return Math.abs(under - over);
}

/** `opa` 255 gives `over`, 0 gives `under`. */
export function mixColors(over: number, under: number, opa: number): number {
    if (opa >= 255) return over;
    if (opa <= 0) return under;
    const channel = (shift: number) => ((((over >> shift) & 255) * opa + ((under >> shift) & 255) * (255 - opa)) / 255) | 0;
    return (channel(16) << 16) | (channel(8) << 8) | channel(0);
}
