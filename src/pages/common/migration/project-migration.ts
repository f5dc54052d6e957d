import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { ActionComponent } from '../components/action-component.ts';
import { NotFoundComponent } from '../actions/not-found-component.ts';
import type { Component } from '../components/component.ts';
import type { Flow } from '../flows/flow.ts';
import { Widget } from '../widgets/widget.ts';
import { convertVariableToFlows } from './convert-variable.ts';

/*
 * What a project holds follows when its version, its type or its support of flows is about to change in the settings. To be called
 * before the setting itself changes, and in the same undo step.
 */

declare module '../../../project/common/model/class-info.ts' {
    interface ClassInfo<T> {
        /** Brings an object into the form that the project's next version needs, where that differs. */
        convertToVersion?(object: T, version: 'v2' | 'v3'): void;
        /** Turns plain values into expressions, in a project for devices that is about to get flows. */
        convertToFlows?(object: T): void;
    }
}

const OLD_VERSIONS = ['v1', 'v2'];

export function migrateProjectVersion(project: Project, newVersion: string): void {
    const wasOld = OLD_VERSIONS.includes(project.settings.general.projectVersion);
    const isOld = OLD_VERSIONS.includes(newVersion);
    if (wasOld === isOld) return;
    getProjectStore(project).undoManager.inGroup(() => {
        for (const object of objectsOf(project)) getClassInfo(object).convertToVersion?.(object, isOld ? 'v2' : 'v3');
    });
}

/** What isn't given doesn't change. A change of the type alone changes no content. */
export function migrateProjectType(project: Project, _projectType: string | undefined, flowSupport: boolean | undefined): void {
    const hadFlowSupport = Boolean(project.settings.general.flowSupport);
    if (flowSupport === undefined || Boolean(flowSupport) === hadFlowSupport) return;
    getProjectStore(project).undoManager.inGroup(() => (flowSupport ? addFlowSupport(project) : removeFlowSupport(project)));
}

/** All at once, for what is done with them changes the project. */
const objectsOf = (project: Project): QelObject[] => [...visitObjects(project, true)];

function removeFlowSupport(project: Project): void {
    const store = getProjectStore(project);
    const { isLVGL } = project.projectTypeTraits;
    for (const action of project.actions ?? []) {
        if (action.implementationType === 'native') continue;
        emptyFlow(action);
        store.updateObject(action, { components: [], componentGroups: [], implementationType: 'native' });
    }
    for (const page of project.pages) {
        emptyFlow(page);
        store.deleteObjects(page.components.filter(isAction));
    }
    for (const widget of objectsOf(project)) {
        if (!(widget instanceof Widget)) continue;
        if (widget.timeline.length) store.updateObject<Widget>(widget, { timeline: [] });
        if (!isLVGL) continue;
        for (const handler of widget.eventHandlers) if (handler.handlerType === 'flow') store.updateObject(handler, { handlerType: 'action' });
    }
    const { variables } = project;
    makeVariablesNative(project);
    store.deleteObjects([...(variables?.structures ?? []), ...(isLVGL ? (variables?.enums ?? []) : [])]);
}

const isAction = (component: Component): boolean =>
    component instanceof ActionComponent && !(component instanceof NotFoundComponent && component.mayBeWidget);

function emptyFlow(flow: Flow): void {
    getProjectStore(flow).updateObject(flow, { connectionLines: [], localVariables: [], userProperties: [] });
}

function addFlowSupport(project: Project): void {
    const store = getProjectStore(project);
    for (const action of project.actions ?? []) store.updateObject(action, { implementationType: 'native' });
    makeVariablesNative(project);
    if (!project.projectTypeTraits.isFirmware) return;
    for (const object of objectsOf(project)) {
        convertVariableToFlows(object);
        getClassInfo(object).convertToFlows?.(object);
    }
}

function makeVariablesNative(project: Project): void {
    const store = getProjectStore(project);
    for (const variable of project.variables?.globalVariables ?? []) if (!variable.native) store.updateObject(variable, { native: true });
}
