/*
 * Defines the operators of the expression language as records that join a fixed number, a help
 * text, a typing rule and an evaluation. The typing rules work on type names alone and answer with
 * the text "undefined" for operands they refuse; the evaluations work on values and mostly convert
 * them with `toNumber`. Compact rows become lookup tables by sign, and binary expressions search
 * the arithmetic table before the logical one. The two sides are separate functions, so a change
 * to what an operator accepts usually concerns both.
 */
import { areLooselyEqual, toNumber, toText } from './dynamic-values.ts';

/** One operator of the language: the checker, the evaluator, the compiler, the flow engine and the help read this record. */
export interface Operator {
    /** The number of the operation in compiled expressions. */
    operationIndex: number;
    name: string;
    help: string;
    /**
     * Unary operators get their operand as `left`. None of the operators in these tables reads the
     * context.
     */
    eval(context: unknown, left: unknown, right?: unknown): unknown;
    /** The type of the result; "undefined" when the operator isn't meant for these types. */
    getValueType(left: string, right?: string): string;
}

const NUMERIC_TYPES = new Set(['integer', 'float', 'double']);
/**
 * The `!` only quiets the type checker: for an absent type the set answers false.
 */
export const isNumericType = (type: string | undefined) => NUMERIC_TYPES.has(type!);

/** The wider of two numeric types. */
export function widerType(left: string, right: string): string {
    // Both types must be numeric already, since any other name would end up as "integer". For
    // example, integer and float give "float", float and double give "double".
    if (left === 'double' || right === 'double') return 'double';
    return left === 'float' || right === 'float' ? 'float' : 'integer';
}

/**
 * A missing right type becomes an empty name, which is not numeric, so the result is "undefined"
 * instead of an error.
 */
const typeOfArithmetic = (left: string, right = '') => (isNumericType(left) && isNumericType(right) ? widerType(left, right) : 'undefined');
const typeOfSum = (left: string, right = '') => {
    const isText = left === 'string' || right === 'string';
    if (!isText) return typeOfArithmetic(left, right);
    // Text joins with text or numbers only: string and integer give "string", string and boolean
    // give "undefined".
    return (left === 'string' || isNumericType(left)) && (right === 'string' || isNumericType(right)) ? 'string' : 'undefined';
};
/**
 * A missing right type counts as the left one, which lets the unary `~` share this rule.
 */
const typeOfBits = (left: string, right?: string) => (left === 'integer' && (right ?? left) === 'integer' ? 'integer' : 'undefined');
const typeOfSign = (operand: string) => (isNumericType(operand) ? operand : 'undefined');
const typeOfNot = (operand: string) => (isNumericType(operand) ? 'boolean' : 'undefined');
const alwaysBoolean = () => 'boolean';

function add(left: unknown, right: unknown): unknown {
    if (typeof left === 'number' && typeof right === 'number') return left + right;
    // One text is enough to join: 1 and "a" give "1a". The check comes before the conversion
    // below, which would otherwise try to read the text as a number.
    if (typeof left === 'string' || typeof right === 'string') return toText(left) + toText(right);
    // JavaScript's own `+` would join two dates or arrays as text; here they go through `toNumber`
    // instead.
    return toNumber(left) + toNumber(right);
}

/** Texts by their code units, everything else as numbers. */
const compare = (test: (left: any, right: any) => boolean) => (_: unknown, left: unknown, right: unknown) =>
    typeof left === 'string' && typeof right === 'string' ? test(left, right) : test(toNumber(left), toNumber(right));

/**
 * The order of the entries must match the destructuring in `table`.
 */
type Row = [operationIndex: number, name: string, help: string, getValueType: Operator['getValueType'], evaluate: Operator['eval']];

function table(rows: Record<string, Row>): Record<string, Operator> {
    const operators = Object.entries(rows).map(([sign, [operationIndex, name, help, getValueType, evaluate]]) => [
        sign,
        { operationIndex, name, help, getValueType, eval: evaluate }
    ]);
    // Without a prototype, looking up a name such as "constructor" gives undefined and not an
    // inherited function. `findBinaryOperator` relies on that for its fallback.
    return Object.assign(Object.create(null), Object.fromEntries(operators));
}

/**
 * The bit operators follow JavaScript's 32-bit integers: `1 << 31` is -2147483648, and the shift
 * count wraps, so `1 << 32` is 1. The remainder takes the left sign: `-7 % 3` is -1.
 */
export const binaryOperators = table({
    '+': [0, 'add', 'The sum of two numbers, or two texts joined.', typeOfSum, (_, a, b) => add(a, b)],
    '-': [1, 'sub', 'The difference of two numbers.', typeOfArithmetic, (_, a, b) => toNumber(a) - toNumber(b)],
    '*': [2, 'mul', 'The product of two numbers.', typeOfArithmetic, (_, a, b) => toNumber(a) * toNumber(b)],
    '/': [3, 'div', 'The quotient of two numbers, with its fraction.', typeOfArithmetic, (_, a, b) => toNumber(a) / toNumber(b)],
    '%': [4, 'mod', 'What a division leaves, with the sign of the left number.', typeOfBits, (_, a, b) => toNumber(a) % toNumber(b)],
    '<<': [5, 'left_shift', 'The bits of a whole number moved to the left.', typeOfBits, (_, a, b) => toNumber(a) << toNumber(b)],
    '>>': [6, 'right_shift', 'The bits of a whole number moved to the right; the sign stays.', typeOfBits, (_, a, b) => toNumber(a) >> toNumber(b)],
    '&': [7, 'binary_and', 'The bits that are set in both numbers.', typeOfBits, (_, a, b) => toNumber(a) & toNumber(b)],
    '|': [8, 'binary_or', 'The bits that are set in either number.', typeOfBits, (_, a, b) => toNumber(a) | toNumber(b)],
    '^': [9, 'binary_xor', 'The bits that are set in exactly one of the numbers.', typeOfBits, (_, a, b) => toNumber(a) ^ toNumber(b)]
});

/**
 * Two texts are ordered by code units, so "10" comes before "9", while "10" and the number 9 are
 * compared as 10 and 9. `&&` and `||` receive both values and return one of them unchanged: 0 and
 * 5 give 0 for `&&` and 5 for `||`.
 */
export const logicalOperators = table({
    '==': [10, 'equal', 'Whether two values are equal.', alwaysBoolean, (_, a, b) => areLooselyEqual(a, b)],
    '!=': [11, 'not_equal', 'Whether two values differ.', alwaysBoolean, (_, a, b) => !areLooselyEqual(a, b)],
    '<': [12, 'less', 'Whether the left value comes before the right one.', alwaysBoolean, compare((a, b) => a < b)],
    '>': [13, 'greater', 'Whether the left value comes after the right one.', alwaysBoolean, compare((a, b) => a > b)],
    '<=': [14, 'less_or_equal', 'Whether the left value does not come after the right one.', alwaysBoolean, compare((a, b) => a <= b)],
    '>=': [15, 'greater_or_equal', 'Whether the left value does not come before the right one.', alwaysBoolean, compare((a, b) => a >= b)],
    '&&': [16, 'logical_and', 'The left value if it is false, else the right one, which may fail if it does not count.', alwaysBoolean, (_, a, b) => a && b],
    '||': [17, 'logical_or', 'The left value if it is true, else the right one, which may fail if it does not count.', alwaysBoolean, (_, a, b) => a || b]
});

/**
 * `+` and `-` are also in the binary table under other numbers, 0 and 1 against 18 and 19 here. A
 * caller must know how many operands there are before it picks a table.
 */
export const unaryOperators = table({
    '+': [18, 'unary_plus', 'The value as a number.', typeOfSign, (_, a) => toNumber(a)],
    '-': [19, 'unary_minus', 'The number with the other sign.', typeOfSign, (_, a) => -toNumber(a)],
    '~': [20, 'binary_one_complement', 'The whole number with every bit turned.', operand => typeOfBits(operand), (_, a) => ~toNumber(a)],
    '!': [21, 'not', 'True for a false value, false for any other.', typeOfNot, (_, a) => !a]
});

/** `test ? consequent : alternate` */
export const CONDITIONAL_OPERATOR = 'conditional';
/**
 * Kept outside the tables because `Operator` has room for two operands only. The number follows
 * the last unary one, 21, and must stay different from all of theirs.
 */
export const CONDITIONAL_OPERATION_INDEX = 22;

/** The operator of a node: arithmetic ones and comparisons both make binary expressions. */
export function findBinaryOperator(sign: string): Operator | undefined {
    // No sign stands in both tables, so the order of the search doesn't change the answer. An
    // unknown sign gives undefined.
    return binaryOperators[sign] ?? logicalOperators[sign];
}
