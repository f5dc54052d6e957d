import { Flag, ScrollSnap } from '../constants/codes.ts';
import type { Area } from '../draw/area.ts';
import type { Point } from '../draw/line.ts';
import { axes, type Axis, snapPoint } from './axes.ts';
import type { LvObject } from './object.ts';
import { scrollBy, stopAllScrolling } from './scroll-to.ts';
import { scrollRoom } from './scrolling.ts';

/** Scrolls the parent until it shows the object. */
export function scrollToView(object: LvObject, isAnimated: boolean): void {
    object.engine.updateLayout(object);
    showIn(object.parent, object, object.area, isAnimated);
}

/** Scrolls all that the object is in until the user sees it. Outer ones count on what inner ones will have scrolled. */
export function scrollAllToView(object: LvObject, isAnimated: boolean): void {
    object.engine.updateLayout(object);
    const ahead: Point = { x: 0, y: 0 };
    for (let child = object; child.parent; child = child.parent) {
        const { x, y } = showIn(child.parent, child, object.area, isAnimated, ahead);
        if (!isAnimated) continue;
        ahead.x += x;
        ahead.y += y;
    }
}

/** Moves the content of a parent until an area in one of its children shows. Answers how far the content goes. */
function showIn(parent: LvObject | undefined, child: LvObject, area: Area, isAnimated: boolean, ahead: Point = { x: 0, y: 0 }): Point {
    if (!parent?.has(Flag.scrollable)) return { x: 0, y: 0 };
    const x = distanceIn(parent, child, area, 'x', ahead.x);
    const y = distanceIn(parent, child, area, 'y', ahead.y);
    if (stopAllScrolling(parent) && parent.engine.traits.isVersion8) parent.send('SCROLL_END');
    scrollBy(parent, -x, -y, isAnimated);
    return { x, y };
}

function distanceIn(parent: LvObject, child: LvObject, area: Area, axis: Axis, ahead: number): number {
    const { from, to, snap, toStart, toEnd } = axes[axis];
    const view = parent.contentArea;
    const align = parent[snap];
    const distance =
        align === ScrollSnap.none
            ? distanceToShow(scrollRoom(parent), axis, view[from] - area[from] - ahead, area[to] + ahead - view[to])
            : snapPoint(align, view[from], view[to]) - snapPoint(align, child.area[from], child.area[to]);
    return parent.scrollDirection & (distance < 0 ? toStart : toEnd) ? distance : 0;
}

/** How far something goes that reaches beyond the view before its start or after its end. What fills the view stays, and so does what no scrolling can show. */
function distanceToShow(room: ReturnType<typeof scrollRoom>, axis: Axis, before: number, after: number): number {
    const { start, end } = axes[axis];
    if (before >= 0 && after >= 0) return 0;
    if (before > 0) return room[start] >= before ? before : 0;
    return after > 0 && room[end] >= after ? -after : 0;
}
