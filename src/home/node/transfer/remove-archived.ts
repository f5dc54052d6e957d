import { activityLogStore } from '../../../history/common/activity-log-store.ts';
import { purges } from '../../../history/node/purge-history.ts';
import type { ApplicationDatabase } from '../../../platform/node/database/application-database.ts';
import { listArchived, listNeeded, listOlder, removeWhatIsIn } from './transfer-services.ts';

/** Rows that a worker is given at once. It may come to fewer. */
const BATCH = 5000;

/**
 * Removes from the history what stands in an archive exactly as it is now: what was changed since it was copied stays, and
 * so does what the rest of the history needs. All of the archive is older than `before`. Others write in between.
 * `onProgress` is told at once that it begins, and then how much is done.
 */
export async function removeArchived(database: ApplicationDatabase, path: string, before: number, onProgress: (done: number) => void): Promise<void> {
    onProgress(Number.MIN_VALUE);
    const { storeName } = activityLogStore;
    const table = database.tableNamed(storeName);
    let removedCount = 0;
    const remove = async (ids: number[]) => {
        for (let start = 0; start < ids.length; ) {
            const batch = ids.slice(start, start + BATCH);
            const { done, removed } = await database.writeInWorker(() => removeWhatIsIn({ path, ids: batch }));
            database.undoManager.forgetRows(table, new Set(removed.map(String)));
            start += done;
            onProgress((removedCount += done) / count);
        }
    };
    const { charts, others } = await listArchived(path);
    const count = charts.length + others.length;
    try {
        await remove(charts);
        const needed = new Set(await listNeeded(null));
        await remove(others.filter(id => !needed.has(id)));
    } finally {
        const kept = await listOlder(before);
        database.notifications.sendMessage(purges, { storeName, oids: [], sid: null, onlyTrash: false, before, kept: kept.map(String) });
    }
}
