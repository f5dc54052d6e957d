/*
 * Leads from a difference between two projects to the flow it lies in and to the components and
 * lines to mark there. findFlowChange takes one change, climbs from its place to the flow and
 * looks up both sides by objID. findChangedObjects then walks the whole tree of differences and
 * collects what lies inside that flow, separately for before and after. The flow passed to it has
 * to come from the compared projectAfter, because it is recognised by identity.
 */
import { getComponent } from '../../pages/common/components/component-around.ts';
import { Component } from '../../pages/common/components/component.ts';
import { ConnectionLine } from '../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../pages/common/flows/flow.ts';
import { getFlow } from '../../pages/common/flows/get-flow.ts';
import { getAncestorOfType, type QelNode } from '../../project/common/model/object-tree.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import type { Project } from '../../project/common/project/project.ts';
import {
    type ArrayChanges,
    ArrayElementUpdated,
    ArrayPropertyChange,
    ArrayPropertyValueUpdated,
    type ObjectChanges,
    ObjectPropertyChange,
    ObjectPropertyValueUpdated,
    type ProjectChange
} from '../common/change-records.ts';
import type { BeforeAndAfter } from './load-revisions.ts';

/** What the viewers mark. */
export type FlowObject = Component | ConnectionLine;

export interface ChangedObject {
    object: FlowObject;
    operation: 'added' | 'removed' | 'updated';
}

/** The flow in which a change lies, on both sides, and what to emphasise there. */
export interface FlowChange {
    flowBefore: Flow | undefined;
    flowAfter: Flow;
    /**
     * Either side can be undefined: an added component has no counterpart before, a removed one
     * none after.
     */
    selectedFlowObjectBefore: FlowObject | undefined;
    selectedFlowObjectAfter: FlowObject | undefined;
}

/** Nothing for a change that lies in no flow. */
export function findFlowChange(change: ProjectChange, { projectBefore, projectAfter }: BeforeAndAfter): FlowChange | undefined {
    const { place, before, after } = placesOf(change);
    const flow = place && getFlow(place);
    const flowAfter = flow && findIn(projectAfter, flow);
    // Without the flow in the later project there is nothing to show, so a change in a flow that
    // is gone gives no result. The reverse is allowed: a flow that is new has flowBefore
    // undefined.
    if (!flowAfter) return undefined;
    return {
        flowBefore: findIn(projectBefore, flow),
        flowAfter,
        selectedFlowObjectBefore: findIn(projectBefore, before && getFlowObject(before)),
        selectedFlowObjectAfter: findIn(projectAfter, after && getFlowObject(after))
    };
}

/**
 * The place decides which flow is meant, before and after what is emphasised. For an element of an
 * array the place is the array, since the element itself may be missing on one side.
 */
function placesOf(change: ProjectChange): { place?: QelNode; before?: QelObject | undefined; after?: QelObject | undefined } {
    if (change instanceof ObjectPropertyChange) return { place: change.objectAfter, before: change.objectBefore, after: change.objectAfter };
    // A page as a whole lies in no flow.
    if (change instanceof ArrayPropertyChange) return { place: change.arrayAfter, before: change.elementBefore, after: change.elementAfter };
    return {};
}

/** The component or line that the object is or lies in. */
const getFlowObject = (object: QelObject): FlowObject | undefined => getComponent(object) ?? getAncestorOfType(object, ConnectionLine.classInfo);

/** The projects may have been loaded again since the change was found. */
function findIn<T extends QelObject>(project: Project | undefined, object: T | undefined): T | undefined {
    return object && (project?._objectsMap.get(object.objID) as T | undefined);
}

interface ChangedObjects {
    changedBeforeObjects: ChangedObject[];
    changedAfterObjects: ChangedObject[];
}

/** What the viewers of a flow mark, by the differences of the projects. */
export function findChangedObjects(projectChanges: ObjectChanges, flow: Flow): ChangedObjects {
    const found: ChangedObjects = { changedBeforeObjects: [], changedAfterObjects: [] };
    const note = (before: unknown, after: unknown) => {
        // Present on both sides means updated; otherwise the side that has the object decides. An
        // added component, with undefined before, is noted once, as "added" among the objects
        // after.
        const isUpdated = before !== undefined && after !== undefined;
        if (isFlowObject(before)) found.changedBeforeObjects.push({ object: before, operation: isUpdated ? 'updated' : 'removed' });
        if (isFlowObject(after)) found.changedAfterObjects.push({ object: after, operation: isUpdated ? 'updated' : 'added' });
    };
    // Once inside the flow, everything deeper is inside too. The change that leads to the flow is
    // still visited with isInside false, so the flow itself isn't noted.
    const visit = ({ changes }: ObjectChanges | ArrayChanges, isInside: boolean) => {
        for (const change of changes) {
            if (isInside && change instanceof ArrayPropertyChange) note(change.elementBefore, change.elementAfter);
            else if (isInside) note((change as ObjectPropertyChange).valueBefore, (change as ObjectPropertyChange).valueAfter);
            if (change instanceof ArrayPropertyValueUpdated) visit(change.arrayChanges, isInside);
            // An updated object is noted above and then entered as well, so a component that
            // contains a changed one can be marked along with it.
            if (change instanceof ObjectPropertyValueUpdated || change instanceof ArrayElementUpdated)
                visit(change.objectChanges, isInside || change.objectChanges.objectAfter === flow);
        }
    };
    visit(projectChanges, false);
    return found;
}

const isFlowObject = (value: unknown): value is FlowObject => value instanceof Component || value instanceof ConnectionLine;
