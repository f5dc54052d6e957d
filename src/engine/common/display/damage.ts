import { type Point, rectOverlap } from '../../../base/common/geometry.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';

/** More rectangles than these cost more than the pixels between them. */
const MOST = 8;

export const isEmpty = ({ width, height }: ObjectRect): boolean => width <= 0 || height <= 0;

/** The right and the lower border don't belong to the rectangle: the next one begins there. */
export const contains = ({ left, top, width, height }: ObjectRect, { x, y }: Point): boolean => x >= left && x < left + width && y >= top && y < top + height;

export function intersect(a: ObjectRect, b: ObjectRect): ObjectRect {
    const left = Math.max(a.left, b.left);
    const top = Math.max(a.top, b.top);
    return { left, top, width: Math.min(a.left + a.width, b.left + b.width) - left, height: Math.min(a.top + a.height, b.top + b.height) - top };
}

function join(a: ObjectRect, b: ObjectRect): ObjectRect {
    const left = Math.min(a.left, b.left);
    const top = Math.min(a.top, b.top);
    return { left, top, width: Math.max(a.left + a.width, b.left + b.width) - left, height: Math.max(a.top + a.height, b.top + b.height) - top };
}

const areaOf = ({ width, height }: ObjectRect): number => width * height;

/** The parts of a display that have to be drawn again: rectangles that don't overlap. */
export class Damage {
    private rects: ObjectRect[] = [];

    constructor(private readonly display: ObjectRect) {}

    add(rect: ObjectRect): void {
        let added = intersect(rect, this.display);
        if (isEmpty(added)) return;
        // What is joined may reach others.
        for (let at = 0; at < this.rects.length; ) {
            if (!rectOverlap(added, this.rects[at]!)) {
                at++;
                continue;
            }
            added = join(added, this.rects[at]!);
            this.rects.splice(at, 1);
            at = 0;
        }
        this.rects.push(added);
        if (this.rects.length > MOST) this.joinNearest();
    }

    /** Joins the two that have the fewest pixels between them. */
    private joinNearest(): void {
        let [best, first, second] = [Infinity, 0, 1];
        for (const [i, a] of this.rects.entries())
            for (let j = i + 1; j < this.rects.length; j++) {
                const b = this.rects[j]!;
                const waste = areaOf(join(a, b)) - areaOf(a) - areaOf(b);
                if (waste < best) [best, first, second] = [waste, i, j];
            }
        const joined = join(this.rects[first]!, this.rects[second]!);
        this.rects.splice(second, 1);
        this.rects.splice(first, 1);
        this.add(joined);
    }

    addAll(): void {
        this.rects = [this.display];
    }

    take(): readonly ObjectRect[] {
        const { rects } = this;
        this.rects = [];
        return rects;
    }
}
