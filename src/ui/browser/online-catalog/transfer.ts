import { guid } from '../../../base/common/guid.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { type TransferProgress, transferProgress } from '../../../platform/common/catalogs/online-catalog.ts';

/** Runs a download of the main process and hears how far it is. */
export async function followTransfer<T>(start: (transfer: string) => Promise<T>, onProgress: (progress: TransferProgress) => void): Promise<T> {
    const transfer = guid();
    const stop = mainProcess.on(transferProgress, progress => {
        if (progress.transfer === transfer) onProgress(progress);
    });
    try {
        return await start(transfer);
    } finally {
        stop();
    }
}
