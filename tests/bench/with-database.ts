/*
 * Runs a piece of work against a database with worker threads behind it, and takes everything down
 * again whether the work succeeds or fails. While it runs, the backend is set for whatever code
 * asks for the database.
 */
import { pathToFileURL } from 'node:url';
import { setDatabaseBackend } from '../../src/platform/common/database/database-backend.ts';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { createMainBackend } from '../../src/platform/node/database/main-backend.ts';
import { WorkerPool } from '../../src/platform/node/workers/worker-pool.ts';

type DatabaseOptions = ConstructorParameters<typeof ApplicationDatabase>[1];

/** Opens a database as the application does, with its worker threads. */
export async function withDatabase<Result>(path: string, work: (database: ApplicationDatabase) => Promise<Result>, options?: DatabaseOptions): Promise<Result> {
    const database = new ApplicationDatabase(path, options);
    // The path is taken from the current folder, so this has to run from the root of the project,
    // after a build.
    const workers = new WorkerPool(pathToFileURL('out/worker.js'), { databasePath: path });
    setDatabaseBackend(createMainBackend(database, workers.run));
    // Worker threads alone don't keep a process running.
    const running = setInterval(() => {}, 1000);
    try {
        // Awaited here, so that nothing is closed before the work has ended.
        return await work(database);
    } finally {
        clearInterval(running);
        // The backend goes first, then the workers, and the database that it was made with is
        // closed last.
        setDatabaseBackend(undefined);
        await workers.close();
        database.close();
    }
}
