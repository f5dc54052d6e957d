/*
 * Runs an export or import through the main process and shows its course in one toast. Both
 * exported functions hand their service call to showTransfer, which follows the progress events
 * while the call runs and then turns the same toast into a success or a failure. An error of the
 * transfer ends in the toast and isn't thrown on.
 */
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { guardCopying } from '../../../ui/browser/dialog/guard-copying.ts';
import { info, update } from '../../../ui/browser/toast/toast.tsx';
import { ERROR, SUCCESS } from '../../../ui/browser/toast/toasts.ts';
import { databaseTransferService, type ExportOptions, KNOWN_INSTRUMENT, transferProgressEvent } from '../../common/database-transfer.ts';

const service = mainProcess.client(databaseTransferService);

const REMOVING = ['The archive is complete. What it holds is still being removed from the history.', 'The rest of it stays there, too.'] as const;

/** A toast tells how far it is and how it ended. */
export const exportDatabase = (path: string, options: ExportOptions): Promise<void> =>
    showTransfer('Export', path, () => service.exportDatabase(path, options));

/** A toast tells how far it is and how it ended. */
export const importDatabase = (path: string): Promise<void> => showTransfer('Import', path, () => service.importDatabase(path));

async function showTransfer(name: 'Export' | 'Import', path: string, work: () => Promise<void>): Promise<void> {
    const toast = info(`${name}ing ...`, { autoClose: false, closeButton: false, closeOnClick: false, hideProgressBar: false, progress: 0, progressStyle: { transition: 'none' } });
    let isRemoving = false;
    const unwatch = mainProcess.on(transferProgressEvent, progress => {
        // Events of a transfer with another file must not move this toast.
        if (progress.path !== path) return;
        // An archive counts from 0 to 1 twice: with `removed` at 0.25 the toast falls back to 25%,
        // now for the removal.
        isRemoving = progress.removed > 0;
        const done = isRemoving ? progress.removed : progress.done;
        update(toast, { render: `${isRemoving ? 'Removing from the history' : `${name}ing`} ${Math.round(done * 100)}%`, progress: done });
    });
    try {
        // A function, because isRemoving changes while the work runs.
        await guardCopying(work, () => (isRemoving ? REMOVING : undefined));
        update(toast, { type: SUCCESS, render: `${name}ed successfully`, autoClose: 1000, closeOnClick: true, hideProgressBar: true });
    } catch (error) {
        const { code, message } = error as { code?: string; message: string };
        const render = code === KNOWN_INSTRUMENT ? `Import failed, ${message}` : `${name} failed: ${message}`;
        update(toast, { type: ERROR, render, closeButton: true, closeOnClick: true, progress: 1 });
    } finally {
        // Needed after a failure, too, or the listener would outlive its transfer.
        unwatch();
    }
}
