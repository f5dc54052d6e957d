/*
 * Sends instrument definitions through a round trip: a package is imported as a project, the
 * project is built into a new package, and what that one holds is compared with what went in. The
 * helper importAndBuild does the whole trip, and the tests supply the packages, either zipped from
 * a shipped folder or put together from strings. Each test has a temporary folder of its own for
 * the package, the project and the unpacked results. The last two tests call the import directly,
 * to see what lies on the disk after a refusal and after a repeated import.
 */
import { existsSync } from 'node:fs';
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import '../../widgets/common/widgets-part.ts';
import { zipExtract } from '../../base/node/zip-reader.ts';
import { filesOfFolder, writeZip } from '../../base/node/zip-writer.ts';
import { buildExtensions } from '../../build/common/extension-build.ts';
import { commandLineFolders } from '../../build/node/expected-folders.ts';
import { provideExtensionWriter } from '../../instrument/common/extension/instrument-package.ts';
import type { CommandDefinition } from '../../instrument/common/scpi/command-definition.ts';
import { buildInstrumentExtension } from '../../instrument/node/extension/build-instrument-extension.ts';
import { loadCommandsFromExtensionFolder } from '../../instrument/node/extension/load-commands.ts';
import { loadInstrumentExtension } from '../../instrument/node/extension/load-instrument-extension.ts';
import { openProject } from '../../project/node/cli.ts';
import { generateExtensionGuid, importDefinition } from './import-definition.ts';

// Hands over the builder of instrument extensions at module level, so that it is in place before a
// test first reaches buildExtensions.
provideExtensionWriter(buildInstrumentExtension);

let folder: string;
beforeEach(async () => void (folder = await mkdtemp(join(tmpdir(), 'definition-'))));
// The folder has content by now, hence recursive; returning the promise makes vitest wait for the
// removal.
afterEach(() => rm(folder, { recursive: true }));

const SHIPPED = join(import.meta.dirname, '../../../resources/extensions');
/**
 * Sorts a copy, so first.commands still has its built order when the second round is compared with
 * it.
 */
const byName = (commands: CommandDefinition[]) => commands.toSorted((a, b) => (a.name < b.name ? -1 : 1));

/** Imports a package as a project, builds that, and answers what the new package holds. */
async function importAndBuild(zipPath: string) {
    // The import takes "My Meter" from this path, as the name of the folder beside the project and
    // as the source of the GUID.
    const projectPath = join(folder, 'My Meter.qel-project');
    await importDefinition(zipPath, projectPath);
    const { store, failures } = await openProject(projectPath);
    expect(failures).toEqual([]);
    const [path] = await buildExtensions(store, commandLineFolders);
    // A second call in the same test gets another folder, so what the first one unpacked stays for
    // comparison.
    const unpacked = await mkdtemp(join(folder, 'unpacked-'));
    await zipExtract(path!, unpacked);
    return { store, path: path!, unpacked, extension: (await loadInstrumentExtension(unpacked))!, ...(await loadCommandsFromExtensionFolder(unpacked, 'docs:')) };
}

test.each(['7b1e4c52-90f3-4d0b-a6c8-52e1f7c3b9de', 'd0bd5af9-6a75-4a5e-8f0e-3d6e9d0a7c41'])('the extension %s, imported as a project and built again, offers the same', async id => {
    const source = join(SHIPPED, id);
    const zip = join(folder, 'original.zip');
    await writeZip(zip, filesOfFolder(source));
    // The yardstick is read straight from the shipped folder, past zip, import and build, but with
    // the same "docs:" prefix, so that help links can be compared.
    const original = { extension: (await loadInstrumentExtension(source))!, ...(await loadCommandsFromExtensionFolder(source, 'docs:')) };

    const first = await importAndBuild(zip);
    expect(first.store.project!.scpi!.subsystems.map(({ name }) => name)).toEqual(expect.arrayContaining(['Common commands', 'SYSTem']));
    // The first trip may change the order of the commands, so both sides are sorted.
    expect(byName(first.commands)).toEqual(byName(original.commands));
    expect(first.enums).toEqual(original.enums);
    expect(first.extension.properties.properties).toEqual(original.extension.properties.properties);
    expect(first.extension).toMatchObject({ id: generateExtensionGuid('My Meter'), name: original.extension.name, version: original.extension.revisionNumber, description: original.extension.description, image: 'image.png' });
    const pages = async (root: string) => (await readdir(root, { recursive: true })).filter(path => path.endsWith('.html')).sort();
    expect(await pages(first.unpacked)).toEqual(await pages(source));

    // The built package goes in again under the same project name. Now the order of the commands
    // must hold too, and the installation folder alone may differ, since each trip unpacks into a
    // new one.
    const second = await importAndBuild(first.path);
    expect(second.commands).toEqual(first.commands);
    expect(second.extension).toEqual({ ...first.extension, installationFolderPath: second.unpacked });
});

test('one of an instrument that speaks no SCPI keeps its shortcuts, dashboards and simulator', async () => {
    const zip = join(folder, 'bath.zip');
    const action = { type: 'commands', data: 'GO' };
    const brivon = {
        properties: { connection: { webSimulator: { src: 'sim/index.html' } } },
        shortcuts: [{ id: '1', name: 'Go', action, keybinding: '', showInToolbar: true, requiresConfirmation: false }],
        dashboards: [{ title: 'Panel', icon: 'material:bolt' }],
        instrumentCommands: [{ command: 'GO', helpLink: 'go?.html#now' }, { command: 'WEB', helpLink: 'https://example.com/web' }]
    };
    const dashboard = JSON.stringify({ settings: { general: { title: 'Panel', icon: 'material:bolt' } } });
    const files = { 'package.json': JSON.stringify({ id: 'bath', name: 'bath', displayName: 'Thermal Bath', version: '3.1', brivon }), 'docs/go?.html': '<p>', 'd0.qel-project': dashboard, 'sim/index.html': '<p>', 'sim/bath.js': '' };
    await writeZip(zip, Object.entries(files).map(([name, data]) => ({ name, data })));
    const { extension, commands } = await importAndBuild(zip);
    expect(extension).toMatchObject({ displayName: 'Thermal Bath', version: '3.1', commandsProtocol: 'PROPRIETARY', properties: brivon });
    // The question mark belongs to the name of the page, so it must be %3F in the link, or the
    // rest would read as a query. The import turns it back into "?" for the project, and the built
    // package has it escaped again. The web address passes unchanged.
    expect(commands.map(({ name, helpLink }) => [name, helpLink])).toEqual([['GO', 'docs:/go%3F.html#now'], ['WEB', 'https://example.com/web']]);
    // Nothing in package.json names this script; it arrives because the import copies the whole
    // unpacked folder.
    expect(existsSync(join(folder, 'My Meter/sim/bath.js'))).toBe(true);
});

// An empty list is still defined, so the import runs the loader of commands and gets none. Without
// the key, a package that isn't SCPI skips the loader and takes an empty set.
test.each([{ instrumentCommands: [] }, {}])('one without commands is imported for what else it brings: %j', async commandSet => {
    const zip = join(folder, 'panel.zip');
    const brivon = { ...commandSet, dashboards: [{ title: 'Panel', icon: 'material:bolt' }] };
    const dashboard = JSON.stringify({ settings: { general: { title: 'Panel', icon: 'material:bolt' } } });
    await writeZip(zip, [{ name: 'package.json', data: JSON.stringify({ id: 'panel', name: 'panel', brivon }) }, { name: 'd0.qel-project', data: dashboard }]);
    const { extension, commands } = await importAndBuild(zip);
    expect([extension.properties.dashboards, commands]).toEqual([brivon.dashboards, []]);
});

// The first case fails on its "main" entry and the third on the folder ".git", after its
// definition was accepted. The message of the last comes from the loading that the import calls,
// not from the import itself. Each text need only be part of the error's message.
test.each<[string, Record<string, string>, string]>([
    ['of functions for charts', { 'package.json': '{"id":"a","brivon":{"main":"a.js"}}', 'a.js': '' }, 'This is not an instrument definition file.'],
    ['of another application', { 'package.json': '{"id":"a"}' }, 'This is not an instrument definition file.'],
    ['with programs for git', { 'package.json': '{"id":"a","brivon":{}}', 'docs/.git/config': '[core]fsmonitor=a' }, 'The package holds ".git"'],
    ['without anything known', { 'a.txt': '' }, 'Unknown extension type!']
])('a package %s is refused, and nothing is written', async (_, files, error) => {
    const zip = join(folder, 'a.zip');
    await writeZip(zip, Object.entries(files).map(([name, data]) => ({ name, data })));
    await expect(importDefinition(zip, join(folder, 'a.qel-project'))).rejects.toThrow(error);
    // Neither the folder "a" nor the project file was begun.
    expect(await readdir(folder)).toEqual(['a.zip']);
});

test('what else lies in the folder of the definition stays', async () => {
    const zip = join(folder, 'a.zip');
    await writeZip(zip, [{ name: 'package.json', data: '{"id":"a","name":"Meter","brivon":{"instrumentCommands":[{"command":"GO"}]}}' }]);
    await importDefinition(zip, join(folder, 'a.qel-project'));
    // The first import made the folder "a"; this file is not in the package, so the second import
    // must copy around it.
    await writeFile(join(folder, 'a/notes.txt'), 'mine');
    await importDefinition(zip, join(folder, 'a.qel-project'));
    expect(await readFile(join(folder, 'a/notes.txt'), 'utf8')).toBe('mine');
});
