/*
 * Clips drawing to round corners by way of a layer: `draw` paints on an empty surface that keeps
 * the coordinates of the target, and its pixels are then mixed in, weakened by the coverage of the
 * shape.
 */
import { type Area, intersect, isEmpty } from './area.ts';
import { RoundedArea } from './rounded.ts';
import { Surface } from './surface.ts';

/** Runs a piece of drawing whose result shows only inside a rectangle with round corners. */
export function drawWithinRounded(surface: Surface, area: Area, radius: number, draw: (surface: Surface) => void): void {
    const visible = intersect(surface.clip, area);
    if (isEmpty(visible)) return;
    const layer = new Surface(visible);
    draw(layer);
    // Built from the whole area, not the visible part, so that clipping doesn't move the corners.
    const shape = new RoundedArea(area, radius);
    const { pixels } = layer;
    for (let y = visible.y1, source = 0; y <= visible.y2; y++) {
        for (let x = visible.x1, at = surface.at(x, y); x <= visible.x2; x++, source += 4, at += 4) {
            if (pixels[source + 3]! > 0)
                surface.mixMultiplied(at, pixels[source]!, pixels[source + 1]!, pixels[source + 2]!, pixels[source + 3]!, shape.coverage(x, y));
        }
    }
}
