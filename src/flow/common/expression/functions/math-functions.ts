/*
 * Builds the table of Math functions that expressions can call. Each row joins a typed signature,
 * a help text and the code that computes the result, and defineFunctions takes them all. Rows with
 * a single number come from one helper; others add getValueType, which works out the result type
 * from the types of the arguments. Rounding is done by roundN, which is exported for use elsewhere
 * too.
 */
import { isNumericType, widerType } from '../operators.ts';
import { defineFunctions, type FunctionRow } from './define-functions.ts';

/**
 * The result type is fixed first, so that real and whole below need only the name, help and
 * computation. The type is a declaration: whatever compute returns is passed on unconverted.
 */
const functionOfNumber =
    (resultType: string) =>
    (name: string, help: string, compute: (value: number) => number): FunctionRow => [
        `Math.${name}(value: double): ${resultType}`,
        help,
        (_, value) => compute(value)
    ];
const real = functionOfNumber('double');
const whole = functionOfNumber('integer');

/** Rounds to so many decimals, halves up. It works on decimal digits, in which 1.005 is exact. */
export function roundN(value: number, decimals: number): number {
    // Moves the decimal point by changing the exponent in the number's text, so no multiplication
    // adds an error. A number such as 1e21 already has an exponent, to which places is added.
    const shift = (number: number, places: number) => {
        const [digits, exponent = 0] = String(number).split('e');
        return Number(`${digits}e${Number(exponent) + places}`);
    };
    // For 1.005 and 2 decimals this is 100.5, which rounds to 101 and shifts back to 1.01; 1.005 *
    // 100 would fall just below 100.5 and give 1.
    const shifted = shift(value, decimals);
    // NaN, an infinite value or a shift beyond the range of doubles leaves nothing to round, so
    // the value comes back unchanged.
    return Number.isFinite(shifted) ? shift(Math.round(shifted), -decimals) : value;
}

/** The widest of the arguments' types. */
const typeOfWidest = (...types: string[]) => (types.every(isNumericType) ? types.reduce(widerType) : 'double');

/**
 * typeOfWidest needs at least one type, as its reduce has no start value; the required first
 * argument of its rows provides that.
 */
export const mathFunctions = defineFunctions(96, [
    [
        'Math.abs(value: double): double',
        'The number without its sign.',
        (_, value) => Math.abs(value),
        { getValueType: typeOfWidest }
    ],
    whole('sign', '1 for a positive number, -1 for a negative one, 0 for zero.', Math.sign),
    whole('floor', 'The next lower whole number.', Math.floor),
    whole('ceil', 'The next higher whole number.', Math.ceil),
    whole('trunc', 'The number without its fraction.', Math.trunc),
    [
        'Math.round(value: double, decimals?: integer): double',
        'The nearest whole number, or the nearest number with so many decimals.',
        // An endless number of places before the point leaves as little as very many.
        (_, value, decimals = 0) => roundN(value, Math.max(decimals, -1000)),
        { getValueType: (_value, decimals) => (decimals === undefined ? 'integer' : 'double') }
    ],
    [
        'Math.min(value: double, ...values: double): double',
        'The least of the numbers.',
        (_, ...values) => Math.min(...values),
        { getValueType: typeOfWidest }
    ],
    [
        'Math.max(value: double, ...values: double): double',
        'The greatest of the numbers.',
        (_, ...values) => Math.max(...values),
        { getValueType: typeOfWidest }
    ],
    [
        'Math.pow(base: double, exponent: double): double',
        'The base to the power of the exponent.',
        (_, base, exponent) => base ** exponent
    ],
    real('sqrt', 'The square root.', Math.sqrt),
    real('exp', 'e to the power of the number.', Math.exp),
    real('log', 'The natural logarithm.', Math.log),
    real('log2', 'The logarithm to base 2.', Math.log2),
    real('log10', 'The logarithm to base 10.', Math.log10),
    real('sin', 'The sine of an angle in radians.', Math.sin),
    real('cos', 'The cosine of an angle in radians.', Math.cos),
    real('tan', 'The tangent of an angle in radians.', Math.tan),
    real('asin', 'The angle with this sine, in radians.', Math.asin),
    real('acos', 'The angle with this cosine, in radians.', Math.acos),
    real('atan', 'The angle with this tangent, in radians.', Math.atan),
    ['Math.atan2(y: double, x: double): double', 'The angle of the point (x, y), in radians.', (_, y, x) => Math.atan2(y, x)],
    ['Math.random(): double', 'A random number from 0 up to, but not including, 1.', () => Math.random()],
    ['Math.isNaN(value: double): boolean', 'Whether a value is no number.', (_, value) => Number.isNaN(value)]
]);
