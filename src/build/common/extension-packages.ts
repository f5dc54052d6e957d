/*
 * Gathers what goes into the package of each instrument extension, without writing anything. For
 * each definition it settles the file name, collects a section of properties and features, adds
 * commands, help, dashboards, simulator files and the image, and notes which paths outside the
 * project file are used. Whatever can't be used ends the work with a BuildException, mostly tied
 * to the object or property to correct. Some steps change the section that others filled, so their
 * order matters.
 */
import { decodeImage } from '../../assets/common/bitmaps/decode-image.ts';
import type { ExtensionDefinition } from '../../assets/common/instruments/extension-definition.ts';
import { isUsedIn } from '../../assets/common/instruments/shortcuts.ts';
import { fromBase64 } from '../../base/common/base64.ts';
import { messageOf } from '../../base/common/error-message.ts';
import { isRecord } from '../../base/common/is-record.ts';
import type { InstrumentExtensionSection } from '../../instrument/common/extension/instrument-extension.ts';
import type { InstrumentProperties } from '../../instrument/common/extension/instrument-properties.ts';
import type { InstrumentDefinition, InstrumentPackage } from '../../instrument/common/extension/instrument-package.ts';
import type { CommandDefinition, CommandEnum } from '../../instrument/common/scpi/command-definition.ts';
import { isExtensionId } from '../../platform/common/extensions/extension-ids.ts';
import { MessageType } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import { getFeatureHooks } from '../../project/common/project/features/feature-hooks.ts';
import { getProjectFeatures } from '../../project/common/project/features/project-features.ts';
import { objectToJS } from '../../project/common/file/object-writer.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import { getChildOfObject } from '../../project/common/model/value-object.ts';
import type { Project } from '../../project/common/project/project.ts';
import { resolvePath } from '../../project/common/store/file-paths.ts';
import { projectFiles } from '../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { BuildException } from './build-exception.ts';

/* From the definitions of instrument extensions in a project to what their packages are made of. */

/** A package that is ready to be written. */
export interface ExtensionPackage {
    definition: ExtensionDefinition;
    folder: string;
    fileName: string;
    content: InstrumentPackage;
    image: Uint8Array | undefined;
    /** The files and folders that go into it. */
    sources: string[];
}

/**
 * An empty name or id counts as missing. Such definitions are skipped without an error here.
 */
export const findDefinitionsToBuild = ({ project }: ProjectStore): ExtensionDefinition[] =>
    (project!.extensionDefinitions ?? []).filter(({ doNotBuild, extensionName, idfGuid }) => !doNotBuild && extensionName && idfGuid);

/** Puts together what all packages hold, and finds what keeps any of them from being built. */
export async function preparePackages(store: ProjectStore): Promise<ExtensionPackage[]> {
    const packages: ExtensionPackage[] = [];
    // One after another, so the first definition with a problem ends the loop and later ones
    // aren't looked at.
    for (const definition of findDefinitionsToBuild(store)) packages.push(await preparePackage(store, definition));
    // Needs the complete list, since a clash can only be seen between packages.
    refuseTwins(packages);
    return packages;
}

async function preparePackage(store: ProjectStore, definition: ExtensionDefinition): Promise<ExtensionPackage> {
    // Comes first so that a bad name is refused before any file is looked for.
    const fileName = getFileName(definition);
    const { project, isScpiInstrument } = store;
    const section = collectSection(project!, definition);
    const commands = isScpiInstrument ? collectScpiCommands(project!, definition) : collectInstrumentCommands(project!);
    // Some packages only bring dashboards and shortcuts.
    if (commands.length === 0) store.outputSectionsStore.write(Section.OUTPUT, MessageType.WARNING, `"${definition.name}" has no commands. Add what the instrument understands`, definition);
    // The dashboards are taken out of the definition's own data because the package lists them
    // separately, as absolute paths from findDashboards.
    const { useDashboardProjects, ...texts } = objectToJS(definition);
    const docFolder = await findHelp(store);
    // The section is put in by reference. When takeSimulatorFiles removes the file list from it a
    // few lines on, the list is gone from the package content too.
    const content: InstrumentPackage = {
        definition: texts as InstrumentDefinition,
        section,
        dashboards: await findDashboards(store, definition),
        simulatorFiles: takeSimulatorFiles(store, section),
        ...(docFolder !== undefined && { docFolder })
    };
    // SCPI commands stand beside the section, together with their enums, whereas those of other
    // instruments go into it. The section is already part of the content, so adding to it now is
    // enough.
    if (isScpiInstrument) content.scpi = { commands: commands as CommandDefinition[], enums: objectToJS(project!.scpi!.enums) as unknown as CommandEnum[] };
    else section.instrumentCommands = commands as InstrumentExtensionSection['instrumentCommands'];
    const imagePath = findImage(store, definition);
    // The sources are what the user is asked about before building. An image embedded in the
    // project has no path, and a missing help folder is undefined; the filter drops both.
    return {
        definition,
        folder: store.getAbsoluteFilePath(definition.buildFolder || '.'),
        fileName,
        content,
        image: await readImage(definition, imagePath),
        sources: [docFolder, imagePath, ...content.dashboards, ...content.simulatorFiles.map(([path]) => path)].filter(path => path !== undefined)
    };
}

/** The name must be one that every file system takes, and so must the id, which names the folder of the installed extension. */
function getFileName(definition: ExtensionDefinition): string {
    const { extensionName = '', idfRevisionNumber, idfGuid = '' } = definition;
    // "Meter" with revision "1.2" gives "Meter-1.2.zip", and without a revision "Meter.zip".
    const fileName = `${[extensionName, idfRevisionNumber].filter(Boolean).join('-')}.zip`;
    // The whole file name is checked under the key of the revision. The extension name is checked
    // before it, so when only the combination fails, the error points to the revision.
    const names = { extensionName, idfRevisionNumber: fileName, idfGuid };
    for (const [property, name] of Object.entries(names))
        if (!isExtensionId(name)) throw new BuildException(`No file can be called "${name}" on every system`, getChildOfObject(definition, property));
    return fileName;
}

/** Some systems take small and capital letters for the same. */
function refuseTwins(packages: readonly ExtensionPackage[]): void {
    const taken = new Map<string, ExtensionDefinition>();
    for (const { definition, folder, fileName } of packages) {
        // "Meter.zip" and "meter.zip" in one folder count as the same file, as do names that
        // differ only in how Unicode composes their characters. Equal names in different folders
        // are fine.
        const path = resolvePath(folder, `./${fileName}`).normalize('NFKC').toLowerCase();
        const other = taken.get(path);
        if (other) throw new BuildException(`"${other.name}" and "${definition.name}" would both be written to "${fileName}". Give one of them another name or version`, definition);
        taken.set(path, definition);
    }
}

/** What the package file takes from the definition, from its build configuration, and from the parts of the project that have something to add. */
function collectSection(project: Project, definition: ExtensionDefinition): InstrumentExtensionSection {
    // Undefined when no configuration has that name; the definition's own properties are then used
    // alone.
    const configuration = project.settings.build.configurations.find(({ name }) => name === definition.buildConfiguration);
    // The definition comes last and wins, but only by whole top-level keys: {a: 1, b: 2} with {b:
    // 3} gives {a: 1, b: 3}, while a "connection" in both is replaced, not merged.
    const section: InstrumentExtensionSection = { properties: { ...parseProperties(configuration), ...parseProperties(definition) } };
    const parts = project as unknown as Record<string, unknown>;
    // Only features that the project really has are asked. Their hooks add to the section
    // directly, and what they return is ignored.
    for (const { key } of getProjectFeatures())
        if (parts[key] !== undefined) for (const collect of getFeatureHooks(key, 'collectExtensionDefinitions')) collect(project, definition, section);
    // Set after the hooks, so the configuration's description replaces one that a hook may have
    // put there.
    if (configuration) section.moreDescription = configuration.description;
    return section;
}

function parseProperties(object: (QelObject & { name: string; properties?: string }) | undefined): InstrumentProperties {
    if (!object?.properties) return {};
    const refuse = (reason: string): never => {
        throw new BuildException(`The properties of "${object.name}" can't be read: ${reason}`, getChildOfObject(object, 'properties'));
    };
    try {
        const properties: unknown = JSON.parse(object.properties);
        // Valid JSON such as 5 is still refused, because the result is spread into an object.
        return isRecord(properties) ? properties : refuse('they are no record');
    } catch (error) {
        // The refusal above is thrown inside this try and lands here as well. Passing its message
        // on would wrap the same sentence twice, so the short reason is given again.
        return error instanceof BuildException ? refuse('they are no record') : refuse(messageOf(error));
    }
}

/** Those of the definition's build configuration. */
const collectScpiCommands = ({ scpi }: Project, { buildConfiguration }: ExtensionDefinition): CommandDefinition[] =>
    (scpi?.subsystems ?? []).flatMap(({ commands }) =>
        commands.filter(command => isUsedIn(command, buildConfiguration)).map(command => objectToJS(command) as unknown as CommandDefinition)
    );

/**
 * Takes over the command and, where it isn't empty, the help link; other fields stay out of the
 * package.
 */
const collectInstrumentCommands = ({ instrumentCommands }: Project): NonNullable<InstrumentExtensionSection['instrumentCommands']> =>
    (instrumentCommands?.commands ?? []).map(({ command, helpLink }) => ({ command, ...(helpLink && { helpLink }) }));

async function findHelp(store: ProjectStore): Promise<string | undefined> {
    const { general } = store.project!.settings;
    if (!general.commandsDocFolder) return undefined;
    const folder = store.getAbsoluteFilePath(general.commandsDocFolder);
    // No folder in the settings is fine, but one that is named and can't be found stops the build.
    if (!(await projectFiles().exists(folder)))
        throw new BuildException(`The documentation folder "${general.commandsDocFolder}" doesn't exist`, getChildOfObject(general, 'commandsDocFolder'));
    return folder;
}

async function findDashboards(store: ProjectStore, { useDashboardProjects }: ExtensionDefinition): Promise<string[]> {
    const paths: string[] = [];
    for (const dashboard of useDashboardProjects) {
        const path = dashboard.projectFilePath && store.getAbsoluteFilePath(dashboard.projectFilePath);
        // An empty path is treated like a file that doesn't exist, and the error leads to that
        // dashboard's entry.
        if (!path || !(await projectFiles().exists(path))) throw new BuildException(`The dashboard "${dashboard.projectFilePath ?? ''}" doesn't exist`, dashboard);
        paths.push(path);
    }
    return paths;
}

/** The installed extension has them in its folder, and needs no list. */
function takeSimulatorFiles(store: ProjectStore, { properties }: InstrumentExtensionSection): InstrumentPackage['simulatorFiles'] {
    const webSimulator = properties?.connection?.webSimulator as { files?: unknown } | undefined;
    const files = webSimulator?.files;
    // Removed before the check below, so a value that is no list doesn't get into the package
    // either. The properties were parsed anew for this package, so the text in the project stays
    // as it is.
    delete webSimulator?.files;
    if (!Array.isArray(files)) return [];
    // Each entry is a pair of a source path and a name. Only the path is made absolute, and String
    // guards against other types, as the JSON can hold anything.
    return files.map(([path, name]) => [store.getAbsoluteFilePath(String(path)), String(name)]);
}

/** Nothing for one that stands in the project itself. */
const findImage = (store: ProjectStore, { image }: ExtensionDefinition): string | undefined =>
    image && !image.startsWith('data:image') ? store.getAbsoluteFilePath(image) : undefined;

async function readImage(definition: ExtensionDefinition, path: string | undefined): Promise<Uint8Array | undefined> {
    const { image, name } = definition;
    if (!image) return undefined;
    try {
        // Without a path the image is a data URL, whose Base64 part starts after the first comma.
        const bytes = path === undefined ? fromBase64(image.slice(image.indexOf(',') + 1)) : await projectFiles().read(path);
        // Decoded only to find out whether it is an image that can be read. The result is dropped,
        // and the package gets the bytes as they were.
        await decodeImage(bytes);
        return bytes;
    } catch (error) {
        throw new BuildException(`The image of "${name}" can't be used: ${messageOf(error)}`, getChildOfObject(definition, 'image'));
    }
}
