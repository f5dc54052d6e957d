import { type Area, areaAt, intersect, isEmpty, moved } from './area.ts';
import type { Point } from './line.ts';
import { Surface } from './surface.ts';

/** Of the whole width of the display. */
const ROWS_AT_ONCE = 4;

/** A picture in memory. */
export class ImageSource {
    constructor(readonly surface: Surface) {}

    get width() {
        return this.surface.width;
    }

    get height() {
        return this.surface.height;
    }

    /** Takes bytes in the order red, green, blue, opacity. */
    static fromPixels(width: number, height: number, pixels: ArrayLike<number>): ImageSource {
        const surface = Surface.sized(width, height);
        for (let at = 0; at < width * height * 4; at += 4) {
            const opa = pixels[at + 3]!;
            for (let i = 0; i < 3; i++) surface.pixels[at + i] = (pixels[at + i]! * opa) / 255;
            surface.pixels[at + 3] = opa;
        }
        return new ImageSource(surface);
    }

    /** Nothing beside the picture. */
    colorAt(x: number, y: number): number | undefined {
        const { pixels, width, height } = this.surface;
        if (x < 0 || y < 0 || x >= width || y >= height) return undefined;
        const at = (y * width + x) * 4;
        return (pixels[at]! << 16) | (pixels[at + 1]! << 8) | pixels[at + 2]!;
    }
}

export interface ImageLook {
    opa: number;
    recolor: number;
    recolorOpa: number;
    /** In tenths of a degree. */
    rotation: number;
    /** 256 is the size of the source. */
    scaleX: number;
    scaleY: number;
    /** The point of the source that stays where it is. */
    pivot: Point;
    isSmooth: boolean;
    blendMode: number;
    /** From version 9 on, enlarged pictures lose a little at their right and lower ends: see `spread`. */
    losesEnds: boolean;
}

export const plainImage: ImageLook = {
    opa: 255,
    recolor: 0,
    recolorOpa: 0,
    rotation: 0,
    scaleX: 256,
    scaleY: 256,
    pivot: { x: 0, y: 0 },
    isSmooth: true,
    blendMode: 0,
    losesEnds: false
};

const isTransformed = (look: ImageLook) => look.rotation % 3600 !== 0 || look.scaleX !== 256 || look.scaleY !== 256;

/** Where a rotated and scaled rectangle comes to lie; `pivot` counts from its upper left corner. */
export function transformedArea(area: Area, look: Pick<ImageLook, 'rotation' | 'scaleX' | 'scaleY' | 'pivot'>): Area {
    const { pivot } = look;
    const angle = (look.rotation * Math.PI) / 1800;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    const corners = [
        [area.x1, area.y1],
        [area.x2 + 1, area.y1],
        [area.x1, area.y2 + 1],
        [area.x2 + 1, area.y2 + 1]
    ].map(([x, y]) => {
        const dx = ((x! - area.x1 - pivot.x) * look.scaleX) / 256;
        const dy = ((y! - area.y1 - pivot.y) * look.scaleY) / 256;
        return { x: area.x1 + pivot.x + dx * cos - dy * sin, y: area.y1 + pivot.y + dx * sin + dy * cos };
    });
    const xs = corners.map(({ x }) => x);
    const ys = corners.map(({ y }) => y);
    return {
        x1: Math.floor(Math.min(...xs) + 0.001),
        y1: Math.floor(Math.min(...ys) + 0.001),
        x2: Math.floor(Math.max(...xs) + 0.001) - 1,
        y2: Math.floor(Math.max(...ys) + 0.001) - 1
    };
}

/** Draws a picture with its upper left corner at a point, before it is rotated and scaled. */
export function drawImage(surface: Surface, x: number, y: number, image: Surface, look: ImageLook): void {
    if (look.opa <= 2) return;
    if (isTransformed(look)) return drawTransformed(surface, x, y, image, look);
    const visible = intersect(areaAt(x, y, image.width, image.height), surface.clip);
    if (isEmpty(visible)) return;
    const { pixels } = image;
    for (let row = visible.y1; row <= visible.y2; row++) {
        let source = ((row - y) * image.width + visible.x1 - x) * 4;
        let at = surface.at(visible.x1, row);
        for (let column = visible.x1; column <= visible.x2; column++, source += 4, at += 4) {
            mixRecolored(surface, at, pixels[source]!, pixels[source + 1]!, pixels[source + 2]!, pixels[source + 3]!, look);
        }
    }
}

function mixRecolored(
    surface: Surface,
    at: number,
    red: number,
    green: number,
    blue: number,
    alpha: number,
    { opa, recolor, recolorOpa, blendMode }: ImageLook
): void {
    if (recolorOpa > 0) {
        const rest = 1 - recolorOpa / 255;
        const part = (alpha * recolorOpa) / 65025;
        red = red * rest + (recolor >> 16) * part;
        green = green * rest + ((recolor >> 8) & 255) * part;
        blue = blue * rest + (recolor & 255) * part;
    }
    surface.mixMultiplied(at, red, green, blue, alpha, opa, blendMode);
}

function drawTransformed(surface: Surface, x: number, y: number, image: Surface, look: ImageLook): void {
    const { pivot, scaleX, scaleY, isSmooth, losesEnds } = look;
    const area = moved(transformedArea(areaAt(0, 0, image.width, image.height), look), x, y);
    // Before version 9 the half pixels around it show as well.
    const visible = intersect(losesEnds ? area : { x1: area.x1 - 1, y1: area.y1 - 1, x2: area.x2 + 1, y2: area.y2 + 1 }, surface.clip);
    if (isEmpty(visible) || scaleX <= 0 || scaleY <= 0) return;
    const angle = (look.rotation * Math.PI) / 1800;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    const [backX, backY] = [scaleX, scaleY].map(scale => (losesEnds ? 256 / scale : Math.trunc(65536 / scale) / 256)) as [number, number];
    const sample = isSmooth ? sampleSmooth : sampleNearest;
    const pixel = [0, 0, 0, 0];
    const isShort = look.rotation === 0 && losesEnds;
    const lastX = x + pivot.x + ((image.width - 1 - pivot.x) * scaleX) / 256;
    const lastY = y + pivot.y + ((image.height - 1 - pivot.y) * scaleY) / 256;
    const rows = Math.max(1, Math.trunc((ROWS_AT_ONCE * surface.width) / (visible.x2 - visible.x1 + 1)));
    for (let row = visible.y1; row <= visible.y2; row++) {
        const firstRow = row - ((row - visible.y1) % rows);
        const dy = (isShort ? spread(row, firstRow, Math.min(firstRow + rows - 1, visible.y2), lastY) : row) - y - pivot.y;
        for (let column = visible.x1; column <= visible.x2; column++) {
            const dx = (isShort ? spread(column, area.x1, area.x2, lastX) : column) - x - pivot.x;
            sample(image, (dx * cos + dy * sin) * backX + pivot.x + 0.5, (dy * cos - dx * sin) * backY + pivot.y + 0.5, pixel);
            if (pixel[3]! > 0) mixRecolored(surface, surface.at(column, row), pixel[0]!, pixel[1]!, pixel[2]!, pixel[3]!, look);
        }
    }
}

/**
 * LVGL measures how far the source advances up to the last pixel that begins within the source, but spreads it over all
 * pixels: those of a row, and as many rows as it draws at once.
 */
function spread(at: number, first: number, end: number, last: number): number {
    return last >= end || end === first ? at : first + ((at - first) * (Math.floor(last) - first)) / (end - first);
}

function sampleNearest({ width, height, pixels }: Surface, x: number, y: number, pixel: number[]): void {
    const isOutside = x < 0 || y < 0 || x >= width || y >= height;
    const at = (Math.floor(y) * width + Math.floor(x)) * 4;
    for (let i = 0; i < 4; i++) pixel[i] = isOutside ? 0 : pixels[at + i]!;
}

/** A pixel mixes with its nearer neighbours; at the edge of the picture it fades instead. */
function sampleSmooth({ width, height, pixels }: Surface, x: number, y: number, pixel: number[]): void {
    const column = Math.floor(x);
    const row = Math.floor(y);
    pixel[3] = 0;
    if (column < 0 || row < 0 || column >= width || row >= height) return;
    const across = x - column - 0.5;
    const down = y - row - 0.5;
    const besideX = column + (across < 0 ? -1 : 1);
    const besideY = row + (down < 0 ? -1 : 1);
    const isAtSide = besideX < 0 || besideX >= width;
    const isAtEnd = besideY < 0 || besideY >= height;
    const right = isAtSide ? 0 : Math.abs(across);
    const bottom = isAtEnd ? 0 : Math.abs(down);
    const fading = (isAtSide ? 1 - 2 * Math.abs(across) : 1) * (isAtEnd ? 1 - 2 * Math.abs(down) : 1);
    const at = (row * width + column) * 4;
    const atSide = isAtSide ? at : (row * width + besideX) * 4;
    const atEnd = isAtEnd ? at : (besideY * width + column) * 4;
    for (let channel = 0; channel < 4; channel++) {
        const own = pixels[at + channel]!;
        pixel[channel] = (own + (pixels[atSide + channel]! - own) * right + (pixels[atEnd + channel]! - own) * bottom) * fading;
    }
}
