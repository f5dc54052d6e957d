import { Align, BaseDirection, CONTENT, Flag, isPercent, Layout } from '../../constants/codes.ts';
import { moveTo, resize, setScroll } from '../geometry.ts';
import type { LvObject } from '../object.ts';
import { scrollBack, stopAllScrolling } from '../scroll-to.ts';
import { clampLength } from './clamp-length.ts';
import { updateFlex } from './flex.ts';
import { updateGrid } from './grid.ts';
import { LayoutNeed } from './layout-need.ts';

/**
 * Gives sizes and places to those objects that need them. Children come first: their size may decide that of their parent.
 * Whatever changes asks for a further round.
 */
export function updateLayout(object: LvObject, isWhole = false): void {
    const { engine, layoutNeed } = object;
    if (!isWhole && layoutNeed === LayoutNeed.none) return;
    const areAll = isWhole || layoutNeed === LayoutNeed.whole;
    const children = areAll ? [...object.children] : unsettledChildren(object);
    object.layoutNeed = LayoutNeed.none;
    object.unsettled.clear();
    engine.laidOut.add(object);
    for (const child of children) updateLayout(child, areAll);
    // Version 8 measures unscrolled content, and what scrolls by itself doesn't go on after that.
    if (engine.traits.isVersion8 && layoutNeed === LayoutNeed.whole && isSizedByContent(object)) stopAllScrolling(object);
    updateSize(object);
    updatePosition(object);
    object.arrange();
    if (object.children.length > 0) {
        const layout = object.style('layout');
        const hasChanged = layout === Layout.flex ? updateFlex(object) : layout === Layout.grid && updateGrid(object);
        if (hasChanged) engine.needLayout(object, LayoutNeed.part);
    }
    if (object.mayBeBeyondEnd) {
        object.mayBeBeyondEnd = false;
        scrollBack(object);
    }
}

/** Each new object is laid out on its own: who looked at all children for it would take time with the square of their number. */
function unsettledChildren(object: LvObject): LvObject[] {
    const { unsettled, children } = object;
    return unsettled.size > 1 ? [...children] : Array.from(unsettled).filter(child => !child.isDeleted && child.parent === object);
}

/** Whether the parent's layout places the object. */
export const isPlacedByLayout = (object: LvObject) =>
    !object.has(Flag.hidden | Flag.ignoreLayout | Flag.floating) && object.parent !== undefined && object.parent.style('layout') !== Layout.none;

const isSizedByContent = (object: LvObject) => (['width', 'height'] as const).some(side => !object.isSizedByLayout[side] && object.style(side) === CONTENT);

export function updateSize(object: LvObject): boolean {
    const { parent, isSizedByLayout } = object;
    if (!parent) return false;
    const scroll = { ...object.scroll };
    const width = isSizedByLayout.width ? object.width : lengthOf(object, parent, 'width');
    const height = isSizedByLayout.height ? object.height : lengthOf(object, parent, 'height');
    if (object.scroll.x !== scroll.x || object.scroll.y !== scroll.y) setScroll(object, scroll.x, scroll.y);
    return resize(object, width, height);
}

function lengthOf(object: LvObject, parent: LvObject, side: 'width' | 'height'): number {
    const isWidth = side === 'width';
    const whole = () => (isWidth ? parent.contentWidth : parent.contentHeight);
    const own = object.style(side);
    let length: number = own;
    if (own === CONTENT) length = isWidth ? widthOfContent(object) : heightOfContent(object);
    else if (isPercent(own)) {
        // A share of a parent that itself follows from its content would go round in circles.
        const isCircle = !parent.isSizedByLayout[side] && parent.style(side) === CONTENT;
        const margins = isWidth ? object.style('margin_left') + object.style('margin_right') : object.style('margin_top') + object.style('margin_bottom');
        if (isCircle) length = isWidth ? object.space('left') + object.space('right') : object.space('top') + object.space('bottom');
        else length = object.resolve(side, whole) - margins;
    }
    return clampLength(object, side, length, whole);
}

const startsLeft: ReadonlySet<number> = new Set([Align.default, Align.topLeft, Align.bottomLeft, Align.leftMid]);
const startsTop: ReadonlySet<number> = new Set([Align.default, Align.topLeft, Align.topRight, Align.topMid]);

function widthOfContent(object: LvObject): number {
    if (object.scroll.x !== 0) setScroll(object, 0, object.scroll.y);
    const left = object.space('left');
    const right = object.space('right');
    const own = object.selfWidth + left + right;
    let needed = -Infinity;
    for (const child of object.children) {
        if (child.has(Flag.hidden | Flag.floating)) continue;
        const margin = child.style('margin_right');
        if (isPlacedByLayout(child) || startsLeft.has(child.style('align'))) needed = Math.max(needed, child.area.x2 - object.area.x1 + 1 + margin);
        else if (child.style('x') === 0) needed = Math.max(needed, child.width + left + child.style('margin_left') + margin);
    }
    return Math.max(own, needed + right);
}

function heightOfContent(object: LvObject): number {
    if (object.scroll.y !== 0) setScroll(object, object.scroll.x, 0);
    const top = object.space('top');
    const bottom = object.space('bottom');
    const own = object.selfHeight + top + bottom;
    let needed = -Infinity;
    for (const child of object.children) {
        if (child.has(Flag.hidden | Flag.floating)) continue;
        const margin = child.style('margin_bottom');
        if (isPlacedByLayout(child) || startsTop.has(child.style('align'))) needed = Math.max(needed, child.area.y2 - object.area.y1 + 1 + margin);
        else if (child.style('y') === 0) needed = Math.max(needed, child.height + top + child.style('margin_top') + margin);
    }
    return Math.max(own, needed + bottom);
}

export function updatePosition(object: LvObject): boolean {
    const { parent } = object;
    if (!parent || isPlacedByLayout(object)) return false;
    const width = () => parent.contentWidth;
    const height = () => parent.contentHeight;
    const x = object.resolve('x', width) + object.resolve('translate_x', object.width);
    const y = object.resolve('y', height) + object.resolve('translate_y', object.height);
    let align: number = object.style('align');
    if (align === Align.default) align = parent.style('base_dir') === BaseDirection.rightToLeft ? Align.topRight : Align.topLeft;
    return moveTo(object, x + alignedAt(align, width, object.width, across), y + alignedAt(align, height, object.height, down));
}

/** The alignments that don't begin at the start. */
interface Alignments {
    readonly middle: ReadonlySet<number>;
    readonly end: ReadonlySet<number>;
}
const across: Alignments = { middle: new Set([Align.topMid, Align.bottomMid, Align.center]), end: new Set([Align.topRight, Align.rightMid, Align.bottomRight]) };
const down: Alignments = { middle: new Set([Align.leftMid, Align.rightMid, Align.center]), end: new Set([Align.bottomLeft, Align.bottomMid, Align.bottomRight]) };

function alignedAt(align: number, whole: () => number, length: number, { middle, end }: Alignments): number {
    if (middle.has(align)) return Math.trunc(whole() / 2) - Math.trunc(length / 2);
    return end.has(align) ? whole() - length : 0;
}
