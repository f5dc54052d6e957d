import { Flag } from '../constants/codes.ts';
import { moved } from '../draw/area.ts';
import type { LvObject } from './object.ts';

/** Moves an object with all that is in it. */
export function moveBy(object: LvObject, x: number, y: number): void {
    if (x === 0 && y === 0) return;
    object.invalidate();
    shift(object, x, y);
    object.invalidate();
}

function shift(object: LvObject, x: number, y: number): void {
    object.area = moved(object.area, x, y);
    for (const child of object.children) shift(child, x, y);
}

/** Moves an object to a place in its parent's content. Answers whether it wasn't there. */
export function moveTo(object: LvObject, x: number, y: number): boolean {
    const { parent, area } = object;
    const scroll = !parent || object.has(Flag.floating) ? { x: 0, y: 0 } : parent.scroll;
    const left = x + (parent ? parent.area.x1 + parent.space('left') - scroll.x : 0);
    const top = y + (parent ? parent.area.y1 + parent.space('top') - scroll.y : 0);
    if (left === area.x1 && top === area.y1) return false;
    moveBy(object, left - area.x1, top - area.y1);
    return true;
}

export function resize(object: LvObject, width: number, height: number): boolean {
    if (object.width === width && object.height === height) return false;
    object.invalidate();
    const { x1, y1 } = object.area;
    object.area = { x1, y1, x2: x1 + width - 1, y2: y1 + height - 1 };
    object.invalidate();
    object.mayBeBeyondEnd = true;
    object.engine.needLayout(object);
    object.resized();
    object.send('SIZE_CHANGED');
    return true;
}

/** Scrolls the content to a place, without asking whether it can be scrolled so far. */
export function setScroll(object: LvObject, x: number, y: number): void {
    const { scroll } = object;
    const dx = scroll.x - x;
    const dy = scroll.y - y;
    if (dx === 0 && dy === 0) return;
    scroll.x = x;
    scroll.y = y;
    for (const child of object.children) if (!child.has(Flag.floating)) shift(child, dx, dy);
    object.invalidate();
}
