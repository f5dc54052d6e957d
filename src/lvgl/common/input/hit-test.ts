import { Flag } from '../constants/codes.ts';
import { contains, grow } from '../draw/area.ts';
import type { Point } from '../draw/line.ts';
import { placeBefore } from '../objects/draw-object.ts';
import type { LvObject } from '../objects/object.ts';

/** The topmost object at a place that can be touched, in another one or in what it holds. */
export function findAt(object: LvObject, seenAt: Point): LvObject | undefined {
    if (object.has(Flag.hidden)) return undefined;
    const at = placeBefore(object, seenAt);
    const reach = object.has(Flag.overflowVisible) ? grow(object.area, object.extraSize) : object.area;
    if (contains(reach, at.x, at.y)) {
        for (let i = object.children.length - 1; i >= 0; i--) {
            const found = findAt(object.children[i]!, at);
            if (found) return found;
        }
    }
    return object.has(Flag.clickable) && object.isHitAt(at) ? object : undefined;
}
