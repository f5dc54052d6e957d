/*
 * Checks the expression functions by writing many expressions as Log steps of one flow and running
 * it in both engines. The lists of operands are combined into expressions, describeLogs chains
 * them into a project, and compare matches the two logs row by row. Tests of invalid JSON and of
 * scarce memory run the device alone, because they look at its error message or at its count of
 * failed reservations.
 */
import { expect, test, vi } from 'vitest';
import { describeFlow } from '../../actions/common/testing/describe-flow.ts';
import { openProject, type ProjectJson } from '../../flow/common/testing/open-project.ts';
import { build, TestRun } from '../common/testing/run-flow.ts';
import { DeviceEngine } from './testing/device-engine.ts';

/* The functions of the expression language answer the same on a device as in the editor. */

// Devices know no other time zone.
vi.stubEnv('TZ', 'UTC');
const device = await DeviceEngine.compile();
expect(device.warnings).toBe('');

/** Widgets have nothing to do in flows. */
const NO_WIDGETS = new Proxy({}, { get: () => () => {} });

/** The build works out what is constant, so each call gets an operand that isn't. */
const makeVariable = (expression: string) => expression.replace(/\b[A-Z]\w+\.\w+\((?!\))/g, '$&isOff ? 0 : ');
/**
 * It has to stay false, so that the second branch gives the real operand: Math.pow(2, 10) becomes
 * Math.pow(isOff ? 0 : 2, 10). Nested calls are changed too, while calls without operands stay as
 * they are.
 */
const globalVariables = [{ name: 'isOff', type: 'boolean', defaultValue: 'false' }];

/**
 * Visit is there for its date field, which turns a number into a date when a value is made.
 */
const structures = [
    { name: 'Point', fields: [{ name: 'x', type: 'integer' }, { name: 'y', type: 'double' }] },
    { name: 'Visit', fields: [{ name: 'day', type: 'date' }] }
];

/** A project whose flow writes the value of each expression into the log. */
function describeLogs(expressions: readonly string[], page: object = {}): ProjectJson {
    // The names log0, log1 and so on are what the lines below connect.
    const steps = Object.fromEntries(expressions.map((value, index) => [`log${index}`, { type: 'Log', value: makeVariable(value) }]));
    // The steps form one chain, start -> log0, log0 -> log1, so the logs come in the order of the
    // expressions. Naming the rows in compare depends on that.
    const lines = expressions.map((_, index) => `${index === 0 ? 'start' : `log${index - 1}`} -> log${index}`);
    // The lists are cloned because every project made here starts from the same constants. The
    // page comes last, so a caller can add to it or replace its parts.
    return { projectType: 'lvgl', flowSupport: true, globalVariables: structuredClone(globalVariables), structures: structuredClone(structures), userPages: [{ name: 'Main', width: 100, height: 100, ...describeFlow({ start: 'Start', ...steps }, lines), ...page }] };
}

/** Both engines write the same. */
function compare(expressions: readonly string[]): void {
    // The description is made twice, so neither engine works on an object the other has had.
    const editor = new TestRun(describeLogs(expressions), NO_WIDGETS).start();
    const { logs, error, blocks } = device.run(build(openProject(describeLogs(expressions))).image, ['start', 'run']);
    // Each row begins with its expression, such as "Math.abs(-1) = 1", so a difference shows where
    // it arose.
    const toRows = (texts: readonly string[]) => texts.map((text, index) => `${expressions[index]} = ${text}`);
    expect(toRows(logs)).toEqual(toRows(editor.logs));
    expect([error, blocks]).toEqual([editor.recorder.error?.message, 0]);
    // Two engines that stop at the same expression with the same message would pass the checks
    // above. The count rules that out, so an expression given to compare must not end the flow.
    expect(logs.length).toBe(expressions.length);
}

/**
 * The order matters: the test of several numbers takes the first twelve, up to -7.49, as second
 * operands. The parentheses keep each division together as one operand.
 */
const NUMBERS = ['0', '-0.0', '1', '-1', '0.5', '-0.5', '1.5', '2.5', '-2.5', '0.1', '1.005', '-7.49', '123456.789', '2147483647', '-2147483648', '1e15', '4.5e300', '5e-324', '(0/0)', '(1/0)', '(-1/0)'];

test.each(['abs', 'sign', 'floor', 'ceil', 'trunc', 'round', 'sqrt', 'isNaN'])('Math.%s', name => compare(NUMBERS.map(number => `Math.${name}(${number})`)));

/** C libraries differ in the last digit. */
test.each(['exp', 'log', 'log2', 'log10', 'sin', 'cos', 'tan', 'asin', 'acos', 'atan'])('Math.%s', name =>
    compare(NUMBERS.map(number => `Math.round(Math.${name}(${number}), 9)`)));

test('functions of several numbers', () => {
    // 21 first and 12 second numbers make 252 pairs for each function. The infinities and the
    // value that is no number occur only in first place here.
    const pairs = NUMBERS.flatMap(first => NUMBERS.slice(0, 12).map(second => [first, second]));
    for (const name of ['min', 'max']) compare(pairs.map(pair => `Math.${name}(${pair.join(', ')}, 3)`));
    // Math.min with a single operand is a wrapper: makeVariable changes only calls, so a bare
    // remainder of two numbers would be worked out by the build.
    compare(NUMBERS.flatMap(left => NUMBERS.map(right => `Math.min(${left}) % Math.min(${right})`)));
    compare(NUMBERS.flatMap(number => [-3, -1, 0, 1, 2, 5, 20, '(-1/0)'].map(decimals => `Math.round(${number}, ${decimals})`)));
    // With 1 or -1 and an infinite exponent, and with 1 and an exponent that is no number, pow
    // gives 1 in C but NaN in JavaScript, so a plain call of the C function would differ.
    compare(['2, 10', '2, 0.5', '-8, 3', '0, 0', '1, (1/0)', '-1, (1/0)', '1, (0/0)', '(0/0), 0'].map(pair => `Math.pow(${pair})`));
});

/**
 * It splits at spaces, so formats that contain one are listed in the test of what else formats can
 * say.
 */
const list = (text: string) => text.split(' ');
/**
 * The result serves as a text literal in an expression, with quotes and backslashes escaped.
 */
const quote = (text: string) => JSON.stringify(text);

/**
 * The bar after left-aligned formats makes trailing spaces visible: %-5d| turns 1 into "1    |".
 * The list ends with a letter that standard printf doesn't know and with a bare %.
 */
const FORMATS = list('%d %i %5d %-5d| %05d %+d %+05d %.3d %8.3d %u %x %X %#x %#06x %o %#o %f %F %.0f %#g %.2f %8.3f %-9.1f| %09.2f %+.1f %.30f %e %E %.0e %12.3e %g %G %.3g %.10g %010g %s %7s %-7s| %.2s %c %3c %lld %hhu %q %');
/**
 * Many of these lie at an edge: 4294967296.0 no longer fits 32 bits, 1e19 no longer fits a signed
 * 64-bit number, and printf rounds 999999.5 under %g up to 1e+06, where the notation changes.
 */
const OTHERS = ['5.684341886080802e-14', '1.2345678901234567e-300', '2.2250738585072011e-308', '1/3', '4294967296.0', '0.0001', '0.00001234', '999999.5', '1e19', '65', '"3.7"', 'true', '228'];

test.each(FORMATS)('String.format("%s")', format => {
    // On a device a text ends at a character 0.
    const isSuitable = format.includes('c') ? (value: string) => Number(value) >= 1 : () => true;
    // For formats with a c, Number reads plain numerals only, so "(1/0)", "true" and the quoted
    // 3.7 become NaN and drop out together with all below 1. 65 and 228 stay.
    compare([...NUMBERS, ...OTHERS].filter(isSuitable).map(value => `String.format(${quote(format)}, ${value})`));
});

test('what else formats can say', () => {
    // Among these are widths and precisions taken from operands, a negative width, conversions
    // without an operand, characters of several bytes, and results far longer than usual.
    const lists = ['"%d%%, %s", 1, "b"', '"%*d|%-*d|%.*f", 5, 1, 4, 2, 1, 2.25', '"%*d", -5, 1', '"100 % d", 5', '"%5c|%.1s", "äöü", "äöü"', '"%c|%.1s|%.2s", "😀ö", "😀ö", "😀ö"', '"%s"', '"%d and %s", 1', '"% d|% +d", 1, 2', '"%s %s", [1, "a"], {x: 1}', '"%200000d", 1', '"%.*s", 20000, String.padEnd("", 15000)'];
    compare(lists.map(operands => `String.format(${operands})`));
    // 999 and 1000 lie on either side of the step to kilo. Eight formats with ten references give
    // 80 rows for the same number.
    const references = ['0', '1e-30', '1', '999', '1000', '0.001', '5e-7', '1e30', '-2e6', '(1/0)'];
    compare(['.2', '+,.0', '%6.1f', 's', '.3e', ',.2', 'd', '08,d'].flatMap(format => references.map(reference => `String.formatPrefix("${format}", ${reference}, 1234567.891)`)));
});

/**
 * The last three are no texts, so the functions must also agree on how they convert an operand.
 */
const TEXTS = ['""', '"a"', '"abcabc"', '" Ünï cödé 😀 ß\\t"', '"Άγιος ısı"', '"12.5e1x"', '"0x1fz"', '"-7,8"', '12', 'null', '[1, 2]'];
/**
 * The last part starts at character 8 of the fourth text but at byte 11 in UTF-8, so a position
 * counted in bytes would show up.
 */
const PARTS = ['""', '"a"', '"bc"', '"😀"', '" "', '"é 😀"'];
/** Characters beyond 0xffff are not parted on a device. */
const TEXTS_AND_PARTS = TEXTS.flatMap(text => PARTS.map(part => `${text}, ${part}`));
/**
 * Besides places inside a text there are one before it, some beyond its end, a fraction and
 * infinity.
 */
const POSITIONS = ['-1', '0', '1', '3', '11', '100', '2.7', '(1/0)'];

test.each(['length', 'trim', 'toUpperCase', 'toLowerCase'])('String.%s', name => compare(TEXTS.map(text => `String.${name}(${text})`)));

test.each(['indexOf', 'lastIndexOf', 'startsWith', 'endsWith', 'split'])('String.%s', name => {
    compare(TEXTS_AND_PARTS.map(operands => `String.${name}(${operands})`));
});

test('places and parts of texts', () => {
    compare(TEXTS_AND_PARTS.map(operands => `String.replaceAll(${operands}, "<€>")`));
    // "bc" occurs twice, so the start decides: 1 still finds the first, 3 only the second.
    compare(POSITIONS.flatMap(start => PARTS.map(part => `String.indexOf("äbc 😀 bc", ${part}, ${start})`)));
    // All pairs are formed, so the end also comes before the start.
    compare(POSITIONS.flatMap(start => [`String.substring("abc öä xyz", ${start})`, ...POSITIONS.map(end => `String.substring("abc öä xyz", ${start}, ${end})`)]));
    // Infinity is left out, since no text can be padded to that length. With an empty filler even
    // 1e21 is possible, because nothing can be added.
    for (const name of ['padStart', 'padEnd'])
        compare([...POSITIONS.filter(length => !length.includes('/')).flatMap(length => [`String.${name}("ab€", ${length})`, ...PARTS.map(part => `String.${name}("ab€", ${length}, ${part})`)]), `String.${name}("ab€", 1e21, "")`]);
    // The characters take one to four bytes in UTF-8. In UTF-16 the 😀 covers positions 4 and 5, so
    // 5 falls into its middle.
    compare(['-1', '0', '1', '3', '4', '5', '6', '100'].flatMap(position => [`String.codePointAt("aé€x😀ö", ${position})`, `String.substring("aé€x😀ö", 0, ${position})`, `String.substring("aé€x😀ö", ${position})`, `String.indexOf("aé€x😀ö", "", ${position})`]));
    // 1114112 is one more than the last code point. It and -1 must still give a log, as compare
    // counts them.
    compare(['65', '228', '8364', '128512', '1114112', '-1'].map(code => `String.fromCodePoint(${code})`));
    // Upper and lower case are not a fixed distance apart for all of these: ÿ is 0xff, Ÿ is 0x178.
    compare([...'äÀÿŸžŽőŐĳłŁșȚµαΩάώяЖёЂѡґҐ'].flatMap(letter => [`String.toUpperCase("${letter}")`, `String.toLowerCase("${letter}")`]));
});

test('numbers in texts', () => {
    const texts = [...TEXTS, '" +42"', '"-"', '"1e400"', '".5"', '"-.5e-3 V"', '"Infinity"', '"z"', '"12345678901"', '"0x"', '"-0"', '"5."'];
    // Bases 1, 40 and 1000 lie outside the range from 2 to 36.
    compare(texts.flatMap(text => [`Number.parseFloat(${text})`, `Number.parseInt(${text})`, ...['2', '10', '16', '36', '1', '40', '1000', '0'].map(base => `Number.parseInt(${text}, ${base})`)]));
    // The number has more digits than a double can hold exactly.
    compare(['Number.parseInt("1089974434925641701")']);
    // The second text lies just above the middle between 9007199254740992 and 9007199254740994.
    // Only the very last digit makes it round up; without it the tie would go to the even
    // neighbour below.
    compare(['4952284.1689194547944', '9007199254740993.00000000000000001', '0.000000000000000000012345e30'].map(text => `Number.parseFloat("${text}")`));
});

/**
 * The third array holds both 1 and "1", so indexOf shows whether they count as equal. The fourth
 * has a fixed element type, which matters when a text is appended.
 */
const ARRAYS = ['[]', '[1]', '[1, "1", 2.5, true, null, [3]]', 'Flow.makeArrayValue("array:integer", [3, 1, 2])', '[{x: 1}, {x: 1, y: [2]}]'];

test('arrays', () => {
    compare(ARRAYS.flatMap(array => [`Array.length(${array})`, `Array.reverse(${array})`, `Array.join(${array}, ", ")`, `Array.append(${array}, "é")`, ...ARRAYS.map(other => `Array.concat(${array}, ${other})`)]));
    compare(ARRAYS.flatMap(array => [...POSITIONS, '-2'].flatMap(position => [`Array.slice(${array}, ${position})`, `Array.slice(${array}, 1, ${position})`, `Array.insert(${array}, ${position}, 9)`, `Array.remove(${array}, ${position})`])));
    compare(ARRAYS.flatMap(array => ['1', '"1"', 'true', 'null', '[3]', '2.5', '3'].map(element => `Array.indexOf(${array}, ${element})`)));
});

test('values made of others', () => {
    const values = ['1', '"a\\"b\\n\\u0001é"', 'null', 'true', '[1, [2, "x"]]', '{x: 1, "a b": {y: []}, x: 2}', '0.1', '(0/0)', '1e21', 'Flow.makeValue("Point", {x: 1, y: 2})', 'Date.make(12345, 1, 2)'];
    // The key "b.c" contains a dot, so its path needs a backslash. Of the four written here two
    // reach the expression, and its text literal leaves one: a.b\.c.
    compare(values.flatMap(value => [`JSON.stringify(${value})`, `JSON.get({a: {"b.c": ${value}}, d: [5, ${value}]}, "d.1")`, `JSON.get({a: {"b.c": ${value}}}, "a.b\\\\.c")`]));
    const texts = ['1', ' -1.5e3 ', '"\\u00e9\\n"', '[1, {"a": null}]', '{"b": true, "a": []}', '{"a": 1, "b": 2, "a": 3}', '[]', '"😀"', '"\\ud83d\\ude00\\u0041"'];
    compare(texts.flatMap(text => [`JSON.parse(${quote(text)})`, `JSON.get(JSON.parse(${quote(text)}), "1.a")`, `JSON.get(JSON.parse(${quote(text)}), "b")`]));
    // The fields include a missing one, one that Point doesn't have, and values of other types,
    // such as 1.7 for an integer.
    compare(['{x: 1, y: 2.5}', '{y: 1}', '{x: "7", z: 1}', '{x: 1.7, y: "0.5"}'].flatMap(fields => [`Flow.makeValue("Point", ${fields})`, `Flow.makeArrayValue("array:struct:Point", [${fields}])`]));
    compare(['double', 'string', 'boolean', 'integer', 'any'].flatMap(type => ['[]', '[1.5, "2"]', '[true]'].map(elements => `Flow.makeArrayValue("array:${type}", ${elements})`)));
});

test.each(['', '01', '1.', '1.e5', '-', '[1,]', '{"a" 1}', '"\\x"', '"\\ud83d\\u00"', '1 2'])('%s is no JSON', text => {
    // This proves that the text really is invalid. Only the start of the device's message is
    // checked below, as the wording after it may differ.
    expect(() => JSON.parse(text)).toThrow();
    expect(device.run(build(openProject(describeLogs([`JSON.parse(${quote(text)})`]))).image, ['start']).error).toMatch(/^JSON\.parse: /);
});

test('bytes', () => {
    compare(['""', '"aé😀"', '"\\n"'].flatMap(text => [`Blob.length(${text})`, `Blob.toHex(${text})`, `Blob.toHex(Blob.fromString(${text}))`, `Blob.toString(Blob.fromString(${text}))`]));
    // SHA-256 works in blocks of 64 bytes and adds at least nine: 55 bytes just fit into one
    // block, 56 need a second, and 119 fill two.
    compare([0, 3, 55, 56, 64, 119, 200].map(length => `Blob.toHex(Crypto.sha256(String.padEnd("", ${length}, "abcdefg")))`));
});

const DATES = ['8.64e15', '-8.64e15', '-0.5', '"2027-1-5"', '"12345-01-01"', '"2027-01-31"', '"2024-02-29 23:59:58"', '"1969-12-31T12:30"', '"2000-03-01T00:00:00.250"', '951782400000', '-1', '"no date"', '1e300'];

test('dates', () => {
    const parts = ['Year', 'Month', 'Day', 'Weekday', 'Hours', 'Minutes', 'Seconds', 'Milliseconds'];
    // Only quoted dates go to Date.fromString; the numbers are read as times by the other
    // functions.
    compare(DATES.flatMap(date => [`Date.toString(${date})`, ...(date.startsWith('"') ? [`Date.fromString(${date})`] : []), ...parts.map(part => `Date.get${part}(${date})`)]));
    // Months, days and hours outside the calendar must carry over alike, even with numbers beyond
    // 32 bits. JavaScript's Date.UTC moves years such as 1 and 99 into the 1900s, so these are
    // included.
    compare(['2027, 1, 31', '2024, 14, 0', '2023, -3, 45, 30, 90, 61, 2500', '1, 1, 1', '99, 2, 30', '2027, 6, 15, 12', '2000000000, 1, 1', '2147483647, -2147483649, 0, -2147483649', '-1, 2, 3', '2027, 1e18, 1', '2027, -2000000000, 1'].flatMap(operands => [`Date.make(${operands})`, `Date.getMilliseconds(Date.make(${operands}))`]));
    // Multiplying by 1 logs the date as a number, which shows what became of the fraction or of a
    // time beyond 8.64e15.
    compare(['8.64e15', '9e15', '1.7', '-1.7', '(0/0)'].map(time => `1 * Flow.makeValue("Visit", {day: ${time}}).day`));
});

test('colours', () => {
    // -5 and 300 lie outside the range of a byte.
    const levels = ['-5', '0', '1', '100', '128', '254', '255', '300'];
    compare(['0', '0xff8040', '0xffffff', '0x010203'].flatMap(color => levels.flatMap(level => [`LVGL.colorDarken(${color}, ${level})`, `LVGL.colorLighten(${color}, ${level})`])));
});

test('functions that get no memory leave nothing behind', () => {
    const { image } = build(openProject(describeLogs([
        ...['String.format("%s %5d", [1], 2)', 'String.formatPrefix(".2", 1, 2)', 'String.toUpperCase("a")', 'String.split("a,b", ",")', 'String.padEnd("a", 9)', 'String.replaceAll("a", "a", "b")'],
        ...['Array.append([1], "a")', 'Array.reverse([[1], 2])', 'Array.join([1, "a", Blob.fromString("ab")], ",")', 'Array.concat([1], [2])', 'JSON.get(JSON.parse("{\\"a\\": [1]}"), "a")', 'JSON.stringify({a: [1, {b: 2}]})'],
        ...['Flow.makeValue("Point", {x: 1})', 'Flow.makeArrayValue("array:string", [1, 2])', 'Flow.indexes()', 'Blob.toHex(Blob.fromString("ab"))', 'Date.toString(0)']
    ])));
    const { error, blocks, failures } = device.run(image, ['start', 'run']);
    expect({ error, blocks }).toEqual({ error: undefined, blocks: 0 });
    // Unless reservations fail often, the checks above would say little about these functions.
    expect(failures).toBeGreaterThan(50);
});

test('JSON values for which there is no memory do no harm', () => {
    const notes = { name: 'notes', type: 'array:json', defaultValue: '[{a: "a text that is longer than null"}]' };
    const localVariables = [{ name: 'own', type: 'json', defaultValue: '{b: 2}' }];
    // The new list replaces the one from describeLogs, so it must repeat isOff, which the changed
    // Array.join expression reads.
    const project = { ...describeLogs(['notes', 'Array.join(notes, ",")'], { localVariables }), globalVariables: [...globalVariables, notes] };
    const { logs, failures } = device.run(build(openProject(project)).image, ['start', 'run']);
    expect(logs).toEqual(['[{"a":"a text that is longer than null"}]', '{"a":"a text that is longer than null"}']);
    expect(failures).toBeGreaterThan(10);
});
