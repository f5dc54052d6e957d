/*
 * Finds, makes, extends, dissolves and merges component groups. A group holds the IDs of its
 * components, not the components themselves, so membership is a comparison of objID. Changes go
 * through the project store, and those made of several steps run in an undo group.
 */
import type { Component } from '../../../pages/common/components/component.ts';
import { ComponentGroup } from '../../../pages/common/flows/component-group.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/* What users do with the frames around components. Each operation is one undo step. */

export function findGroupForComponent(flow: Flow, { objID }: Component): ComponentGroup | undefined {
    // If several groups list the component, the first in the flow's order is returned.
    return flow.componentGroups.find(({ components }) => components.includes(objID));
}

export function groupSelectedComponents(flow: Flow, components: readonly Component[]): ComponentGroup {
    const store = getProjectStore(flow);
    return store.addObject(flow.componentGroups, newObject(store, ComponentGroup, { description: 'Group', components: idsOf(components) }));
}

export function addComponentsToGroup(group: ComponentGroup, components: readonly Component[]): void {
    // Hands over a new array, with the present members first, instead of changing the group's own
    // in place.
    getProjectStore(group).updateObject(group, { components: [...group.components, ...idsOf(components)] });
}

export function ungroupComponents(flow: Flow, components: readonly Component[]): void {
    getProjectStore(flow).undoManager.inGroup(() => {
        for (const component of components) flow.removeComponentFromGroups(component);
    });
}

/** The first group takes the others in. */
export function mergeGroups(groups: readonly ComponentGroup[]): void {
    const [first, ...others] = groups;
    // With fewer than two groups there is nothing to merge, and no undo group is opened.
    if (!first || !others.length) return;
    const store = getProjectStore(first);
    // A component in two groups is kept once: [a, b] and [b, c] give [a, b, c].
    const components = [...new Set(groups.flatMap(group => group.components))];
    // Blank descriptions are dropped, so "A", " " and "B" become "A, B" without a stray comma.
    const descriptions = groups.map(({ description }) => description.trim()).filter(Boolean);
    store.undoManager.inGroup(() => {
        store.updateObject(first, { components, description: descriptions.join(', ') });
        store.deleteObjects(others);
    });
}

const idsOf = (components: readonly Component[]) => components.map(({ objID }) => objID);
