import type { Point } from '../draw/line.ts';

/** From where on LVGL corrects its estimate by one degree more, and from where on by one less. */
const more = [2, 6, 10, 15];
const less = [32, 37, 41, 44];

/** The direction of a point in whole degrees, clockwise from the right, as LVGL estimates it: up to a degree beside the true one. */
export function angleOf({ x, y }: Point): number {
    const [across, down] = [Math.abs(x), Math.abs(y)];
    const share = Math.trunc((Math.min(across, down) * 45) / Math.max(1, across, down));
    const correction = Math.min(more.filter(from => share >= from).length, less.filter(to => share <= to).length);
    const slope = share + correction;
    const angle = down >= across ? 90 - slope : slope;
    if (y < 0) return x < 0 ? 180 + angle : (360 - angle) % 360;
    return x < 0 ? 180 - angle : angle;
}
