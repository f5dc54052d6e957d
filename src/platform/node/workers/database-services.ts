/*
 * Carries out the database work that is handed to a worker. Work on a whole file gets a path and
 * opens a connection of its own through `withConnection`, while work on stores and indexes uses
 * the `database` or `writer` it is given. Everything runs synchronously and blocks its thread
 * until it is done.
 */
import { statSync } from 'node:fs';
import type Database from 'better-sqlite3';
import { checkpoint, createIndex, examineDatabases, listRowsOf, moveStoredRows, restartLog, vacuum, writeDescription } from '../../common/database/databases.ts';
import { allStores, type Store } from '../../common/database/store.ts';
import { findRowsOf } from '../database/belongings.ts';
import { checkTables, removeTriggers } from '../database/foreign-files.ts';
import { findMissingIndexes, makeIndex, readDescription, storeDescription } from '../database/schema.ts';
import { withDatabaseFile } from '../database/with-database-file.ts';
import { implement, type WorkerService } from './worker-services.ts';

/** How long work on a whole file waits for another program that is writing to it. */
const LOCK_TIMEOUT = 1000;

/** In bytes: instruments that send megabytes in a second need a few of them. */
const USUAL_LOG = 16 << 20;

/** How long it waits for another thread that is moving the log. */
const LOG_TIMEOUT = 60_000;

/**
 * None of this work may run while the module loads, since `findStore` and `withConnection` are
 * constants declared further down.
 */
export const databaseServices: WorkerService[] = [
    implement(vacuum, path =>
        withConnection(path, connection => {
            emptyLog(connection);
            // `sizeOf` counts the main file alone, so what was still in the log had to be moved
            // there first.
            const sizeBefore = sizeOf(path);
            connection.exec('VACUUM');
            // The file itself shrinks only now.
            emptyLog(connection);
            return { sizeBefore, sizeAfter: sizeOf(path) };
        })
    ),
    implement(checkpoint, path => withConnection(path, moveLog)),
    implement(restartLog, path =>
        withConnection(path, connection => {
            // Once the whole log is copied and nobody reads from it, the next write starts at its
            // beginning.
            moveLog(connection);
            connection.pragma('synchronous = NORMAL');
            // After a flood it has many times the size that it ever needs again. Whoever begins it anew shortens it.
            connection.pragma(`journal_size_limit = ${USUAL_LOG}`);
            // Writes back the value it already has: nothing changes, but the commit is the write
            // that begins the log anew and applies the limit.
            connection.pragma(`user_version = ${connection.pragma('user_version', { simple: true })}`);
        })
    ),
    implement(createIndex, (name, { writer }) => {
        // When no missing index has that name, nothing happens.
        for (const index of findMissingIndexes(writer, allStores)) if (index.name === name) makeIndex(writer, index);
    }),
    implement(listRowsOf, ({ storeName, owner }, { database }) => findRowsOf(database, findStore(storeName), owner)),
    implement(moveStoredRows, ({ storeName, ids, isTrashed }, { writer }) => moveRows(writer, findStore(storeName), ids, isTrashed)),
    implement(examineDatabases, paths => paths.map(path => ({ description: describe(path), databaseSize: sizeOf(path) }))),
    implement(writeDescription, ({ path, description }) =>
        withConnection(path, connection => {
            removeTriggers(connection, ({ table }) => table.toLowerCase() === 'settings');
            storeDescription(connection, description);
        })
    )
];

/**
 * The name must be that of a known store. For another one `moveRows` fails before it runs any SQL.
 */
const findStore = (storeName: string) => allStores.find(store => store.storeName === storeName)!;

function moveRows(connection: Database.Database, { storeName, format }: Store, ids: number[], isTrashed: boolean) {
    // A store without `oid` returns NULL, so a moved row still yields a result.
    const owner = format.has('oid') ? 'oid' : 'NULL';
    // The old state is part of the condition: for the trash, `deleted` goes from 0 to 1 only where
    // it is 0. A row that is already there, or an id given twice, isn't reported again.
    const move = connection.prepare(`UPDATE "${storeName}" SET deleted = ? WHERE id = ? AND deleted = ? RETURNING ${owner}`).pluck();
    const moved = { ids: [] as number[], oids: [] as (number | null)[] };
    const moveAll = connection.transaction(() => {
        for (const id of ids) {
            const oid = move.get(Number(isTrashed), id, Number(!isTrashed)) as number | null | undefined;
            // Undefined means that no row was changed; null is a moved row without an owner. `ids`
            // and `oids` stay in step.
            if (oid === undefined) continue;
            moved.ids.push(id);
            moved.oids.push(oid);
        }
    });
    // Takes the write lock before the first row. An error undoes all the moves.
    moveAll.immediate();
    return moved;
}

const withConnection = <Result>(path: string, work: (connection: Database.Database) => Result): Result => withDatabaseFile(path, { timeout: LOCK_TIMEOUT }, work);

/** SQLite refuses that at once while another thread is moving the log. */
function emptyLog(connection: Database.Database): void {
    // After a minute it gives up without an error, and the log stays as it is.
    const end = performance.now() + LOG_TIMEOUT;
    const isRefused = () => (connection.pragma('wal_checkpoint(TRUNCATE)') as [{ busy: number }])[0].busy === 1;
    // Nobody wakes this fresh buffer, so the wait is a synchronous pause of 20 ms between
    // attempts.
    while (isRefused() && performance.now() < end) Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 20);
}

function moveLog(connection: Database.Database): { log: number; checkpointed: number } {
    // PASSIVE waits for nobody and copies what it can: a `log` of 100 with 60 `checkpointed`
    // leaves 40 frames for later.
    const [{ log, checkpointed }] = connection.pragma('wal_checkpoint(PASSIVE)') as [{ log: number; checkpointed: number }];
    return { log, checkpointed };
}

function describe(path: string): string {
    try {
        return withDatabaseFile(path, { readonly: true, timeout: LOCK_TIMEOUT }, connection => {
            checkTables(connection, []);
            return readDescription(connection);
        });
    } catch {
        // One file that can't be read doesn't spoil the examination of the others.
        return '';
    }
}

function sizeOf(path: string): number {
    // A missing file counts as 0 bytes; other errors are still thrown.
    return statSync(path, { throwIfNoEntry: false })?.size ?? 0;
}
