import { Flag } from '../constants/codes.ts';
import { setScroll } from './geometry.ts';
import type { LvObject } from './object.ts';
import { scrollRoom } from './scrolling.ts';

const SHORTEST = 200;
const LONGEST = 400;

/** Scrolls the content to a place, as far as there is content. Answers whether it moves at all. */
export function scrollTo(object: LvObject, x: number, y: number, isAnimated: boolean): boolean {
    const isSideways = scrollAlong(object, 'x', x, isAnimated);
    return scrollAlong(object, 'y', y, isAnimated) || isSideways;
}

export function scrollAlong(object: LvObject, axis: 'x' | 'y', place: number, isAnimated: boolean): boolean {
    stopScrolling(object, axis);
    object.engine.updateLayout(object);
    const now = object.scroll[axis];
    const room = scrollRoom(object);
    const distance = Math.max(0, Math.min(place, now + (axis === 'x' ? room.right : room.bottom))) - now;
    return scrollBy(object, axis === 'x' ? distance : 0, axis === 'y' ? distance : 0, isAnimated);
}

/** What scrolls by itself gives way to the next scrolling. From 9.2.2 on the object hears of it, if it has begun to move. */
function stopScrolling(object: LvObject, axis: 'x' | 'y'): boolean {
    const { clock, traits } = object.engine;
    const scrolling = clock.find(object, `scroll ${axis}`);
    if (!scrolling) return false;
    clock.stop(object, `scroll ${axis}`);
    if (!traits.isVersion8 && scrolling.start < clock.now) object.send('SCROLL_END');
    return true;
}

/** Where the content will be once it rests. */
export function scrollEnd(object: LvObject, axis: 'x' | 'y'): number {
    const scrolling = object.engine.clock.find(object, `scroll ${axis}`);
    return scrolling ? -scrolling.animation.to : object.scroll[axis];
}

/** Moves the content to the right and down, even beyond its end. */
export function shiftContent(object: LvObject, x: number, y: number): void {
    if (x === 0 && y === 0) return;
    setScroll(object, object.scroll.x - x, object.scroll.y - y);
    object.send('SCROLL');
}

/** Scrolls by a distance, as far as there is content. */
export function scrollWithin(object: LvObject, x: number, y: number): void {
    object.engine.updateLayout(object);
    const { left, right, top, bottom } = scrollRoom(object);
    const limit = (distance: number, before: number, after: number) => Math.max(-before, Math.min(Math.max(after, -before), distance));
    scrollBy(object, limit(x, left, right), limit(y, top, bottom), true);
}

/** Scrolls by a distance, even beyond the content. */
export function scrollBy(object: LvObject, x: number, y: number, isAnimated: boolean): boolean {
    if (x === 0 && y === 0) return false;
    const { scroll, engine } = object;
    object.send('SCROLL_BEGIN');
    if (!isAnimated) {
        shiftContent(object, -x, -y);
        object.send('SCROLL_END');
        return true;
    }
    const along = (axis: 'x' | 'y', distance: number) => {
        if (distance === 0) return;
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
            apply: value => shiftContent(object, axis === 'x' ? value + scroll.x : 0, axis === 'y' ? value + scroll.y : 0),
            done: () => object.send('SCROLL_END')
        });
    };
    along('x', x);
    along('y', y);
    return true;
}

/** Scrolls the parent until it shows the object. */
export function scrollToView(object: LvObject, isAnimated: boolean): void {
    const { parent, area } = object;
    if (!parent || !parent.has(Flag.scrollable)) return;
    object.engine.updateLayout(object);
    const wasScrolling = [stopScrolling(parent, 'y'), stopScrolling(parent, 'x')].includes(true);
    if (wasScrolling && object.engine.traits.isVersion8) parent.send('SCROLL_END');
    const view = parent.contentArea;
    const along = (from: number, to: number, viewFrom: number, viewTo: number) => {
        const before = from - viewFrom;
        const after = to - viewTo;
        if ((before >= 0 && after <= 0) || (before < 0 && after > 0)) return 0;
        return before < 0 ? before : Math.min(before, after);
    };
    scrollTo(parent, parent.scroll.x + along(area.x1, area.x2, view.x1, view.x2), parent.scroll.y + along(area.y1, area.y2, view.y1, view.y2), isAnimated);
}
