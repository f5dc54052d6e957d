/*
 * Turns the package of an instrument definition into a project file with a folder of the same name
 * beside it. The package is unpacked into a temporary folder, where its extension, commands and
 * file names are read and checked; from these comes the project, and only then is the destination
 * touched.
 */
import { createHash } from 'node:crypto';
import { readdir } from 'node:fs/promises';
import { dirname, join, relative, sep } from 'node:path';
import { getFileNameWithoutExtension } from '../../base/common/file-names.ts';
import { copyDir, getTempDirPath } from '../../base/node/files.ts';
import { isGitsOwn } from '../../base/node/paths-inside.ts';
import { writeFileSafely } from '../../base/node/safe-write.ts';
import { zipExtract } from '../../base/node/zip-reader.ts';
import type { CommandSet } from '../../instrument/common/scpi/command-definition.ts';
import { loadCommandsFromExtensionFolder } from '../../instrument/node/extension/load-commands.ts';
import { loadInstrumentExtension } from '../../instrument/node/extension/load-instrument-extension.ts';
import { makeDefinitionProject } from '../common/definition-project.ts';

/** Nothing is written before the whole package is understood. */
export async function importDefinition(zipPath: string, projectPath: string): Promise<void> {
    const name = getFileNameWithoutExtension(projectPath);
    const { path: unpacked, remove } = await getTempDirPath();
    try {
        await zipExtract(zipPath, unpacked);
        const extension = await loadInstrumentExtension(unpacked);
        if (!extension || 'main' in extension.properties || 'node-module' in extension.properties) throw new Error('This is not an instrument definition file.');
        // An empty list of commands counts as having some; SCPI packages are loaded even without
        // the list.
        const hasCommands = extension.commandsProtocol === 'SCPI' || extension.properties.instrumentCommands !== undefined;
        const commands = hasCommands ? await loadCommands(unpacked) : { commands: [], enums: [] };
        const entries = await readdir(unpacked, { recursive: true, withFileTypes: true });
        // Looks at folders as well as files, so an empty folder of such a name is refused too.
        const foreign = entries.find(entry => isGitsOwn(entry.name));
        if (foreign) throw new Error(`The package holds "${foreign.name}". What stands in there can name programs that git runs beside the project`);
        // Paths are relative with forward slashes on each system: docs\a.html on Windows becomes
        // docs/a.html.
        const files = entries.filter(entry => entry.isFile()).map(entry => relative(unpacked, join(entry.parentPath, entry.name)).replaceAll(sep, '/'));
        const project = makeDefinitionProject({ name, extension, commands, files: files.sort(), guid: generateExtensionGuid(name) });
        // The project file comes last, so a failed copy leaves no new project that names files
        // which aren't there.
        await copyDir(unpacked, join(dirname(projectPath), name));
        await writeFileSafely(projectPath, JSON.stringify(project, undefined, 4));
    } finally {
        await remove();
    }
}

const DOCS = 'docs:';

/** With help links as a project has them. */
async function loadCommands(folder: string): Promise<CommandSet> {
    const { commands, enums } = await loadCommandsFromExtensionFolder(folder, DOCS);
    // "docs:/go%3F.html#now" loses its first six characters, the prefix and the slash, and becomes
    // "go?.html#now". Links without the prefix, such as web addresses, stay as they are.
    for (const command of commands) if (command.helpLink?.startsWith(DOCS)) command.helpLink = command.helpLink.slice(DOCS.length + 1).replaceAll('%3F', '?');
    return { commands, enums };
}

/** The same for the same name, so that a definition that is imported again stays the extension that it was. */
export function generateExtensionGuid(name: string): string {
    // The hash has 64 hex digits and the pattern takes 32, one for each x in turn, so the iterator
    // can't run dry.
    const digits = createHash('sha256').update(name).digest('hex')[Symbol.iterator]();
    return 'xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx'.replaceAll('x', () => digits.next().value!);
}
