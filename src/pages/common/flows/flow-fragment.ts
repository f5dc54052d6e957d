import { objectToClipboardData } from '../../../project/common/clipboard/clipboard-data.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfo, getParentNotObservable, getProjectStore, type QelNode, setParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { getFlow } from '../components/component-around.ts';
import { Component } from '../components/component.ts';
import { Widget } from '../widgets/widget.ts';
import { ComponentGroup } from './component-group.ts';
import { ConnectionLine } from './connection-line.ts';
import type { Flow } from './flow.ts';

/** A piece of a flow on its way through a copy: components, the lines between them, and their groups. */
export class FlowFragment extends QelObject {
    declare components: Component[];
    declare connectionLines: ConnectionLine[];
    declare componentGroups: ComponentGroup[];

    /** Copies what is selected in a flow, under the same ids. Each component comes once, however often the selection holds it. */
    static of(flow: Flow, objects: readonly QelObject[]): FlowFragment {
        const groups = objects.filter(object => object instanceof ComponentGroup);
        const selected = new Set<Component>(groups.flatMap(({ componentObjects }) => componentObjects));
        for (const object of objects) if (object instanceof Component) selected.add(object);

        const components = [...selected].filter(component => !isInsideAny(component, selected));
        const inside = new Set(components.flatMap(component => component.idsInside));
        const json = {
            components: components.map(objectToJS),
            connectionLines: flow.connectionLines.filter(({ source, target }) => inside.has(source) && inside.has(target)).map(objectToJS),
            componentGroups: groups.map(group => ({ ...objectToJS(group), components: group.componentObjects.map(({ objID }) => objID) }))
        };
        const fragment = createObject(getProjectStore(flow), json, FlowFragment, undefined, false);
        // It never stands there, but paths and the search for the flow around it lead through the flow.
        setParent(fragment, flow);
        return fragment;
    }

    /** Adds copies of the fragment's contents to the flow, in one undo step, and answers the components. */
    static paste(store: ProjectStore, flow: Flow, fragment: FlowFragment, target: QelNode | undefined): Component[] {
        const copy = createObject(store, objectToJS(fragment), FlowFragment, undefined, false);
        const { components, connectionLines, componentGroups } = copy;
        const isWidgets = !connectionLines.length && components.every(component => component instanceof Widget);
        const list = (isWidgets && target && widgetListAround(target)) || flow.components;
        return store.undoManager.inGroup(() => {
            store.addObjects(flow.connectionLines, [...connectionLines]);
            const added = [...components].map(component => store.addObject(list, component));
            store.addObjects(flow.componentGroups, [...componentGroups]);
            return added;
        });
    }

    static override classInfo: ClassInfo<FlowFragment> = makeClassInfo({
        properties: [
            { name: 'components', type: PropertyType.Array, typeClass: Component },
            { name: 'connectionLines', type: PropertyType.Array, typeClass: ConnectionLine },
            { name: 'componentGroups', type: PropertyType.Array, typeClass: ComponentGroup }
        ],
        beforeLoadHook: (_fragment, json) => {
            if (json.widgets) json.components = takeKey(json, 'widgets');
        },
        pasteItemHook: (target, { serializedData, pastePlace }) => {
            const flow = getFlow(pastePlace as QelNode)!;
            return FlowFragment.paste(getProjectStore(flow), flow, serializedData.object as FlowFragment, target);
        }
    });
}
registerClass('FlowFragment', FlowFragment);

export function flowObjectsToClipboardData(flow: Flow, objects: readonly QelObject[]): string {
    return objectToClipboardData(getProjectStore(flow), FlowFragment.of(flow, objects));
}

function isInsideAny(component: Component, others: ReadonlySet<QelObject>): boolean {
    for (let node = getParentNotObservable(component); node; node = getParentNotObservable(node))
        if (!Array.isArray(node) && others.has(node)) return true;
    return false;
}

/** The list of the nearest widget, the target itself included, into which others can be put. */
function widgetListAround(target: QelNode): Component[] | undefined {
    for (let node: QelNode | undefined = target; node; node = getParentNotObservable(node)) {
        const { childWidgets } = getClassInfo(node);
        if (!Array.isArray(node) && childWidgets) return (node as unknown as Record<string, Component[]>)[childWidgets];
    }
    return undefined;
}
