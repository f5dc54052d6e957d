import { getFlow as findFlow } from '../../../flow/common/flow-of-object.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import { getAncestorOfType, type QelNode } from '../../../project/common/model/object-tree.ts';
import type { Flow } from '../flows/flow.ts';
import type { Component } from './component.ts';

/** The component that the object is or lies in. */
export function getComponent(object: QelNode): Component | undefined {
    return getAncestorOfType(object, findClass('Component')!.classInfo) as Component | undefined;
}

/** The page or user action that the object is or lies in. */
export function getFlow(object: QelNode): Flow | undefined {
    return findFlow(object) as Flow | undefined;
}
