/*
 * Runs the real commands on a project file in a temporary folder and looks at exit status, printed
 * lines and what the file holds afterwards. Each test gets a new folder, while the list of lines
 * is shared and emptied before each.
 */
import { once } from 'node:events';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { projectCommands } from './cli.ts';

let folder: string;
let path: string;
const lines: string[] = [];

beforeEach(async () => {
    folder = await mkdtemp(join(tmpdir(), 'project-'));
    path = join(folder, 'a.qel-project');
    lines.length = 0;
    // The folder has another name in each run, so its path is replaced by FILE to make lines
    // comparable.
    vi.spyOn(console, 'log').mockImplementation(line => void lines.push(String(line).replace(path, 'FILE')));
});
afterEach(() => rm(folder, { recursive: true }));

const run = (name: string) => projectCommands.find(command => command.name === name)!.run(path);
const write = (general: object, parts = {}) => writeFile(path, JSON.stringify({ settings: { general, build: {} }, ...parts }));

test('check lists each fault with its place', async () => {
    // The first resource is the project file itself, which exists. Only the second is missing,
    // hence the index 1 in the message.
    await write({ projectType: 'dashboard', resourceFiles: [{ filePath: 'a.qel-project' }, { filePath: 'gone.txt' }] });
    expect(await run('check')).toBe(1);
    expect(lines).toEqual(["error: settings/general/resourceFiles/1/filePath: File doesn't exist", 'FILE: 1 error, 0 warnings']);
    await write({});
    expect(await run('check')).toBe(0);
});

test('a device of the own network, which no window can ask about, is asked for nothing', async () => {
    const asked: string[] = [];
    const device = createServer(({ url }, response) => void response.end(asked.push(url!))).listen(0, '127.0.0.1');
    // The port is chosen by the system and known only once the server listens.
    await once(device, 'listening');
    const { port } = device.address() as AddressInfo;
    await write({ projectType: 'dashboard', imports: [{ projectFilePath: `http://127.0.0.1:${port}/output?on` }] });
    // The import that was refused counts as an error, though the device never heard of it.
    expect(await run('check')).toBe(1);
    expect(asked).toEqual([]);
    device.close();
});

test('check names what it has not looked at', async () => {
    // An empty list isn't worth a line, but an empty object is: `bitmaps` goes unnamed, `texts`
    // doesn't.
    await write({ projectType: 'dashboard' }, { fonts: [{ name: 'a' }], bitmaps: [], texts: {} });
    expect(await run('check')).toBe(0);
    expect(lines).toEqual(['not checked: fonts', 'not checked: texts', 'FILE: 0 errors, 0 warnings in what was checked']);
});

test('format writes the usual form, and then has nothing to change', async () => {
    await write({ title: 'A', projectType: 'dashboard' });
    expect(await run('format')).toBe(0);
    const text = await readFile(path, 'utf8');
    // The title was written first, so this shows that saving sets the order of keys.
    expect(Object.keys(JSON.parse(text).settings.general).slice(0, 2)).toEqual(['objID', 'projectType']);
    await run('format');
    expect([lines, await readFile(path, 'utf8')]).toEqual([['FILE: written', 'FILE: unchanged'], text]);
});

test('format leaves alone what it cannot read', async () => {
    await writeFile(path, '{"settings": ');
    // The command rejects instead of answering a status, and does so before it writes.
    await expect(run('format')).rejects.toThrow('is no valid project file');
    expect(await readFile(path, 'utf8')).toBe('{"settings": ');
});
