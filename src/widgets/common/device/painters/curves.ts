import { remap } from '../../../../base/common/numbers.ts';
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { Outline } from '../../../../pages/common/device-drawing/outline.ts';
import { drawBackground, getPixelColor, setColor } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

export interface Curve {
    /** Where each value stands, from the least place on. */
    places: readonly number[];
    values: readonly number[];
    style: DrawnStyle;
}

interface CurvesLook {
    style: DrawnStyle;
    curves: readonly Curve[];
    /** An upright line at one of the places. */
    cursor?: { place: number; style: DrawnStyle } | undefined;
}

const LINE_WIDTH = 1.5;

/** Lines without scales. Each takes the whole height, because they may have different units. */
export function paintCurves(surface: Surface, { style, curves, cursor }: CurvesLook): void {
    const { width, height } = surface;
    drawBackground(surface, 0, 0, width, height, style, true);
    const { left, top, right, bottom } = style.borderSize;
    const inside = surface.part(left, top, width - left - right, height - top - bottom);
    const end = Math.max(...curves.map(({ places }) => places.at(-1) ?? 0));
    const toX = (place: number) => (place / end) * (inside.width - 1) + 0.5;
    if (!(end > 0)) return;
    for (const { places, values, style } of curves) {
        const [from, to] = values.reduce(([from, to], value) => [Math.min(from, value), Math.max(to, value)], [Infinity, -Infinity]);
        const toY = (value: number) => (from < to ? remap(value, from, inside.height - 2, to, 1) : (inside.height - 1) / 2) + 0.5;
        stroke(inside, values.map((value, index) => [toX(places[index]!), toY(value)]), style);
    }
    if (cursor) stroke(inside, [0, inside.height].map(y => [toX(cursor.place), y]), cursor.style);
}

function stroke(surface: Surface, points: readonly (readonly number[])[], { color }: DrawnStyle): void {
    const outline = new Outline();
    for (const [index, [x, y]] of points.entries()) index === 0 ? outline.moveTo(x!, y!) : outline.lineTo(x!, y!);
    setColor(color);
    outline.stroke(surface, LINE_WIDTH, getPixelColor());
}

/** Steps of a list: each value holds for as long as its dwell time says. The last one of a shorter list goes on. */
export function getSteps(values: readonly number[], dwellTimes: readonly number[], count: number): Pick<Curve, 'places' | 'values'> {
    const steps: { places: number[]; values: number[] } = { places: [], values: [] };
    if (values.length === 0) return steps;
    let place = 0;
    for (let step = 0; step < count; step++) {
        const value = values[step] ?? values.at(-1)!;
        const end = place + Math.max(dwellTimes[step] ?? dwellTimes.at(-1) ?? 1, 0);
        steps.places.push(place, end);
        steps.values.push(value, value);
        place = end;
    }
    return steps;
}
