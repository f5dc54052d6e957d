/*
 * Compiles an expression tree into closures once, then runs them against an Evaluation, which
 * carries the scope, the variable values and the state of the running flow. makeEvaluator calls
 * itself for the parts of a node, so operators are chosen while compiling, whereas variables,
 * inputs, constants, enumerations and functions are looked up through the Evaluation at run time.
 * The closures keep no results between runs; what a call site does keep is the function it has
 * found. Most failures are therefore raised when the expression is evaluated.
 */
import { getElement, setField } from './dynamic-values.ts';
import { ExpressionEvalError } from './expression-error.ts';
import { type CallExpression, chainOf, type ExpressionNode, type MemberExpression, type Operation } from './expression-node.ts';
import { findByName, type ExpressionScope } from './expression-scope.ts';
import type { OperationContext } from './functions/define-functions.ts';
import { failMissingMember } from './node-checks.ts';
import { unaryOperators } from './operators.ts';
import { checkArity, failAt, findFunction, findOperator, FLOW_ITERATOR_INDEXES_VARIABLE } from './value-type-pass.ts';

/** The values of variables. */
export interface VariableValues {
    /**
     * Tells a variable that holds undefined from a name that doesn't exist. The readers below ask
     * it after get() has given undefined, so both methods must agree on which names there are.
     */
    has(name: string): boolean;
    get(name: string): unknown;
}

/** What evaluation asks of one running instance of a flow. */
export interface FlowValues {
    /**
     * Called with the component of the scope and a name that is among the scope's inputs.
     */
    getInputValue(component: object, inputName: string): unknown;
    /** Seconds since the start of the page's timeline. */
    readonly timelinePosition?: number;
}

/** One evaluation: where names are looked up. Without variables only constant expressions have a value. */
export class Evaluation implements OperationContext {
    /**
     * Without dataContext, plain names fail and just enumeration members and constants can be
     * read. Without flowState, reading an input fails, but the timeline position is simply 0.
     */
    constructor(
        readonly scope: ExpressionScope,
        readonly dataContext?: VariableValues,
        readonly flowState?: FlowValues
    ) {}

    /**
     * Empty when there are no variables or when no iterator has set the indexes, so callers need
     * no check for undefined.
     */
    get indexes(): readonly number[] {
        return (this.dataContext?.get(FLOW_ITERATOR_INDEXES_VARIABLE) as number[] | undefined) ?? [];
    }

    get timelinePosition(): number {
        return this.flowState?.timelinePosition ?? 0;
    }

    translate(textResourceId: string): string {
        return this.scope.project.translate(textResourceId);
    }

    getThemeColor(colorIndex: number): number {
        return this.scope.project.getThemeColor(colorIndex);
    }

    /**
     * Constants are kept under their full dotted name, the same key that makeNamedMemberReader
     * builds. An unknown name gives undefined and no error.
     */
    getSystemConstant(name: string): unknown {
        return this.scope.project.constants[name]?.value;
    }

    convertValue(value: unknown, valueType: string): unknown {
        return this.scope.project.convertValue(value, valueType);
    }
}

export type Evaluate = (evaluation: Evaluation) => unknown;

/**
 * Turns a tree into nested functions, which are many times faster than walking it. They depend on the tree alone: what its names
 * stand for is asked during the evaluation, so they serve every place that holds the same text.
 */
export function makeEvaluator(node: ExpressionNode): Evaluate {
    switch (node.type) {
        case 'Literal': {
            const { value } = node;
            return () => value;
        }
        case 'TextResource':
            return evaluation => evaluation.translate(node.value);
        case 'JSONLiteral':
            // Parsed again at each evaluation, so that whoever changes the resulting object
            // doesn't change what the next evaluation gets.
            return () => JSON.parse(node.value);
        case 'Identifier':
            return makeNameReader(node);
        case 'BinaryExpression':
        case 'LogicalExpression': {
            // For a + b + c the chain is [a + b, (a + b) + c]: `first` reads a, and the two steps
            // add b and then c. The loop keeps the stack flat however many parts are joined, which
            // recursion into the left side would not.
            const chain = chainOf(node);
            const first = makeEvaluator(chain[0]!.left);
            const steps = chain.map(makeStep);
            if (steps.length === 1) return evaluation => steps[0]!(evaluation, first(evaluation));
            return evaluation => {
                let value = first(evaluation);
                for (const step of steps) value = step(evaluation, value);
                return value;
            };
        }
        case 'UnaryExpression': {
            const operator = unaryOperators[node.operator];
            // Reported when the expression is evaluated, so that compiling a tree with such an
            // operator still succeeds.
            if (!operator) return () => failAt(node, `Unknown unary operator: ${node.operator}`);
            const [argument, apply] = [makeEvaluator(node.argument), operator.eval];
            return evaluation => apply(evaluation, argument(evaluation));
        }
        case 'ConditionalExpression': {
            const [test, consequent, alternate] = [makeEvaluator(node.test), makeEvaluator(node.consequent), makeEvaluator(node.alternate)];
            // Just the chosen branch runs, unlike && and ||, where the right side is evaluated in
            // either case.
            return evaluation => (test(evaluation) ? consequent(evaluation) : alternate(evaluation));
        }
        case 'CallExpression':
            return makeCall(node);
        case 'MemberExpression':
            return makeMemberReader(node);
        case 'ArrayExpression': {
            const elements = node.elements.map(makeEvaluator);
            return evaluation => elements.map(element => element(evaluation));
        }
        case 'ObjectExpression':
            return makeRecordMaker(node.properties);
        default:
            return () => failAt(node, `Unknown expression node "${(node as ExpressionNode).type}"`);
    }
}

/** What an operation makes of the value on its left. */
function makeStep(node: Operation): (evaluation: Evaluation, left: unknown) => unknown {
    const { eval: apply } = findOperator(node);
    const right = makeEvaluator(node.right);
    // The left value has been computed by the time the right side runs, so operands are evaluated
    // from left to right.
    if (node.type === 'BinaryExpression') return (evaluation, left) => apply(evaluation, left, right(evaluation));
    // For && a falsy left side settles the result, otherwise a truthy one does. The result is the
    // operand itself and no boolean: 0 && x gives 0, and "" || "b" gives "b".
    const isDecided = node.operator === '&&' ? (left: unknown) => !left : Boolean;
    return (evaluation, left) => {
        if (!isDecided(left)) return right(evaluation);
        // Both sides are evaluated, but what goes wrong in one that doesn't count is nobody's concern.
        try {
            right(evaluation);
        } catch {}
        return left;
    };
}

function makeNameReader(node: ExpressionNode & { type: 'Identifier' }): Evaluate {
    const { name } = node;
    return ({ scope, dataContext, flowState }) => {
        if (!dataContext) failAt(node, 'Not a constant');
        // Inputs come before variables, so an input hides a variable of the same name. They count
        // here only if the scope belongs to a component.
        if (scope.component && findByName(scope.inputs, name)) {
            if (!flowState) failAt(node, `cannot get input "${name}" value without flow state`);
            return flowState.getInputValue(scope.component, name);
        }
        const value = dataContext.get(name);
        // The second lookup is made only for undefined; a variable that exists without a value is
        // no error.
        if (value === undefined && !dataContext.has(name)) failAt(node, `Unknown identifier "${name}"`);
        return value;
    };
}

function makeCall(node: CallExpression): Evaluate {
    const callArguments = node.arguments.map(makeEvaluator);
    const [first, second] = callArguments;
    let apply: ReturnType<typeof findFunction>['builtInFunction'] | undefined;
    return evaluation => {
        // A function without `enabled` is looked up once and kept. One that has it is looked up at
        // each evaluation with the scope at hand, because the same closure may serve several
        // scopes.
        if (!apply || apply.enabled) {
            const { name, builtInFunction } = findFunction(evaluation.scope, node);
            checkArity(name, node);
            // Kept only after the lookup and the arity check have passed, so a wrong call fails
            // again the next time. Both come before any argument is evaluated.
            apply = builtInFunction;
        }
        // Calls with up to two arguments, the common sizes, go without building an array of values
        // for each evaluation.
        if (callArguments.length === 0) return apply.eval(evaluation);
        if (callArguments.length === 1) return apply.eval(evaluation, first!(evaluation));
        if (callArguments.length === 2) return apply.eval(evaluation, first!(evaluation), second!(evaluation));
        return apply.eval(evaluation, ...callArguments.map(argument => argument(evaluation)));
    };
}

function makeRecordMaker(properties: { key: ExpressionNode; value: ExpressionNode }[]): Evaluate {
    const fields = properties.map(({ key, value }) => ({ key, evaluate: makeEvaluator(value) }));
    return evaluation => {
        const record: Record<string, unknown> = {};
        // Fields are set in the order written, so in {a: 1, a: 2} the later one wins and a is 2.
        for (const { key, evaluate } of fields) {
            if (key.type !== 'Identifier') failAt(key, `invalid field node "${key.type}"`);
            setField(record, key.name, evaluate(evaluation));
        }
        return record;
    };
}

/** Enumeration members, constants and imported variables are written as members too; they come before fields. */
function makeMemberReader(node: MemberExpression): Evaluate {
    const { object, property, computed } = node;
    // Computed access counts as well: Color[Red] may name a member just as Color.Red does.
    const isNamed = object.type === 'Identifier' && property.type === 'Identifier';
    const readNamed = isNamed ? makeNamedMemberReader(object.name, property, computed) : undefined;
    const fullName = getDottedName(node);
    const firstName = fullName?.split('.', 1)[0];
    const readObject = makeEvaluator(object);
    // After a point the name itself is the key; in brackets the property is an expression that has
    // to be evaluated.
    const readKey = computed ? makeEvaluator(property) : () => (property as { name?: string }).name;
    return evaluation => {
        const named = readNamed?.(evaluation);
        // The reader gives an object around the value, so that a constant of 0, false or null
        // still counts as found.
        if (named) return named.value;
        const { dataContext } = evaluation;
        if (!dataContext) failAt(node, readNamed ? `Unknown constant '${fullName}'` : 'constant MemberExpression currently not supported');
        if (firstName !== undefined && isImport(evaluation, firstName)) {
            const value = dataContext.get(fullName!);
            // An imported variable is stored under its whole dotted name. If lib.motor.speed is no
            // variable, reading goes on below: the object lib.motor is tried the same way, and
            // speed is then taken as a field of its value.
            if (value !== undefined || dataContext.has(fullName!)) return value;
        }
        const container = readObject(evaluation);
        // A missing object makes the whole access undefined, so a.b.c needs no checks on the way.
        // The key isn't evaluated then.
        if (container === null || container === undefined) return undefined;
        const key = readKey(evaluation);
        if (key === null || key === undefined)
            throw new ExpressionEvalError(`${property.type === 'Identifier' ? property.name : property.type} is undefined`);
        return getElement(container, key);
    };
}

/** Whether the name is that of an imported project here, and not of something nearer. */
function isImport(evaluation: Evaluation, name: string): boolean {
    return evaluation.scope.project.findImport(name) !== undefined && !isVariable(evaluation, name);
}

/**
 * Inputs count even when there are no variable values.
 */
function isVariable({ scope, dataContext }: Evaluation, name: string): boolean {
    return findByName(scope.inputs, name) !== undefined || dataContext?.has(name) === true;
}

/** A variable may have the name of an enumeration: then its elements, and fields that are no members, are still its own. */
function makeNamedMemberReader(objectName: string, property: ExpressionNode & { type: 'Identifier' }, computed: boolean) {
    const constantName = `${objectName}.${property.name}`;
    return (evaluation: Evaluation): { value: unknown } | undefined => {
        const { project } = evaluation.scope;
        const namedEnum = project.findEnum(objectName);
        // Where no enumeration has the name, the pair may still be a constant; undefined sends the
        // caller on to variables and fields.
        if (!namedEnum) return project.constants[constantName];
        const member = namedEnum.membersMap.get(property.name);
        // Written with a point, the member wins even over a variable that has the enumeration's
        // name.
        if (member && !computed) return member;
        if (isVariable(evaluation, objectName)) return undefined;
        // With no variable to fall back on, a name that is no member is an error and doesn't
        // quietly become undefined.
        return member ?? failMissingMember(property, property.name, namedEnum.name);
    };
}

/** "lib.speed" for names joined by points; nothing for anything else. */
export function getDottedName(node: ExpressionNode): string | undefined {
    if (node.type === 'Identifier') return node.name;
    // One computed step spoils the whole name: lib.items[0].x gives undefined, because its object
    // does.
    if (node.type !== 'MemberExpression' || node.computed || node.property.type !== 'Identifier') return undefined;
    const objectName = getDottedName(node.object);
    return objectName === undefined ? undefined : `${objectName}.${node.property.name}`;
}
