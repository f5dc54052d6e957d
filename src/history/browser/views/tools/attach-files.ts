/*
 * Copies files into a history through the main process, with one toast per file that goes from
 * loading through importing to done or failed. The path ties the progress events and the request
 * to the same file, and the id that the request returns is the row to reveal.
 */
import { mainProcess } from '../../../../platform/browser/messages/main-process.ts';
import { showOpenDialog } from '../../../../ui/browser/file-dialog/show-file-dialog.tsx';
import * as notification from '../../../../ui/browser/toast/toast.tsx';
import { ERROR, ERROR_TIME, SUCCESS } from '../../../../ui/browser/toast/toasts.ts';
import { ALL_FILES } from '../../../../ui/common/file-dialog.ts';
import { attachmentReadEvent, historyService } from '../../../common/history-service.ts';
import type { History } from '../../model/history.ts';

/** Keeps copies of files that the user chooses. Each is on its own: one that can't be read keeps back no other. */
export async function attachFiles(history: History): Promise<void> {
    const { filePaths } = await showOpenDialog({ properties: ['multiSelections'], filters: [ALL_FILES] });
    // The copies run side by side. As attachFile catches the failure of its own request, one bad
    // file doesn't reject the whole.
    await Promise.all(filePaths.map(path => attachFile(history, path)));
}

/** Keeps a copy of a file, and tells how that goes. */
export async function attachFile(history: History, path: string): Promise<void> {
    const toast = notification.info(/\.csv$/i.test(path) ? 'Importing CSV ...' : 'Loading file ...', { autoClose: false, closeButton: false, closeOnClick: false, isLoading: true });
    // The event comes for every file being attached, so the path picks out this one. Listening
    // starts before the request, or an early event would be missed.
    const stopListening = mainProcess.on(attachmentReadEvent, read => {
        if (read.path === path) notification.update(toast, { render: 'Importing to database ...' });
    });
    // Takes back the options that kept the toast open and spinning.
    const finish = { closeButton: true, closeOnClick: true, isLoading: false };
    try {
        const id = await mainProcess.client(historyService).attachFile({ storeName: history.options.store.storeName, oid: history.oid, path });
        history.reveal(id);
        notification.update(toast, { ...finish, render: 'Import done.', type: SUCCESS, autoClose: 3000 });
    } catch (error) {
        notification.update(toast, { ...finish, render: `"${path}" can't be attached: ${(error as Error).message}`, type: ERROR, autoClose: ERROR_TIME });
    } finally {
        stopListening();
    }
}
