/*
 * Pins how command syntaxes, typed headers, command lines and answers are read, mostly as tables
 * of input and expected result. Syntax names go through the splitter, the tree, the shortener and
 * the matchers; later cases cover answers, XML escaping and the counting of questions. Trees and
 * catalogs are built inside the case that needs them, so no case depends on another.
 */
import { describe, expect, it } from 'vitest';
import { CommandCatalog } from './command-catalog.ts';
import { compileHeader, normalizeHeader } from './command-header.ts';
import type { CommandDefinition } from './command-definition.ts';
import { countQuestions, onlyAsks } from './command-line.ts';
import { commandsToTree, splitCommandToMnemonics } from './mnemonic-tree.ts';
import { compareMnemonic, makeItShort, matchCommand } from './mnemonics.ts';
import { parseScpiValue } from './scpi-value.ts';
import { quoteAttr } from './sdl-types.ts';

const define = (name: string, description = ''): CommandDefinition => ({ name, description, parameters: [] });

describe('command syntax', () => {
    // A closing bracket already ends a piece, so the colon or question mark right after it yields
    // an empty one, which the tree skips.
    it.each([
        [':SYSTem:ERRor?', ['', 'SYSTem', 'ERRor', '?']],
        ['MEASure[:SCALar]:VOLTage[:DC]?', ['MEASure', '[:SCALar]', '', 'VOLTage', '[:DC]', '', '?']],
        ['SOURce[<n>]:VOLTage', ['SOURce[<n>]', '', 'VOLTage']],
        ['[SOURce[<n>]]:CURRent', ['[SOURce[<n>]]', '', 'CURRent']]
    ])('cuts %s into its mnemonics', (name, pieces) => {
        expect(splitCommandToMnemonics(name)).toEqual(pieces);
    });

    it('joins both forms of a command and keeps optional mnemonics apart', () => {
        // Both VOLTage forms share one node, as the question mark adds none. Brackets and the kind
        // of suffix are part of a child's key, so SOURce and OUTPut appear twice.
        const tree = commandsToTree([
            define('VOLTage', 'first'),
            define('VOLTage?', 'second'),
            define('[SOURce]:VOLTage'),
            define('SOURce:VOLTage'),
            define('OUTPut<n>'),
            define('OUTPut[<n>]'),
            define('*IDN?')
        ]);
        expect(tree.nodes!.map(({ mnemonic, optional, numericSuffix }) => [mnemonic, optional, numericSuffix])).toEqual([
            ['VOLTage', false, 'none'],
            ['SOURce', true, 'none'],
            ['SOURce', false, 'none'],
            ['OUTPut', false, 'mandatory'],
            ['OUTPut', false, 'optional'],
            ['*IDN', false, 'none']
        ]);
        expect(tree.nodes![0].command).toMatchObject({
            name: 'VOLTage',
            description: 'first',
            commandSyntax: { name: 'VOLTage' },
            querySyntax: { name: 'VOLTage?' }
        });
    });

    // The suffix [<n>] must become 1 before the other brackets are dropped, or it would vanish
    // with them. [SOURce]:VOLTage leaves :VOLTage, whose colon goes last.
    it.each([
        ['SOURce[<n>]:VOLTage[:LEVel][:IMMediate]', 'SOURce1:VOLTage'],
        [':OUTPut<n>:STATe', 'OUTPut:STATe'],
        ['[SOURce]:VOLTage', 'VOLTage'],
        ['*IDN?', '*IDN?']
    ])('shortens %s to %s', (name, short) => {
        expect(makeItShort({ name })).toBe(short);
    });

    // Matching may start at any mnemonic, so "volt" fits, but "volt:sour" finds no colon after
    // VOLTage to go on from.
    it.each([
        ['SOURce[<n>]:VOLTage', 'sour:volt', true],
        ['SOURce[<n>]:VOLTage', 'volt', true],
        ['SOURce[<n>]:VOLTage', '', true],
        ['SOURce[<n>]:VOLTage', 'volt:sour', false],
        ['MEASure[:SCALar]:VOLTage[:DC]?', 'volt?', false]
    ])('%s fits the typed text "%s": %s', (name, text, fits) => {
        expect(matchCommand({ name }, text)).toBe(fits ? name : undefined);
    });

    // The last two syntaxes fit nothing: one has an unpaired bracket, which makes the expression
    // invalid, and the other has 40 optional parts where 16 are the limit. "reset" has no capitals
    // and so no short form.
    it.each([
        ['[SOURce[<n>]]:VOLTage[:LEVel]?', ['volt?', ':VOLTAGE?', 'sour2:volt:lev?', 'SOUR:VOLT?'], ['volt', 'sou:volt?', 'volta?', 'lev?']],
        ['MEASure[:SCALar]:VOLTage', ['meas:volt', ':MEASure:SCAL:VOLT'], ['meas', 'volt', 'meas:volt?']],
        ['*IDN?', ['*idn?'], [':*idn?', 'idn?']],
        ['OUTPut<n>[:TRACk[:A]]', ['outp', 'OUTPUT2:trac:a'], ['trac']],
        ['reset', ['reset', 'RESET'], ['res']],
        ['TRIGger:{A|B}(1)+', ['trig:{a|b}(1)+'], ['trig:a']],
        ['MEASure[:VOLTage', [], ['meas', 'meas:volt']],
        [`${'[:A]'.repeat(40)}:B`, [], [`${':A'.repeat(40)}:C`]]
    ])('%s can be written in its ways only', (syntax, right, wrong) => {
        const fits = (header: string) => compileHeader(syntax).test(normalizeHeader(header));
        expect(right.filter(fits)).toEqual(right);
        expect(wrong.filter(fits)).toEqual([]);
        const catalog = new CommandCatalog({ commands: [define(syntax)], enums: [] });
        // The catalog first looks for the needed mnemonic, here VOLT for the first syntax, before
        // it compiles anything. That shortcut must not refuse a header that the expression alone
        // accepts.
        expect([...right, ...wrong].filter(header => catalog.find(header))).toEqual(right);
    });

    // Typing may stop only before a small letter: after "ma" comes X, and after "ch" comes a
    // digit, which has no small form.
    it.each([
        ['MAXimum', 'max', true],
        ['MAXimum', 'maxi', true],
        ['MAXimum', 'maximum', true],
        ['MAXimum', 'ma', false],
        ['MAXimum', 'maximums', false],
        ['CH1', 'ch', false],
        ['CH1', 'ch1', true]
    ])('%s can be typed as %s: %s', (mnemonic, typed, fits) => {
        expect(compareMnemonic(mnemonic, typed)).toBe(fits);
    });
});

it.each([
    [' +1.50000E+00 \n', 1.5],
    ['-Infinity', -Infinity],
    ['1.', '1.'],
    ['.5', '.5'],
    ['0x10', '0x10'],
    ['', ''],
    ['**ERROR: not connected\r\n', { error: '**ERROR: not connected' }]
])('reads the answer %j', (line, value) => {
    expect(parseScpiValue(line)).toEqual(value);
});

it('escapes a text for XML', () => {
    expect(quoteAttr(`a&b<'"\r\nc\n`)).toBe('a&amp;b&lt;&apos;&quot;&#13;c&#13;');
});

// Quoted texts are emptied before the line is split, so their semicolons and question marks don't
// count; a blank part after the last semicolon doesn't either.
it.each([
    ['VOLT?', 1, true],
    ['MEAS:VOLT? CH1;:CURR?\n*IDN?', 3, true],
    ['VOLT 12;VOLT?', 1, false],
    ['DISP:TEXT "Ready?;VOLT?"', 0, false],
    ["DISP? 'a;VOLT 12'; ", 1, true],
    ['v=VOLT?', 0, false]
])('%j asks %i questions (and nothing else: %s)', (line, count, isAll) => {
    expect([countQuestions(line), onlyAsks(line)]).toEqual([count, isAll]);
});
