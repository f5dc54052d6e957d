import type { HistoryAppStore } from '../model/history-owner.ts';
import { attachFile } from '../views/tools/attach-files.ts';

/** Takes a data log into the history, which is shown then. False: the file is none. */
export async function importDlog({ history, navigationStore }: HistoryAppStore, filePath: string): Promise<boolean> {
    if (!history || !/\.dlog$/i.test(filePath)) return false;
    await navigationStore.navigateToHistory();
    await attachFile(history, filePath);
    return true;
}
