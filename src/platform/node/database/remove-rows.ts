import type { ApplicationDatabase } from './application-database.ts';

/** How long the main process removes rows before it lets others work. */
const SLICE = 8;

/** Removes rows for good, however many, in short steps between which everything else goes on. Whoever asks tells watchers. */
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
