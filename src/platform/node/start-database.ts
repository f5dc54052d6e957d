import { setDatabaseBackend } from '../common/database/database-backend.ts';
import type { Notices } from './messages/notices.ts';
import type { Pages } from './messages/pages.ts';
import { WorkerPool } from './workers/worker-pool.ts';
import type { ApplicationDatabase } from './database/application-database.ts';
import { startCheckpoints } from './database/checkpoints.ts';
import { isDamage } from './database/database-errors.ts';
import { type DatabaseSettings, InstrumentDatabases } from './database/instrument-databases.ts';
import { lookForDamage } from './database/look-for-damage.ts';
import { createMainBackend } from './database/main-backend.ts';
import { openApplicationDatabase } from './database/open-database.ts';
import { serveNotices } from './database/page-notices.ts';
import { serveStores } from './database/serve-stores.ts';

/** The first views come before the file is checked, in milliseconds. */
const CHECK_DELAY = 5000;

export interface DatabaseStart {
    settings: DatabaseSettings & { readonly activeDbPath: string };
    userDataFolder: string;
    pages: Pages;
    notices: Notices;
    /** The bundled program of the worker threads. */
    workerProgram: URL;
    /** The bundled program that looks for damage in a database. */
    checkProgram: URL;
}

export interface RunningDatabase {
    database: ApplicationDatabase;
    databases: InstrumentDatabases;
    workers: WorkerPool;
    close(): Promise<void>;
}

/** Opens the application database and lets the stores work, here and in the pages. Every store must be declared by now. */
export function startDatabase({ settings, userDataFolder, pages, notices, workerProgram, checkProgram }: DatabaseStart): RunningDatabase {
    const { database, problem } = openApplicationDatabase(settings.activeDbPath, userDataFolder);
    if (problem) notices.tell('database', 'warning', problem);
    const { path } = database;
    database.onDamaged = () => {
        database.onDamaged = () => {};
        notices.tell('damaged database', 'error', describeDamage(path));
    };
    const workers = new WorkerPool(workerProgram, { databasePath: path });
    const runService = (name: string, input: unknown) =>
        workers.run(name, input).catch(error => {
            // Some services work on other files.
            if (isDamage(error) && error.message.includes(path)) database.onDamaged();
            throw error;
        });
    setDatabaseBackend(createMainBackend(database, runService));
    serveNotices(pages, database.notifications);
    serveStores(pages, database, runService);
    const databases = new InstrumentDatabases(pages, settings, database);
    const stopCheckpoints = startCheckpoints(database);
    let stopCheck = () => {};
    const check = () => {
        if (path !== ':memory:') stopCheck = lookForDamage(checkProgram, path, () => database.onDamaged());
    };
    const checkTimer = setTimeout(check, CHECK_DELAY);
    checkTimer.unref();
    return {
        database,
        databases,
        workers,
        close: async () => {
            clearTimeout(checkTimer);
            stopCheck();
            stopCheckpoints();
            await workers.close();
            // After all writes that had to wait for others.
            try {
                await database.whenWritable(() => {});
            } finally {
                database.close();
            }
        }
    };
}

const describeDamage = (path: string) =>
    `The database "${path}" is damaged inside: some of what it holds can't be read, and what is added may be lost. ` +
    'Copy the file to a safe place, then create a new database in the settings and go on with that one.';
