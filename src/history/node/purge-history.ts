import type { Store } from '../../platform/common/database/store.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';

/** How long the main process removes rows before it lets others work. */
const SLICE = 8;

/**
 * Removes rows for good, however many, in short steps between which everything else goes on. No watcher of the table
 * hears of it: the caller tells them once, afterwards.
 */
export async function purgeRows(
    database: ApplicationDatabase,
    store: Store,
    ids: string[],
    { onlyTrash = false, onProgress }: { onlyTrash?: boolean; onProgress?: (done: number) => void } = {}
): Promise<void> {
    const remove = database.connection.prepare(`DELETE FROM "${store.storeName}" WHERE id = ? ${onlyTrash ? 'AND deleted = 1' : ''}`);
    const table = database.table(store);
    for (let done = 0; done < ids.length; ) {
        const start = done;
        await database.whenWritable(() => {
            const end = performance.now() + SLICE;
            database.atomically(() => {
                do remove.run(ids[done++]);
                while (done < ids.length && performance.now() < end);
            });
        });
        const removed = new Set(ids.slice(start, done));
        database.undoManager.forgetRows(table, removed);
        onProgress?.(done);
        await new Promise(setImmediate);
    }
}
