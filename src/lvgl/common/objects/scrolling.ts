/*
 * Measures how far an object's content reaches past each of its sides and turns that into the
 * rectangles of its scrollbars. Scrolling and scrollbars share the same measurement, so a bar
 * agrees with the distance that can still be scrolled. The rectangles are worked out afresh for
 * each drawing, while the ones kept on the object serve to find what has to be redrawn after a
 * change.
 */
import { Direction, Flag, Part, ScrollbarMode } from '../constants/codes.ts';
import { type Area, grow, heightOf, widthOf } from '../draw/area.ts';
import type { Surface } from '../draw/surface.ts';
import { drawPart, extraSizeOf } from './box.ts';
import type { LvObject } from './object.ts';

const SHORTEST_BAR = 8;

/** How far the content reaches beyond each side. */
export function scrollRoom(object: LvObject): { left: number; right: number; top: number; bottom: number } {
    const { area, scroll } = object;
    const content = object.contentArea;
    // Negative where the content ends before the side, which is how scrollBack notices content
    // that has become shorter. With a width of 300 in a content area of 100, scrolled by 50, 150
    // remain on the right.
    let right = object.selfWidth - widthOf(content) - scroll.x;
    let bottom = object.selfHeight - heightOf(content) - scroll.y;
    for (const child of object.children) {
        if (child.has(Flag.hidden | Flag.floating)) continue;
        // The child's area is compared without subtracting the scroll, so it has to be at its
        // scrolled place already.
        right = Math.max(right, child.area.x2 + child.style('margin_right') - (area.x2 - object.space('right')));
        bottom = Math.max(bottom, child.area.y2 + child.style('margin_bottom') - (area.y2 - object.space('bottom')));
    }
    return { left: scroll.x, right, top: scroll.y, bottom };
}

export interface Scrollbars {
    horizontal?: Area;
    vertical?: Area;
}

function scrollbarAreas(object: LvObject): Scrollbars {
    const mode = object.scrollbarMode;
    if (!object.has(Flag.scrollable) || mode === ScrollbarMode.off) return {};
    const room = scrollRoom(object);
    const isScrolled = object.engine.inputs.scrolledObject === object;
    // Mode "on" shows a bar even when nothing is hidden, but the object's scroll direction must
    // still allow it.
    const shows = (direction: number, before: number, after: number) =>
        (object.scrollDirection & direction) !== 0 &&
        (mode === ScrollbarMode.on || (mode === ScrollbarMode.auto && (before > 0 || after > 0)) || (mode === ScrollbarMode.active && isScrolled));
    const isVertical = shows(Direction.vertical, room.top, room.bottom);
    const isHorizontal = shows(Direction.horizontal, room.left, room.right);
    if (!isVertical && !isHorizontal) return {};

    const { area, width, height } = object;
    const pad = (side: 'left' | 'right' | 'top' | 'bottom') => object.style(`pad_${side}`, Part.scrollbar);
    const thickness = object.style('width', Part.scrollbar);
    const result: Scrollbars = {};
    if (isVertical) {
        const x2 = area.x2 - pad('right');
        // Where both bars show, each ends earlier by the thickness of the other, so that they
        // don't meet in the corner.
        const { from, to } = placeBar(height, pad('top'), pad('bottom') + (isHorizontal ? thickness : 0), room.top, room.bottom);
        result.vertical = { x1: x2 - thickness + 1, x2, y1: area.y1 + from, y2: area.y1 + to };
    }
    if (isHorizontal) {
        const y2 = area.y2 - pad('bottom');
        const { from, to } = placeBar(width, pad('left'), pad('right') + (isVertical ? thickness : 0), room.left, room.right);
        result.horizontal = { x1: area.x1 + from, x2: area.x1 + to, y1: y2 - thickness + 1, y2 };
    }
    return result;
}

/**
 * For a length of 100 without padding and 50 hidden on both sides, the bar is 100 * 100 / 200 = 50
 * long and runs from 25 to 74, both included.
 */
function placeBar(length: number, padBefore: number, padAfter: number, before: number, after: number): { from: number; to: number } {
    const track = length - padBefore - padAfter;
    const hidden = before + after;
    // Nothing hidden: the bar fills its track, and the divisions below never see a zero.
    if (hidden <= 0) return { from: padBefore, to: length - padAfter - 1 };
    const bar = Math.max(SHORTEST_BAR, Math.trunc((track * length) / (length + hidden)));
    const rest = track - bar;
    // Counted from the far end, so that the bar touches it exactly when nothing is left there.
    const at = rest - Math.trunc((rest * after) / hidden);
    // A content that is pulled beyond its end squeezes the bar.
    return { from: padBefore + Math.max(0, at), to: padBefore + Math.min(track, at + bar) - 1 };
}

/** Content that moves or grows moves the scrollbars around it: those have to be drawn again as well. */
export function followScrollbars(object: LvObject): void {
    const before = object.scrollbars;
    const after = scrollbarAreas(object);
    for (const bar of ['horizontal', 'vertical'] as const) {
        if (isSame(before[bar], after[bar])) continue;
        // The old place has to be cleared and the new one painted, each with what the bar's style
        // draws around it.
        for (const area of [before[bar], after[bar]]) if (area) object.invalidate(grow(area, extraSizeOf(object, Part.scrollbar)));
    }
    object.scrollbars = after;
}

const isSame = (a: Area | undefined, b: Area | undefined) => a === b || (a && b && a.x1 === b.x1 && a.x2 === b.x2 && a.y1 === b.y1 && a.y2 === b.y2);

export function drawScrollbars(surface: Surface, object: LvObject): void {
    const { horizontal, vertical } = scrollbarAreas(object);
    if (vertical) drawPart(surface, object, Part.scrollbar, vertical);
    if (horizontal) drawPart(surface, object, Part.scrollbar, horizontal);
}
