/*
 * Fills convex outlines with smooth edges, row by row. `fillConvex` cuts each row of pixels with
 * eight thin lines, asks `crossing` where each one enters and leaves the shape, and sums the
 * widths covered into a share per pixel, which scales the opacity that `mix` gets.
 */
import type { Point } from './line.ts';
import type { Surface } from './surface.ts';

/** Lines per pixel by which the edges are measured. */
const LINES = 8;

/** Fills a convex shape. A point is a corner between pixels: the pixel 0, 0 lies between 0, 0 and 1, 1. */
export function fillConvex(surface: Surface, corners: Point[], color: number, opa: number): void {
    const { clip } = surface;
    const ys = corners.map(({ y }) => y);
    const xs = corners.map(({ x }) => x);
    const x1 = Math.max(clip.x1, Math.floor(Math.min(...xs)));
    const x2 = Math.min(clip.x2, Math.ceil(Math.max(...xs)) - 1);
    const y2 = Math.min(clip.y2, Math.ceil(Math.max(...ys)) - 1);
    if (x2 < x1 || opa <= 2) return;
    const coverage = new Float32Array(x2 - x1 + 1);
    for (let y = Math.max(clip.y1, Math.floor(Math.min(...ys))); y <= y2; y++) {
        coverage.fill(0);
        let first = x2 + 1;
        let last = x1 - 1;
        for (let line = 0; line < LINES; line++) {
            const [from, to] = crossing(corners, y + (line + 0.5) / LINES);
            const start = Math.max(x1, Math.floor(from));
            const end = Math.min(x2, Math.ceil(to) - 1);
            // A line from 2.25 to 4.5 adds 0.75 to pixel 2, 1 to pixel 3 and 0.5 to pixel 4, each
            // divided by 8.
            for (let x = start; x <= end; x++) coverage[x - x1]! += (Math.min(to, x + 1) - Math.max(from, x)) / LINES;
            first = Math.min(first, start);
            last = Math.max(last, end);
        }
        for (let x = first; x <= last; x++) surface.mix(surface.at(x, y), color, Math.min(1, coverage[x - x1]!) * opa);
    }
}

/** Where a horizontal line enters and leaves the shape. */
function crossing(corners: Point[], y: number): [number, number] {
    // A line that misses the shape keeps these values, so the caller's loop over its pixels
    // doesn't run.
    let from = Infinity;
    let to = -Infinity;
    for (let i = 0; i < corners.length; i++) {
        const a = corners[i]!;
        const b = corners[(i + 1) % corners.length]!;
        // Skips edges with both ends on one side, horizontal ones included, so the division below
        // never meets zero.
        if (a.y > y === b.y > y) continue;
        const x = a.x + ((y - a.y) * (b.x - a.x)) / (b.y - a.y);
        from = Math.min(from, x);
        to = Math.max(to, x);
    }
    return [from, to];
}
