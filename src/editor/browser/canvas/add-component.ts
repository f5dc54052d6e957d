import { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import { findComponentPlace } from '../../../pages/common/flows/component-place.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import { forgetCachedValues } from '../../../project/common/model/cached-getters.ts';
import { allowChanges } from '../../../project/common/model/guarded-changes.ts';
import { getParent, type QelNode, setParent } from '../../../project/common/model/object-tree.ts';
import { setValues } from '../../../project/common/undo/update-command.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { getObjectBoundingRect } from './object-rects.ts';
import { placeWhenDrawn } from './place-when-drawn.ts';

/** Puts a new component where it belongs, with its corner at a point of the page, and selects it. */
export function addComponent({ projectStore, flow, tabState }: EditorFlowContext, component: Component, point: Point, near?: QelNode): void {
    const item = near && (near as { itemWidget?: Widget }).itemWidget;
    const place = findComponentPlace(flow, component, item ?? near);
    if (!place) return;
    if (item && getParent(place) === item) point = moveInto(item, component, point);
    // While it followed the pointer, it was drawn as a part of the page.
    if (getParent(component) !== place) {
        forgetCachedValues(component);
        if (component instanceof LVGLWidget) component.shownRect = undefined;
    }
    moveNewComponent(component, place, point);
    // As something from elsewhere: a select gives what it gets its own size.
    setParent(component, undefined);
    projectStore.addObject(place, component);
    tabState.selectAdded([component]);
    // What LVGL shows inside another widget is moved by that one's padding.
    if (component instanceof LVGLWidget)
        placeWhenDrawn([component], moved => ({ parentOrigin: { x, y } }) => ({ x: point.x + moved.x - x, y: point.y + moved.y - y }));
}

/** The canvas shows only the first item of a list or a grid: what is put down beside it belongs in there all the same. */
function moveInto(item: Widget, { width, height }: Component, { x, y }: Point): Point {
    const { left, top, ...room } = getObjectBoundingRect(item);
    return { x: Math.max(left, Math.min(x, left + room.width - width)), y: Math.max(top, Math.min(y, top + room.height - height)) };
}

/** Lets a component that stands nowhere yet be drawn as a part of the list, at a point of the page. */
export function moveNewComponent(component: Component, place: Component[], point: Point): void {
    setParent(component, place);
    const { x, y } = component.parentOrigin;
    const { left, top, ...size } = component.fromSeenRect({ left: point.x - x, top: point.y - y, width: component.width, height: component.height });
    const position = component.fromRelativePosition(left, top);
    allowChanges(() => setValues(component, { left: Math.round(position.left), top: Math.round(position.top), ...size }));
}
