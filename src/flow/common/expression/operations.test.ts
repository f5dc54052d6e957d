/*
 * Pins down the parts of the expression language that other code depends on: operation numbers,
 * result types, number formatting, rounding, digests and the behaviour of built-in functions. The
 * operator tables are asked for types only, while the functions are run through `eval` with one
 * small shared context. Tables of cases hold the edge values, so a new edge case is usually a new
 * row. Dates depend on the zone of the process, so the last test sets that zone itself.
 */
import { expect, test, vi } from 'vitest';
import { builtInFunctions, operationIndexes } from './built-in-functions.ts';
import { formatText } from './functions/format-text.ts';
import { roundN } from './functions/math-functions.ts';
import { sha256 } from './functions/sha-256.ts';
import { binaryOperators, unaryOperators } from './operators.ts';

test('every operation has a number of its own that fits an instruction', () => {
    const indexes = Object.values(operationIndexes);
    expect(new Set(indexes).size).toBe(indexes.length);
    expect(Math.max(...indexes)).toBeLessThan(8192);
    expect(operationIndexes).toMatchObject({ add: 0, binary_xor: 9, equal: 10, logical_or: 17, unary_plus: 18, not: 21, conditional: 22 });
    // The 24 first names end with number 23, so the last but one is the name at position 22. This
    // checks that the order of the keys agrees with the numbers, not only that the number is
    // right.
    expect(Object.keys(operationIndexes).slice(0, 24).at(-2)).toBe('conditional');
});

test('functions keep the numbers that built projects hold', () => {
    const lastOfEachList = ['Flow.getThemeColor', 'Date.getMilliseconds', 'Math.isNaN', 'Number.parseFloat', 'Array.join', 'JSON.stringify'];
    expect(lastOfEachList.map(name => operationIndexes[name])).toEqual([40, 76, 118, 146, 168, 194]);
    expect([operationIndexes['Crypto.sha256'], operationIndexes['LVGL.colorLighten']]).toEqual([212, 225]);
});

test.each([
    ['+', ['string', 'integer'], 'string'],
    ['+', ['boolean', 'integer'], 'undefined'],
    ['+', ['float', 'double'], 'double'],
    ['/', ['integer', 'integer'], 'integer'],
    ['%', ['integer', 'float'], 'undefined']
])('%s of %j has the type %s', (sign, [left, right], type) => {
    expect(binaryOperators[sign]!.getValueType(left!, right)).toBe(type);
});

test('"!" is meant for numbers', () => {
    expect([unaryOperators['!']!.getValueType('double'), unaryOperators['!']!.getValueType('boolean')]).toEqual(['boolean', 'undefined']);
});

// One format holds several conversions parted by "|", so padding shows in the compared text. A
// star takes its width from the values: `%*d` uses up 4 and 7 and gives "   7". An unknown
// conversion such as `%q` is written as it stands.
test.each([
    ['%d|%5d|%-5d|%05d|%+d', [1.9, 42, 42, -42, 7], '1|   42|42   |-0042|+7'],
    ['%.2f|%8.3f|%e', [3.14159, 2.5, 12345.678], '3.14|   2.500|1.234568e+04'],
    ['%g|%g|%g|%g|%.3g', [0.0001, 1e10, 1.5e10, 100000, 3.14159], '0.0001|1e+10|1.5e+10|100000|3.14'],
    ['%x|%#X|%o|%c|%s|%%', [255, 255, 8, 'z', null], 'ff|0XFF|10|z|null|%'],
    ['%*d|%.1s|%q', [4, 7, 'abc', 1], '   7|a|%q'],
    ['%d|%f', [-0.4, Infinity], '0|inf'],
    ['%02X|%#06x|%05.3d|%05d', [31, 10, 7, NaN], '1F|0x000a|  007|  nan'],
    ['%#x|%#o|%#o', [0, 8, 0], '0|010|0'],
    // Exact halves go to the even digit; 1.005 and 0.15 are a little less than they seem, 2.675 and 0.35 too.
    ['%.0f|%.0f|%.0f|%.2f|%.2f|%.1f', [0.5, 1.5, 2.5, 0.125, 0.375, 0.15], '0|2|2|0.12|0.38|0.1'],
    ['%.2f|%.2f|%.0e|%.1e|%.3g', [1.005, -0.125, 25, 1.25, 1.125], '1.00|-0.12|2e+01|1.2e+00|1.12']
])('%s is written as printf does', (format, values, text) => {
    expect(formatText(format, values)).toBe(text);
});

// Rounding here differs from `%.2f` on purpose of the expected values: 1.005 gives 1.01, but is
// formatted as "1.00". A negative half goes up, -2.5 to -2. Scaling 1e307 by 1e5 would overflow to
// Infinity, yet the value must come back unchanged.
test.each([
    [1.005, 2, 1.01],
    [-2.5, 0, -2],
    [1e-7, 2, 0],
    [1234.5, -2, 1200],
    [1e21, 2, 1e21],
    [1e307, 5, 1e307]
])('%d rounded to %d decimals is %d', (value, decimals, expected) => {
    expect(roundN(value, decimals)).toBe(expected);
});

test('digests are those of SHA-256', () => {
    const digest = (text: string) => Buffer.from(sha256(Buffer.from(text))).toString('hex');
    expect(digest('')).toBe('e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855');
    // SHA-256 adds at least nine bytes of padding and length: 119 + 9 = 128, exactly two blocks of
    // 64. One more byte would need a third block.
    expect(digest('a'.repeat(119))).toBe('31eba51c313a5c08226adf18d4a359cfdfd8d2e816b13f4af952f7ea6584dcfb');
});

const context = {
    indexes: [],
    timelinePosition: 0,
    translate: (id: string) => id,
    getThemeColor: () => 0,
    getSystemConstant: () => undefined,
    convertValue: (value: unknown) => value
};

// Positions outside an array are clamped: -5 inserts at the start, 9 at the end. Year 99 has no 30
// February, so the date runs on to 2 March. The expected date gets its year through `setFullYear`
// because the `Date` constructor reads 99 as 1999.
test.each([
    ['LVGL.colorDarken', [0xff8040, 128], 0x7f4020],
    ['LVGL.colorLighten', [0x000000, 255], 0xffffff],
    ['String.formatPrefix', ['.2', 1000, 12345], '12.35k'],
    ['String.formatPrefix', ['+,.0', 1000, 1234567], '+1,235k'],
    ['Array.insert', [[1, 2], -5, 0], [0, 1, 2]],
    ['Array.insert', [[1, 2], 9, 0], [1, 2, 0]],
    ['Date.toString', [new Date(2027, 0, 31, 12, 5, 9)], '2027-01-31 12:05:09'],
    ['Date.make', [99, 2, 30], new Date(new Date(2000, 2, 2).setFullYear(99))],
    ['String.length', [undefined], 0],
    ['String.substring', ['abc', 1], 'bc'],
    ['JSON.get', [{ a: 0 }, 'a.b'], 0]
])('%s(%j) is %j', (name, args, expected) => {
    expect(builtInFunctions[name]!.eval(context, ...args)).toEqual(expected);
});

test('dates are read, made and written in local time', () => {
    vi.stubEnv('TZ', 'America/New_York');
    const run = (name: string, ...args: unknown[]) => builtInFunctions[name]!.eval(context, ...args);
    // JavaScript reads a text with only a date as midnight UTC, which in New York is still the
    // evening before. The expected text demands local midnight.
    expect(run('Date.toString', '2027-01-31')).toBe('2027-01-31 00:00:00');
    // In 2000 this hour was left out when summer time began.
    expect(run('Date.toString', run('Date.make', 2027, 4, 2, 2, 30))).toBe('2027-04-02 02:30:00');
    expect(run('Array.join', [run('Date.make', 2027, 1, 31, 12)], '')).toBe('2027-01-31 12:00:00');
    vi.unstubAllEnvs();
});
