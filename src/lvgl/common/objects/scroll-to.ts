import { Flag } from '../constants/codes.ts';
import type { Point } from '../draw/line.ts';
import { setScroll } from './geometry.ts';
import type { LvObject } from './object.ts';
import { scrollRoom } from './scrolling.ts';

const SHORTEST = 200;
const LONGEST = 400;

/** The nearest place up to which there is content. */
function nearestPlace(object: LvObject, x: number, y: number): Point {
    object.engine.updateLayout(object);
    const room = scrollRoom(object);
    const { scroll } = object;
    const bounded = (value: number, now: number, after: number) => Math.max(0, Math.min(value, Math.max(0, now + after)));
    return { x: bounded(x, scroll.x, room.right), y: bounded(y, scroll.y, room.bottom) };
}

/** Scrolls the content to a place, as far as there is content. Answers whether it moves at all. */
export function scrollTo(object: LvObject, x: number, y: number, isAnimated: boolean): boolean {
    const place = nearestPlace(object, x, y);
    return scrollBy(object, place.x - object.scroll.x, place.y - object.scroll.y, isAnimated);
}

/** One of the many steps of a finger. */
export function drag(object: LvObject, x: number, y: number): void {
    const place = nearestPlace(object, object.scroll.x + x, object.scroll.y + y);
    setScroll(object, place.x, place.y);
    object.send('SCROLL');
}

/** Scrolls by a distance, even beyond the content. */
export function scrollBy(object: LvObject, x: number, y: number, isAnimated: boolean): boolean {
    if (x === 0 && y === 0) return false;
    const { scroll, engine } = object;
    object.send('SCROLL_BEGIN');
    if (!isAnimated) {
        setScroll(object, scroll.x + x, scroll.y + y);
        object.send('SCROLL');
        object.send('SCROLL_END');
        return true;
    }
    const along = (axis: 'x' | 'y', distance: number) => {
        if (distance === 0) return;
        const from = scroll[axis];
        engine.clock.animate(object, `scroll ${axis}`, {
            from,
            to: from + distance,
            duration: Math.max(SHORTEST, Math.min(LONGEST, Math.abs(distance))),
            path: engine.paths.easeOut,
            apply: value => {
                setScroll(object, axis === 'x' ? value : scroll.x, axis === 'y' ? value : scroll.y);
                object.send('SCROLL');
            },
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
    const view = parent.contentArea;
    const along = (from: number, to: number, viewFrom: number, viewTo: number) => {
        const before = from - viewFrom;
        const after = to - viewTo;
        if ((before >= 0 && after <= 0) || (before < 0 && after > 0)) return 0;
        return before < 0 ? before : Math.min(before, after);
    };
    scrollTo(parent, parent.scroll.x + along(area.x1, area.x2, view.x1, view.x2), parent.scroll.y + along(area.y1, area.y2, view.y1, view.y2), isAnimated);
}

const Snap = { start: 1, end: 2, center: 3 } as const;

/** After a finger has let go, the content runs on by a distance, to where the object wants one of its children. */
export function runOn(object: LvObject, distance: Point): boolean {
    const { scroll, contentArea: view } = object;
    const nearest = (snap: number, from: 'x1' | 'y1', to: 'x2' | 'y2') => {
        const size = view[to] - view[from] + 1;
        const wish = from === 'x1' ? distance.x : distance.y;
        const ahead = object.has(Flag.scrollOne) ? Math.max(-size / 2, Math.min(size / 2, wish)) : wish;
        if (snap === 0) return Math.trunc(ahead);
        const place = (area: { [side: string]: number }) => (snap === Snap.start ? area[from]! : snap === Snap.end ? area[to]! : (area[from]! + area[to]!) / 2);
        const wanted = place({ ...view }) + ahead;
        const distances = object.children.filter(child => child.has(Flag.snappable) && !child.has(Flag.hidden)).map(child => place({ ...child.area }) - wanted);
        return Math.trunc(ahead + distances.reduce((best, each) => (Math.abs(each) < Math.abs(best) ? each : best), distances[0] ?? 0));
    };
    return scrollTo(object, scroll.x + nearest(object.scrollSnapX, 'x1', 'x2'), scroll.y + nearest(object.scrollSnapY, 'y1', 'y2'), true);
}
