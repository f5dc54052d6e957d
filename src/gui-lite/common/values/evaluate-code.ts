/*
 * Calculates code by turning its tree into nested functions, which are kept and called with the
 * values of the moment. Variables come through `read` and formatted texts through `formatText`, so
 * the functions hold nothing of a single run and can serve several. Numbers are brought back to
 * their type after a calculation, which makes overflow and rounding come out as on the device.
 */
import { type Code, isFraction, type LiteType, type LiteValue, type LiteVariable, widerType } from './code.ts';

/** Where a calculation finds its values. */
export interface Values {
    /**
     * Must give a value that already fits the variable's type, since it is used without a
     * conversion.
     */
    read(variable: LiteVariable): LiteValue;
    /** The format as the device's library knows it. */
    formatText(format: string, values: readonly { type: LiteType; value: LiteValue }[]): string;
}

type Evaluate = (values: Values) => LiteValue;

/**
 * Relies on code staying as it was made: a tree changed later would still be calculated by its old
 * function.
 */
const known = new WeakMap<Code, Evaluate>();

/** Calculates as the compiled program does: with whole numbers of 32 bits, and with a float's few digits. */
export function evaluateCode(code: Code, values: Values): LiteValue {
    let evaluate = known.get(code);
    if (!evaluate) known.set(code, (evaluate = toFunction(code)));
    return evaluate(values);
}

/** Everything but 0, also what is no number. */
export const isTrue = (value: LiteValue): boolean => value !== 0 && value !== false && value !== '';

/** The value as a place of the type holds it. */
export function convertValue(value: LiteValue, type: LiteType): LiteValue {
    if (type === 'string') return value;
    if (type === 'boolean') return isTrue(value);
    if (type === 'double') return Number(value);
    // Cuts towards 0 and wraps at 32 bits: -2.7 gives -2, 2147483648 gives -2147483648, and NaN
    // gives 0.
    return type === 'float' ? Math.fround(Number(value)) : Number(value) | 0;
}

function toFunction(code: Code): Evaluate {
    switch (code.kind) {
        case 'literal':
        case 'member': {
            const value = convertValue(code.value, code.type);
            return () => value;
        }
        case 'variable': {
            const { variable } = code;
            return values => values.read(variable);
        }
        case 'unary':
            return unary(code.operator, code.type, toFunction(code.operand));
        case 'binary':
            // The type of the code itself won't do: a comparison is a boolean, but its sides meet
            // in the wider of their own types.
            return binary(code.operator, widerType(code.left.type, code.right.type), toFunction(code.left), toFunction(code.right));
        case 'compare-texts': {
            const [left, right, test] = [toFunction(code.left), toFunction(code.right), COMPARISONS[code.operator]!];
            return values => test(compareTexts(left(values) as string, right(values) as string), 0);
        }
        case 'conditional': {
            const [test, yes, no] = [code.test, code.yes, code.no].map(toFunction) as [Evaluate, Evaluate, Evaluate];
            // Only the chosen branch is calculated.
            return values => convertValue((isTrue(test(values)) ? yes : no)(values), code.type);
        }
        case 'format': {
            const parts = code.values.map(part => ({ type: part.type, evaluate: toFunction(part) }));
            // The type goes along, because the value alone doesn't tell an integer 2 from a float
            // 2.
            return values => values.formatText(code.format, parts.map(({ type, evaluate }) => ({ type, value: evaluate(values) })));
        }
        case 'convert': {
            const operand = toFunction(code.operand);
            return values => convertValue(operand(values), code.type);
        }
    }
}

function unary(operator: string, type: LiteType, operand: Evaluate): Evaluate {
    switch (operator) {
        case '!':
            return values => !isTrue(operand(values));
        case '~':
            return values => ~Number(operand(values));
        case '-':
            // Negating can overflow: -2147483648 becomes 2147483648 and wraps back to -2147483648.
            return values => convertValue(-Number(operand(values)), type);
        default:
            return values => Number(operand(values));
    }
}

/**
 * Serves numbers, and also texts, for which the result of compareTexts is compared with 0.
 */
const COMPARISONS: Readonly<Record<string, (a: number, b: number) => boolean>> = {
    '==': (a, b) => a === b,
    '!=': (a, b) => a !== b,
    '<': (a, b) => a < b,
    '>': (a, b) => a > b,
    '<=': (a, b) => a <= b,
    '>=': (a, b) => a >= b
};

/**
 * For fractions, where a division by 0 gives Infinity or NaN. There is no "%", as compileBinary
 * refuses it for them.
 */
const CALCULATIONS: Readonly<Record<string, (a: number, b: number) => number>> = {
    '+': (a, b) => a + b,
    '-': (a, b) => a - b,
    '*': (a, b) => a * b,
    '/': (a, b) => a / b,
    '<<': (a, b) => a << b,
    '>>': (a, b) => a >> b,
    '&': (a, b) => a & b,
    '|': (a, b) => a | b,
    '^': (a, b) => a ^ b
};

/** Where a product would lose its last digits, and a division by 0 gives 0. */
const WHOLE_CALCULATIONS: typeof CALCULATIONS = { ...CALCULATIONS, '*': Math.imul, '/': (a, b) => (b ? a / b : 0), '%': (a, b) => (b ? a % b : 0) };

/** The type is that with which both are calculated. */
function binary(operator: string, type: LiteType, left: Evaluate, right: Evaluate): Evaluate {
    // Handled apart from the tables, which need both sides: here the right one is calculated only
    // if the left hasn't decided.
    if (operator === '&&') return values => isTrue(left(values)) && isTrue(right(values));
    if (operator === '||') return values => isTrue(left(values)) || isTrue(right(values));
    const compare = COMPARISONS[operator];
    if (compare) return values => compare(toOperand(left(values), type), toOperand(right(values), type));
    const calculate = (isFraction(type) ? CALCULATIONS : WHOLE_CALCULATIONS)[operator]!;
    // Whole numbers get their C form from the conversion: 7 / 2 is 3.5 and becomes 3, -7 / 2
    // becomes -3, and 2147483647 + 1 wraps to -2147483648.
    return values => convertValue(calculate(toOperand(left(values), type), toOperand(right(values), type)), type);
}

/** A whole number loses its last digits when it meets a float. */
const toOperand = (value: LiteValue, type: LiteType) => (type === 'float' ? Math.fround(Number(value)) : Number(value));

const encoder = new TextEncoder();

/** By their bytes. */
function compareTexts(left: string, right: string): number {
    if (left === right) return 0;
    // JavaScript's own "<" goes by units of UTF-16, which puts some characters in another order
    // than their UTF-8 bytes.
    const [a, b] = [encoder.encode(left), encoder.encode(right)];
    const position = a.findIndex((byte, index) => byte !== b[index]);
    // Without a difference, the left text is the beginning of the right and comes first: "ab" and
    // "abc" give -1. The other way round the missing byte counts as 0, so the result is 99 - 0.
    return position < 0 ? -1 : a[position]! - (b[position] ?? 0);
}
