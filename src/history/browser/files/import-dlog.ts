import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { historyService } from '../../common/history-service.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';

const service = mainProcess.client(historyService);

/** Takes a data log into the history, which is shown then. False: the file is none. */
export async function importDlog({ history, navigationStore }: HistoryAppStore, path: string): Promise<boolean> {
    if (!history || !/\.dlog$/i.test(path)) return false;
    const id = await service.importDlog({ storeName: history.options.store.storeName, oid: history.oid, path });
    if (id === null) return false;
    await navigationStore.navigateToHistory();
    history.reveal(id);
    return true;
}
