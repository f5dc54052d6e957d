/*
 * Renders compiled instruction words as readable text, one line for each word and in the same
 * order. Every word is split by two masks into its kind and its operand; the operand is then shown
 * as a number, as the name of an operation, or together with the constant it refers to.
 */
import { operationIndexes } from './built-in-functions.ts';
import { toText } from './dynamic-values.ts';
import {
    EXPR_EVAL_INSTRUCTION_ARRAY_ELEMENT,
    EXPR_EVAL_INSTRUCTION_TYPE_END,
    EXPR_EVAL_INSTRUCTION_TYPE_OPERATION,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_CONSTANT,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_GLOBAL_VAR,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_INPUT,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_OUTPUT,
    INSTRUCTION_OPERAND_MASK,
    INSTRUCTION_TYPE_MASK
} from './instructions.ts';

/**
 * The keys are the kind bits in their place within the word, so a masked word can be looked up
 * without shifting.
 */
const KINDS: Record<number, string> = {
    [EXPR_EVAL_INSTRUCTION_TYPE_PUSH_CONSTANT]: 'constant',
    [EXPR_EVAL_INSTRUCTION_TYPE_PUSH_INPUT]: 'input',
    [EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR]: 'local variable',
    [EXPR_EVAL_INSTRUCTION_TYPE_PUSH_GLOBAL_VAR]: 'global variable',
    [EXPR_EVAL_INSTRUCTION_TYPE_PUSH_OUTPUT]: 'output',
    [EXPR_EVAL_INSTRUCTION_ARRAY_ELEMENT]: 'element',
    [EXPR_EVAL_INSTRUCTION_TYPE_OPERATION]: 'operation',
    [EXPR_EVAL_INSTRUCTION_TYPE_END]: 'end'
};

/** One line for each word of an ordinary expression, such as "0xc002 operation mul". */
export function describeInstructions(words: readonly number[], constants: readonly { value: unknown; valueType: string }[]): string[] {
    // The table is turned round to go from number to name; if two names shared a number, the later
    // one would be shown.
    const operationNames = new Map(Object.entries(operationIndexes).map(([name, index]) => [index, name]));
    return words.map(word => {
        const kind = word & INSTRUCTION_TYPE_MASK;
        const index = word & INSTRUCTION_OPERAND_MASK;
        const constant = constants[index];
        const hasOperand = kind !== EXPR_EVAL_INSTRUCTION_ARRAY_ELEMENT && kind !== EXPR_EVAL_INSTRUCTION_TYPE_END;
        let operand = hasOperand ? ` ${index}` : '';
        if (kind === EXPR_EVAL_INSTRUCTION_TYPE_OPERATION) operand = ` ${operationNames.get(index) ?? index}`;
        // With an integer 5 as constant 3, the operand reads " 3: integer 5". An index beyond the
        // list leaves just the number.
        if (kind === EXPR_EVAL_INSTRUCTION_TYPE_PUSH_CONSTANT && constant) operand += `: ${constant.valueType} ${toText(constant.value)}`;
        return `0x${word.toString(16).padStart(4, '0')} ${KINDS[kind]}${operand}`;
    });
}
