/*
 * Tests the history of the command line on a localStorage that is replaced by a map and emptied
 * before each test. One test walks through a single history, the other lets two histories write
 * under the same key.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { CommandHistory, CONF_COMMANDS_HISTORY_SIZE } from './command-history.ts';

const storage = new Map<string, string>();
vi.stubGlobal('localStorage', { getItem: (key: string) => storage.get(key) ?? null, setItem: (key: string, text: string) => storage.set(key, text) });
beforeEach(() => storage.clear());

const instrument = { viewStateKey: (name: string) => `instrument/bench/${name}` };
const stored = () => JSON.parse(storage.get('instrument/bench/window/terminal/commands-history')!);

it('goes back and forth between the lines, with an empty one at either end', () => {
    const history = new CommandHistory(instrument);
    expect([history.next(), history.previous()]).toEqual(['', '']);
    for (const line of ['a', 'b', 'b']) history.add(line);
    // The cursor starts at 3, behind the newest line, and goes to 2, 1, 0 and -1, where it stays;
    // the way back is 0, 1, 2, 3 and again 3.
    expect([history.previous(), history.previous(), history.previous(), history.previous(), history.previous()]).toEqual(['b', 'b', 'a', '', '']);
    expect([history.next(), history.next(), history.next(), history.next(), history.next()]).toEqual(['a', 'b', 'b', '', '']);
    history.add('c');
    expect(history.previous()).toBe('c');
});

it('keeps what several inputs send, up to its size', () => {
    const [one, other] = [new CommandHistory(instrument), new CommandHistory(instrument)];
    one.add('first');
    other.add('second');
    one.add('third');
    expect(stored()).toEqual(['first', 'second', 'third']);
    // With the three lines from above that makes 1003, so exactly those three drop out.
    for (let index = 0; index < CONF_COMMANDS_HISTORY_SIZE; index++) other.add(String(index));
    expect(stored()).toHaveLength(CONF_COMMANDS_HISTORY_SIZE);
    expect(stored()[0]).toBe('0');
});
