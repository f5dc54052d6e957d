import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { projectFilesService } from '../../../project/common/store/project-files-service.ts';

const { showFolder } = mainProcess.client(projectFilesService);
const addresses = new Map<string, Promise<string>>();

/** A page of the web. Of those that don't say how they are reached, the safe way. */
export function getWebAddress(helpLink: string): string | undefined {
    const link = helpLink.trim();
    if (link.startsWith('//')) return `https:${link}`;
    return /^https?:\/\//.test(link) ? link : undefined;
}

/** Where a frame finds a page of the project's documentation folder. */
export async function getHelpAddress(store: ProjectStore, docFolder: string, helpLink: string): Promise<string> {
    const folder = store.getAbsoluteFilePath(docFolder);
    let address = addresses.get(folder);
    if (!address) {
        address = showFolder(folder);
        addresses.set(folder, address);
    }
    // Pages are named after commands: a colon begins no address there, and a question mark no query.
    const path = helpLink.trim().replaceAll('\\', '/').replaceAll('?', '%3F');
    return new URL(`./${path}`, await address).href;
}
