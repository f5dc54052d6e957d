import { Flag } from '../constants/codes.ts';
import { setScroll } from './geometry.ts';
import type { LvObject } from './object.ts';
import { scrollRoom } from './scrolling.ts';

const SHORTEST = 200;
const LONGEST = 400;

/** Scrolls the content to a place, as far as there is content. */
export function scrollTo(object: LvObject, x: number, y: number, isAnimated: boolean): void {
    object.engine.updateLayout();
    const room = scrollRoom(object);
    const { scroll } = object;
    const bounded = (value: number, now: number, after: number) => Math.max(0, Math.min(value, Math.max(0, now + after)));
    scrollBy(object, bounded(x, scroll.x, room.right) - scroll.x, bounded(y, scroll.y, room.bottom) - scroll.y, isAnimated);
}

/** Scrolls by a distance, even beyond the content. */
export function scrollBy(object: LvObject, x: number, y: number, isAnimated: boolean): void {
    if (x === 0 && y === 0) return;
    const { scroll, engine } = object;
    object.send('SCROLL_BEGIN');
    if (!isAnimated) {
        setScroll(object, scroll.x + x, scroll.y + y);
        object.send('SCROLL');
        object.send('SCROLL_END');
        return;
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
}

/** Scrolls the parent until it shows the object. */
export function scrollToView(object: LvObject, isAnimated: boolean): void {
    const { parent, area } = object;
    if (!parent || !parent.has(Flag.scrollable)) return;
    object.engine.updateLayout();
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

/** After a finger has let go, brings a child to where the object wants its children. */
export function snapToChild(object: LvObject): void {
    const { scroll, contentArea: view } = object;
    const nearest = (snap: number, from: 'x1' | 'y1', to: 'x2' | 'y2') => {
        if (snap === 0) return 0;
        const place = (area: { [side: string]: number }) => (snap === Snap.start ? area[from]! : snap === Snap.end ? area[to]! : (area[from]! + area[to]!) / 2);
        const wanted = place({ ...view });
        const distances = object.children.filter(child => child.has(Flag.snappable) && !child.has(Flag.hidden)).map(child => place({ ...child.area }) - wanted);
        return Math.trunc(distances.reduce((best, distance) => (Math.abs(distance) < Math.abs(best) ? distance : best), distances[0] ?? 0));
    };
    scrollTo(object, scroll.x + nearest(object.scrollSnapX, 'x1', 'x2'), scroll.y + nearest(object.scrollSnapY, 'y1', 'y2'), true);
}
