import { getClassInfo, getParentNotObservable, type QelNode } from '../../project/common/model/object-tree.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import type { NumberedNames, TypedName } from './expression/expression-scope.ts';

/** What variables and expressions need of a page or an action. */
export interface FlowObject extends QelObject {
    /** User properties, then local variables. */
    readonly userPropertiesAndLocalVariables: readonly (TypedName & QelObject)[];
    /** The same, by their names. */
    readonly variableNames: NumberedNames;
}

/** The page or action that the object is or lies in; nothing outside flows. */
export function getFlow(object: QelNode): FlowObject | undefined {
    for (let node: QelNode | undefined = object; node; node = getParentNotObservable(node))
        if (!Array.isArray(node) && getClassInfo(node).isFlow) return node as FlowObject;
    return undefined;
}
