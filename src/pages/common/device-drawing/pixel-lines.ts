import { getPixelColor } from './qel-gui-draw.ts';

/* Lines and areas that are written into the bytes of a picture as they are: nothing blends with what was there. */

/** Red, green, blue and opacity of each pixel, row by row. */
export interface PixelBuffer {
    pixels: Uint8Array | Uint8ClampedArray;
    width: number;
}

/** What lies outside of the picture is dropped. */
export function pixelRGBA({ pixels, width }: PixelBuffer, x: number, y: number, r: number, g: number, b: number, a: number): void {
    const [column, row] = [Math.floor(x), Math.floor(y)];
    const at = (row * width + column) * 4;
    if (column < 0 || column >= width || row < 0 || at >= pixels.length) return;
    pixels[at] = r;
    pixels[at + 1] = g;
    pixels[at + 2] = b;
    pixels[at + 3] = a;
}

/** The weight, from 0 to 255, tells how much of the pixel the line covers. */
export function pixelRGBAWeight(buffer: PixelBuffer, x: number, y: number, r: number, g: number, b: number, a: number, weight: number): void {
    pixelRGBA(buffer, x, y, r, g, b, Math.min(Math.floor((a * weight) / 256), 255));
}

/** Both ends belong to the line. */
export function hlineRGBA(buffer: PixelBuffer, x1: number, x2: number, y: number, r: number, g: number, b: number, a: number): void {
    const [from, to] = [Math.floor(Math.min(x1, x2)), Math.floor(Math.max(x1, x2))];
    for (let x = Math.max(from, 0); x <= Math.min(to, buffer.width - 1); x++) pixelRGBA(buffer, x, y, r, g, b, a);
}

export function vlineRGBA(buffer: PixelBuffer, x: number, y1: number, y2: number, r: number, g: number, b: number, a: number): void {
    const [from, to] = [Math.floor(Math.min(y1, y2)), Math.floor(Math.max(y1, y2))];
    const last = buffer.pixels.length / 4 / buffer.width - 1;
    for (let y = Math.max(from, 0); y <= Math.min(to, last); y++) pixelRGBA(buffer, x, y, r, g, b, a);
}

/** A smooth line between whole pixels. In a chain of lines the next one draws the end. */
export function aalineRGBA(
    buffer: PixelBuffer,
    x1: number,
    y1: number,
    x2: number,
    y2: number,
    r: number,
    g: number,
    b: number,
    a: number,
    drawEndpoint: boolean
): void {
    let [x, y, endX, endY] = y1 > y2 ? [x2, y2, x1, y1] : [x1, y1, x2, y2];
    const direction = endX >= x ? 1 : -1;
    const [width, height] = [Math.abs(endX - x), endY - y];
    if (width === 0) return vlineRGBA(buffer, x1, y, endY, r, g, b, a);
    if (height === 0) return hlineRGBA(buffer, x, endX, y1, r, g, b, a);

    pixelRGBA(buffer, x1, y1, r, g, b, a);
    const isSteep = height > width;
    const slope = isSteep ? width / height : height / width;
    let error = 0;
    for (let step = Math.max(width, height) - 1; step > 0; step--) {
        error += slope;
        const isNext = error >= 1;
        if (isNext) error -= 1;
        if (isSteep || isNext) y++;
        if (!isSteep || isNext) x += direction;
        // The line lies between this pixel and the next one across it.
        const weight = Math.floor(255 * error);
        pixelRGBAWeight(buffer, x, y, r, g, b, a, 255 - weight);
        pixelRGBAWeight(buffer, isSteep ? x + direction : x, isSteep ? y : y + 1, r, g, b, a, weight);
    }
    if (drawEndpoint) pixelRGBA(buffer, x2, y2, r, g, b, a);
}

/** A closed outline. */
export function aapolygonRGBA(buffer: PixelBuffer, xs: readonly number[], ys: readonly number[], count: number, r: number, g: number, b: number, a: number): void {
    for (let to = 1; to <= count; to++) {
        const [from, next] = [to - 1, to % count];
        aalineRGBA(buffer, xs[from]!, ys[from]!, xs[next]!, ys[next]!, r, g, b, a, false);
    }
}

/** What is inside of an outline, without the outline itself. */
export function filledPolygonRGBA(buffer: PixelBuffer, xs: readonly number[], ys: readonly number[], count: number, r: number, g: number, b: number, a: number): void {
    if (count < 3) return;
    const rows = ys.slice(0, count);
    const last = Math.max(...rows);
    for (let y = Math.min(...rows); y <= last; y++) {
        const crossings: number[] = [];
        for (let to = 0; to < count; to++) {
            const from = (to + count - 1) % count;
            const [upper, lower] = ys[from]! < ys[to]! ? [from, to] : [to, from];
            const [top, bottom] = [ys[upper]!, ys[lower]!];
            const isCrossed = (top <= y && y < bottom) || (y === last && top < y && y <= bottom);
            if (isCrossed) crossings.push(Math.round(xs[upper]! + ((y - top) * (xs[lower]! - xs[upper]!)) / (bottom - top)));
        }
        crossings.sort((one, other) => one - other);
        for (let at = 0; at + 1 < crossings.length; at += 2) hlineRGBA(buffer, crossings[at]! + 1, crossings[at + 1]! - 1, y, r, g, b, a);
    }
}

const SEGMENTS = 50;

/** Fills the lists with the outline of an arc that is as wide as told, and answers how many points it has. Angles are in degrees. */
export function arcBarAsPolygon(
    cx: number,
    cy: number,
    radius: number,
    from: number,
    to: number,
    width: number,
    xs: number[],
    ys: number[],
    segments: number
): number {
    let count = 0;
    const add = (distance: number, angle: number) => {
        const radians = (angle * Math.PI) / 180;
        xs[count] = Math.round(cx + distance * Math.cos(radians));
        ys[count++] = Math.round(cy - distance * Math.sin(radians));
    };
    const [outer, inner] = [radius + width / 2, radius - width / 2];
    const angleAt = (segment: number) => (360 * segment) / segments;
    add(outer, from);
    for (let segment = 0; angleAt(segment) < to; segment++) if (angleAt(segment) > from) add(outer, angleAt(segment));
    add(outer, to);
    add(inner, to);
    for (let segment = 0; 360 - angleAt(segment) > from; segment++) if (360 - angleAt(segment) < to) add(inner, 360 - angleAt(segment));
    add(inner, from);
    return count;
}

type DrawPolygon = typeof aapolygonRGBA;

function withArcBar(draw: DrawPolygon, buffer: PixelBuffer, cx: number, cy: number, radius: number, from: number, to: number, width: number): void {
    const [xs, ys]: [number[], number[]] = [[], []];
    const count = arcBarAsPolygon(cx, cy, radius, from, to, width, xs, ys, SEGMENTS);
    const color = getPixelColor();
    draw(buffer, xs, ys, count, color & 255, (color >> 8) & 255, (color >> 16) & 255, color >>> 24);
}

/** The outline, in the current colour. @contract */
export function drawArcBar(buffer: PixelBuffer, cx: number, cy: number, radius: number, from: number, to: number, width: number): void {
    withArcBar(aapolygonRGBA, buffer, cx, cy, radius, from, to, width);
}

/** @contract */
export function fillArcBar(buffer: PixelBuffer, cx: number, cy: number, radius: number, from: number, to: number, width: number): void {
    withArcBar(filledPolygonRGBA, buffer, cx, cy, radius, from, to, width);
}
