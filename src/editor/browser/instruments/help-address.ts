import { rememberAnswers } from '../../../base/common/remember-answers.ts';
import { getHelpAddress } from '../../../instrument/common/extension/help-links.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { projectFilesService } from '../../../project/common/store/project-files-service.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';

const getFolderAddress = rememberAnswers(mainProcess.client(projectFilesService).showFolder);

/** Where a frame finds a page of the project's documentation folder; nothing when there is no such page. */
export async function findHelpPage(store: ProjectStore, docFolder: string, helpLink: string): Promise<string | undefined> {
    const folder = store.getAbsoluteFilePath(docFolder);
    const page = helpLink.trim().replaceAll('\\', '/').replace(/#.*/, '');
    if (!(await projectFiles().exists(`${folder}/${decode(page)}`))) return undefined;
    return getHelpAddress((await getFolderAddress(folder)).replace(/\/$/, ''), helpLink);
}

function decode(path: string): string {
    try {
        return decodeURIComponent(path);
    } catch {
        return path;
    }
}
