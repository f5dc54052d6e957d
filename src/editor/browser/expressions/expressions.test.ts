/*
 * Tests completion, error marks, name trees and placeholders. The tests that need a model share
 * one small page and project from openPage() and look at it through a single action component,
 * while the placeholder test works on plain strings.
 */
import { expect, test } from 'vitest';
import type { FlowProperty } from '../../../project/common/model/class-info.ts';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import { completeExpression } from './complete-expression.ts';
import { colorExpression, findExpressionError } from './expression-text.ts';
import { getVariables } from './known-names.ts';
import { filterNames } from './name-trees.tsx';
import { findPlaceholder } from './placeholder.ts';

/**
 * The names overlap on purpose for the cases below: "width" is also the beginning of "widths", and
 * Point has a field of its own type. Renaming one changes what several cases expect.
 */
const { find } = openPage(
    {
        components: [{ objID: 'log', type: 'LogActionComponent', customInputs: [{ name: 'voltage', type: 'float' }] }],
        localVariables: [{ name: 'items', type: 'array:struct:Point' }, { name: 'widths', type: 'array:float' }]
    },
    {
        globalVariables: [{ name: 'place', type: 'struct:Point' }, { name: 'limit', type: 'float' }, { name: 'width', type: 'float' }],
        structures: [{ name: 'Point', fields: [{ name: 'x', type: 'integer' }, { name: 'next', type: 'struct:Point' }] }],
        enums: [{ name: 'Color', members: [{ name: 'Red', value: 0 }] }]
    }
);
const log = find('log');

// The expected names are in the order in which they are offered, so these cases check the ranking
// as well as the selection.
test.each<[string, FlowProperty, string, string[]]>([
    ['what a word begins, then what contains it', 'input', 'pla', ['place', 'place.x', 'place.next', 'System.Platform']],
    ['a whole name before longer ones', 'input', 'width', ['width', 'widths']],
    ['fields', 'input', 'limit + place.n', ['place.next']],
    ['fields of elements, with the index that was typed', 'input', 'items[2].n', ['items[2].next']],
    ['nothing more for a whole name', 'input', 'items[2].next', []],
    ['members of enumerations', 'input', 'Color.r', ['Color.Red']],
    ['inside braces that are still open', 'template-literal', 'Limit: {lim', ['limit']],
    ['nothing in plain text', 'template-literal', 'lim', []],
    ['nothing in a text', 'input', '"lim', []],
    ['no inputs as targets', 'assignable', 'volt', []]
])('offers %s', (_, kind, text, expected) => {
    // The caret stands at the end of the text, and false means that the list comes from typing and
    // not from Ctrl+Space.
    const offered = completeExpression(log, kind, text, text.length, false).map(completion => completion.text);
    // Functions are left out, so the expectations needn't list those that happen to contain the
    // typed letters.
    expect(offered.filter(name => !name.includes('('))).toEqual(expected);
});

// Three ways to be a guess: ending in an index, being whole already, and being only contained in a
// name. After "items[0]." a field is still to come, and "widt" is the beginning of a name, so
// there Enter takes the offer.
test.each([
    ['items[0]', true],
    ['width', true],
    ['atform', true],
    ['items[0].', false],
    ['widt', false]
])('behind "%s" Enter ends the input: %s', (text, isGuess) => {
    expect(completeExpression(log, 'input', text, text.length, false)[0]!.isGuess).toBe(isGuess);
});

test('an error is underlined where it is', () => {
    const text = 'limit > 0 && limt';
    // The unknown name stands at 13 to 17. Its piece carries both classes, the colour of a name
    // and the mark of the error.
    const error = findExpressionError(log, 'input', { name: 'value', type: 0 }, text);
    expect(colorExpression('input', text, error).filter(({ className }) => className?.includes('wrong'))).toEqual([{ text: 'limt', className: 'expression-name expression-wrong' }]);
    expect(colorExpression('template-literal', 'a {"b"}', undefined).filter(({ className }) => className)).toEqual([{ text: '"b"', className: 'expression-string' }]);
});

test('a structure that holds its own kind is opened once; a search keeps what is around a match', () => {
    const globals = getVariables(log, true).find(({ id }) => id === 'global-variables')!;
    // place.next is a Point again but has no children here; opening it as well would never end.
    expect(globals.children![1]!.children!.map(({ text, children }) => [text, children!.length])).toEqual([['place.x', 0], ['place.next', 0]]);
    // "next" matches a field and not place itself, yet place stays as the way to it, while limit
    // and width drop out.
    expect(filterNames([globals], 'next')[0]!.children!.map(({ id }) => id)).toEqual(['place']);
});

test('a caret in a mark takes the whole of it', () => {
    const text = 'Math.pow(/*x*/, /*y*/)';
    // The first mark runs from 9 to 14, the end being exclusive. Its edges don't count as inside,
    // and neither does a selection that reaches beyond it, such as 10 to 16.
    expect(findPlaceholder(text, 12, 12)).toEqual({ start: 9, end: 14 });
    expect(findPlaceholder(text, 10, 16)).toBeUndefined();
    for (const outside of [9, 14, 15]) expect(findPlaceholder(text, outside, outside)).toBeUndefined();
    expect(findPlaceholder('/* no name */', 5, 5)).toBeUndefined();
});
