/*
 * Builds the content of a project from an unpacked instrument extension, as a plain object that
 * the caller can write out. The descriptor supplies the settings, shortcuts and extension
 * definition, and the command set becomes SCPI subsystems or, for another protocol, a flat list.
 * The list of unpacked files decides which documentation, dashboards and simulator files are
 * referred to. Paths to them start with the extension's name, as the package lies in a folder of
 * that name beside the project.
 */
import type { InstrumentExtensionDescriptor } from '../../instrument/common/extension/instrument-extension.ts';
import { getDashboardFile, type InstrumentProperties } from '../../instrument/common/extension/instrument-properties.ts';
import type { CommandDefinition, CommandSet } from '../../instrument/common/scpi/command-definition.ts';
import { splitCommandToMnemonics } from '../../instrument/common/scpi/mnemonic-tree.ts';

/** An instrument extension whose package was unpacked into a folder beside the project, which has the name of both. */
export interface UnpackedDefinition {
    name: string;
    extension: InstrumentExtensionDescriptor;
    /** Help links are seen from the folder "docs". */
    commands: CommandSet;
    /** The files of the package, by their paths in it. */
    files: readonly string[];
    /**
     * Written to the definition as `idfGuid`.
     */
    guid: string;
}

/** The content of a project from which the extension can be built again, as one of its own. */
export function makeDefinitionProject(definition: UnpackedDefinition): object {
    const { name, extension, commands, files } = definition;
    const isScpi = extension.commandsProtocol === 'SCPI';
    const { shortcuts = [], moreDescription } = extension.properties;
    return {
        settings: {
            general: {
                projectType: 'zidi',
                projectVersion: 'v3',
                commandsProtocol: extension.commandsProtocol,
                ...(files.some(file => file.startsWith('docs/')) && { commandsDocFolder: `${name}/docs` })
            },
            build: { configurations: [{ name: 'Default', description: moreDescription }], files: [], destinationFolder: '.' }
        },
        ...(isScpi ? { scpi: createScpi(commands) } : { instrumentCommands: { commands: commands.commands.map(({ name, helpLink }) => ({ command: name, helpLink })) } }),
        shortcuts: { shortcuts },
        extensionDefinitions: createExtensionDefinitions(definition)
    };
}

/**
 * Descriptor fields that may be empty have a second choice: the name for a missing display name,
 * the version for a missing revision number.
 */
function createExtensionDefinitions({ name, extension, files, guid }: UnpackedDefinition): object[] {
    // Dashboard files are named by their position in the list, and one that was not unpacked is
    // dropped, so the project refers to no absent file.
    const dashboards = (extension.properties.dashboards ?? []).map((_, index) => getDashboardFile(index)).filter(file => files.includes(file));
    return [
        {
            name,
            description: extension.description,
            buildConfiguration: 'Default',
            buildFolder: '.',
            extensionName: name,
            ...(extension.image && { image: `${name}/${extension.image}` }),
            idn: '',
            properties: writeProperties(name, extension.properties.properties, files),
            idfName: extension.displayName || extension.name,
            idfShortName: extension.shortName,
            idfFirmwareVersion: '1.0',
            idfGuid: guid,
            idfRevisionNumber: extension.revisionNumber || extension.version,
            idfDescription: extension.description,
            idfSupportedModels: extension.supportedModels,
            idfRevisionComments: extension.revisionComments,
            idfAuthor: extension.author,
            sdlFriendlyName: '',
            useDashboardProjects: dashboards.map(file => ({ projectFilePath: `${name}/${file}` }))
        }
    ];
}

/** What belongs to no other part of the package belongs to the page that behaves like the instrument. */
function writeProperties(name: string, properties: InstrumentProperties = {}, files: readonly string[]): string {
    // No properties give an empty text, not "{}".
    if (Object.keys(properties).length === 0) return '';
    const { connection } = properties;
    if (!connection?.webSimulator) return JSON.stringify(properties, undefined, 2);
    // Leaves out the documentation, the package's own files and the numbered dashboards. IDF and
    // SDL files are left out at the top level only: "a.idf" goes, "sub/a.idf" stays.
    const own = files.filter(file => !/^docs\/|^[^/]*\.(idf|sdl)$|^(package\.json|image\.png|\.editable|d\d+\.qel-project)$/i.test(file));
    // Pairs the path seen from the project with the path inside the package, such as
    // "Name/sim/a.js" with "sim/a.js". The descriptor's own objects are copied, not changed.
    const webSimulator = { ...connection.webSimulator, files: own.map(file => [`${name}/${file}`, file]) };
    return JSON.stringify({ ...properties, connection: { ...connection, webSimulator } }, undefined, 2);
}

/** Commands stand in subsystems by their first mnemonic. */
function createScpi({ commands, enums }: CommandSet): object {
    // A map keeps the order in which subsystems first appear, and commands keep theirs within
    // each.
    const subsystems = new Map<string, CommandDefinition[]>();
    for (const command of commands) {
        const name = findSubsystem(command.name);
        subsystems.set(name, [...(subsystems.get(name) ?? []), command]);
    }
    return { subsystems: Array.from(subsystems, ([name, commands]) => ({ name, commands })), enums };
}

/**
 * "*IDN?" goes to the common commands, and an optional first mnemonic loses its brackets:
 * "[SOURce]" becomes "SOURce". Empty pieces are skipped; if nothing else is left, the subsystem's
 * name is empty.
 */
function findSubsystem(command: string): string {
    const mnemonic = splitCommandToMnemonics(command).find(piece => piece !== '') ?? '';
    if (mnemonic.startsWith('*')) return 'Common commands';
    return mnemonic.startsWith('[') ? mnemonic.slice(1, -1) : mnemonic;
}
