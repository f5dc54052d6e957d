import type { DrawnBitmap } from './drawn.ts';
import { getStretched, toPixels } from './stretch-bitmap.ts';
import { type PixelColor, withOpacity } from './pixel-color.ts';

interface Bounds {
    left: number;
    top: number;
    right: number;
    bottom: number;
}

/**
 * Plain pixels to draw on, the same in a page, in a worker and in Node. The picture may be larger than the surface: widgets draw on
 * parts of one, each with coordinates of its own.
 */
export class Surface {
    /** Red, green, blue and opacity of each pixel of the whole picture; colours aren't multiplied by the opacity. */
    readonly data: Uint8ClampedArray<ArrayBuffer>;
    readonly pixels: Uint32Array<ArrayBuffer>;
    /** Of whatever is drawn next, from 0 to 1. */
    alpha = 1;
    /** Of the lines that are drawn next. A border with round corners leaves its own. */
    lineWidth = 1;
    /** How many pixels a row of the picture has. */
    private rowLength: number;
    private originX = 0;
    private originY = 0;
    /** Nothing outside is drawn. In pixels of the picture; right and bottom are behind the last one. */
    private clip: Bounds;

    constructor(
        readonly width: number,
        readonly height: number,
        data?: Uint8ClampedArray<ArrayBuffer>
    ) {
        this.data = data ?? new Uint8ClampedArray(width * height * 4);
        this.pixels = new Uint32Array(this.data.buffer, this.data.byteOffset, this.data.length / 4);
        this.rowLength = width;
        this.clip = { left: 0, top: 0, right: width, bottom: height };
    }

    /** A part of the surface, for what draws from its own corner and inside its own size. */
    part(left: number, top: number, width: number, height: number): Surface {
        const part = new Surface(width, height, this.data);
        const { clip } = this;
        part.rowLength = this.rowLength;
        part.originX = this.originX + Math.round(left);
        part.originY = this.originY + Math.round(top);
        part.clip = {
            left: Math.max(clip.left, part.originX),
            top: Math.max(clip.top, part.originY),
            right: Math.min(clip.right, part.originX + width),
            bottom: Math.min(clip.bottom, part.originY + height)
        };
        part.alpha = this.alpha;
        return part;
    }

    /** What can be seen of the surface, in its own coordinates. */
    get bounds(): Bounds {
        const { clip, originX, originY } = this;
        return { left: clip.left - originX, top: clip.top - originY, right: clip.right - originX, bottom: clip.bottom - originY };
    }

    /** Makes everything transparent that can be seen of the surface. */
    clear(): void {
        const { left, top, right, bottom } = this.clip;
        for (let row = top; row < bottom && left < right; row++) this.pixels.fill(0, row * this.rowLength + left, row * this.rowLength + right);
    }

    /** Edges between pixels go to the nearest whole one. */
    fillRect(x: number, y: number, width: number, height: number, color: PixelColor): void {
        const top = Math.round(y);
        const bottom = Math.min(Math.round(y + height), this.bounds.bottom);
        const left = Math.round(x);
        const length = Math.round(x + width) - left;
        for (let row = Math.max(top, this.bounds.top); row < bottom; row++) this.fillRun(left, row, length, color);
    }

    /** Fills pixels beside each other. The coverage tells how much of each, from 0 to 1. */
    fillRun(x: number, y: number, length: number, color: PixelColor, coverage = 1): void {
        const { clip, pixels } = this;
        const row = y + this.originY;
        if (row < clip.top || row >= clip.bottom) return;
        const start = Math.max(x + this.originX, clip.left);
        const end = Math.min(x + this.originX + length, clip.right);
        if (start >= end) return;
        const applied = withOpacity(color, this.alpha * coverage);
        const first = row * this.rowLength;
        if (applied >>> 24 === 255) pixels.fill(applied, first + start, first + end);
        else if (applied >>> 24) for (let at = first + start; at < first + end; at++) blend(pixels, at, applied);
    }

    /** Draws one pixel over what is there. */
    drawPixel(x: number, y: number, color: PixelColor): void {
        const at = this.find(x, y);
        if (at >= 0) blend(this.pixels, at, this.alpha === 1 ? color : withOpacity(color, this.alpha));
    }

    /** Replaces one pixel, opacity and all. */
    setPixel(x: number, y: number, color: PixelColor): void {
        const at = this.find(x, y);
        if (at >= 0) this.pixels[at] = color;
    }

    getPixel(x: number, y: number): PixelColor {
        const at = this.find(x, y);
        return at < 0 ? 0 : this.pixels[at]!;
    }

    /** The place of a pixel in the picture; -1 outside of what can be seen. */
    private find(x: number, y: number): number {
        const { clip } = this;
        const column = x + this.originX;
        const row = y + this.originY;
        return column < clip.left || column >= clip.right || row < clip.top || row >= clip.bottom ? -1 : row * this.rowLength + column;
    }

    /** Draws a picture, stretched to the size. */
    drawBitmap(bitmap: DrawnBitmap, x: number, y: number, width = bitmap.width, height = bitmap.height): void {
        const { clip, pixels, alpha } = this;
        const picture = getStretched(bitmap, Math.round(width), Math.round(height));
        const source = toPixels(picture);
        const left = Math.round(x) + this.originX;
        const top = Math.round(y) + this.originY;
        const right = Math.min(left + picture.width, clip.right);
        const bottom = Math.min(top + picture.height, clip.bottom);
        for (let row = Math.max(top, clip.top); row < bottom; row++) {
            const from = (row - top) * picture.width - left;
            const to = row * this.rowLength;
            for (let column = Math.max(left, clip.left); column < right; column++) {
                const color = source[from + column]!;
                blend(pixels, to + column, alpha === 1 ? color : withOpacity(color, alpha));
            }
        }
    }
}

/** Draws a colour over a pixel. */
function blend(pixels: Uint32Array, at: number, color: PixelColor): void {
    const opacity = color >>> 24;
    const under = pixels[at]!;
    const underOpacity = under >>> 24;
    if (opacity === 255 || !underOpacity) {
        if (opacity) pixels[at] = color;
        return;
    }
    // How much of each colour remains, in 255 × 255 parts of the whole.
    const over = opacity * 255;
    const rest = underOpacity * (255 - opacity);
    const sum = over + rest;
    const red = ((color & 255) * over + (under & 255) * rest) / sum + 0.5;
    const green = (((color >> 8) & 255) * over + ((under >> 8) & 255) * rest) / sum + 0.5;
    const blue = (((color >> 16) & 255) * over + ((under >> 16) & 255) * rest) / sum + 0.5;
    pixels[at] = ((sum / 255 + 0.5) << 24) | (blue << 16) | (green << 8) | red;
}
