import { Align, isPercent, percentOf } from '../constants/codes.ts';
import type { LvObject } from './object.ts';

const half = (length: number) => Math.trunc(length / 2);

/** Places an object beside or in another one, once: it doesn't follow when that one moves. */
export function alignTo(object: LvObject, base: LvObject | undefined, align: number, x: number, y: number): void {
    const { parent, engine } = object;
    if (!parent) return;
    engine.updateLayout(object);
    const to = base ?? parent;
    const inside = to.contentArea;
    const room = { width: to.contentWidth, height: to.contentHeight };
    const isOutside = align >= Align.outTopLeft;
    const area = isOutside ? to.area : inside;
    const width = isOutside ? to.width : room.width;
    const height = isOutside ? to.height : room.height;

    const middle = half(width) - half(object.width);
    const right = width - object.width;
    const level = half(height) - half(object.height);
    const bottom = height - object.height;
    const places: { [align: number]: [number, number] } = {
        [Align.topMid]: [middle, 0],
        [Align.topRight]: [right, 0],
        [Align.bottomLeft]: [0, bottom],
        [Align.bottomMid]: [middle, bottom],
        [Align.bottomRight]: [right, bottom],
        [Align.leftMid]: [0, level],
        [Align.rightMid]: [right, level],
        [Align.center]: [middle, level],
        [Align.outTopLeft]: [0, -object.height],
        [Align.outTopMid]: [middle, -object.height],
        [Align.outTopRight]: [right, -object.height],
        [Align.outBottomLeft]: [0, height],
        [Align.outBottomMid]: [middle, height],
        [Align.outBottomRight]: [right, height],
        [Align.outLeftTop]: [-object.width, 0],
        [Align.outLeftMid]: [-object.width, level],
        [Align.outLeftBottom]: [-object.width, bottom],
        [Align.outRightTop]: [width, 0],
        [Align.outRightMid]: [width, level],
        [Align.outRightBottom]: [width, bottom]
    };
    const [left, top] = places[align] ?? [0, 0];
    const share = (value: number, whole: number) => (isPercent(value) ? Math.trunc((percentOf(value) * whole) / 100) : value);
    object.setStyles({
        align: Align.topLeft,
        x: area.x1 + left + share(x, parent.width) - (parent.area.x1 + parent.space('left') - parent.scroll.x),
        y: area.y1 + top + share(y, parent.height) - (parent.area.y1 + parent.space('top') - parent.scroll.y)
    });
}
