import { type FlowObject, getFlow } from '../../../flow/common/flow-of-object.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import { getAncestorOfType, type QelNode } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Component } from './component.ts';

/** The component that the object is or lies in. */
export function getComponent(object: QelNode): Component | undefined {
    return getAncestorOfType(object, findClass('Component')!.classInfo) as Component | undefined;
}

/** What a component asks of the page or user action in which it stands: that its lines and groups follow it. */
export interface FlowAround extends FlowObject {
    /** The text that a clipboard holds of the objects: their components, the lines between them and their groups. */
    objectsToClipboardData(objects: readonly QelObject[]): string;
    /** Deletes every line that ends at the component or inside it. */
    deleteConnectionLines(component: Component): void;
    deleteConnectionLinesOfAll(components: readonly Component[]): void;
    deleteConnectionLinesToInput(component: Component, inputName: string): void;
    deleteConnectionLinesFromOutput(component: Component, outputName: string): void;
    rerouteConnectionLinesInput(component: Component, oldName: string, newName: string): void;
    rerouteConnectionLinesOutput(component: Component, oldName: string, newName: string): void;
    removeComponentFromGroups(component: Component): void;
}

export const getFlowAround = (object: QelNode): FlowAround | undefined => getFlow(object) as FlowAround | undefined;
