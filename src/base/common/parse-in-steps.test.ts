/*
 * Holds the stepwise parser to the results of `JSON.parse`, with pieces from 0 characters to more
 * than many of the texts have. The helper runs the generator to its end and hands back its return
 * value.
 */
import { expect, test } from 'vitest';
import { parseInSteps } from './parse-in-steps.ts';

/** Every piece of this size is a step: each bracket, name and comma is met at a border. */
function parse(text: string, piece: number): unknown {
    const work = parseInSteps(text, piece);
    for (let step = work.next(); ; step = work.next()) if (step.done) return step.value;
}

// Brackets and escaped quotes inside strings must not pass for structure, the second "a" must win,
// and "__proto__" must become an ordinary field.
test.each([
    '{}',
    ' [ ] ',
    '-1.5e3',
    '"a \\" ] \\\\"',
    '{"a": [1, "}", {"b": []}, [[], {}], null], "c\\\\": "\\u00fc\\n", "": {"d": true}, "1": 2, "a": 3}',
    '{"__proto__": {"a": 1}, "b": [1, 2, 3]}',
    JSON.stringify({ pages: Array.from({ length: 20 }, (_, i) => ({ name: `Page "${i}"`, sizes: [i, -i], notes: '\\'.repeat(i) })) }, undefined, 2)
])('%s is parsed as ever, whatever the size of a piece', text => {
    const expected: unknown = JSON.parse(text);
    for (const piece of [0, 1, 5, 40, 1000]) expect(parse(text, piece)).toStrictEqual(expected);
});

test.each(['', '{', '[1, 2', '[1,]', '[,1]', '{"a": 1,}', '{"a"}', '{"a": 1 "b": 2}', '{a: 1}', '[1] 2', '["a]', '[1}', '{"a": [1, 2}}'])(
    'what is wrong in %s is told by JSON.parse',
    text => {
        // The error may come at any step, so the whole run is wrapped.
        for (const piece of [0, 3, 1000]) expect(() => parse(text, piece)).toThrow(SyntaxError);
    }
);
