import { groupBy } from '../../../base/common/group-by.ts';
import { objectsOf, recordToClipboardData } from '../../../project/common/clipboard/clipboard-data.ts';
import { findPastePlaceInside } from '../../../project/common/clipboard/paste-place.ts';
import { notify } from '../../../project/common/dialogs/project-dialogs.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { type ClassInfo, type JsonObject, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { isSubclassOf, registerClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfo, getParentNotObservable, type QelNode, setParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { Component } from '../components/component.ts';
import { ComponentGroup } from './component-group.ts';
import { findComponentPlace, isWidget } from './component-place.ts';
import { ConnectionLine } from './connection-line.ts';
import type { Flow } from './flow.ts';
import { getFlow } from './get-flow.ts';
import { uncoverOthers } from './uncover.ts';

/** A piece of a flow on its way through a copy: components, the lines between them, and their groups. */
export class FlowFragment extends QelObject {
    declare components: Component[];
    declare connectionLines: ConnectionLine[];
    declare componentGroups: ComponentGroup[];

    /**
     * The components that a selection in a flow stands for, each of them once, however often the selection holds it. They keep the
     * order of the flow, which says what covers what.
     */
    static componentsOf(flow: Flow, objects: readonly QelObject[]): Component[] {
        const groups = objects.filter(object => object instanceof ComponentGroup);
        const selected = new Set<QelObject>(groups.flatMap(({ componentObjects }) => componentObjects));
        for (const object of objects) if (object instanceof Component) selected.add(object);
        const inOrder = selected.size > 1 ? [...visitObjects(flow.components)].filter(object => selected.has(object)) : [...selected];
        return (inOrder as Component[]).filter(component => !isInsideAny(component, selected));
    }

    /** Copies what is selected in a flow, under the same ids. */
    static of(flow: Flow, objects: readonly QelObject[]): FlowFragment {
        const fragment = createObject(getProjectStore(flow), FlowFragment.toJS(flow, objects), FlowFragment, undefined, false);
        // It never stands there, but paths and the search for the flow around it lead through the flow.
        setParent(fragment, flow);
        return fragment;
    }

    /** The same as plain data, for those who only pass it on: to make thousands of objects takes its time. */
    static toJS(flow: Flow, objects: readonly QelObject[]): JsonObject {
        const groups = objects.filter(object => object instanceof ComponentGroup);
        const components = FlowFragment.componentsOf(flow, objects);
        return {
            components: components.map(objectToJS),
            connectionLines: linesBetween(components, flow.connectionLines).map(objectToJS),
            componentGroups: groups.map(group => ({ ...objectToJS(group), components: group.componentObjects.map(({ objID }) => objID) }))
        };
    }

    /** What was copied, if it is of a flow. */
    static from(store: ProjectStore, copied: readonly QelObject[]): FlowFragment | undefined {
        if (copied[0] instanceof FlowFragment) return copied[0];
        const isOfFlow = copied.length > 0 && copied.every(object => object instanceof Component);
        return isOfFlow ? createObject(store, { components: copied.map(objectToJS) }, FlowFragment, undefined, false) : undefined;
    }

    /** Adds copies of the fragment's contents to the flow, in one undo step, and answers the components. What has lines stands in the flow itself. */
    static paste(store: ProjectStore, flow: Flow, fragment: FlowFragment, target: QelNode | undefined, sibling?: QelNode): Component[] {
        const isWidgets = !fragment.connectionLines.length && fragment.components.every(isWidget);
        return FlowFragment.add(store, flow, fragment, () => (isWidgets ? target : undefined), sibling);
    }

    /**
     * Does the same, and puts each copy near what is answered for its place among the components; a single one behind its sibling. Plain data
     * has the ids of the originals, so its copies get others.
     */
    static add(store: ProjectStore, flow: Flow, fragment: FlowFragment | JsonObject, nearOf: (index: number) => QelNode | undefined, sibling?: QelNode): Component[] {
        const isPlain = !(fragment instanceof FlowFragment);
        const copy = createObject(store, isPlain ? fragment : objectToJS(fragment), FlowFragment, undefined, isPlain);
        const places = new Map(copy.components.map((component, index) => [component, findComponentPlace(flow, component, nearOf(index))]));
        const components = copy.components.filter(component => places.get(component));
        if (copy.components.length && !components.length) notify('Nothing was pasted: a user action has no widgets.');
        const lines = linesBetween(components, copy.connectionLines);
        const ids = new Set(components.map(({ objID }) => objID));
        for (const group of copy.componentGroups) group.components = group.components.filter(id => ids.has(id));
        const groups = copy.componentGroups.filter(group => group.components.length);
        return store.undoManager.inGroup(() => {
            store.addObjects(flow.connectionLines, lines);
            const [first, second] = components;
            if (!first || second || !putAlone(store, first, places.get(first)!, nearOf(0), sibling))
                for (const [place, together] of groupBy(components, component => places.get(component)!)) store.addObjects(place, together);
            store.addObjects(flow.componentGroups, groups);
            return components;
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
        isEnvelope: true,
        isPastedInto: target => isSubclassOf(getClassInfo(target), Component.classInfo) || (!Array.isArray(target) && getClassInfo(target).isFlow === true),
        pasteItemHook: (target, { serializedData, pastePlace }) => {
            const store = getProjectStore(target);
            const near = pastePlace === getParentNotObservable(target) ? pastePlace : target;
            return store.undoManager.inGroup(() => {
                const pasted = FlowFragment.paste(store, getFlow(target)!, FlowFragment.from(store, objectsOf(serializedData))!, near, target);
                uncoverOthers(pasted);
                return pasted;
            });
        }
    });
}
registerClass('FlowFragment', FlowFragment);

export function flowObjectsToClipboardData(flow: Flow, objects: readonly QelObject[]): string {
    return recordToClipboardData(flow, 'FlowFragment', FlowFragment.toJS(flow, objects));
}

function linesBetween(components: readonly Component[], lines: readonly ConnectionLine[]): ConnectionLine[] {
    const inside = new Set(lines.length ? components.flatMap(({ idsInside }) => idsInside) : []);
    return lines.filter(({ source, target }) => inside.has(source) && inside.has(target));
}

/** A single widget becomes what a list repeats, if that has nothing to repeat, or it comes behind its sibling. */
function putAlone(store: ProjectStore, component: Component, place: Component[], near: QelNode | undefined, sibling: QelNode | undefined): boolean {
    const free = near && findPastePlaceInside(near, getClassInfo(component), true);
    const isItem = free !== undefined && !Array.isArray(free) && !(free instanceof QelObject);
    const isBehind = sibling !== undefined && getParentNotObservable(sibling) === place;
    if (isItem) store.updateObject(near as QelObject, { [free.name]: component });
    else if (isBehind) store.insertObjectAfter(sibling as QelObject, component);
    return isItem || isBehind;
}

function isInsideAny(component: Component, others: ReadonlySet<QelObject>): boolean {
    for (let node = getParentNotObservable(component); node; node = getParentNotObservable(node))
        if (!Array.isArray(node) && others.has(node)) return true;
    return false;
}
