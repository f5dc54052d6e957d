/*
 * Runs expressions that are encoded as number words on a value stack: one mask of a word gives its
 * kind, the other the index it refers to. Evaluation and assignment share the loop in run; for an
 * assignment it pushes a Place instead of the value of a variable, so that what remains at the end
 * can be written to. The operations come from one table, filled when the module loads. An
 * operation that fails leaves an ErrorValue on the stack, and run throws its error if that is what
 * remains.
 */
import { builtInFunctions } from '../../flow/common/expression/built-in-functions.ts';
import { convertToType, getElement, setElement } from '../../flow/common/expression/dynamic-values.ts';
import type { OperationContext } from '../../flow/common/expression/functions/define-functions.ts';
import {
    EXPR_EVAL_INSTRUCTION_ARRAY_ELEMENT,
    EXPR_EVAL_INSTRUCTION_TYPE_OPERATION,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_CONSTANT,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_GLOBAL_VAR,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_INPUT,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_OUTPUT,
    INSTRUCTION_OPERAND_MASK,
    INSTRUCTION_TYPE_MASK
} from '../../flow/common/expression/instructions.ts';
import {
    binaryOperators,
    CONDITIONAL_OPERATION_INDEX,
    logicalOperators,
    unaryOperators
} from '../../flow/common/expression/operators.ts';
import { basicFlowValueTypes } from '../../flow/common/types/flow-value-types.ts';

/** What the words of one component can reach: values by the indexes that the build gave them. */
export interface ExpressionFrame {
    readonly constants: readonly unknown[];
    /**
     * A Place writes straight into these arrays, so whoever holds the same array sees an
     * assignment at once.
     */
    readonly inputs: unknown[];
    readonly outputs: unknown[];
    readonly localVariables: unknown[];
    readonly globalVariables: unknown[];
    readonly context: OperationContext;
}

/** A failure travels through the operations like a value, until a condition drops it or it is the result. */
class ErrorValue {
    /**
     * The wrapper is what marks a failure: anything can be thrown, so the error alone couldn't be
     * told from an ordinary value.
     */
    constructor(readonly error: unknown) {}
}

interface Operation {
    /** Nothing when the words put the number of arguments on top of them. */
    operandCount?: number;
    apply(context: OperationContext, ...operands: unknown[]): unknown;
}

/**
 * Indexed by the operand bits of an operation word. Operators and functions share the numbering,
 * so an index must not occur twice, or the later entry replaces the earlier one.
 */
const operations: (Operation | undefined)[] = [];
for (const [operators, operandCount] of [[binaryOperators, 2], [logicalOperators, 2], [unaryOperators, 1]] as const)
    for (const { operationIndex, eval: apply } of Object.values(operators)) operations[operationIndex] = { operandCount, apply };
// A function whose arity isn't a plain number gets no count here; applyOperation then pops the
// count from the stack.
for (const { operationIndex, arity, eval: apply } of Object.values(builtInFunctions))
    operations[operationIndex] = { operandCount: typeof arity === 'number' ? arity : undefined, apply };

/** Where an assignment writes to: a slot of the frame, or an element or field of a value. */
export class Place {
    constructor(
        private readonly container: unknown,
        private readonly key: unknown
    ) {}

    /**
     * Reads at the time of the call, not when the place was made.
     */
    get value(): unknown {
        return getElement(this.container, this.key);
    }

    set value(value: unknown) {
        if (!setElement(this.container, this.key, value)) throw new Error(`There is no element ${String(this.key)} to assign to`);
    }
}

/** Runs the words from an offset on and answers the value. Throws what the expression fails with. */
export function evaluateWords(words: ArrayLike<number>, offset: number, frame: ExpressionFrame): unknown {
    return run(words, offset, frame, false).result;
}

/** Runs the words of an assignment target. The type index says what the place holds. */
function evaluateTargetWords(words: ArrayLike<number>, offset: number, frame: ExpressionFrame): { place: Place; typeIndex: number } {
    // The end word is followed by two words with the type index, the low 16 bits first: 5 and 1
    // give 5 | 65536 = 65541.
    const { result, end } = run(words, offset, frame, true);
    if (!(result instanceof Place)) throw new Error('The expression names no place to assign to');
    return { place: result, typeIndex: words[end + 1]! | (words[end + 2]! << 16) };
}

/** Stores a value in the place that the words name, converted to the type of that place. */
export function assignToWords(words: ArrayLike<number>, offset: number, frame: ExpressionFrame, value: unknown): void {
    const { place, typeIndex } = evaluateTargetWords(words, offset, frame);
    // The conversion comes before the setter runs, so a value that can't be converted leaves the
    // place as it was.
    place.value = convertToType(value, basicFlowValueTypes[typeIndex]);
}

/**
 * For 1 + 2 the stack goes from [1] to [1, 2] to [3], and the end word pops the 3. The loop has no
 * other bound than the end word or the end of the array.
 */
function run(words: ArrayLike<number>, offset: number, frame: ExpressionFrame, isTarget: boolean): { result: unknown; end: number } {
    const stack: unknown[] = [];
    for (let position = offset; ; position++) {
        const word = words[position];
        if (word === undefined) throw new Error('The expression has no end');
        const index = word & INSTRUCTION_OPERAND_MASK;
        switch (word & INSTRUCTION_TYPE_MASK) {
            case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_CONSTANT:
                stack.push(copyOf(frame.constants[index]));
                break;
            case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_INPUT:
                stack.push(isTarget ? new Place(frame.inputs, index) : frame.inputs[index]);
                break;
            case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR:
                stack.push(isTarget ? new Place(frame.localVariables, index) : frame.localVariables[index]);
                break;
            case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_GLOBAL_VAR:
                stack.push(isTarget ? new Place(frame.globalVariables, index) : frame.globalVariables[index]);
                break;
            case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_OUTPUT:
                stack.push(isTarget ? new Place(frame.outputs, index) : frame.outputs[index]);
                break;
            case EXPR_EVAL_INSTRUCTION_ARRAY_ELEMENT: {
                // The key was pushed after its container, so it comes off first. Both may be
                // places in a target: for corners[0].x the place of corners is read to get the
                // array, then the place of element 0 to get the structure, and the last place is
                // field x of that very structure.
                const key = read(stack.pop());
                stack.push(findElement(read(stack.pop()), key, isTarget));
                break;
            }
            case EXPR_EVAL_INSTRUCTION_TYPE_OPERATION:
                applyOperation(stack, index, frame.context);
                break;
            default: {
                // Kinds without a case end the run. A Place is returned unread, because the caller
                // wants to write to it; an empty stack gives undefined.
                const result = stack.pop();
                if (result instanceof ErrorValue) throw result.error;
                return { result, end: position };
            }
        }
    }
}

/** A JSON value may be stored in a variable and changed there; the constant must stay as it is. */
function copyOf(constant: unknown): unknown {
    return typeof constant === 'object' && constant !== null ? structuredClone(constant) : constant;
}

function read(entry: unknown): unknown {
    return entry instanceof Place ? entry.value : entry;
}

function findElement(container: unknown, key: unknown, isTarget: boolean): unknown {
    // The container is checked before the key: an element of null or undefined is undefined even
    // when the key has failed. In a target this leaves no Place, so the assignment is refused.
    if (container === null || container === undefined || container instanceof ErrorValue) return container ?? undefined;
    if (key instanceof ErrorValue) return key;
    if (key === null || key === undefined) return new ErrorValue(new Error('The index of an element is undefined'));
    return isTarget ? new Place(container, key) : getElement(container, key);
}

function applyOperation(stack: unknown[], index: number, context: OperationContext): void {
    if (index === CONDITIONAL_OPERATION_INDEX) {
        // Both branches have already run, and one that failed is just an ErrorValue that may be
        // dropped here. They are pushed on unread, so that a conditional can also choose between
        // two places.
        const alternate = stack.pop();
        const consequent = stack.pop();
        const test = read(stack.pop());
        stack.push(test instanceof ErrorValue ? test : test ? consequent : alternate);
        return;
    }
    const operation = operations[index];
    // Thrown outside the try, so no condition can drop it as it drops a failed operation.
    if (!operation) throw new Error(`Unknown operation ${index}`);
    const operandCount = operation.operandCount ?? (stack.pop() as number);
    try {
        if (operandCount === 2) {
            // Both come off before either is checked, so after a failure the ErrorValue stands in
            // their stead and the stack keeps its shape. The left one is checked first, and its
            // error wins when both have failed.
            const right = stack.pop();
            const left = stack.pop();
            stack.push(operation.apply(context, operand(left), operand(right)));
        } else if (operandCount === 1) stack.push(operation.apply(context, operand(stack.pop())));
        else stack.push(operation.apply(context, ...stack.splice(stack.length - operandCount).map(operand)));
    } catch (error) {
        stack.push(new ErrorValue(error));
    }
}

function operand(entry: unknown): unknown {
    // Places and failures are objects, so other kinds of values skip the checks. The throw lands
    // in the catch of applyOperation, which passes the same error on.
    if (typeof entry !== 'object') return entry;
    const value = read(entry);
    if (value instanceof ErrorValue) throw value.error;
    return value;
}
