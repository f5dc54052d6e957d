/*
 * Computes the files that a project builds and, unless it is just checked, writes them into the
 * destination folder. Both entry points run within report and share computeFiles, which loads what
 * is asynchronous, runs the generator makeFiles in slices and begins anew if the project changed
 * meanwhile. The generator builds the chosen configurations into a map, from which a dashboard
 * package, an image or filled templates are made. Faults that leave files usable are written to
 * the Output section, whose count of errors later decides whether a dashboard is written; a
 * BuildException ends the work.
 */
import { delay } from '../../base/common/delay.ts';
import { getFileName } from '../../base/common/file-names.ts';
import { groupBy } from '../../base/common/group-by.ts';
import { type Message, MessageType } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import type { Project } from '../../project/common/project/project.ts';
import { isV1Project } from '../../project/common/project/project-types.ts';
import { isValidUrl, resolvePath } from '../../project/common/store/file-paths.ts';
import { keepOwnDashboard } from '../../project/common/store/known-dashboards.ts';
import { projectFiles } from '../../project/common/store/project-files.ts';
import { isDashboardPackage } from '../../project/common/store/project-file.ts';
import { readSideFile } from '../../project/common/store/side-file.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { inSlices } from '../../project/common/work-in-slices.ts';
import type { BuildOption } from './assets/asset-lists.ts';
import type { UsedParts } from './assets/used-parts.ts';
import { writeMapText } from './assets/map-text.ts';
import { type BuiltConfiguration, buildConfiguration } from './build-configuration.ts';
import { BuildException } from './build-exception.ts';
import type { BuildFolders } from './build-folder.ts';
import { report, writeCounts, writeEnd } from './build-report.ts';
import { agreeToReplace, openDestination } from './expected-places.ts';
import { buildExtensions, checkExtensions } from './extension-build.ts';
import { loadImages } from './image/bitmap-records.ts';
import { generateSourceCodeForQelFramework } from './lvgl/flow-engine-files.ts';
import { makeLvglFiles } from './lvgl/lvgl-files.ts';
import { type BuildLiteSections, generateSourceCodeForQelGuiLite, loadLiteBuild } from './lite-sections.ts';
import { packDashboard } from './dashboard-package.ts';
import { fillTemplates, findSectionNames, type GeneratedFile } from './template-files.ts';

/*
 * Building a project into files. Everything is computed before the first file is written, so that a project that can't be built spoils
 * nothing.
 */

/** Under this name stands what was built without a configuration. */
const NO_CONFIGURATION = 'default';

const NO_FILES = 'Nothing is written: the project has no files to build. Add them in the settings, under "Build"';

const BROKEN_DASHBOARD = 'Nothing is written: a dashboard with errors does not run';

/** In milliseconds. */
const RETRY = 10;

/** Finds all that would go wrong in a build, and writes nothing. */
export async function checkBuild(store: ProjectStore): Promise<void> {
    if (store.projectTypeTraits.isZIDI) return checkExtensions(store);
    await report(store, hasAnythingToBuild(store), async () => {
        // The files are dropped: what counts is the messages that computing them leaves. Without
        // folders the sources of the flow engine are not generated.
        await computeFiles(store, 'check', undefined);
        writeCounts(store);
    });
}

/**
 * Builds the project's files. What is wrong with the project is told in the Output section; the files are written nevertheless, except those
 * of a dashboard. Answers whether there were any. Where no window shows what the checks find, the counts tell of that too.
 */
export async function buildProject(store: ProjectStore, folders: BuildFolders, found: readonly Message[] = []): Promise<boolean> {
    if (store.projectTypeTraits.isZIDI) return (await buildExtensions(store, folders)).length > 0;
    // Set within the callback and returned after report, so a build that stops before its first
    // write answers false.
    let isAnyWritten = false;
    await report(store, hasAnythingToBuild(store), async write => {
        const start = performance.now();
        const { project, filePath } = store;
        // The destination is resolved against the project's own path, which an unsaved project
        // lacks and a URL can't provide.
        if (!filePath || isValidUrl(filePath)) throw new BuildException('Save the project first: its files are written to a place beside it');
        // An empty setting means the project's own folder. With "../gui", a project in
        // /work/project is built into /work/gui.
        const path = store.getAbsoluteFilePath(project!.settings.build.destinationFolder || '.');
        // From here on the folder is held, so what follows stands in a try that releases it.
        const folder = await openDestination(folders, path, filePath);
        try {
            const files = await computeFiles(store, 'buildFiles', folders);
            // Must come before the first write, since it throws for paths that are not allowed,
            // and before the errors are counted, since two files with one path add an error.
            checkPaths(store, path, files);
            await agreeToReplace(folder, files, project!.projectTypeTraits.isDashboard);
            if (files.length === 0) store.outputSectionsStore.write(Section.OUTPUT, MessageType.WARNING, NO_FILES, project!.settings.build);
            writeCounts(store, found);
            const { isDashboard } = project!.projectTypeTraits;
            // Read after computing and checking the paths, so that it covers the errors of both.
            const hasErrors = store.outputSectionsStore.getSection(Section.OUTPUT).numErrors > 0;
            // The return leaves the callback before anything is written; the folder is still
            // released below.
            if (isDashboard && hasErrors) return write(BROKEN_DASHBOARD);
            const dashboard = isDashboard ? files.find(({ path: name }) => isDashboardPackage(name)) : undefined;
            // Looked up before the loop, which replaces the package. If the lookup fails or the
            // file access has no findVersion, the former version is undefined and the build goes
            // on.
            const former = dashboard && (await projectFiles().findVersion?.(`${path}/${dashboard.path}`, true).catch(() => undefined));
            const replaced: { name: string; other: string }[] = [];
            // A write that fails is tried once more after 10 milliseconds. If that fails too, the
            // error leaves the loop and the remaining files are not written.
            for (const { path: name, content } of files) {
                // Virus scanners and the like may hold a file for a moment.
                const other = await folder.write(name, content).catch(() => delay(RETRY).then(() => folder.write(name, content)));
                // An answer from write names the other project that had built this file; undefined
                // means there is nothing to tell.
                if (other !== undefined) replaced.push({ name, other });
                isAnyWritten = true;
                // Of a dashboard's files just the package is announced, though the others are
                // written as well.
                if (!isDashboard || isDashboardPackage(name)) write(`File "${path}/${name}" built`);
            }
            tellReplaced(store, replaced);
            writeEnd(write, start, hasErrors ? 'finished with errors' : isAnyWritten ? 'successfully finished' : 'finished');
            // Other things live beside a dashboard.
            if (isDashboard) return await keepOwnDashboard(store, dashboard!.content as Uint8Array, former);
            // Reached after the last write, and not for dashboards, so files beside a dashboard
            // are not taken for orphans.
            const { deleted, changed, shared } = await folder.finish();
            for (const orphan of deleted) write(`Deleted orphaned file: ${orphan}`);
            for (const orphan of changed) write(`No longer built, but kept, because it may have been changed since: ${orphan}`);
            for (const orphan of shared) write(`No longer built, but kept, because another project builds it too: ${orphan}`);
        } finally {
            // Runs after success, after the early returns and after an exception alike.
            await folder.release();
        }
    });
    return isAnyWritten;
}

/**
 * Gives one warning for each other project rather than one for each file: if a.h and b.h came from
 * one project and c.h from another, there are two warnings, the first with "a.h, b.h".
 */
function tellReplaced({ project, outputSectionsStore }: ProjectStore, replaced: readonly { name: string; other: string }[]): void {
    for (const [other, files] of groupBy(replaced, file => file.other)) {
        const names = files.map(({ name }) => name).join(', ');
        const message = `Replaced what "${other}" has built, because both projects write these files into the same folder: ${names}`;
        outputSectionsStore.write(Section.OUTPUT, MessageType.WARNING, message, project!.settings.build);
    }
}

/** A build stays in its folder, and must not replace the project itself. Of two files with one path only the later one is left, which the user is told. */
function checkPaths({ project, filePath, outputSectionsStore }: ProjectStore, folder: string, files: readonly GeneratedFile[]): void {
    // Resolved in the same way as the targets below, so that the two can be compared as strings.
    const projectPath = resolvePath(filePath!, '.');
    // Ends in exactly one added or kept slash. Without it, "../gui2/a.h" built into /work/gui
    // would give /work/gui2/a.h, which begins with /work/gui and would pass as inside.
    const start = resolvePath(folder, '.').replace(/\/?$/, '/');
    const taken = new Set<string>();
    for (const { path } of files) {
        // The added "./" makes the path relative to the folder. "a.h" and "./a.h" both become
        // /work/gui/a.h and are found to be the same, while "b/../../c.h" becomes /work/c.h and is
        // refused.
        const target = resolvePath(folder, `./${path}`);
        if (target === projectPath) throw new BuildException(`"${path}" can't be built: that is the project itself`);
        if (!target.startsWith(start)) throw new BuildException(`"${path}" can't be built: that is no file in the destination folder`, project!.settings.build);
        if (taken.has(target)) outputSectionsStore.write(Section.OUTPUT, MessageType.ERROR, `Two files are called "${path}": one replaces the other`);
        taken.add(target);
    }
}

/**
 * An empty list of files is no obstacle for projects whose output doesn't come from templates
 * alone: dashboards, LVGL projects and those with a master project.
 */
function hasAnythingToBuild({ project, masterProject }: ProjectStore): boolean {
    const { isDashboard, isLVGL } = project!.projectTypeTraits;
    return project!.settings.build.files.length > 0 || masterProject !== undefined || isDashboard || isLVGL;
}

/** Works in slices, in which the user can change the project: what was begun then is of no use, and it starts again. */
async function computeFiles(store: ProjectStore, option: BuildOption, folders: BuildFolders | undefined): Promise<GeneratedFile[]> {
    // Read once before the loop, so that a restart keeps the same choice. The side file is asked
    // when there is no store of the UI state or when it has no selection.
    const selected = store.uiStateStore?.selectedBuildConfiguration ?? (await readSelectedConfiguration(store));
    for (;;) {
        // Taken anew at the start of each pass. The pass is valid if, at its end, the revision and
        // the set of open projects are still these same values.
        const { lastRevision, openProjectsManager } = store;
        const { openProjects } = openProjectsManager;
        const isCurrent = () => lastRevision === store.lastRevision && openProjects === openProjectsManager.openProjects;
        try {
            // The generator below can't await, so images and the sections for the lite variant
            // have to be loaded before it starts.
            await loadImages(store.project!, option);
            const { isLVGL, isQelGuiLite } = store.project!.projectTypeTraits;
            const buildLiteSections = isQelGuiLite ? await loadLiteBuild() : undefined;
            // The code says what these need.
            const lvglFiles = isLVGL ? await makeLvglFiles(store.project!) : [];
            // Each yield in the generator is a point where inSlices can pause. The parts used by
            // the configurations come back beside the files, because the sources of the flow
            // engine depend on them.
            const { files, usedParts } = await inSlices(makeFiles(store, option, selected, buildLiteSections));
            files.push(...lvglFiles);
            // Done for a build alone: a check passes no folders, and so nothing to read the engine
            // from.
            if (folders) files.push(...(await generateSourceCodeForQelFramework(store.project!, usedParts, folders.readFlowEngine)));
            if (folders && isQelGuiLite) files.push(...(await generateSourceCodeForQelGuiLite(folders.readFlowEngine)));
            if (isCurrent()) return files;
        } catch (error) {
            // An error in a pass that is out of date may stem from the change itself, so it is
            // dropped and the pass repeated. One in a current pass must be thrown, or the loop
            // would not end.
            if (isCurrent()) throw error;
        }
        // Removes the messages of the discarded pass, which the next one would otherwise repeat
        // and which would count as errors.
        store.outputSectionsStore.clear(Section.OUTPUT);
    }
}

/** Without a window too, the user's choice counts. */
async function readSelectedConfiguration({ filePath }: ProjectStore): Promise<string | undefined> {
    if (!filePath || isValidUrl(filePath)) return undefined;
    // The side file stands next to the project, such as a.qel-project-ui-state.
    return (await readSideFile<{ selectedBuildConfiguration?: string }>(`${filePath}-ui-state`))?.selectedBuildConfiguration;
}

function* makeFiles(
    store: ProjectStore,
    option: BuildOption,
    selected: string | undefined,
    buildLiteSections: BuildLiteSections | undefined
): Generator<void, { files: GeneratedFile[]; usedParts: UsedParts[] }> {
    const project = store.project!;
    const { isDashboard } = project.projectTypeTraits;
    if (buildLiteSections) return { files: yield* makeLiteFiles(project, selected, buildLiteSections), usedParts: [] };
    // A project opened under a master project gives a bare image instead of filled templates,
    // unless it is firmware or a dashboard.
    const isImageOnly = store.masterProject !== undefined && project.settings.general.projectType !== 'firmware' && !isDashboard;
    // The names of the sections that the templates ask for are handed to the build of each
    // configuration. Dashboards and images fill no templates, so their set is empty.
    const names = isDashboard || isImageOnly ? new Set<string>() : findSectionNames(project);
    const built = new Map<string, BuiltConfiguration>();
    for (const configuration of chooseConfigurations(project, isImageOnly || isDashboard || isV1Project(project), selected))
        built.set(configuration ?? NO_CONFIGURATION, yield* buildInGroup(store, option, configuration, names));
    if (isV1Project(project)) shareAmongConfigurations(project, built);
    // The selection counts if it was built, else the first configuration does. The map has an
    // entry at this point, because chooseConfigurations answers at least one element, even if that
    // is undefined.
    const main = selected !== undefined && built.has(selected) ? selected : built.keys().next().value!;
    // For /work/project/a.qel-project this is "a", which names the package or image.
    const name = getFileName(store.filePath ?? '').replace(/\.qel-project$/i, '');
    // Calling this just creates the generator; the yield* below runs it, so that this work is
    // sliced too.
    const choose = () => {
        if (isDashboard) return packDashboard(store, name, built.get(main) as Required<BuiltConfiguration>);
        return isImageOnly ? makeImageFiles(project, name, built.get(main)!) : fillTemplates(project, built, main);
    };
    return { files: yield* choose(), usedParts: Array.from(built.values(), ({ usedParts }) => usedParts) };
}

/** There is no image: pages and flows are code. */
function* makeLiteFiles(project: Project, selected: string | undefined, buildLiteSections: BuildLiteSections): Generator<void, GeneratedFile[]> {
    const built = new Map<string, Pick<BuiltConfiguration, 'sections'>>();
    for (const configuration of chooseConfigurations(project, false, selected)) {
        built.set(configuration ?? NO_CONFIGURATION, { sections: buildLiteSections(project, configuration) });
        // Lets the slicing pause between configurations, as building the sections of one is a
        // plain call.
        yield;
    }
    return yield* fillTemplates(project, built, selected !== undefined && built.has(selected) ? selected : built.keys().next().value!);
}

/** Devices of version 1 know no configurations: what was built for one is good for each. */
function shareAmongConfigurations({ settings }: Project, built: Map<string, BuiltConfiguration>): void {
    // Relies on a single configuration having been built for version 1. The same object is then
    // entered under each name, so templates that name a configuration find it.
    const [only] = built.values();
    for (const { name } of settings.build.configurations ?? []) built.set(name, only!);
}

/**
 * With Default and Small this answers both, or, where one is enough, the selected one. A selection
 * that no longer exists falls back to Default. Without configurations the answer is one undefined,
 * so that callers still build once.
 */
function chooseConfigurations({ settings }: Project, isOneEnough: boolean, selected: string | undefined): (string | undefined)[] {
    const names = (settings.build.configurations ?? []).map(({ name }) => name);
    if (names.length > 0 && !isOneEnough) return names;
    return [names.find(name => name === selected) ?? names[0]];
}

function* buildInGroup(
    { project, outputSectionsStore }: ProjectStore,
    option: BuildOption,
    configuration: string | undefined,
    names: ReadonlySet<string>
): Generator<void, BuiltConfiguration> {
    if (configuration === undefined) return yield* buildConfiguration(project!, option, configuration, names);
    outputSectionsStore.openGroup(Section.OUTPUT, `Configuration: ${configuration}`);
    // The group is closed even if the build throws, or later messages would land in it.
    try {
        return yield* buildConfiguration(project!, option, configuration, names);
    } finally {
        outputSectionsStore.closeGroup(Section.OUTPUT);
    }
}

/** What runs on the device of a master project is one image, with its map for those who look for mistakes. */
function* makeImageFiles(project: Project, name: string, { image, map }: BuiltConfiguration): Generator<void, GeneratedFile[]> {
    if (!image) throw new BuildException("Projects of version 1 can't run on the device of a master project", project.settings.general);
    const path = `${name}${project.projectTypeTraits.isApplet ? '.app' : '.res'}`;
    const script = project.micropython?.code;
    // The map, if there is one, comes before its image, as a.res.map and a.res. The script is
    // added for resource projects whenever it is defined, so an empty one is written too.
    return [
        ...(map ? [{ path: `${path}.map`, content: yield* writeMapText(map, true) }] : []),
        { path, content: image },
        ...(project.projectTypeTraits.isResource && script !== undefined ? [{ path: `${name}.py`, content: script }] : [])
    ];
}
