import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { getClassInfo, getParentNotObservable } from '../../../project/common/model/object-tree.ts';
import type { Component } from '../components/component.ts';
import { resizeWidget } from '../drawing/resize-widget.ts';
import type { Widget } from './widget.ts';
import { isInDockingContainer } from './widget-parent.ts';

/*
 * The tabs of a docking container have the size that the user gives them, and what they hold follows it. So a widget in there isn't seen
 * where it says.
 */

/** Most widgets have none, and are asked often. Who reads where they stand hears of another parent by that. */
function hasTabsAround(widget: Widget): boolean {
    for (let node = getParentNotObservable(widget); node; node = getParentNotObservable(node))
        if (!Array.isArray(node) && (node as { layout?: unknown }).layout === 'docking-manager') return true;
    return false;
}

/** Where the widget is seen, in page coordinates; nothing outside of tabs, and before the tab was drawn. */
export function findRectInTab(widget: Widget): ObjectRect | undefined {
    if (!hasTabsAround(widget)) return undefined;
    const around = widget.componentAround as Widget | undefined;
    if (isInDockingContainer(widget)) {
        const tab = widget.geometry?.tabRect;
        return tab && shift(tab, around!.absolutePositionPoint);
    }
    const shown = around?.rectInTab;
    return shown && shift(follow(widget, widget.rect, around!.rect, shown), { x: shown.left, y: shown.top });
}

/** What the widget has to say to be seen there. Both rectangles are relative to the parent. */
export function toRectOutsideTab(widget: Widget, rect: ObjectRect): ObjectRect {
    const around = widget.componentAround as Widget | undefined;
    const shown = around?.rectInTab;
    if (!shown) return rect;
    const { left, top, width, height } = follow(widget, rect, shown, around!.rect);
    return { left: Math.round(left), top: Math.round(top), width: Math.round(width), height: Math.round(height) };
}

const shift = ({ left, top, width, height }: ObjectRect, { x, y }: { x: number; y: number }): ObjectRect => ({ left: x + left, top: y + top, width, height });

/** What a list repeats keeps its size. */
function follow(widget: Widget, rect: ObjectRect, before: ObjectRect, after: ObjectRect): ObjectRect {
    const isInContainer = getClassInfo(widget.componentAround as Component).childWidgets !== undefined;
    return isInContainer ? resizeWidget(rect, before, after, widget.resizing) : rect;
}
