import { readdir } from 'node:fs/promises';
import { parseXmlString } from '../../../base/common/xml.ts';
import { readPackageFile } from '../../../platform/node/extensions/package-file.ts';
import { realPathInside } from '../../../platform/node/server/folder-files.ts';
import { getHelpAddress } from '../../common/extension/help-links.ts';
import type { InstrumentExtensionSection } from '../../common/extension/instrument-extension.ts';
import { buildCommands, buildEnums } from '../../common/extension/sdl-reader.ts';
import type { CommandSet } from '../../common/scpi/command-definition.ts';
import { readDefinition, readIdf } from './load-instrument-extension.ts';

/**
 * The command set of the extension in a folder: from its definition files or, without them, from its package file. Help
 * links begin with `docsUrl`, the address under which the folder "docs" is shown.
 */
export async function loadCommandsFromExtensionFolder(folder: string, docsUrl: string): Promise<CommandSet> {
    const text = await readSdl(folder).catch(error => console.warn(`The commands in ${folder} can't be read:`, error));
    if (text === undefined) return loadPackageCommands(folder, docsUrl);
    const sdl = parseXmlString(text);
    return sdl ? { commands: buildCommands(sdl, docsUrl), enums: buildEnums(sdl) } : { commands: [], enums: [] };
}

/** The file with the commands, which the definition file names; nothing when there is none. */
async function readSdl(folder: string): Promise<string | undefined> {
    const idf = await readIdf(folder);
    const name = idf?.childrenNamed('File').find(file => file.attribute('type') === 'sdl')?.attribute('name');
    if (!name) return undefined;
    const path = (await realPathInside(folder, name)) ?? (await findInOtherCase(folder, name));
    if (!path) console.warn(`The file with the commands, "${name}", is missing in ${folder}`);
    return path && readDefinition(path);
}

/** Where the file was named, upper and lower case may have been the same. */
async function findInOtherCase(folder: string, name: string): Promise<string | undefined> {
    const found = (await readdir(folder)).find(other => other.toLowerCase() === name.toLowerCase());
    return found && realPathInside(folder, found);
}

async function loadPackageCommands(folder: string, docsUrl: string): Promise<CommandSet> {
    const { brivon } = await readPackageFile<InstrumentExtensionSection>(folder);
    if (!brivon?.instrumentCommands) throw new Error(`The extension in ${folder} describes no commands`);
    const commands = brivon.instrumentCommands.map(({ command, helpLink }) => ({
        name: command,
        description: '',
        helpLink: helpLink && getHelpAddress(docsUrl, helpLink),
        parameters: [],
        response: { type: [{ type: 'any' as const }] },
        sendsBackDataBlock: false
    }));
    return { commands, enums: [] };
}
