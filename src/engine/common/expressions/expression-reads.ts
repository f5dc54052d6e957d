/*
 * Walks the instruction words of an encoded expression without evaluating it and collects the
 * numbers of the variables and inputs that it pushes. The set of operations that depend on more
 * than their arguments is built once, when the module loads, from the table of built-in functions.
 * The walk looks up the operations it meets in that set.
 */
import { builtInFunctions } from '../../../flow/common/expression/built-in-functions.ts';
import {
    EXPR_EVAL_INSTRUCTION_TYPE_END,
    EXPR_EVAL_INSTRUCTION_TYPE_OPERATION,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_GLOBAL_VAR,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_INPUT,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR,
    INSTRUCTION_OPERAND_MASK,
    INSTRUCTION_TYPE_MASK
} from '../../../flow/common/expression/instructions.ts';

/** What the value of an expression depends on, by numbers. */
export interface ExpressionReads {
    globals: number[];
    locals: number[];
    inputs: number[];
    /** On the time, the selected language or the like as well. */
    isOpen: boolean;
}

/** Functions whose result follows from their arguments and the place where they stand. */
const CLOSED_FLOW_FUNCTIONS = ['array', 'record', 'makeValue', 'makeArrayValue', 'index', 'indexes', 'systemConstant', 'typedPlace'];
/**
 * Outside the Flow functions only Date.now counts as open. A Flow function that isn't listed above
 * counts as open too, so a new one has to be added there before its results are taken to be
 * closed.
 */
const openOperations = new Set(
    Object.entries(builtInFunctions)
        .filter(([name]) => name === 'Date.now' || (name.startsWith('Flow.') && !CLOSED_FLOW_FUNCTIONS.includes(name.slice('Flow.'.length))))
        .map(([, { operationIndex }]) => operationIndex)
);

/**
 * A variable that is pushed twice is listed twice, in the order of the words.
 */
export function findReads(words: ArrayLike<number>): ExpressionReads {
    const reads: ExpressionReads = { globals: [], locals: [], inputs: [], isOpen: false };
    for (let position = 0; ; position++) {
        // Reading past the last word counts as an end, so an empty list stops the loop as well.
        const word = words[position] ?? EXPR_EVAL_INSTRUCTION_TYPE_END;
        const index = word & INSTRUCTION_OPERAND_MASK;
        switch (word & INSTRUCTION_TYPE_MASK) {
            case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_GLOBAL_VAR:
                reads.globals.push(index);
                break;
            case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR:
                reads.locals.push(index);
                break;
            case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_INPUT:
                reads.inputs.push(index);
                break;
            case EXPR_EVAL_INSTRUCTION_TYPE_OPERATION:
                if (openOperations.has(index)) reads.isOpen = true;
                break;
            case EXPR_EVAL_INSTRUCTION_TYPE_END:
                return reads;
        }
    }
}
