import { setDatabaseBackend } from '../../common/database/database-backend.ts';
import type { Pages } from '../messages/pages.ts';
import { WorkerPool } from '../workers/worker-pool.ts';
import type { ApplicationDatabase } from './application-database.ts';
import { startCheckpoints } from './checkpoints.ts';
import { type DatabaseSettings, InstrumentDatabases } from './instrument-databases.ts';
import { createMainBackend } from './main-backend.ts';
import { openApplicationDatabase } from './open-database.ts';
import { serveNotices } from './page-notices.ts';
import { serveStores } from './serve-stores.ts';

export interface DatabaseStart {
    settings: DatabaseSettings & { readonly activeDbPath: string };
    userDataFolder: string;
    pages: Pages;
    /** The bundled program of the worker threads. */
    workerProgram: URL;
}

export interface RunningDatabase {
    database: ApplicationDatabase;
    databases: InstrumentDatabases;
    workers: WorkerPool;
    close(): Promise<void>;
}

/** Opens the application database and lets the stores work, here and in the pages. Every store must be declared by now. */
export function startDatabase({ settings, userDataFolder, pages, workerProgram }: DatabaseStart): RunningDatabase {
    const { database, problem } = openApplicationDatabase(settings.activeDbPath, userDataFolder);
    const workers = new WorkerPool(workerProgram, { databasePath: database.path });
    setDatabaseBackend(createMainBackend(database, workers.run));
    serveNotices(pages, database.notifications);
    serveStores(pages, database, workers.run);
    const databases = new InstrumentDatabases(pages, settings, database, problem);
    const stopCheckpoints = startCheckpoints(database);
    return {
        database,
        databases,
        workers,
        close: async () => {
            stopCheckpoints();
            await workers.close();
            // After all writes that had to wait for a worker.
            await database.whenWritable(() => database.close());
        }
    };
}
