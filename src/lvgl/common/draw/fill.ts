import { type Area, heightOf, intersect, isEmpty, widthOf } from './area.ts';
import { RoundedArea } from './rounded.ts';
import { mixColors, type Surface } from './surface.ts';

export const GradientDirection = { none: 0, vertical: 1, horizontal: 2 } as const;

export interface GradientStop {
    color: number;
    opa: number;
    /** 0 at the beginning, 255 at the end. */
    at: number;
}

/** Fills a rectangle with round corners. */
export function fill(surface: Surface, area: Area, radius: number, color: number, opa: number): void {
    const visible = intersect(area, surface.clip);
    if (isEmpty(visible) || opa <= 2) return;
    const shape = new RoundedArea(area, radius);
    for (let y = visible.y1; y <= visible.y2; y++) {
        const inner = shape.cornerRow(y) < 0 ? 0 : shape.radius;
        const from = Math.min(visible.x2 + 1, Math.max(visible.x1, area.x1 + inner));
        const to = Math.max(from - 1, Math.min(visible.x2, area.x2 - inner));
        for (let x = visible.x1; x < from; x++) surface.mix(surface.at(x, y), color, (shape.coverage(x, y) * opa) / 255);
        surface.span(from, y, to - from + 1, color, opa);
        for (let x = to + 1; x <= visible.x2; x++) surface.mix(surface.at(x, y), color, (shape.coverage(x, y) * opa) / 255);
    }
}

/** Fills a rectangle with colours that change from stop to stop, perhaps as a part of a larger rectangle. */
export function fillGradient(surface: Surface, area: Area, radius: number, stops: GradientStop[], direction: number, opa: number, whole = area): void {
    const visible = intersect(area, surface.clip);
    if (isEmpty(visible) || opa <= 2) return;
    const shape = new RoundedArea(area, radius);
    const isVertical = direction === GradientDirection.vertical;
    const steps = gradientSteps(stops, isVertical ? heightOf(whole) : widthOf(whole));
    for (let y = visible.y1; y <= visible.y2; y++) {
        const hasCorner = shape.cornerRow(y) >= 0;
        if (isVertical && !hasCorner) {
            const step = steps[y - whole.y1]!;
            surface.span(visible.x1, y, widthOf(visible), step.color, (step.opa * opa) / 255);
            continue;
        }
        for (let x = visible.x1; x <= visible.x2; x++) {
            const step = steps[isVertical ? y - whole.y1 : x - whole.x1]!;
            const coverage = hasCorner ? shape.coverage(x, y) : 255;
            surface.mix(surface.at(x, y), step.color, (coverage * step.opa * opa) / 65025);
        }
    }
}

function gradientSteps(stops: GradientStop[], size: number): { color: number; opa: number }[] {
    const first = stops[0]!;
    const last = stops.at(-1)!;
    return Array.from({ length: size }, (_, i) => {
        const place = (i * 255) / size;
        if (place <= first.at) return first;
        if (place >= last.at) return last;
        const next = stops.findIndex(stop => stop.at > place);
        const a = stops[next - 1]!;
        const b = stops[next]!;
        const part = ((place - a.at) * 255) / (b.at - a.at);
        return { color: mixColors(b.color, a.color, part), opa: a.opa + ((b.opa - a.opa) * part) / 255 };
    });
}

/** Fills what lies between two rectangles with round corners. */
export function fillBetween(surface: Surface, outer: Area, outerRadius: number, inner: Area, innerRadius: number, color: number, opa: number): void {
    const visible = intersect(outer, surface.clip);
    if (isEmpty(visible) || opa <= 2) return;
    const shape = new RoundedArea(outer, outerRadius);
    const hole = new RoundedArea(inner, innerRadius);
    for (let y = visible.y1; y <= visible.y2; y++) {
        const isPlain = shape.cornerRow(y) < 0 && (y < inner.y1 || y > inner.y2 || hole.cornerRow(y) < 0);
        if (isPlain) {
            const hasHole = y >= inner.y1 && y <= inner.y2 && inner.x1 <= inner.x2;
            const left = hasHole ? Math.min(visible.x2 + 1, inner.x1) : visible.x2 + 1;
            surface.span(visible.x1, y, left - visible.x1, color, opa);
            const right = Math.max(visible.x1, inner.x2 + 1);
            if (hasHole) surface.span(right, y, visible.x2 - right + 1, color, opa);
            continue;
        }
        const solidFrom = Math.max(inner.x1 + hole.radius, outer.x1 + shape.radius, visible.x1);
        const solidTo = Math.min(inner.x2 - hole.radius, outer.x2 - shape.radius, visible.x2);
        for (let x = visible.x1; x <= visible.x2; x++) {
            // Between the corners every pixel of a row is alike.
            if (x === solidFrom && solidTo >= solidFrom) {
                if (hole.coverage(x, y) === 0) surface.span(x, y, solidTo - x + 1, color, opa);
                x = solidTo;
                continue;
            }
            const coverage = (shape.coverage(x, y) * (255 - hole.coverage(x, y))) / 255;
            if (coverage > 0) surface.mix(surface.at(x, y), color, (coverage * opa) / 255);
        }
    }
}
