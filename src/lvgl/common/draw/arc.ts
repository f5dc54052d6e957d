import { areaAt, grow, intersect, isEmpty } from './area.ts';
import type { ImageSource } from './image.ts';
import type { Point } from './line.ts';
import { RoundedArea } from './rounded.ts';
import type { Surface } from './surface.ts';

export interface ArcLook {
    width: number;
    color: number;
    opa: number;
    isRounded: boolean;
    /** Shows in place of the colour, in the middle of the circle and as far as it reaches. */
    image?: ImageSource | undefined;
}

const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** Draws a part of a ring, clockwise; 0 degrees is at the right. */
export function drawArc(surface: Surface, center: Point, radius: number, startAngle: number, endAngle: number, look: ArcLook): void {
    const { color, opa } = look;
    const width = Math.min(look.width, radius);
    if (width <= 0 || opa <= 2 || startAngle === endAngle) return;
    const outer = areaAt(center.x - radius, center.y - radius, radius * 2, radius * 2);
    const visible = intersect(outer, surface.clip);
    if (isEmpty(visible)) return;
    const ring = new RoundedArea(outer, radius);
    const hole = new RoundedArea(grow(outer, -width), radius - width);
    const isWhole = Math.abs(endAngle - startAngle) >= 360;
    const start = ((startAngle % 360) + 360) % 360;
    const end = ((endAngle % 360) + 360) % 360;
    const sweep = (end - start + 360) % 360;
    const wedge = {
        start: { x: Math.cos(radians(start)), y: Math.sin(radians(start)) },
        end: { x: Math.cos(radians(end)), y: Math.sin(radians(end)) },
        isWide: sweep > 180
    };

    const { image } = look;
    const corner = image && { x: center.x - (image.width >> 1), y: center.y - (image.height >> 1) };
    const caps = look.isRounded && !isWhole ? [start, end].map(angle => roundEnd(center, radius, width, angle)) : [];

    for (let y = visible.y1; y <= visible.y2; y++) {
        for (let x = visible.x1; x <= visible.x2; x++) {
            let coverage = ring.coverage(x, y);
            if (coverage === 0) continue;
            coverage = (coverage * (255 - hole.coverage(x, y))) / 255;
            if (coverage === 0) continue;
            if (!isWhole) coverage *= insideWedge(x - center.x, y - center.y, wedge);
            for (const cap of caps) coverage = Math.min(255, coverage + cap.coverage(x, y));
            const shown = corner ? image.colorAt(x - corner.x, y - corner.y) : color;
            if (coverage > 0 && shown !== undefined) surface.mix(surface.at(x, y), shown, (coverage * opa) / 255);
        }
    }
}

/** How much of a pixel lies between two directions, 0 to 1. */
function insideWedge(x: number, y: number, { start, end, isWide }: { start: Point; end: Point; isWide: boolean }): number {
    const side = (direction: Point, sign: number) => {
        const distance = sign * (direction.x * y - direction.y * x);
        return Math.max(0, Math.min(1, distance / Math.max(Math.abs(direction.x), Math.abs(direction.y)) + 0.5));
    };
    const afterStart = side(start, 1);
    const beforeEnd = side(end, -1);
    return isWide ? Math.max(afterStart, beforeEnd) : Math.min(afterStart, beforeEnd);
}

function roundEnd(center: Point, radius: number, width: number, angle: number): RoundedArea {
    const half = width >> 1;
    const even = width & 1 ? 0 : 1;
    const place = (value: number) => (value > 0 ? Math.floor(value - 0.496) + even : Math.floor(value + 0.496)) - half;
    const x = center.x + place((radius - half) * Math.cos(radians(angle)));
    const y = center.y + place((radius - half) * Math.sin(radians(angle)));
    return new RoundedArea(areaAt(x, y, width, width), half + 1);
}
