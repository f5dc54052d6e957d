import { isSubclassOf } from '../../../project/common/model/class-registry.ts';
import { getClassInfo, getParentNotObservable, type QelNode } from '../../../project/common/model/object-tree.ts';
import type { Component } from '../components/component.ts';
import type { Flow } from './flow.ts';

export const isWidget = (component: Component): boolean => getClassInfo(component).isWidget === true;

/**
 * Where a component belongs that comes to a flow, in whatever way: steps of the program stand in the flow itself, widgets on pages only.
 * Near an object, a widget goes into the nearest one that holds others; a list of widgets is the place itself. Nothing: it can't be in
 * this flow.
 */
export function findComponentPlace(flow: Flow, component: Component, near?: QelNode): Component[] | undefined {
    if (!isWidget(component)) return flow.components;
    const { widgetPlace } = flow;
    if (!widgetPlace) return undefined;
    if (Array.isArray(near) && near !== flow.components && isSubclassOf(getClassInfo(component), getClassInfo(near))) return near as Component[];
    for (let node: QelNode | undefined = near; node && node !== flow; node = getParentNotObservable(node)) {
        const list = Array.isArray(node) ? undefined : placeIn(node as Component, component);
        if (list) return list;
    }
    return widgetPlace;
}

function placeIn(holder: Component, widget: Component): Component[] | undefined {
    const { childWidgets, findWidgetPlace } = getClassInfo(holder);
    if (findWidgetPlace) return findWidgetPlace(holder, widget);
    return childWidgets && (holder as unknown as Record<string, Component[]>)[childWidgets];
}
