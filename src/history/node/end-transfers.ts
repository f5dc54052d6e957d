import type Database from 'better-sqlite3';
import { endTransfer } from '../../instrument/common/files/file-state.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';

const FILES = ['instrument/file-download', 'instrument/file-upload', 'instrument/file-attachment'];
const RECORDING = 'instrument/plotter';

/** Among so many of the newest rows of a type are those that were being written when the application ended. */
const NEWEST = 100;

interface UnfinishedTransfer {
    id: number;
    /** What the message says when nobody goes on with it. */
    ended: string;
}

/** What says that it is on its way. */
export function findUnfinishedTransfers(connection: Database.Database): UnfinishedTransfer[] {
    const find = connection.prepare<[string], { id: number; message: string; isEmpty: number }>(
        `SELECT id, message, data IS NULL AS isEmpty FROM activityLog
         WHERE id IN (SELECT id FROM activityLog WHERE type = ? AND deleted = 0 ORDER BY date DESC LIMIT ${NEWEST}) AND (data IS NULL OR type = '${RECORDING}')`
    );
    return [...FILES, RECORDING].flatMap(type => find.all(type)).flatMap(({ id, message, isEmpty }) => {
        const ended = endTransfer(message, 'Brivon ended before the file was complete', Boolean(isEmpty));
        return ended === message ? [] : { id, ended };
    });
}

/** Nothing is on its way when the application starts: what says so was cut off. A recording that had no data yet goes. */
export function endTransfers(database: ApplicationDatabase): void {
    const { connection } = database;
    const change = connection.prepare('UPDATE activityLog SET message = ? WHERE id = ?');
    database.atomically(() => {
        connection.prepare(`DELETE FROM activityLog WHERE type = '${RECORDING}' AND deleted = 0 AND message = '{}' AND data IS NULL`).run();
        for (const { id, ended } of findUnfinishedTransfers(connection)) change.run(ended, id);
    });
}
