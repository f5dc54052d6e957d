import { BoundingRectBuilder } from '../../../../base/common/bounding-rect-builder.ts';
import type { Flow } from '../../../../pages/common/flows/flow.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';

/** Grows in large steps, so that moving a component seldom changes it. */
const STEP = 2000;
/** Steps of a flow size themselves; few are larger. */
const ROOM = 300;

/** What the canvas of a flow has to hold, with room around it. */
export function getCanvasBounds(flow: Flow): ObjectRect {
    const bounds = new BoundingRectBuilder();
    bounds.addRect(flow.rect);
    for (const { left, top, width, height } of flow.components)
        bounds.addRect({ left, top, width: Math.max(width ?? 0, ROOM), height: Math.max(height ?? 0, ROOM) });
    const { left, top, width, height } = bounds.getRect();
    const down = (value: number) => Math.floor(value / STEP - 0.5) * STEP;
    const up = (value: number) => Math.ceil(value / STEP + 0.5) * STEP;
    return { left: down(left), top: down(top), width: up(left + width) - down(left), height: up(top + height) - down(top) };
}
