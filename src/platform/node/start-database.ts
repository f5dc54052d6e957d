import { dirname } from 'node:path';
import { messageOf } from '../../base/common/error-message.ts';
import { removeLeftovers } from '../../base/node/safe-write.ts';
import { setDatabaseBackend } from '../common/database/database-backend.ts';
import { checkpoint, createIndex } from '../common/database/databases.ts';
import { allStores } from '../common/database/store.ts';
import type { Preparation } from './desktop/show-preparation.ts';
import type { Notices } from './messages/notices.ts';
import type { Pages } from './messages/pages.ts';
import { WorkerPool } from './workers/worker-pool.ts';
import type { ApplicationDatabase } from './database/application-database.ts';
import { startCheckpoints } from './database/checkpoints.ts';
import { isDamage, isOfDatabase } from './database/database-errors.ts';
import { type DatabaseSettings, InstrumentDatabases } from './database/instrument-databases.ts';
import { lookForDamage } from './database/look-for-damage.ts';
import { createMainBackend } from './database/main-backend.ts';
import { openApplicationDatabase, type UselessDatabases } from './database/open-database.ts';
import { serveNotices } from './database/page-notices.ts';
import { findMissingIndexes, type MissingIndex } from './database/schema.ts';
import { serveStores } from './database/serve-stores.ts';
import { watchDatabaseFile } from './database/watch-database-file.ts';

/** The first views come before that, in milliseconds. */
const TIDY_DELAY = 5000;

export interface DatabaseStart {
    settings: DatabaseSettings & { readonly activeDbPath: string };
    userDataFolder: string;
    pages: Pages;
    notices: Notices;
    useless?: UselessDatabases;
    /** Called before a database is opened. */
    onOpening?: (path: string) => void;
    /** The bundled program of the worker threads. */
    workerProgram: URL;
    /** The bundled program that looks for damage in a database. */
    checkProgram: URL;
}

export interface RunningDatabase {
    database: ApplicationDatabase;
    databases: InstrumentDatabases;
    workers: WorkerPool;
    /** There when large tables of an older version lack their indexes, without which it takes long to read: makes them. */
    prepare?: Preparation;
    /** Starts what reads the database. Throws a `UselessDatabase` when that has not what it needs. */
    tryOut<Result>(start: () => Result): Result;
    close(): Promise<void>;
}

/** Opens the application database and lets the stores work, here and in the pages. Every store must be declared by now. */
export function startDatabase({ settings, userDataFolder, pages, notices, useless, onOpening, workerProgram, checkProgram }: DatabaseStart): RunningDatabase {
    const { database, problem } = openApplicationDatabase(settings.activeDbPath, userDataFolder, undefined, useless, onOpening);
    if (problem) notices.tell('database', 'warning', problem);
    const { path } = database;
    database.onDamaged = () => {
        database.onDamaged = () => {};
        notices.tell('damaged database', 'error', describeDamage(path));
    };
    database.tellTrouble = (matter, text) => (text === undefined ? notices.settle(matter) : notices.tell(matter, 'warning', text));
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
    const missing = findMissingIndexes(database.connection, allStores);
    const databases = new InstrumentDatabases(pages, settings, database);
    const stopFollowing = path === ':memory:' ? () => {} : followFile(database, notices);
    const stopTidying = path === ':memory:' ? () => {} : tidyLater(database, checkProgram);
    const close = async () => {
        stopTidying();
        stopFollowing();
        await workers.close();
        // After all writes that had to wait for others.
        try {
            await database.whenWritable(() => {});
        } finally {
            database.close();
        }
    };
    return {
        database,
        databases,
        workers,
        ...(missing.length > 0 && { prepare: onProgress => makeIndexes(database, missing, onProgress) }),
        tryOut: start => {
            try {
                return start();
            } catch (error) {
                if (!isOfDatabase(error) || path === ':memory:') throw error;
                close().catch(reason => console.error(reason));
                throw new UselessDatabase(path, error);
            }
        },
        close
    };
}

/** Each index is there for good, whenever the application ends. */
async function makeIndexes(database: ApplicationDatabase, missing: MissingIndex[], onProgress?: (done: number) => void): Promise<void> {
    try {
        for (const [index, { name }] of missing.entries()) {
            onProgress?.(index / missing.length);
            await database.writeInWorker(() => createIndex(name));
            // Else the log beside the database would grow to the size of all indexes, and be moved when the application ends.
            await checkpoint(database.path);
        }
    } catch (error) {
        console.error("The database can't be prepared:", error);
        database.tellTrouble('missing index', `To show the history takes longer until the next start, which prepares it again for this version. ${messageOf(error)}`);
    }
}

/** Moves records into the file for as long as that is there. Answers how to stop. */
function followFile(database: ApplicationDatabase, notices: Notices): () => void {
    const { path } = database;
    let stopCheckpoints = startCheckpoints(database);
    const stopWatching = watchDatabaseFile(path, isThere => {
        stopCheckpoints();
        if (isThere) stopCheckpoints = startCheckpoints(database);
        if (isThere) notices.settle('missing database');
        else notices.tell('missing database', 'error', describeLoss(path));
    });
    return () => {
        stopWatching();
        stopCheckpoints();
    };
}

/** What the last end of the application has left goes, and the file is looked at. */
function tidyLater(database: ApplicationDatabase, checkProgram: URL): () => void {
    let stopCheck = () => {};
    const timer = setTimeout(() => {
        stopCheck = lookForDamage(checkProgram, database.path, () => database.onDamaged());
        void removeLeftovers(dirname(database.path));
        database.belongings.resume();
    }, TIDY_DELAY);
    timer.unref();
    return () => {
        clearTimeout(timer);
        stopCheck();
    };
}

/** The application has to start with another database. */
export class UselessDatabase extends Error {
    constructor(
        readonly path: string,
        override readonly cause: unknown
    ) {
        super(`The database "${path}" can't be used: ${messageOf(cause)}`);
    }
}

const describeLoss = (path: string) =>
    `The database "${path}" was moved, deleted or replaced while in use. What you record from now on is lost when Brivon ends, unless the file comes back to its place.`;

const describeDamage = (path: string) =>
    `The database "${path}" is damaged inside: some of what it holds can't be read, and what is added may be lost. ` +
    'Copy the file to a safe place, then create a new database in the settings and go on with that one.';
