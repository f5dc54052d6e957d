import { areaAt, type Area } from './area.ts';
import { fill } from './fill.ts';
import { fillConvex } from './polygon.ts';
import type { Surface } from './surface.ts';

export interface Point {
    x: number;
    y: number;
}

export interface LineLook {
    width: number;
    color: number;
    opa: number;
    dashWidth: number;
    dashGap: number;
    roundStart: boolean;
    roundEnd: boolean;
    hasLooseEnds?: boolean;
    /** By how many pixels the dashes of a horizontal line, and their distances, are longer than asked for. */
    dashExcess?: { length: number; period: number };
}

/** Draws a straight line; its points are the middle of its width. */
export function drawLine(surface: Surface, from: Point, to: Point, look: LineLook): void {
    const { width, color, opa } = look;
    if (width <= 0 || opa <= 2 || (from.x === to.x && from.y === to.y)) return;
    const half = (width - 1) >> 1;
    const otherHalf = half + ((width - 1) & 1);
    if (from.y === to.y)
        drawStraight(surface, { x1: Math.min(from.x, to.x), x2: Math.max(from.x, to.x) - 1, y1: from.y - otherHalf, y2: from.y + half }, look, true);
    else if (from.x === to.x)
        drawStraight(surface, { x1: from.x - otherHalf, x2: from.x + half, y1: Math.min(from.y, to.y), y2: Math.max(from.y, to.y) - 1 }, look, false);
    else drawSkewed(surface, from, to, look);

    const radius = width >> 1;
    const round = ({ x, y }: Point) =>
        fill(surface, areaAt(Math.trunc(x) - radius, Math.trunc(y) - radius, radius * 2 + (width & 1), radius * 2 + (width & 1)), radius + 1, color, opa);
    if (look.roundStart) round(from);
    if (look.roundEnd) round(to);
}

function drawStraight(surface: Surface, area: Area, { color, opa, dashWidth, dashGap, dashExcess }: LineLook, isHorizontal: boolean): void {
    if (!dashWidth || !dashGap) return fill(surface, area, 0, color, opa);
    // Dashes begin at fixed places of the display, one pixel later down than across.
    const start = isHorizontal ? area.x1 : area.y1;
    const end = isHorizontal ? area.x2 : area.y2;
    const excess = (isHorizontal && dashExcess) || { length: 0, period: 0 };
    const period = dashWidth + dashGap;
    for (let at = Math.floor(start / period) * period + (isHorizontal ? 0 : 1); at <= end; at += period + excess.period) {
        const last = Math.min(end, at + dashWidth - 1 + excess.length);
        if (last < start) continue;
        fill(surface, isHorizontal ? { ...area, x1: Math.max(start, at), x2: last } : { ...area, y1: Math.max(start, at), y2: last }, 0, color, opa);
    }
}

/**
 * The width of a slanted line is measured along the nearer axis, in whole pixels. Its ends stand upright on it; loose ends
 * reach further, for lines whose points are covered by something else.
 */
function drawSkewed(surface: Surface, from: Point, to: Point, { width, color, opa, hasLooseEnds }: LineLook): void {
    const x = to.x - from.x;
    const y = to.y - from.y;
    const isFlat = Math.abs(x) > Math.abs(y);
    const length = Math.hypot(x, y);
    const thickness = Math.trunc((width * length) / Math.max(Math.abs(x), Math.abs(y)) + 0.5);
    const before = thickness >> 1;
    const along = { x: x / length, y: y / length };
    const reach = hasLooseEnds ? thickness / 2 : 0;
    const corner = ({ x, y }: Point, offset: number, extra: number): Point => {
        const aside = isFlat ? { x: 0, y: offset } : { x: offset, y: 0 };
        const back = aside.x * along.x + aside.y * along.y - extra;
        return { x: x + aside.x - back * along.x, y: y + aside.y - back * along.y };
    };
    const sides = [-before, thickness - before];
    fillConvex(
        surface,
        [corner(from, sides[0]!, -reach), corner(to, sides[0]!, reach), corner(to, sides[1]!, reach), corner(from, sides[1]!, -reach)],
        color,
        opa
    );
}
