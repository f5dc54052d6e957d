import type { Component } from '../../../pages/common/components/component.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import { findComponentPlace } from '../../../pages/common/flows/component-place.ts';
import { allowChanges } from '../../../project/common/model/guarded-changes.ts';
import { type QelNode, setParent } from '../../../project/common/model/object-tree.ts';
import { setValues } from '../../../project/common/undo/update-command.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';

/** Puts a new component where it belongs, with its corner at a point of the page, and selects it. */
export function addComponent({ projectStore, flow, tabState }: EditorFlowContext, component: Component, point: Point, near?: QelNode): void {
    const place = findComponentPlace(flow, component, near);
    if (!place) return;
    moveNewComponent(component, place, point);
    projectStore.addObject(place, component);
    tabState.selectAdded([component]);
}

/** Lets a component that stands nowhere yet be drawn as a part of the list, at a point of the page. */
export function moveNewComponent(component: Component, place: Component[], point: Point): void {
    setParent(component, place);
    const { x, y } = component.parentOrigin;
    allowChanges(() => setValues(component, { left: Math.round(point.x - x), top: Math.round(point.y - y) }));
}
