import { rememberAnswers } from '../../../base/common/remember-answers.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { projectFilesService } from '../../../project/common/store/project-files-service.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';

const getFolderAddress = rememberAnswers(mainProcess.client(projectFilesService).showFolder);

/** A page of the web. Of those that don't say how they are reached, the safe way. */
export function getWebAddress(helpLink: string): string | undefined {
    const link = helpLink.trim();
    if (link.startsWith('//')) return `https:${link}`;
    return /^https?:\/\//.test(link) ? link : undefined;
}

/** Where a frame finds a page of the project's documentation folder; nothing when there is no such page. */
export async function findHelpPage(store: ProjectStore, docFolder: string, helpLink: string): Promise<string | undefined> {
    const folder = store.getAbsoluteFilePath(docFolder);
    const link = helpLink.trim().replaceAll('\\', '/');
    if (!(await projectFiles().exists(`${folder}/${decode(link.replace(/#.*/, ''))}`))) return undefined;
    // Pages are named after commands: a colon begins no address there, and a question mark no query.
    return new URL(`./${link.replaceAll('?', '%3F')}`, await getFolderAddress(folder)).href;
}

function decode(path: string): string {
    try {
        return decodeURIComponent(path);
    } catch {
        return path;
    }
}
