import { ScrollSnap } from '../constants/codes.ts';
import { along, axes, type Axis } from './axes.ts';
import { setScroll } from './geometry.ts';
import type { LvObject } from './object.ts';
import { scrollRoom } from './scrolling.ts';

const SHORTEST = 200;
const LONGEST = 400;

/** Scrolls the content to a place, as far as there is content. */
export function scrollTo(object: LvObject, x: number, y: number, isAnimated: boolean): void {
    scrollAlong(object, 'x', x, isAnimated);
    scrollAlong(object, 'y', y, isAnimated);
}

export function scrollAlong(object: LvObject, axis: Axis, place: number, isAnimated: boolean): void {
    stopScrolling(object, axis);
    scrollWithin(object, ...along(axis, place - object.scroll[axis]), isAnimated);
}

/**
 * What scrolls by itself gives way to the next scrolling. From 9.2.2 on the object hears of it, if it has begun to move:
 * where it then begins to scroll once more, that gives way as well.
 */
export function stopScrolling(object: LvObject, axis: Axis): boolean {
    const { clock, traits } = object.engine;
    const name = `scroll ${axis}`;
    let wasScrolling = false;
    for (let scrolling = clock.find(object, name); scrolling; scrolling = clock.find(object, name)) {
        clock.stop(object, name);
        wasScrolling = true;
        if (!traits.isVersion8 && scrolling.hasBegun) object.send('SCROLL_END');
    }
    return wasScrolling;
}

/** Nothing in the object scrolls by itself any more. Answers whether anything did. */
export const stopAllScrolling = (object: LvObject): boolean => [stopScrolling(object, 'y'), stopScrolling(object, 'x')].includes(true);

/** Where the content will be once it rests. */
export function scrollEnd(object: LvObject, axis: Axis): number {
    const scrolling = object.engine.clock.find(object, `scroll ${axis}`);
    return scrolling ? -scrolling.animation.to : object.scroll[axis];
}

/** Moves the content to the right and down, even beyond its end. */
export function shiftContent(object: LvObject, x: number, y: number): void {
    if (x === 0 && y === 0) return;
    setScroll(object, object.scroll.x - x, object.scroll.y - y);
    object.send('SCROLL');
}

/** Scrolls by a distance, as far as there is content. What stands beyond its end along the other side comes back, too. */
export function scrollWithin(object: LvObject, x: number, y: number, isAnimated: boolean): void {
    if (x === 0 && y === 0) return;
    object.engine.updateLayout(object);
    const { left, right, top, bottom } = scrollRoom(object);
    const limit = (distance: number, before: number, after: number) => Math.max(-before, Math.min(Math.max(after, -before), distance));
    scrollBy(object, limit(x, left, right), limit(y, top, bottom), isAnimated);
}

/** Scrolls by a distance, even beyond the content. */
export function scrollBy(object: LvObject, x: number, y: number, isAnimated: boolean): void {
    if (x === 0 && y === 0) return;
    if (isAnimated) {
        if (x !== 0) glide(object, 'x', x);
        if (y !== 0) glide(object, 'y', y);
        return;
    }
    stopAllScrolling(object);
    object.send('SCROLL_BEGIN');
    shiftContent(object, -x, -y);
    object.send('SCROLL_END');
}

function glide(object: LvObject, axis: Axis, distance: number): void {
    const { scroll, engine } = object;
    object.send('SCROLL_BEGIN');
    stopScrolling(object, axis);
    // Counted as LVGL does, which rounds down.
    const from = -scroll[axis];
    // Half the display in a second.
    const speed = (axis === 'x' ? engine.width : engine.height) >> 1;
    engine.clock.animate(object, `scroll ${axis}`, {
        from,
        to: from - distance,
        duration: Math.max(SHORTEST, Math.min(LONGEST, Math.trunc((Math.abs(distance) * 1000) / speed))),
        path: engine.paths.easeOut,
        apply: value => shiftContent(object, ...along(axis, value + scroll[axis])),
        done: () => object.send('SCROLL_END')
    });
}

/** Content that has become shorter doesn't stay scrolled beyond its end. */
export function scrollBack(object: LvObject): void {
    for (const axis of ['y', 'x'] as const) {
        const { end, snap } = axes[axis];
        const before = object.scroll[axis];
        if (before <= 0 || object[snap] !== ScrollSnap.none) continue;
        const after = scrollRoom(object)[end];
        if (after < 0) scrollBy(object, ...along(axis, -Math.min(before, -after)), false);
    }
}
