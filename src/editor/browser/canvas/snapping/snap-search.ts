/*
 * Collects the rectangles to which moving objects can snap and turns them into lines. Component
 * groups come first, then the flow itself, then its drawn components. Whatever moves along is left
 * out, since a box would otherwise snap to itself.
 */
import { ActionComponent } from '../../../../pages/common/components/action-component.ts';
import { Component } from '../../../../pages/common/components/component.ts';
import { makeSnapLines, type SnapLineLists } from '../../../../pages/common/drawing/snap-lines.ts';
import { getLinesAround } from '../../../../pages/common/flows/line-ends.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { getParent, type QelNode } from '../../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import type { FlowObject } from '../flow-tab-state.ts';
import { getObjectBoundingRect } from '../object-rects.ts';

/** Where what is selected, or moves with that, can snap: widgets to widgets, steps of the flow to each other and to the widgets that they belong to. */
export function findSnapLines(context: EditorFlowContext, filter: 'all' | 'groups-only' = 'all', moving: readonly FlowObject[] = context.viewState.selectedObjects): SnapLineLists {
    return makeSnapLines(findRects(context, filter, moving));
}

function* findRects({ flow, frontFace, document }: EditorFlowContext, filter: 'all' | 'groups-only', moving: readonly FlowObject[]): Iterable<ObjectRect> {
    // A group is skipped if it is selected or if one of its members is, as its bounds could change
    // with the move. On the front face groups don't count at all.
    const selected = new Set<QelNode>(moving);
    if (!frontFace)
        for (const group of flow.componentGroups)
            if (!selected.has(group) && !group.componentObjects.some(member => selected.has(member))) yield group.boundingRect;
    if (filter === 'groups-only') return;

    const hasWidgets = [...selected].some(object => object instanceof Widget);
    const hasActions = [...selected].some(object => object instanceof ActionComponent);
    // Climbs from the object towards the flow, so a child inside a selected container counts as
    // selected too. The flow itself isn't tested.
    const isInSelection = (object: QelObject) => {
        for (let node: QelNode | undefined = object; node && node !== flow; node = getParent(node)) if (selected.has(node)) return true;
        return false;
    };
    // Undefined stands for no restriction: a moving widget can snap to every drawn widget outside
    // the selection.
    const connected = hasWidgets ? undefined : findConnected(moving);
    yield getObjectBoundingRect(flow);
    for (const component of document.drawnComponents) {
        if (isInSelection(component)) continue;
        // If one action with a line to a button moves, it snaps to other actions and to that
        // button, but not to unconnected widgets.
        const counts = component instanceof Widget ? !connected || connected.has(component) : hasActions;
        if (counts) yield getObjectBoundingRect(component);
    }
}

/** The components to which lines lead from the selected ones. */
function findConnected(selected: readonly QelObject[]): ReadonlySet<Component | undefined> {
    const components = selected.filter(object => object instanceof Component);
    // Takes both ends of each line, the selected one included; isInSelection has sorted that out
    // before the set is asked.
    return new Set(components.flatMap(getLinesAround).flatMap(({ sourceComponent, targetComponent }) => [sourceComponent, targetComponent]));
}
