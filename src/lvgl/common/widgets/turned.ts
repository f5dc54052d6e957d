import type { Point } from '../draw/line.ts';

/** The whole pixel at a distance and angle from a point, rounded as LVGL does with its short sines. */
export function turned({ x, y }: Point, radius: number, degrees: number): Point {
    const angle = (degrees * Math.PI) / 180;
    const along = (share: number) => Math.floor((Math.floor(Math.round(share * 32767) / 32) * radius) / 1024);
    return { x: x + along(Math.cos(angle)), y: y + along(Math.sin(angle)) };
}
