/*
 * Ties the history's requests to the functions that answer them on worker threads. Reads go
 * through the `database` connection, while storing a block goes through `writer`. A block to be
 * stored comes either as bytes or as a place in a file, which is read here so that the bytes
 * needn't be sent between threads.
 */
import { closeSync, openSync, readSync } from 'node:fs';
import type Database from 'better-sqlite3';
import {
    countHistoryDays,
    countHistoryTypes,
    indexHistory,
    listHistoryIds,
    readAttachment,
    readHistory,
    readHistoryData,
    readLastActivities,
    searchHistory,
    storeHistoryData
} from '../common/history-queries.ts';
import { activityLogStore } from '../common/activity-log-store.ts';
import { implement, type WorkerService } from '../../platform/node/workers/worker-services.ts';
import { toWhereClause } from './conditions-sql.ts';
import { countDays, countTypes } from './count-history.ts';
import { readAttachedFile } from './read-attachment.ts';
import { historyStore, readBlock, readRowData } from './read-history.ts';
import { searchStep } from './search-history.ts';
import { continueIndex } from './search-index.ts';

/** Other reads wait no longer than this for a thread that indexes. */
const INDEXING_TIME = 100;

/** The long reads of the history; the program of the worker threads lists them. */
export const historyWorkerServices: WorkerService[] = [
    implement(readHistory, (request, { database }) => readBlock(database, request)),
    implement(countHistoryDays, ({ conditions, timeZone }, { database }) => countDays(database, conditions, timeZone)),
    implement(countHistoryTypes, (conditions, { database }) => countTypes(database, conditions)),
    implement(searchHistory, (request, { database, databasePath }) => searchStep(database, databasePath, request)),
    implement(indexHistory, (_, { database, databasePath }) => continueIndex(databasePath, database, INDEXING_TIME)),
    implement(readLastActivities, (sids, { database }) => lastActivities(database, sids)),
    implement(readHistoryData, ({ storeName, id }, { database }) => readRowData(database, historyStore(storeName), id)),
    implement(storeHistoryData, ({ storeName, id, date, message, data }, { writer }) => {
        // The file is read before the row is touched, so a failed read leaves the row as it was.
        const bytes = 'filePath' in data ? readPart(data) : data;
        const table = historyStore(storeName).storeName;
        // The date has to match as well, since a later row may have been given the same id. If the
        // row is gone, this changes nothing and raises no error.
        writer.prepare(`UPDATE "${table}" SET message = ?, data = ? WHERE id = ? AND date = ?`).run(message, bytes, id, date);
    }),
    implement(readAttachment, path => readAttachedFile(path)),
    implement(listHistoryIds, (wanted, { database }) => {
        const list = (storeName: string, where: string, params: unknown[]) =>
            database.prepare(`SELECT id FROM "${storeName}" WHERE ${where}`).pluck().all(...params) as number[];
        // A session's rows are listed whether or not they are marked as deleted.
        if ('sid' in wanted) return list(activityLogStore.storeName, 'sid = ?', [wanted.sid]);
        const { whereClause, params } = toWhereClause(wanted.conditions);
        return list(historyStore(wanted.conditions.storeName).storeName, whereClause, params);
    })
];

/**
 * Answers in the order of `sids`, where null asks for the whole log. A session without rows gets
 * null.
 */
function lastActivities(connection: Database.Database, sids: (string | null)[]): (number | null)[] {
    const newest = (deleted: number) => `SELECT max(date) AS date FROM activityLog WHERE deleted = ${deleted}`;
    // If the newest date is 50 among the rows kept and 70 among the deleted ones, this gives 70.
    // `max` skips the null of an empty half, so the result is null only when both are empty.
    const ofAll = connection.prepare(`SELECT max(date) FROM (${newest(0)} UNION ALL ${newest(1)})`).pluck();
    const ofSession = connection.prepare('SELECT max(date) FROM activityLog WHERE sid = ?').pluck();
    return sids.map(sid => (sid === null ? ofAll.get() : ofSession.get(sid)) as number | null);
}

function readPart({ filePath, position, length }: { filePath: string; position: number; length: number }): Uint8Array {
    const file = openSync(filePath, 'r');
    try {
        const bytes = Buffer.allocUnsafeSlow(length);
        // The buffer isn't zeroed, so after a short read its tail would hold stray memory that
        // would end up in the row. With position 4096 and length 10000, the file must reach byte
        // 14096.
        if (readSync(file, bytes, 0, length, position) < length) throw new Error(`"${filePath}" is shorter than it was`);
        return bytes;
    } finally {
        closeSync(file);
    }
}
