import { rememberAnswers } from '../../../base/common/remember-answers.ts';
import { buildFoldersService } from '../../../build/common/build-folder.ts';
import { getHelpAddress } from '../../../instrument/common/extension/help-links.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import { projectFilesService } from '../../../project/common/store/project-files-service.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

const getFolderAddress = rememberAnswers(mainProcess.client(projectFilesService).showFolder);
const { findUnexpected, expect } = mainProcess.client(buildFoldersService);

/** Where a frame finds a page of help, or what keeps it from being shown. */
export interface HelpPlace {
    address?: string;
    /** A folder that isn't the project's own: pages can load the scripts in it, and in the folders below. */
    foreignFolder?: string;
}

/** Looks for a page in the project's documentation folder, which the project names itself. */
export async function findHelpPage(store: ProjectStore, docFolder: string, helpLink: string): Promise<HelpPlace> {
    const folder = store.getAbsoluteFilePath(docFolder);
    const page = helpLink.trim().replaceAll('\\', '/').replace(/#.*/, '');
    if (!(await projectFiles().exists(`${folder}/${decode(page)}`))) return {};
    const foreignFolder = await findUnexpected(folder, store.filePath!, 'help folder');
    if (foreignFolder !== undefined) return { foreignFolder };
    return { address: getHelpAddress((await getFolderAddress(folder)).replace(/\/$/, ''), helpLink) };
}

/** The user agrees to it. */
export const agreeToHelp = (store: ProjectStore, folder: string): Promise<void> => expect(folder, store.filePath!, 'help folder');

function decode(path: string): string {
    try {
        return decodeURIComponent(path);
    } catch {
        return path;
    }
}
