import { ExpressionError } from './expression-error.ts';

/*
 * A compiled expression is a list of 16-bit words for a stack machine without jumps: operands first, then what is done with them.
 * The top three bits of a word say what it does, the others hold an index. Operands stand in the order in which they are written:
 * left before right, arguments from first to last, container before key. A function that takes a varying number of arguments finds
 * their count on top of them. A field is named by its number where the value is sure to be of a declared type, else by a text; a text
 * resource by its place among those of the project.
 */

export const EXPR_EVAL_INSTRUCTION_TYPE_PUSH_CONSTANT = 0x0000;
export const EXPR_EVAL_INSTRUCTION_TYPE_PUSH_INPUT = 0x2000;
export const EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR = 0x4000;
export const EXPR_EVAL_INSTRUCTION_TYPE_PUSH_GLOBAL_VAR = 0x6000;
export const EXPR_EVAL_INSTRUCTION_TYPE_PUSH_OUTPUT = 0x8000;
export const EXPR_EVAL_INSTRUCTION_ARRAY_ELEMENT = 0xa000;
export const EXPR_EVAL_INSTRUCTION_TYPE_OPERATION = 0xc000;
export const EXPR_EVAL_INSTRUCTION_TYPE_END = 0xe000;
/** Ends an assignment target, and for devices of LVGL projects what a flow gets as one of its properties; two words with the index of its value type follow, the low half first. */
export const EXPR_EVAL_INSTRUCTION_TYPE_END_WITH_DST_VALUE_TYPE = 0xf000;

export const INSTRUCTION_TYPE_MASK = 0xe000;
export const INSTRUCTION_OPERAND_MASK = 0x1fff;

/** What the compiler asks of the collector of a build, which numbers everything that goes into the image. */
export interface ExpressionAssets {
    /** One index for each pair of value and type. */
    getConstantIndex(value: unknown, valueType: string): number;
    /** The id by which a constant names a JSON document: the same for the same text. */
    getJSONDocumentId(text: string): number;
    /** -1 for a type that doesn't exist. */
    getTypeIndex(valueType: string): number;
    getComponentInputIndex(component: object, inputName: string): number;
    getComponentOutputIndex(component: object, outputName: string): number;
    /** The variable's position among the global variables of the image; -1 when it isn't there. */
    getGlobalVariableIndex(variable: object): number;
    /** The resource's place among the texts of the image; -1 when it isn't there. */
    getTextResourceIndex(id: string): number;
    /** For each colour of the project its place in the image, where the orders differ. */
    readonly colorIndexes?: readonly number[];
    /** Told of every operation that the build uses: operators and functions. */
    onOperationUsed?(name: string): void;
}

/** Words have room for indexes up to 8191; a greater one would turn into another instruction. */
function makeInstruction(kind: number, index: number, what: string): number {
    if (index < 0) throw new ExpressionError(`The ${what} is not part of the build`);
    if (index > INSTRUCTION_OPERAND_MASK)
        throw new ExpressionError(`Too many ${what}s: expressions can use ${INSTRUCTION_OPERAND_MASK + 1} at most`);
    return kind + index;
}

export const makePushConstantInstruction = (assets: ExpressionAssets, value: unknown, valueType: string) =>
    makeInstruction(EXPR_EVAL_INSTRUCTION_TYPE_PUSH_CONSTANT, assets.getConstantIndex(value, valueType), 'constant');
export const makePushInputInstruction = (index: number) => makeInstruction(EXPR_EVAL_INSTRUCTION_TYPE_PUSH_INPUT, index, 'input');
export const makePushOutputInstruction = (index: number) => makeInstruction(EXPR_EVAL_INSTRUCTION_TYPE_PUSH_OUTPUT, index, 'output');
export const makePushLocalVariableInstruction = (index: number) =>
    makeInstruction(EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR, index, 'local variable');
export const makePushGlobalVariableInstruction = (index: number) =>
    makeInstruction(EXPR_EVAL_INSTRUCTION_TYPE_PUSH_GLOBAL_VAR, index, 'global variable');
export const makeOperationInstruction = (index: number) => makeInstruction(EXPR_EVAL_INSTRUCTION_TYPE_OPERATION, index, 'operation');
export const makeArrayElementInstruction = () => EXPR_EVAL_INSTRUCTION_ARRAY_ELEMENT;
export const makeEndInstruction = () => EXPR_EVAL_INSTRUCTION_TYPE_END;

/** The number of the type of a place. */
export function findTargetTypeIndex(assets: ExpressionAssets, valueType: string): number {
    const typeIndex = assets.getTypeIndex(valueType);
    if (typeIndex < 0) throw new ExpressionError(`A value of type '${valueType}' can not be assigned`);
    return typeIndex;
}

export function makeEndInstructionWithType(assets: ExpressionAssets, valueType: string): number[] {
    const typeIndex = findTargetTypeIndex(assets, valueType);
    return [EXPR_EVAL_INSTRUCTION_TYPE_END_WITH_DST_VALUE_TYPE, typeIndex & 0xffff, typeIndex >>> 16];
}
