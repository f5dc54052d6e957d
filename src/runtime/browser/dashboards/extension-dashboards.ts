import type { InstrumentExtensionDescriptor } from '../../../instrument/common/extension/instrument-extension.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { agreementsService } from '../../../platform/common/agreements-service.ts';
import { type ExtensionDescriptor, getExtensionTitle } from '../../../platform/common/extensions/extension-descriptor.ts';
import { isKnownFile, letFileRun } from '../../../project/common/store/known-dashboards.ts';
import { confirmPromise } from '../../../ui/browser/dialog/message-box.tsx';

const agreements = mainProcess.client(agreementsService);
const OWN_PROJECT = 'dashboards of project';

/** Where an installed extension has one of its dashboards. */
export const getDashboardPath = ({ installationFolderPath = '' }: ExtensionDescriptor, index: number): string => `${installationFolderPath}/d${index}.qel-project`;

/**
 * For an extension that was built here of a project. Whose dashboards these are only the user knows: he is asked once for each project.
 * Otherwise they wait for him where they are shown.
 */
export async function letOwnDashboardsRun(extension: ExtensionDescriptor, projectPath: string): Promise<void> {
    const { dashboards = [] } = (extension as Partial<InstrumentExtensionDescriptor>).properties ?? {};
    const paths = Array.from(dashboards.keys(), index => getDashboardPath(extension, index));
    const areKnown = await Promise.all(paths.map(isKnownFile));
    if (areKnown.every(Boolean) || !(await isOwnProject(extension, projectPath))) return;
    for (const path of paths) await letFileRun(path);
}

async function isOwnProject(extension: ExtensionDescriptor, path: string): Promise<boolean> {
    if (await agreements.isAgreed(OWN_PROJECT, path)) return true;
    const detail = 'As soon as one is shown, its flows can start programs, change files and control your instruments. Agree only when you know who has made them.';
    const isOwn = await confirmPromise(`Let the dashboards of "${getExtensionTitle(extension)}" run?`, detail);
    if (isOwn) await agreements.remember(OWN_PROJECT, path);
    return isOwn;
}
