import { getFileName } from '../../../base/common/file-names.ts';
import { getDashboardFile } from '../../../instrument/common/extension/instrument-properties.ts';
import { type ExtensionDescriptor, getExtensionTitle } from '../../../platform/common/extensions/extension-descriptor.ts';
import { areKnown, isKnownDashboard, letDashboardRun, letRun } from '../../../project/common/store/known-dashboards.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { confirmWithCare } from '../../../ui/browser/dialog/message-box.tsx';
import { RunningProject } from '../../common/running-project.ts';

/** Where an installed extension has one of its dashboards. */
export const getDashboardPath = ({ installationFolderPath = '' }: ExtensionDescriptor, index: number): string => `${installationFolderPath}/${getDashboardFile(index)}`;

/**
 * For an extension that was built here, of these dashboards. Whose they are only the user knows: he is asked once for each of them, as one
 * that a stranger has made can come to his own later, and again when somebody else has changed it. Otherwise they wait for him where they
 * are shown.
 */
export async function letOwnDashboardsRun(extension: ExtensionDescriptor, sources: readonly string[]): Promise<void> {
    const unknown: { store: ProjectStore; source: string; contents: (string | undefined)[] }[] = [];
    for (const [index, source] of sources.entries()) {
        const { store } = await RunningProject.load(getDashboardPath(extension, index), { type: 'instrument-dashboard', instrument: undefined });
        if (await isKnownDashboard(store)) continue;
        const contents = await findContents(store, source);
        if (await areKnown(contents)) await letDashboardRun(store);
        else unknown.push({ store, source, contents });
    }
    if (unknown.length === 0 || !(await areOwn(extension, unknown.map(({ source }) => source)))) return;
    for (const { store, contents } of unknown) {
        await letRun(contents);
        await letDashboardRun(store);
    }
}

/** The digests of all that the dashboard is made of: its source, and what it imports. */
async function findContents({ project, openProjectsManager }: ProjectStore, source: string): Promise<(string | undefined)[]> {
    const version = await projectFiles().findVersion?.(source, true);
    const imports = openProjectsManager.openProjects.filter(other => other.project !== project);
    return [version?.digest, ...imports.map(other => other.project._fileDigest)];
}

function areOwn(extension: ExtensionDescriptor, sources: readonly string[]): Promise<boolean> {
    const names = sources.map(source => `"${getFileName(source)}"`).join(', ');
    const detail = `As soon as one is shown, its flows can start programs, change files and control your instruments. Agree only when you know who has made ${names}.`;
    return confirmWithCare(`Let the dashboards of "${getExtensionTitle(extension)}" run?`, detail);
}
