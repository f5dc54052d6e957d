/*
 * Estimates what compiled expressions demand of a device: whether a function needs the math
 * library, and how deep the stack grows. The depth is found by walking the words once and
 * simulating pushes and pops with widths in place of values. It has to mirror the compiler's word
 * order, including the argument count in front of operations with a varying arity.
 */
import {
    EXPR_EVAL_INSTRUCTION_ARRAY_ELEMENT,
    EXPR_EVAL_INSTRUCTION_TYPE_END,
    EXPR_EVAL_INSTRUCTION_TYPE_OPERATION,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_CONSTANT,
    INSTRUCTION_OPERAND_MASK,
    INSTRUCTION_TYPE_MASK
} from './instructions.ts';
import { builtInFunctions } from './built-in-functions.ts';
import { TYPED_PLACE } from './functions/flow-functions.ts';
import { CONDITIONAL_OPERATION_INDEX, unaryOperators } from './operators.ts';

/* What an expression costs on a device, where memory and code are scarce. */

/** For these a program links functions of the C library, which take 11 kB. */
const FUNCTIONS_OF_MATH_LIBRARY = new Set(['pow', 'exp', 'log', 'log2', 'log10', 'sin', 'cos', 'tan', 'asin', 'acos', 'atan', 'atan2'].map(name => `Math.${name}`));
export const needsMathLibrary = (functionName: string): boolean => FUNCTIONS_OF_MATH_LIBRARY.has(functionName);

/**
 * Operators are absent from this map, which is how the arity lookup below tells them from
 * functions.
 */
const functionsByIndex = new Map(Object.values(builtInFunctions).map(each => [each.operationIndex, each]));
const unaryIndexes = new Set(Object.values(unaryOperators).map(({ operationIndex }) => operationIndex));
const TYPED_PLACE_INDEX = builtInFunctions[TYPED_PLACE]!.operationIndex;

/** An operand that waits: a place to assign to keeps its keys until the end. */
interface Operand {
    width: number;
    isPlace: boolean;
}
const VALUE: Operand = { width: 1, isPlace: false };

/** How many values the evaluation of an expression, or of a place to assign to, has on its stack at most. */
export function findExpressionDepth(words: ArrayLike<number>, getConstant: (index: number) => unknown): number {
    // Without an end word this gives -1, the loop does not run and the depth is 0.
    const end = Array.from(words).findIndex(word => (word & INSTRUCTION_TYPE_MASK) === EXPR_EVAL_INSTRUCTION_TYPE_END);
    // An end word with operand bits set marks a place to assign to; the bare one ends an ordinary
    // expression.
    const isTarget = words[end] !== EXPR_EVAL_INSTRUCTION_TYPE_END;
    const operands: Operand[] = [];
    let depth = 0;
    let greatest = 0;
    const pop = () => {
        const operand = operands.pop() ?? VALUE;
        depth -= operand.width;
        return operand;
    };
    const push = (operand: Operand) => {
        operands.push(operand);
        greatest = Math.max(greatest, (depth += operand.width));
    };
    for (let position = 0; position < end; position++) {
        const kind = words[position]! & INSTRUCTION_TYPE_MASK;
        const index = words[position]! & INSTRUCTION_OPERAND_MASK;
        if (kind === EXPR_EVAL_INSTRUCTION_ARRAY_ELEMENT) {
            pop();
            const container = pop();
            // As a value, `a.b[1]` shrinks to width 1 after each key, so its peak is 2. As a place
            // it grows to 2 and then 3, since the container and both keys stay.
            push(container.isPlace ? { width: container.width + 1, isPlace: true } : VALUE);
        } else if (kind !== EXPR_EVAL_INSTRUCTION_TYPE_OPERATION) push({ width: 1, isPlace: isTarget && kind !== EXPR_EVAL_INSTRUCTION_TYPE_PUSH_CONSTANT });
        else if (index === CONDITIONAL_OPERATION_INDEX) {
            const branches = [pop(), pop()];
            pop();
            // Either branch may be chosen, so the result is as wide as the wider one.
            push({ width: Math.max(...branches.map(({ width }) => width)), isPlace: branches.some(({ isPlace }) => isPlace) });
        } else if (index === TYPED_PLACE_INDEX) {
            pop();
            const place = pop();
            // In a target the type index stays beside the place and widens it by one.
            push(isTarget ? { ...place, width: place.width + 1 } : place);
        } else {
            const arity = functionsByIndex.get(index)?.arity ?? (unaryIndexes.has(index) ? 1 : 2);
            let count = arity as number;
            if (typeof arity !== 'number') {
                pop();
                // The count was itself a value on the stack, popped just above; its number is read
                // from the constant that the preceding word pushes.
                count = Number(getConstant(words[position - 1]! & INSTRUCTION_OPERAND_MASK));
            }
            while (count-- > 0) pop();
            push(VALUE);
        }
    }
    return greatest;
}
