/*
 * Resolves the left side of an assignment, given as a tree whose types are already set, to the
 * place that is written to. evaluateTarget walks the tree: a name is looked up in the scope, while
 * a member expression first resolves its container, reads that container's current value and pairs
 * it with a key. A lookup that finds nothing gives a place of type 'null' instead of an error, and
 * that result carries through the members around it.
 */
import { getElement } from './dynamic-values.ts';
import { getDottedName, makeEvaluator, type Evaluation, type VariableValues } from './evaluator.ts';
import type { ExpressionNode, Identifier, MemberExpression } from './expression-node.ts';
import { findByName } from './expression-scope.ts';
import { failAt } from './value-type-pass.ts';

export type AssignableType = 'input' | 'output' | 'local-variable' | 'global-variable' | 'flow-value' | 'null';

/** The place that an assignment writes to. */
export class AssignableValue {
    constructor(
        readonly type: AssignableType,
        readonly valueType: string,
        /** The full name of a variable, the name of an output, or the key within a container. */
        readonly name?: string | number,
        /** The current value of an input, or the container that holds the key. */
        readonly object?: unknown
    ) {}

    get isInput(): boolean {
        return this.type === 'input';
    }

    get isOutput(): boolean {
        return this.type === 'output';
    }

    get isLocalVariable(): boolean {
        return this.type === 'local-variable';
    }

    get isGlobalVariable(): boolean {
        return this.type === 'global-variable';
    }

    get isFlowValue(): boolean {
        return this.type === 'flow-value';
    }

    /**
     * Variables are read by name at the time of this call, whereas an input answers the value
     * captured when the place was found. An output has no value to read, so it gives null, as does
     * the place of type 'null'.
     */
    getValue({ dataContext }: { dataContext: Pick<VariableValues, 'get'> }): unknown {
        if (this.isLocalVariable || this.isGlobalVariable) return dataContext.get(this.name as string);
        if (this.isInput) return this.object;
        return this.isFlowValue ? getElement(this.object, this.name) : null;
    }
}

export const nowhere = () => new AssignableValue('null', 'null');

/** Finds the place that a typed tree names; a literal answers its own value. */
export function evaluateTarget(evaluation: Evaluation, node: ExpressionNode): unknown {
    // A literal comes back as a bare value, so callers have to check for an AssignableValue before
    // they use the result as one.
    switch (node.type) {
        case 'Literal':
            return node.value;
        case 'Identifier':
            return findNamedTarget(evaluation, node);
        case 'ConditionalExpression':
            // The test is evaluated as an ordinary value, and only the branch it picks is searched
            // for a place.
            return evaluateTarget(evaluation, makeEvaluator(node.test)(evaluation) ? node.consequent : node.alternate);
        case 'MemberExpression':
            // An imported project is no container with a value: the whole dotted name is the name
            // of a global variable.
            if (node.object.valueType === 'importedProject') return findGlobalTarget(evaluation, node);
            return findElementTarget(evaluation, node);
        case 'ArrayExpression':
        case 'ObjectExpression':
            return nowhere();
        default:
            return failAt(node, `Unknown expression node "${node.type}"`);
    }
}

function findNamedTarget(evaluation: Evaluation, node: Identifier): AssignableValue {
    const { scope, flowState } = evaluation;
    const { name } = node;
    // The first match wins: an input hides an output of the same name, which hides a local
    // variable, which hides a global one.
    const input = findByName(scope.inputs, name);
    if (input) return new AssignableValue('input', input.type, undefined, flowState?.getInputValue(scope.component!, name));
    const output = findByName(scope.outputs, name);
    if (output) return new AssignableValue('output', output.type, name);
    const variable = scope.localVariables.find(name);
    if (variable) return new AssignableValue('local-variable', variable.type, name);
    return findGlobalTarget(evaluation, node);
}

function findGlobalTarget({ scope }: Evaluation, node: ExpressionNode): AssignableValue {
    const fullName = getDottedName(node)!;
    const variable = scope.project.findGlobalVariable(fullName);
    if (!variable) return nowhere();
    // The type found is also written back into the tree, so this lookup changes the node it is
    // given.
    node.valueType = variable.type;
    return new AssignableValue('global-variable', variable.type, fullName);
}

function findElementTarget(evaluation: Evaluation, { object, property, computed, valueType }: MemberExpression): AssignableValue {
    const container = evaluateTarget(evaluation, object);
    if (!(container instanceof AssignableValue) || container.type === 'null') return nowhere();
    const key = computed ? makeEvaluator(property)(evaluation) : (property as Identifier).name;
    if (key === null || key === undefined) return nowhere();
    // For `a.b[1]` with a holding {b: [5, 6]}, the inner call answers the key 'b' within a's
    // value; reading it gives [5, 6], which becomes the container for the key 1.
    const value = container.getValue({ dataContext: evaluation.dataContext! });
    return new AssignableValue('flow-value', valueType!, key as string | number, value);
}
