/*
 * Builds the table by which an operation number in an expression leads to the function that
 * carries it out, along with what is known about its operands and result. The table is filled
 * while the module loads, and the order matters: operators and built-in functions come first, then
 * the list counts and the changed functions, which alter entries that are already there. A second
 * table holds faster forms of common operators, which join two evaluators into one and fall back
 * on the general functions when an operand is no number.
 */
import { builtInFunctions } from '../../../flow/common/expression/built-in-functions.ts';
import { areLooselyEqual, setField, toText } from '../../../flow/common/expression/dynamic-values.ts';
import type { OperationContext } from '../../../flow/common/expression/functions/define-functions.ts';
import { RECORD_CONSTRUCTOR } from '../../../flow/common/expression/functions/flow-functions.ts';
import { binaryOperators, logicalOperators, unaryOperators } from '../../../flow/common/expression/operators.ts';
import { FlowRecord, markAsJson } from '../values/containers.ts';

export interface Operation {
    /** Nothing when the words put the number of operands on top of them. */
    operandCount?: number;
    /** Its result is no container, so it keeps none of its operands either. */
    isPlain: boolean;
    /** How many operands, from the first on, are lists of whose elements it makes another list: it keeps those, not the lists. */
    listCount?: number;
    /**
     * The quick forms below pass undefined as the context, so the operators that they fall back on
     * have to do without one.
     */
    apply(context: OperationContext, ...operands: unknown[]): unknown;
}

/** By their numbers. */
export const operations: (Operation | undefined)[] = [];

// Operators whose name starts with "logical" don't count as plain, since && and || hand back one
// of their operands as it is, and that can be a container.
for (const [operators, operandCount] of [[binaryOperators, 2], [logicalOperators, 2], [unaryOperators, 1]] as const)
    for (const { operationIndex, name, eval: apply } of Object.values(operators))
        operations[operationIndex] = { operandCount, isPlain: !name.startsWith('logical'), apply };

/**
 * The type has to follow the bracket directly: a signature that ends in "): string" matches, one
 * that ends in "): array:string" doesn't and so isn't plain.
 */
const PLAIN_RESULTS = /\): (integer|float|double|boolean|string|date|blob)$/;
// An arity that is no number leaves the operand count undefined, and the count is then expected
// among the operands.
for (const { operationIndex, arity, signature, eval: apply } of Object.values(builtInFunctions))
    operations[operationIndex] = {
        operandCount: typeof arity === 'number' ? arity : undefined,
        isPlain: PLAIN_RESULTS.test(signature),
        apply
    };

/**
 * Array.append has 1 because only its first operand is such a list, while the appended value is
 * kept itself. Array.concat has 2 because it takes both of its operands apart.
 */
const LIST_MAKERS = { 'Array.slice': 1, 'Array.append': 1, 'Array.insert': 1, 'Array.remove': 1, 'Array.concat': 2, 'Array.reverse': 1 };
for (const [name, listCount] of Object.entries(LIST_MAKERS)) operations[builtInFunctions[name]!.operationIndex]!.listCount = listCount;

/** What differs from the editor, where records and JSON values are the same. */
function change(name: string, change: (apply: Operation['apply']) => Operation['apply']): void {
    // The entry stays the same object, so its operand count and plainness remain and only the
    // function is exchanged. A name that the table of built-in functions lacks makes the loading
    // of the module fail here.
    const operation = operations[builtInFunctions[name]!.operationIndex]!;
    operation.apply = change(operation.apply);
}

// The former function is dropped, not wrapped. Operands alternate between names and values: 'a',
// 1, 'b', 2 sets field a to 1 and field b to 2.
change(RECORD_CONSTRUCTOR, () => (_context, ...namesAndValues) => {
    const record = new FlowRecord() as Record<string, unknown>;
    for (let i = 0; i < namesAndValues.length; i += 2) setField(record, toText(namesAndValues[i]), namesAndValues[i + 1]);
    return record;
});
for (const name of ['JSON.parse', 'JSON.get'])
    change(name, apply => (context, ...operands) => markAsJson(apply(context, ...operands)));

type Evaluate<Frame> = (frame: Frame) => unknown;
/**
 * Joining evaluates nothing yet: the operands are worked out anew each time the resulting function
 * is called with a frame.
 */
type Joint = <Frame>(left: Evaluate<Frame>, right: Evaluate<Frame>) => Evaluate<Frame>;

const applyOf = (sign: string) => (binaryOperators[sign] ?? logicalOperators[sign])!.eval;
/**
 * The names on the left and the signs on the right have to stay in the same order, since they are
 * matched by position alone.
 */
const [add, subtract, multiply, divide, less, greater, atMost, atLeast] = ['+', '-', '*', '/', '<', '>', '<=', '>='].map(applyOf);

/**
 * The operators that flows use all the time, by their numbers, with a short way for two numbers. They are written out because each
 * needs code of its own to be fast.
 */
export const quickOperations: Record<number, Joint | undefined> = {
    // Both sides are evaluated once, left before right, and the results are kept in a and b, so
    // that the fallback doesn't evaluate them again. With 2 and 3 the sum is made here; with 2 and
    // a text the general function decides.
    [binaryOperators['+']!.operationIndex]: (left, right) => frame => {
        const a = left(frame);
        const b = right(frame);
        return typeof a === 'number' && typeof b === 'number' ? a + b : add!(undefined, a, b);
    },
    [binaryOperators['-']!.operationIndex]: (left, right) => frame => {
        const a = left(frame);
        const b = right(frame);
        return typeof a === 'number' && typeof b === 'number' ? a - b : subtract!(undefined, a, b);
    },
    [binaryOperators['*']!.operationIndex]: (left, right) => frame => {
        const a = left(frame);
        const b = right(frame);
        return typeof a === 'number' && typeof b === 'number' ? a * b : multiply!(undefined, a, b);
    },
    [binaryOperators['/']!.operationIndex]: (left, right) => frame => {
        const a = left(frame);
        const b = right(frame);
        return typeof a === 'number' && typeof b === 'number' ? a / b : divide!(undefined, a, b);
    },
    [logicalOperators['<']!.operationIndex]: (left, right) => frame => {
        const a = left(frame);
        const b = right(frame);
        return typeof a === 'number' && typeof b === 'number' ? a < b : less!(undefined, a, b);
    },
    [logicalOperators['>']!.operationIndex]: (left, right) => frame => {
        const a = left(frame);
        const b = right(frame);
        return typeof a === 'number' && typeof b === 'number' ? a > b : greater!(undefined, a, b);
    },
    [logicalOperators['<=']!.operationIndex]: (left, right) => frame => {
        const a = left(frame);
        const b = right(frame);
        return typeof a === 'number' && typeof b === 'number' ? a <= b : atMost!(undefined, a, b);
    },
    [logicalOperators['>=']!.operationIndex]: (left, right) => frame => {
        const a = left(frame);
        const b = right(frame);
        return typeof a === 'number' && typeof b === 'number' ? a >= b : atLeast!(undefined, a, b);
    },
    [logicalOperators['==']!.operationIndex]: (left, right) => frame => areLooselyEqual(left(frame), right(frame)),
    [logicalOperators['!=']!.operationIndex]: (left, right) => frame => !areLooselyEqual(left(frame), right(frame)),
    // The right side is evaluated only when the left one is truthy, and the result is an operand,
    // not a boolean: 0 && x gives 0 without touching x.
    [logicalOperators['&&']!.operationIndex]: (left, right) => frame => left(frame) && right(frame),
    // Here the right side is evaluated only when the left one is falsy: 0 || 5 gives 5.
    [logicalOperators['||']!.operationIndex]: (left, right) => frame => left(frame) || right(frame)
};
