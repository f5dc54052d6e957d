/*
 * Answers the calls of the stores directly from one `ApplicationDatabase`. Changes pass through
 * `whenWritable`, so they wait while the file is held; `find` reads at once.
 */
import type { DatabaseBackend } from '../../common/database/database-backend.ts';
import { applyToCollection, type StoreChange } from '../../common/database/store-messages.ts';
import type { ApplicationDatabase } from './application-database.ts';

/** Lets the stores work in the main process, on its own connection. Changes reach a collection before a write returns. */
export function createMainBackend(database: ApplicationDatabase, runService: DatabaseBackend['runService']): DatabaseBackend {
    return {
        // The async wrapper turns errors thrown at once into rejections.
        write: async change => database.whenWritable(() => change(database.writer)),
        transaction: async (label, change) => database.whenWritable(() => database.transaction(label, change)),
        undo: async () => database.undoManager.undo(),
        redo: async () => database.undoManager.redo(),
        // When `findValues` gives nothing, that is passed on instead of being converted into an
        // item.
        find: async (store, column, value) => {
            const values = database.table(store).findValues(column, value);
            return values && store.format.fromValues(values);
        },
        watch: (store, collection, filter) => {
            // The first messages are applied before `watch` returns, so `ready` can be resolved
            // already.
            const target = database.notifications.watch<StoreChange>(store.storeName, filter, change =>
                applyToCollection(store, collection, filter, [change])
            );
            return { ready: Promise.resolve(), unwatch: () => database.notifications.unwatch(target) };
        },
        runService
    };
}
