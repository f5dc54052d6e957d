/*
 * Each folder of pages goes through the reader for its kind of instrument, and the result must
 * equal the JSON file that stands beside the folder under the same name.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { readCommandsManual } from './commands-manual.ts';
import { readScpiManual } from './scpi-manual.ts';

const MANUALS = join(import.meta.dirname, '../../../../tests/data/manuals');
const expected = (name: string) => JSON.parse(readFileSync(join(MANUALS, `${name}.json`), 'utf8'));

test.each(['layout-1', 'layout-2'])('the commands in a manual of %s are found, with their parameters and enumerations', async name => {
    const { subsystems, newEnums, messages } = await readScpiManual(join(MANUALS, name), []);
    const { scpi, messages: told } = expected(name);
    expect(subsystems).toEqual(scpi.subsystems);
    expect(newEnums).toEqual(scpi.enums);
    expect(messages).toEqual(told);
});

test('so are those of an instrument that speaks no SCPI', async () => {
    // Only these two properties are compared, with the name under the key that the JSON file uses;
    // whatever else a command carries doesn't count.
    const commands = (await readCommandsManual(join(MANUALS, 'proprietary'))).map(({ name, helpLink }) => ({ command: name, helpLink }));
    expect(commands).toEqual(expected('proprietary').instrumentCommands.commands);
});
