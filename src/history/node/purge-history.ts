import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { NotificationSource } from '../../platform/node/database/notification-hub.ts';
import { removeRows } from '../../platform/node/database/remove-rows.ts';
import { type PurgeNotice, PURGES } from '../common/history-service.ts';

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

/** The same for rows that the user has selected. Watchers hear of them as they go. */
export async function purgeSelected(database: ApplicationDatabase, storeName: string, ids: number[]): Promise<void> {
    const table = database.tableNamed(storeName);
    let told = 0;
    await removeRows(database, storeName, ids, '', done => {
        table.announceDeleted(ids.slice(told, done).map(id => ({ id: String(id) })));
        told = done;
    });
}
