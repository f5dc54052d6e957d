/*
 * Checks or builds the packages of a project's instrument extensions, with the outcome going
 * through report. Both ways start with preparePackages, which throws on the first obstacle;
 * checking stops there and throws the result away. Building then asks about the content, opens
 * each destination folder and writes the packages one after another. Definitions that lack a name
 * or id are mentioned after that.
 */
import { messageOf } from '../../base/common/error-message.ts';
import { buildInstrumentExtension } from '../../instrument/common/extension/instrument-package.ts';
import { MessageType } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import { isValidUrl, resolvePath } from '../../project/common/store/file-paths.ts';
import { projectFiles } from '../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { BuildException } from './build-exception.ts';
import type { BuildFolders } from './build-folder.ts';
import { report, writeCounts, writeEnd } from './build-report.ts';
import { agreeToContent, openDestination } from './expected-places.ts';
import { findDefinitionsToBuild, preparePackages } from './extension-packages.ts';

/** Finds all that would keep the packages of the project's instrument extensions from being built. */
export const checkExtensions = (store: ProjectStore): Promise<void> =>
    report(store, findDefinitionsToBuild(store).length > 0, async () => {
        await preparePackages(store);
        writeCounts(store);
    });

/** Makes the packages of the instrument extensions that the project describes, and answers their paths. */
export async function buildExtensions(store: ProjectStore, folders: BuildFolders): Promise<string[]> {
    // Filled inside the callback, and only after a package is written, so it names finished files
    // alone.
    const paths: string[] = [];
    await report(store, findDefinitionsToBuild(store).length > 0, async write => {
        const start = performance.now();
        const { build } = store.project!.settings;
        // Relative folders are resolved from the project's file, so there must be one, and it must
        // not be a web address.
        if (!store.filePath || isValidUrl(store.filePath)) throw new BuildException('Save the project first: its packages are written to a place beside it');
        if (!(await projectFiles().exists(store.getAbsoluteFilePath(build.destinationFolder || '.')))) throw new BuildException('Cannot find destination folder.', build);
        const packages = await preparePackages(store);
        writeCounts(store);
        // Asked for all packages together before the first is written, so that a refusal here
        // leaves no part of them behind.
        await agreeToContent(folders, packages.flatMap(({ sources }) => sources), store.filePath);
        for (const { definition, folder: path, fileName, content, image } of packages) {
            const folder = await openDestination(folders, path, store.filePath);
            try {
                const file = resolvePath(path, `./${fileName}`);
                // The error is thrown again with the definition attached, so that the message can
                // lead to the extension it concerns. An image that is undefined adds no key at
                // all.
                await buildInstrumentExtension({ path: file, content: new TextEncoder().encode(JSON.stringify(content)), ...(image && { image }) }).catch(error => {
                    throw new BuildException(messageOf(error), definition);
                });
                paths.push(file);
                write(`Instrument definition file "${fileName}" built.`);
            } finally {
                // The folder is given back even when building fails, and before the next package
                // opens its own, which may be the same one.
                await folder.release();
            }
        }
        writeEnd(write, start, 'successfully finished');
    });
    tellIncomplete(store);
    return paths;
}

/** Without them a definition has neither a file nor an id, and is left out. */
function tellIncomplete({ project, outputSectionsStore }: ProjectStore): void {
    for (const definition of project!.extensionDefinitions ?? []) {
        const { name, doNotBuild, extensionName, idfGuid } = definition;
        // Has to mirror the filter in findDefinitionsToBuild: a definition that fails it is
        // mentioned here, unless the user has turned it off.
        if (!doNotBuild && !(extensionName && idfGuid))
            outputSectionsStore.write(Section.OUTPUT, MessageType.WARNING, `"${name}" is left out: it needs a ZIDI name and a GUID`, definition);
    }
}
