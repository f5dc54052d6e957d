import { getFileName } from '../../../base/common/file-names.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { isApplicationWindow } from '../../../platform/browser/messages/window-address.ts';
import { projectFilesService } from '../../../project/common/store/project-files-service.ts';
import * as toast from '../../../ui/browser/toast/toast.tsx';

const files = mainProcess.client(projectFilesService);

/** Shows a project, or an object in it, where it is being edited. False: nobody does that, or just here. */
export async function showWhereOpen(path: string, objID: string | null = null): Promise<boolean> {
    const place = await files.showWhereOpen(path, objID);
    // The user's own browser lets no page come to the front by itself.
    if (place === 'another page' && !isApplicationWindow) toast.info(`"${getFileName(path)}" is open in another tab of your browser.`, { autoClose: 10_000 });
    return place !== undefined;
}
