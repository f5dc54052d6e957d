/*
 * Makes a project from files, either by adapting a template or by copying an example with its
 * resource files. Both become a `Recipe`, which names the files that need the user's consent and
 * can write them into a given folder. `createFromFiles` first compares those names with the target
 * and may answer with a question. Otherwise the recipe fills a separate folder, whose files are
 * moved to the target at the end. A failure removes that folder and goes on to the caller, with
 * the place from `stepAt` where one was given.
 */
import { join, relative, resolve, sep } from 'node:path';
import { fileExists, writeBinaryData, writeTextFile } from '../../base/node/files.ts';
import { adaptProject } from '../common/adapt-project.ts';
import type { ExampleEntry } from '../common/examples.ts';
import type { CreationResult, FileCreation } from '../common/new-projects-service.ts';
import { PROJECT_EXTENSION, PROJECT_SOURCES } from '../common/sources.ts';
import { buildsOnFirmware } from '../common/template-files.ts';
import { CreationProblem, stepAt } from './creation-problem.ts';
import { NewFolder } from './new-folder.ts';
import { pathInProject, pathInside } from '../../base/node/paths-inside.ts';
import { parseProject, type ProjectSources } from './project-sources.ts';

/**
 * Also searched for as plain text in finished projects, to learn whether they need the file.
 */
const FONT = 'Oswald-Medium.ttf';

type TemplateSource = Extract<FileCreation['source'], { template: string }>;

/** What writes the files of one project into a folder, and their names there. */
interface Recipe {
    /**
     * Relative to the project's folder. Files that are kept when they exist, such as the font of a
     * template, are not listed.
     */
    files: readonly string[];
    /**
     * The folder is the one being filled, not the final target.
     */
    write(folder: string): Promise<void>;
}

/** Makes a project of a built-in template, or of an example's files. */
export async function createFromFiles(request: FileCreation, sources: ProjectSources, findExample: (id: string) => Promise<ExampleEntry>): Promise<CreationResult> {
    // Made absolute because the paths below are compared with `replace` as plain strings.
    const folder = resolve(request.folder);
    const { source, name, replace } = request;
    const recipe = 'example' in source ? exampleRecipe(await findExample(source.example), name, sources) : templateRecipe(source, name, folder, sources);
    const exists: string[] = [];
    for (const file of recipe.files) if (await fileExists(join(folder, file))) exists.push(join(folder, file));
    // One path without consent stops everything. The whole list is returned, so with a and b
    // present and only a agreed to, the answer is both, ready to be sent back as `replace`.
    if (exists.some(path => !replace.includes(path))) return { exists };

    const grown = await stepAt('location', () => NewFolder.forFiles(folder));
    try {
        // A link in the new place could lead elsewhere.
        if (await fileExists(folder)) for (const file of recipe.files) pathInside(folder, file);
        // What the recipe writes goes to the separate folder, so an error in the middle leaves no
        // half project in the target.
        await recipe.write(grown.path);
        await stepAt('location', () => grown.moveFiles());
    } catch (error) {
        await grown.remove();
        throw error;
    }
    return { filePath: join(folder, name + PROJECT_EXTENSION) };
}

/**
 * `target` serves to look for existing files and to work out relative paths, while writing goes to
 * the folder that `write` is given.
 */
function templateRecipe(source: TemplateSource, name: string, target: string, sources: ProjectSources): Recipe {
    const { type, template, templatesFolder, options } = source;
    const needsMaster = buildsOnFirmware(type);
    const downloadsMaster = needsMaster && options.zarboProjectOption === 'download';
    const load = (path: string) => sources.loadTemplateFile(path, templatesFolder);
    /** More characters are taken from it. Templates of the user may name the font without having it. */
    const loadFont = () => load(`templates/${FONT}`).catch(() => sources.loadTemplateFile(`templates/${FONT}`, ''));
    /** Several projects of one folder share such a file. */
    const writeShared = async (folder: string, file: string, read: () => Promise<Uint8Array>) => {
        // Looks in the target but writes to the other folder. An existing file is kept and its
        // source is not even read.
        if (await fileExists(join(target, file))) return;
        // Read outside the step below, so that a missing source is not blamed on the location.
        const data = await read();
        await stepAt('location', () => writeBinaryData(join(folder, file), data));
    };
    return {
        files: [name + PROJECT_EXTENSION],
        async write(folder) {
            const project = await stepAt('project', async () => parseProject(await load(template)));
            let masterProject: string | undefined;
            let masterText = '';
            if (downloadsMaster) {
                const { v3, older } = PROJECT_SOURCES.zarboProject;
                const readMaster = async () => {
                    // The text is kept for the search for the font below. It stays empty when the
                    // target already has the firmware project.
                    masterText = JSON.stringify(parseProject(await load(options.projectVersion === 'v3' ? v3 : older)), undefined, 2);
                    return Buffer.from(masterText);
                };
                await stepAt('zarboProjectFileDownload', () => writeShared(folder, PROJECT_SOURCES.zarboProjectFile, readMaster));
                masterProject = `.${sep}${PROJECT_SOURCES.zarboProjectFile}`;
            } else if (needsMaster) {
                // Relative to the target, because the reference must hold after the move: from
                // `/p/Lamp` to `/m.qel-project` it is `../../m.qel-project`.
                masterProject = relative(target, options.zarboProjectFile ?? '');
            }
            const text = adaptProject(project, { type, name, options, masterProject });
            // Firmware gets the font in any case, other types when their own text or that of the
            // firmware project just written names it.
            if (type === 'firmware' || [text, masterText].some(part => part.includes(FONT))) await writeShared(folder, FONT, loadFont);
            // A name that the file system refuses, such as one of 300 characters, shows up here.
            await stepAt('name', () => writeTextFile(join(folder, name + PROJECT_EXTENSION), text));
        }
    };
}

function exampleRecipe(example: ExampleEntry, name: string, sources: ProjectSources): Recipe {
    const { resourceFiles = [] } = example;
    // The project file takes the new name, while resource files keep their places relative to it.
    return {
        files: [name + PROJECT_EXTENSION, ...resourceFiles.map(pathInProject)],
        async write(folder) {
            const project = await stepAt('project', async () => parseProject(await sources.loadExampleFile(example)));
            await stepAt('name', () => writeTextFile(join(folder, name + PROJECT_EXTENSION), adaptProject(project, { name })));
            for (const file of resourceFiles) {
                const path = pathInside(folder, file);
                // The project file is written before this loop, so this also catches a resource
                // with the same path as the project file.
                if (await fileExists(path)) throw new CreationProblem('project', `The example names "${file}" twice`);
                const data = await sources.loadExampleFile(example, file);
                await stepAt('name', () => writeBinaryData(path, data));
            }
        }
    };
}
