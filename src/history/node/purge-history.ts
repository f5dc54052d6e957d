import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { NotificationSource } from '../../platform/node/database/notification-hub.ts';
import { type PurgeNotice, PURGES } from '../common/history-service.ts';

/** How long the main process removes rows before it lets others work. */
const SLICE = 8;

export const purges: NotificationSource<PurgeNotice> = { id: PURGES };

/**
 * Removes rows for good, however many, in short steps between which everything else goes on. The notice says which they
 * are; watchers get it once, at the end, also when that comes early because of a failure.
 */
export async function purgeRows(database: ApplicationDatabase, ids: number[], notice: PurgeNotice, onProgress?: (done: number) => void): Promise<void> {
    if (!ids.length) return;
    const { storeName, onlyTrash } = notice;
    try {
        await removeRows(database, storeName, ids, onlyTrash ? 'AND deleted = 1' : '', onProgress);
    } finally {
        database.notifications.sendMessage(purges, notice);
    }
}

/** The same, but whoever asks tells watchers. */
export async function removeRows(database: ApplicationDatabase, storeName: string, ids: number[], condition = '', onProgress?: (done: number) => void): Promise<void> {
    const table = database.tableNamed(storeName);
    const remove = database.connection.prepare(`DELETE FROM "${storeName}" WHERE id = ? ${condition}`);
    for (let done = 0; done < ids.length; ) {
        const start = done;
        await database.whenWritable(() => {
            const end = performance.now() + SLICE;
            database.atomically(() => {
                do remove.run(ids[done++]);
                while (done < ids.length && performance.now() < end);
            });
        });
        database.undoManager.forgetRows(table, new Set(ids.slice(start, done).map(String)));
        onProgress?.(done);
        await new Promise(setImmediate);
    }
}
