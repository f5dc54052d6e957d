/*
 * Checks the command line helpers and the search of `TerminalState` against a catalog of six
 * entries, with the extension lookup and the storage replaced. Before each test a new state is
 * made and its catalog awaited, so that most tests search a loaded tree. The switch that links
 * search and line belongs to the module, not to the state, and so outlives a test.
 */
import { autorun } from 'mobx';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { CommandCatalog } from '../../../instrument/common/scpi/command-catalog.ts';
import { completeCommand, writeInShort } from './complete-command.ts';
import { joinLines } from './join-lines.ts';
import { searchTextOf } from './search-text.ts';
import { TerminalState } from './terminal-state.ts';

/**
 * `vi.mock` is hoisted above the imports, yet its factory may use these constants, because the
 * functions in it read them only when they are called.
 */
const COMMANDS = ['*IDN?', '*RST', '[SOURce[<n>]]:VOLTage[:LEVel]', '[SOURce[<n>]]:VOLTage[:LEVel]?', 'MEASure[:SCALar]:VOLTage[:DC]?', 'OUTPut<n>:STATe'];
const extension = { id: 'bench' };
vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => {} });
vi.mock('../../../instrument/browser/instrument-extensions.ts', () => ({
    findInstrumentExtension: () => extension,
    loadCommandCatalog: async () => new CommandCatalog({ commands: COMMANDS.map(name => ({ name, description: '', parameters: [] })), enums: [] })
}));

let state: TerminalState;

beforeEach(async () => {
    state = new TerminalState({ instrumentExtensionId: 'bench' });
    // Reading `commandsTree` starts the load. The lookup gives the same extension object each
    // time, so later reads get this same tree.
    await state.commandsTree.waitLoad();
});

// Covers targets in braces, assignments, numbers in braces and an equals sign inside a string. In
// "v = ?MEAS" the question mark stays, since a blank stands between it and the equals sign when
// the leading signs are taken off.
it.each([
    ['MEAS:VOLT? (@1)', 'MEAS:VOLT'],
    ['{channel} MEAS:VOLT? 1', 'MEAS:VOLT'],
    ['v = MEAS:VOLT?', 'MEAS:VOLT'],
    ['v = ?MEAS', '?MEAS'],
    ['SOUR{n}:VOLT 5', 'SOUR:VOLT'],
    ['DISP:TEXT "a = b"', 'DISP:TEXT'],
    ['{', ''],
    ['', '']
])('searches for the command of "%s"', (line, text) => {
    expect(searchTextOf(line)).toBe(text);
});

// The blank line and the semicolon after "VOLT 1" go. VOLT and CURR get a colon, while "*RST",
// ":OUTP ON" and "*OPC?" keep their beginnings.
it('makes one line of pasted lines', () => {
    expect(joinLines('*RST\r\nVOLT 1;\n\n  CURR 2\n:OUTP ON\n*OPC?\n')).toBe('*RST;:VOLT 1;:CURR 2;:OUTP ON;*OPC?');
});

describe('the search', () => {
    it('follows the command line and selects what it finds first', () => {
        state.command = 'volt';
        expect(state.foundNodes.map(({ label }) => label)).toEqual(['[SOURce[<n>]]:VOLTage[:LEVel]', 'MEASure[:SCALar]:VOLTage[:DC]?']);
        expect(state.selectedNodeIndex).toBe(0);
        // Two nodes are found, so a step back from index 0 wraps to 1, and the step forward
        // returns to 0.
        state.selectPreviousNode();
        expect(state.selectedNodeIndex).toBe(1);
        state.selectNextNode();
        expect(state.selectedNode?.commandSyntax?.name).toBe('[SOURce[<n>]]:VOLTage[:LEVel]');
        // The catalog names hold no typed numbers, so these are found by the text without digits,
        // such as "SOUR:VOLT".
        for (const command of ['SOUR2:VOLT 5', ':SOUR2:VOLT 5', ':OUTP1']) {
            state.command = command;
            expect(state.foundNodes, command).toHaveLength(1);
        }
        state.command = 'nothing like it';
        expect(state.selectedNode).toBeUndefined();
        // The mark on the node itself has to go as well, not only the state's own selection.
        expect([...state.commandsTree.nodes()].some(({ selected }) => selected)).toBe(false);
    });

    it('selects what it finds also when the line was typed before the catalog was there', async () => {
        state = new TerminalState({ instrumentExtensionId: 'bench' });
        state.command = 'outp';
        await expect.poll(() => state.selectedNode?.commandSyntax?.name).toBe('OUTPut<n>:STATe');
    });

    it('is left alone while it is not linked, and catches up afterwards', () => {
        const searched: unknown[] = [];
        const stop = autorun(() => searched.push(state.searchText));
        // Turned on again below, or the tests after this one would run with an unlinked search.
        state.linkCommandInputWithDocumentationBrowser = false;
        state.command = '*RST';
        state.linkCommandInputWithDocumentationBrowser = true;
        stop();
        expect(searched).toEqual([undefined, '*RST']);
    });
});

// A part before the last must be a whole mnemonic, so "mea:vol" finds nothing. "outp" gets a 1
// because its number is mandatory, and a text that is complete already isn't offered again.
it.each([
    ['*', ['*IDN?', '*RST']],
    ['vol', ['VOLTage', 'VOLTage?']],
    ['sour2:v', ['SOURce2:VOLTage', 'SOURce2:VOLTage?']],
    [':meas:', [':MEASure:VOLTage?']],
    ['meas:scal:volt:d', ['MEASure:SCALar:VOLTage:DC?']],
    ['mea:vol', []],
    ['outp', ['OUTPut1:STATe']],
    ['OUTPut1:STATe', []],
    ['*RST;volt', []],
    ['*RST; :outp3:', [':OUTPut3:STATe']],
    ['volt 5', []],
    ['', []]
])('completes "%s"', (line, texts) => {
    const completions = completeCommand(state.commandsTree, line);
    expect(completions.map(({ text }) => text)).toEqual(texts);
    // `start` must point behind the last semicolon and its blank, so that a completion replaces
    // only the last command.
    for (const { start } of completions) expect(line.slice(start)).toBe(line.split(/; ?/).at(-1));
});

// A typed text without a digit, or one that doesn't fit the command, falls back to `makeItShort`;
// hence "SOUR2" leaves OUTPut with a 1.
it.each([
    ['[SOURce[<n>]]:VOLTage[:LEVel]', 'SOUR2:VOLT', 'SOURce2:VOLTage'],
    ['[SOURce[<n>]]:VOLTage[:LEVel]', 'volt', 'VOLTage'],
    ['[SOURce[<n>]]:VOLTage[:LEVel]?', ':sour2:volt:lev', 'SOURce2:VOLTage:LEVel?'],
    ['OUTPut[<n>]', 'OUTP2', 'OUTPut2'],
    ['OUTPut[<n>]', 'outp', 'OUTPut1'],
    ['OUTPut[<n>]', 'SOUR2', 'OUTPut1']
])('copies "%s" with the number that was typed: %s', (name, typed, text) => {
    expect(writeInShort({ name, parameters: [] }, typed)).toBe(text);
});
