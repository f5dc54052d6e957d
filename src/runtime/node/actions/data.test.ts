/*
 * Checks the actions that parse and write CSV and JSON and search texts, by running each one in a
 * small flow and comparing what the flow logs. Result and error of an action lead to two different
 * log steps, so a single line tells how it ended. The searches run as a loop instead: every logged
 * match asks the action for the next one, until its "done" output leads out. Properties are
 * expressions of the flow language, which is why texts in them carry a second pair of quotes.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openOutsidePage, runOutside } from '../testing/run-outside.ts';

beforeEach(() => void openOutsidePage());

const field = (name: string, type: string) => ({ name, type });
/**
 * Result types such as "array:struct:Point" refer to these by name. The order of the fields
 * matters: where no line of names is read, the first column goes to the first field.
 */
const structures = [
    { name: 'Point', fields: [field('x', 'string'), field('y', 'integer')] },
    { name: 'Event', fields: [field('at', 'date'), field('isOn', 'boolean'), field('level', 'double')] }
];
const taking = (value: string, type = 'any') => ({ type: 'Log', value, customInputs: [{ name: 'value', type }] });
const failed = taking('value');

/**
 * What the second case below must give. Empty lines make no record, an empty date becomes null,
 * 1704103200000 is the same moment in milliseconds as the date of the first line, and a missing
 * last column counts as 0.
 */
const EVENTS = JSON.stringify([
    { at: '2024-01-01T10:00:00.000Z', isOn: false, level: 1.5 },
    { at: null, isOn: true, level: 0 },
    { at: '2024-01-01T10:00:00.000Z', isOn: false, level: 0 }
]);

/** Runs one action and answers its result as JSON, or its error. */
async function run(type: string, properties: object, resultType?: string): Promise<string> {
    // An output named "result" is declared only where a type is given for it. The type decides how
    // the CSV and JSON parsers convert what they read.
    const step = { type, catchError: true, ...(resultType && { customOutputs: [{ name: 'result', type: resultType }] }), ...properties };
    // The result becomes JSON inside the flow, so a text arrives with quotes around it, as in
    // "[1]" of the last case, while an error arrives as its bare message.
    const { logs } = runOutside({ start: 'Start', step, result: taking('JSON.stringify(value)'), failed }, ['start -> step', 'step.result -> result.value', 'step.@error -> failed.value'], { structures });
    await vi.waitFor(() => expect(logs).toHaveLength(1));
    return logs[0]!;
}

// Each text passes two levels of quoting. The input of the first case reaches the parser as a,1
// then "b,c",2 then d,3, with both kinds of line ends; the quoted comma stays within its field.
test.each<[what: string, type: string, properties: object, resultType: string | undefined, result: string]>([
    ['records', 'CSVParse', { input: '"a,1\\r\\n\\"b,c\\",2\\nd,3"', delimiter: '","' }, 'array:struct:Point', '[{"x":"a","y":1},{"x":"b,c","y":2},{"x":"d","y":3}]'],
    ['values and what is missing', 'CSVParse', { input: '"2024-01-01T10:00:00Z,FALSE,1.5\\n\\n,true,\\n1704103200000,0\\n\\n"', delimiter: '","' }, 'array:struct:Event', EVENTS],
    ['records below a line of names', 'CSVParse', { input: '"x,y\\na,1"', delimiter: '","', from: '2' }, 'array:struct:Point', '[{"x":"a","y":1}]'],
    ['lists of texts', 'CSVParse', { input: '"a;1\\nb;2"', delimiter: '";"', from: '2' }, 'json', '[["b","2"]]'],
    ['a result of any type', 'CSVParse', { input: '"a"', delimiter: '","' }, 'any', 'Result output type is not an array or json'],
    ['a table', 'CSVStringify', { input: '[{a: 1, b: "x,y"}]', delimiter: '","', header: 'true', quoted: 'false' }, undefined, '"a,b\\n1,\\"x,y\\"\\n"'],
    ['values of all kinds', 'CSVStringify', { input: '[{at: Date.fromString("2024-01-01T10:00:00.5Z"), isOn: false}]', delimiter: '","', header: 'false', quoted: 'false' }, undefined, '"2024-01-01T10:00:00.500Z,false\\n"'],
    ['a JSON text', 'JSONParse', { value: '"{\\"a\\": [1]}"' }, 'json', '{"a":[1]}'],
    ['no JSON text', 'JSONParse', { value: '5' }, 'json', 'Invalid value property'],
    ['a value', 'JSONStringify', { value: '[1]', indentation: '0' }, undefined, '"[1]"']
])('%s', async (_, type, properties, resultType, result) => {
    expect(await run(type, properties, resultType)).toBe(result);
});

/** Gives out one match after the other, until there are no more. */
function search(text: object, pattern: string, more: object = {}) {
    const step = { type: 'Regexp', pattern: JSON.stringify(pattern), global: 'true', caseInsensitive: 'false', ...more };
    // One line per match: its position, a space, then the whole match and its groups. In "banana",
    // a(n)? first gives "1 an|n"; a group that took no part shows as "undefined".
    const match = taking('value.index + " " + Array.join(value.texts, "|")', 'struct:$RegExpResult');
    const components = { start: 'Start', step: { ...step, ...text }, match, done: { type: 'Log', value: '"done"' } };
    // The way back into "next" makes the loop. Without it the flow would end after the first match
    // and never reach "done".
    const lines = ['step.match -> match.value', 'match -> step.next', 'step.done -> done'];
    return { components, lines };
}

// The pattern x* matches nothing at 0, 1 and 2 in "ab". The search has to move on after an empty
// match, or the loop would not end.
test.each<[text: string, pattern: string, more: object, logs: string[]]>([
    ['banana', 'a(n)?', {}, ['1 an|n', '3 an|n', '5 a|undefined', 'done']],
    ['banana', 'A', { global: 'false', caseInsensitive: 'true' }, ['1 a', 'done']],
    ['ab', 'x*', {}, ['0 ', '1 ', '2 ', 'done']],
    ['ab', 'x', {}, ['done']]
])('the matches in "%s" of "%s"', async (text, pattern, more, expected) => {
    const { components, lines } = search({ text: JSON.stringify(text) }, pattern, more);
    const { logs, ...run } = runOutside(components, ['start -> step', ...lines]);
    await vi.waitFor(() => expect(run.error ?? logs).toEqual(expected));
});

test('all matches in a stream, however many come at once', async () => {
    const { components, lines } = search({ text: 'stream', customInputs: [{ name: 'stream', type: 'stream' }] }, '^\\d+$');
    const { logs } = runOutside({ ...components, numbers: { type: 'ExecuteCommand', command: '"seq"', arguments: '["300"]' } }, [
        'start -> numbers',
        'numbers.stdout -> step.stream',
        'numbers -> step',
        ...lines
    ]);
    // Matches arrive one by one, so the list is compared only after "done" has closed it.
    await vi.waitFor(() => expect(logs.at(-1)).toBe('done'));
    // The position before the space is dropped, and "done" is cut off. What stays must be 1 to 300
    // in order, with no number lost or split between two pieces of output.
    expect(logs.slice(0, -1).map(line => line.split(' ')[1])).toEqual(Array.from({ length: 300 }, (_, i) => String(i + 1)));
});

test('a match behind much other text is found, also when the stream ends right behind it', async () => {
    const { components, lines } = search({ text: 'stream', customInputs: [{ name: 'stream', type: 'stream' }] }, '^.*ERROR.*$');
    // 200 writes of 1000 lines with 9 characters each put 1.8 million characters before the only
    // match.
    const script = 'for (let i = 0; i < 200; i++) process.stdout.write("12345678\\n".repeat(1000)); console.log("an ERROR")';
    const program = { type: 'ExecuteCommand', command: JSON.stringify(process.execPath), arguments: `["-e", ${JSON.stringify(script)}]` };
    const { logs } = runOutside({ ...components, program }, ['start -> program', 'program.stdout -> step.stream', 'program -> step', ...lines]);
    // Cutting off the first word removes the position of the match. From "done" it leaves an empty
    // text, which is the second entry.
    await vi.waitFor(() => expect(logs.map(line => line.split(' ').slice(1).join(' '))).toEqual(['an ERROR', '']));
});
