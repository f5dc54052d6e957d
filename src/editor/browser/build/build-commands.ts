import { runInAction } from 'mobx';
import { guid } from '../../../base/common/guid.ts';
import { provided } from '../../../base/common/provided.ts';
import { findDefinitionsToBuild } from '../../../build/common/extension-packages.ts';
import { finishInstall } from '../../../extensions/browser/install-from-catalog.ts';
import { extensions } from '../../../platform/browser/extensions/extensions.ts';
import { getExtensionTitle } from '../../../platform/common/extensions/extension-descriptor.ts';
import { choose } from '../../../project/common/dialogs/project-dialogs.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { letOwnDashboardsRun } from '../../../runtime/browser/dashboards/extension-dashboards.ts';
import * as toast from '../../../ui/browser/toast/toast.tsx';
import type { EditorSession } from '../session/editor-session.ts';
import { TABS } from '../session/layout/tabs.ts';

/** What checks and builds projects. It writes what it finds into the Output section. */
export interface ProjectBuilder {
    check(store: ProjectStore): Promise<void>;
    /** Builds the project's files, and answers whether there were any. */
    build(store: ProjectStore): Promise<boolean>;
    /** Answers the paths of the packages. */
    buildExtensions(store: ProjectStore): Promise<string[]>;
}

export const [projectBuilder, provideProjectBuilder] = provided<ProjectBuilder | undefined>(undefined);

/** Until something builds, nothing offers to. */
export const canBuild = (): boolean => projectBuilder() !== undefined;

export async function check(session: EditorSession): Promise<void> {
    showOutput(session);
    await projectBuilder()?.check(session.store);
}

/** The full simulator has no panel for it. */
function showOutput({ layoutModels, runModes }: EditorSession): void {
    if (layoutModels.isDockerSimulatorMode) runModes.onSetEditorMode();
    layoutModels.selectTab(layoutModels.root, TABS.OUTPUT);
}

export async function build(session: EditorSession): Promise<void> {
    const { layoutModels } = session;
    if (!canBuild()) return;
    if (layoutModels.isZIDI) return void (await buildExtensions(session));
    const isAnyWritten = await buildFiles(session);
    if (showErrors(session)) return;
    if (!isAnyWritten) tellNothingBuilt(session);
    else if (!layoutModels.isDockerSimulatorMode) toast.info('Build successful.', { autoClose: 1000 });
}

/** Answers whether any were written. What is wrong with the project stands in the Output section then. */
export async function buildFiles({ store }: EditorSession): Promise<boolean> {
    if (store.isInScrapbook) throw new Error("A project in the scrapbook has no folder to build into. Save it as a file first.");
    const revision = store.lastRevisionStable;
    const isAnyWritten = await projectBuilder()!.build(store);
    if (!hasErrors(store)) runInAction(() => (store.lastSuccessfulBuildRevision = revision));
    return isAnyWritten;
}

export const hasErrors = ({ outputSectionsStore }: ProjectStore): boolean => outputSectionsStore.getSection(Section.OUTPUT).numErrors > 0;

/** Answers whether there are any. */
function showErrors(session: EditorSession): boolean {
    if (!hasErrors(session.store)) return false;
    showOutput(session);
    toast.error('Build failed. Check Output panel for errors.');
    return true;
}

function tellNothingBuilt(session: EditorSession): void {
    showOutput(session);
    toast.warn('Nothing was built. The Output panel says why.');
}

/** Answers the paths of the packages. Their names stand in the Output section. */
export async function buildExtensions(session: EditorSession): Promise<string[]> {
    const paths = (await projectBuilder()?.buildExtensions(session.store)) ?? [];
    if (!showErrors(session) && paths.length === 0) tellNothingBuilt(session);
    else showOutput(session);
    return paths;
}

/** One package that can't be installed keeps back no other. */
export async function buildAndInstallExtensions(session: EditorSession): Promise<void> {
    if (!(await keepOthersInstalled(session.store))) return;
    const building = toast.info('Building extensions ...', { autoClose: false });
    const paths = await buildExtensions(session).finally(() => toast.dismiss(building));
    for (const path of paths) {
        try {
            const extension = await finishInstall(path);
            if (extension) {
                toast.success(`Extension "${getExtensionTitle(extension)}" installed`);
                await letOwnDashboardsRun(extension, findDashboards(session.store, extension.id));
            } else toast.info('This is not a valid extension package file.');
        } catch (error) {
            toast.error((error as Error).message);
        }
    }
}

/** Whoever begins an instrument with a copy of another one's definition has both under one GUID. Answers false when the user has cancelled. */
async function keepOthersInstalled(store: ProjectStore): Promise<boolean> {
    for (const definition of findDefinitionsToBuild(store)) {
        const { idfGuid, idfName, extensionName } = definition;
        const installed = extensions.get(idfGuid!);
        const [name, before] = [idfName || extensionName, installed && getExtensionTitle(installed)];
        if (before === undefined || before === name) continue;
        const detail = `Both have the GUID ${idfGuid}. If "${name}" is the new name of "${before}", replace that. If it is another instrument, it needs a GUID of its own.`;
        const answer = await choose(`Replace the installed "${before}" with "${name}"?`, detail, ['New GUID', 'Replace', 'Cancel']);
        if (answer === 'Cancel') return false;
        if (answer === 'New GUID') store.updateObject(definition, { idfGuid: guid() });
    }
    return true;
}

/** The files of the dashboards that an extension of the project has, in their order. */
function findDashboards(store: ProjectStore, extensionId: string): string[] {
    const definition = store.project!.extensionDefinitions?.find(({ idfGuid }) => idfGuid === extensionId);
    return (definition?.useDashboardProjects ?? []).map(({ projectFilePath }) => store.getAbsoluteFilePath(projectFilePath!));
}
