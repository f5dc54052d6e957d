import * as v from 'valibot';
import { defineMirror, defineService, method } from '../messages/contract.ts';
import { service } from './service.ts';

/** One known database file, as it stands in the settings, with what the file tells about itself. */
export interface DatabaseInfo {
    filePath: string;
    /** The file to use from the next start on. */
    isActive: boolean;
    /** Milliseconds since 1970. */
    timeOfLastDatabaseCompactOperation: number;
    description: string;
    /** In bytes; 0 when the file can't be examined. */
    databaseSize: number;
}

export interface DatabasesState {
    databases: DatabaseInfo[];
    /** The file that is open; it is decided once, at the start. */
    activeDatabasePath: string;
}

export const databasesMirror = defineMirror<DatabasesState>('databases', { databases: [], activeDatabasePath: '' });

/** The file in the user's data that is used unless another one is chosen. */
export const USUAL_DATABASE = 'storage.db';

/** The key of what is remembered of records by their ids: in another database the same ids are of others. The usual one adds nothing. */
export const keyInDatabase = (key: string, path: string, usualPath: string): string => (path === '' || path === usualPath ? key : `${key}@${path}`);

export interface CompactionResult {
    sizeBefore: number;
    sizeAfter: number;
}

/** The list of known database files. Every window sees a change at once, in `databasesMirror`. */
export const databasesService = defineService('databases', {
    /** Makes a new file with every table, in place of a file of that name; refuses a database that is listed or in use. */
    createDatabase: method()(v.string()),
    /** Fails when the file is something else: in use it would be told only at the next start. */
    checkDatabase: method()(v.string()),
    /** Adds a file to the list. Not becoming active leaves a file that is listed already as it is. */
    addDatabase: method()(v.string(), v.boolean()),
    /** The file itself stays. */
    removeDatabase: method()(v.string()),
    setAsActiveDatabase: method()(v.string()),
    storeDescription: method()(v.string(), v.string()),
    /** Reads the size of the file anew: it grows while it is used. */
    measureDatabase: method()(v.string()),
    compactDatabase: method<CompactionResult>()(v.string())
});

export const vacuum = service<CompactionResult>()('db-services/vacuum', v.string());

/** Moves what was written last from the log beside the database into the file itself. Answers pages: all in the log, and those moved. */
export const checkpoint = service<{ log: number; checkpointed: number }>()('db-services/checkpoint', v.string());

/** Moves the rest as well, and writes the beginning of the next log. To be called in `writeInWorker`. */
export const restartLog = service()('db-services/restart-log', v.string());

/** Makes an index that a table of many rows doesn't have yet, by its name. To be called in `writeInWorker`. */
export const createIndex = service()('db-services/create-index', v.string());

/** The ids of the rows of a table that belong to an owner. Numbers cross much faster than texts. */
export const listRowsOf = service<number[]>()('db-services/rows-of', v.object({ storeName: v.string(), owner: v.string() }));

/**
 * Moves rows to the trash, or out of it: all or none. Answers those that weren't there yet, and their owners. To be called in
 * `writeInWorker`.
 */
export const moveStoredRows = service<{ ids: number[]; oids: (number | null)[] }>()(
    'db-services/move-rows',
    v.object({ storeName: v.string(), ids: v.array(v.number()), isTrashed: v.boolean() })
);

/** What database files tell about themselves, in the order of the paths. */
export const examineDatabases = service<Pick<DatabaseInfo, 'description' | 'databaseSize'>[]>()('db-services/examine', v.array(v.string()));

export const writeDescription = service()('db-services/write-description', v.object({ path: v.string(), description: v.string() }));

export const CONF_DATABASE_COMPACT_ADVISE_PERIOD = 30 * 24 * 60 * 60 * 1000;

export function isCompactDatabaseAdvisable({ timeOfLastDatabaseCompactOperation }: DatabaseInfo, now = Date.now()): boolean {
    return now - timeOfLastDatabaseCompactOperation > CONF_DATABASE_COMPACT_ADVISE_PERIOD;
}
