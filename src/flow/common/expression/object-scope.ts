import { getParentNotObservable, type QelNode } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getFlow } from '../flow-of-object.ts';
import { type ExpressionScope, NumberedNames, type ProjectScope, type TypedName } from './expression-scope.ts';
import { getProjectScope } from './project-scope.ts';

/** What expressions need of a component: its connectors. Objects inside it hold expressions for it. */
export interface ExpressionComponent extends QelObject {
    readonly inputs: readonly TypedName[];
    readonly outputs: readonly TypedName[];
}

function findComponent(object: QelObject): ExpressionComponent | undefined {
    for (let node: QelNode | undefined = object; node; node = getParentNotObservable(node))
        if ('inputs' in node && 'outputs' in node) return node as ExpressionComponent;
    return undefined;
}

const NO_NAMES = new NumberedNames([]);

/** Asks the document only for what an expression needs, and once. */
class ObjectScope implements ExpressionScope {
    readonly component: ExpressionComponent | undefined;
    private foundProject?: ProjectScope;
    private foundInputs?: readonly TypedName[];
    private foundOutputs?: readonly TypedName[];
    private foundVariables?: NumberedNames;

    constructor(private readonly owner: QelObject) {
        this.component = findComponent(owner);
    }

    get project(): ProjectScope {
        return (this.foundProject ??= getProjectScope(getProject(this.owner)));
    }

    get inputs(): readonly TypedName[] {
        return (this.foundInputs ??= this.component?.inputs ?? []);
    }

    get outputs(): readonly TypedName[] {
        return (this.foundOutputs ??= this.component?.outputs ?? []);
    }

    get localVariables(): NumberedNames {
        return (this.foundVariables ??= getFlow(this.owner)?.variableNames ?? NO_NAMES);
    }
}

/** What an expression can name that stands in a property of the object: a component, something inside one, or a project. */
export function getExpressionScope(owner: QelObject): ExpressionScope {
    return new ObjectScope(owner);
}
