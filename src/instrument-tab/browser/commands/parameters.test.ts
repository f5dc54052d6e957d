/*
 * Tests how `makeParametersText` checks and joins values: first one value against various lists of
 * types, then several parameters of which some are left out.
 */
import { expect, it } from 'vitest';
import type { CommandParameter, CommandTypeEntry } from '../../../instrument/common/scpi/command-definition.ts';
import { makeParametersText } from './parameters.ts';

const enums = [{ name: 'Slope', members: [{ name: 'IMMediate', value: '1' }, { name: 'POSitive', value: '2' }] }];
const slope: CommandTypeEntry = { type: 'discrete', enumeration: 'Slope' };

/**
 * Takes a bare type name for short and wraps it as an entry; an object such as `slope` passes
 * unchanged.
 */
const parameter = (name: string, isOptional: boolean, type: (CommandTypeEntry | CommandTypeEntry['type'])[]): CommandParameter => ({
    name,
    isOptional,
    description: '',
    type: type.map(entry => (typeof entry === 'object' ? entry : { type: entry }))
});

// The third column is the text, with its leading space, or the error message. Quoting comes last:
// with nr1 and quoted-string, "5" stays a bare number, and only "abc", which nr1 refuses, gets
// quotes.
it.each([
    [['nr1', 'quoted-string'], '5', ' 5'],
    [['nr1', 'quoted-string'], 'abc', ' "abc"'],
    [['quoted-string'], 'a "b"', ' "a ""b"""'],
    [['quoted-string'], '"abc"', ' "abc"'],
    [['nr3'], 'abc', 'Expected nr2 value'],
    [['nr3'], ' -1.5e3 ', ' -1.5e3'],
    [['boolean'], '2', 'Expected Boolean value'],
    [['nr1', 'boolean', slope], 'x', 'Expected nr1, Boolean or Discrete<Slope> value'],
    [[slope], 'imm', ' imm'],
    [[slope], 'im', 'Expected Discrete<Slope> value'],
    [[slope, 'channel-list'], '(@1,2)', ' (@1,2)'],
    [['any'], 'whatever', ' whatever']
] as const)('reads a parameter of type %j: %s gives %s', (types, value, expected) => {
    const { text, errors } = makeParametersText([parameter('p', false, [...types])], new Map([['p', value]]), enums);
    expect(text ?? errors!.get('p')).toEqual(text === undefined ? [expected] : expected);
});

it('lets optional parameters be left out at the end only', () => {
    const parameters = [parameter('a', false, ['nr1']), parameter('b', true, ['nr1']), parameter('c', true, ['nr1'])];
    // Values are assigned by position: the first goes to a, the second to b, the third to c.
    const make = (...values: string[]) => makeParametersText(parameters, new Map(values.map((value, index) => ['abc'[index]!, value])), []);
    expect(make('1')).toEqual({ text: ' 1' });
    expect(make('1', '2', '3')).toEqual({ text: ' 1, 2, 3' });
    // The blank counts as left out after trimming, and b may not be missing because c follows it.
    expect([...make('1', ' ', '3').errors!.keys()]).toEqual(['b']);
    expect([...make('', '2').errors!.keys()]).toEqual(['a']);
});
