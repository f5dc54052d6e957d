import { areaAt, type Area, intersect, isEmpty } from './area.ts';
import { fill } from './fill.ts';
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
}

/** Draws a straight line; its points are the middle of its width. */
export function drawLine(surface: Surface, from: Point, to: Point, look: LineLook): void {
    const { width, color, opa } = look;
    if (width <= 0 || opa <= 2 || (from.x === to.x && from.y === to.y)) return;
    const half = (width - 1) >> 1;
    const otherHalf = half + ((width - 1) & 1);
    if (from.y === to.y) drawStraight(surface, { x1: Math.min(from.x, to.x), x2: Math.max(from.x, to.x) - 1, y1: from.y - otherHalf, y2: from.y + half }, look, true);
    else if (from.x === to.x) drawStraight(surface, { x1: from.x - otherHalf, x2: from.x + half, y1: Math.min(from.y, to.y), y2: Math.max(from.y, to.y) - 1 }, look, false);
    else drawSkewed(surface, from, to, look);

    const radius = width >> 1;
    const round = ({ x, y }: Point) => fill(surface, areaAt(Math.trunc(x) - radius, Math.trunc(y) - radius, radius * 2 + (width & 1), radius * 2 + (width & 1)), radius + 1, color, opa);
    if (look.roundStart) round(from);
    if (look.roundEnd) round(to);
}

function drawStraight(surface: Surface, area: Area, { color, opa, dashWidth, dashGap }: LineLook, isHorizontal: boolean): void {
    if (!dashWidth || !dashGap) return fill(surface, area, 0, color, opa);
    const end = isHorizontal ? area.x2 : area.y2;
    for (let at = isHorizontal ? area.x1 : area.y1; at <= end; at += dashWidth + dashGap) {
        const last = Math.min(end, at + dashWidth - 1);
        fill(surface, isHorizontal ? { ...area, x1: at, x2: last } : { ...area, y1: at, y2: last }, 0, color, opa);
    }
}

/** Measures each pixel's distance to the line and to its two ends. */
function drawSkewed(surface: Surface, from: Point, to: Point, { width, color, opa }: LineLook): void {
    const length = Math.hypot(to.x - from.x, to.y - from.y);
    const dx = (to.x - from.x) / length;
    const dy = (to.y - from.y) / length;
    const reach = Math.ceil(width / 2) + 1;
    const visible = intersect(surface.clip, {
        x1: Math.floor(Math.min(from.x, to.x)) - reach,
        y1: Math.floor(Math.min(from.y, to.y)) - reach,
        x2: Math.ceil(Math.max(from.x, to.x)) + reach,
        y2: Math.ceil(Math.max(from.y, to.y)) + reach
    });
    if (isEmpty(visible)) return;
    // How far a pixel reaches across the line: a slanted line covers its edge pixels more gradually.
    const spread = Math.max(Math.abs(dx), Math.abs(dy));
    const covered = (distance: number) => Math.max(0, Math.min(1, distance / spread + 0.5));
    for (let y = visible.y1; y <= visible.y2; y++) {
        for (let x = visible.x1; x <= visible.x2; x++) {
            const along = (x - from.x) * dx + (y - from.y) * dy;
            const across = Math.abs((x - from.x) * dy - (y - from.y) * dx);
            if (across > width / 2 + 1) continue;
            const coverage = Math.max(0, covered(width / 2 - across) + covered(width / 2 + across) - 1) * covered(along) * covered(length - along);
            if (coverage > 0) surface.mix(surface.at(x, y), color, coverage * opa);
        }
    }
}
