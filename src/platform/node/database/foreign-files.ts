import { closeSync, lstatSync, openSync, readSync, realpathSync } from 'node:fs';
import type Database from 'better-sqlite3';
import { CodedError } from '../../common/messages/peer.ts';

/* Database files may come from anybody, and so may what lies beside them. */

/** The last bytes of a journal that names another file. */
const NAMES_ANOTHER = Buffer.from('d9d505f920a163d7', 'hex');

/** To be called before a file is opened for writing: SQLite deletes the file that an unfinished journal beside it names, wherever that is. */
export function checkJournal(path: string): void {
    const journal = `${findFile(path)}-journal`;
    const info = lstatSync(journal, { throwIfNoEntry: false });
    if (!info || (info.isFile() && !namesAnother(journal))) return;
    throw new CodedError(`"${path}" is not opened: "${journal}" leads to another file. Remove it if you don't know where it comes from.`, 'foreign');
}

/** SQLite looks beside the file that a link leads to. */
function findFile(path: string): string {
    try {
        return realpathSync(path);
    } catch {
        return path;
    }
}

function namesAnother(path: string): boolean {
    const end = Buffer.alloc(NAMES_ANOTHER.length);
    try {
        const file = openSync(path, 'r');
        try {
            const { size } = lstatSync(path);
            readSync(file, end, 0, end.length, Math.max(0, size - end.length));
        } finally {
            closeSync(file);
        }
    } catch (error) {
        // Whoever was writing has come to the end.
        if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
    }
    return end.equals(NAMES_ANOTHER);
}

interface Trigger {
    name: string;
    table: string;
    sql: string;
}

export const listTriggers = (connection: Database.Database): Trigger[] =>
    connection.prepare<[], Trigger>('SELECT name, tbl_name AS "table", sql FROM sqlite_schema WHERE type = \'trigger\'').all();

/** To be called before anything is written: they would run with it, may change any row, and never need to end. */
export function removeTriggers(connection: Database.Database, isForeign: (trigger: Trigger) => boolean): void {
    for (const { name } of listTriggers(connection).filter(isForeign)) connection.exec(`DROP TRIGGER "${name.replaceAll('"', '""')}"`);
}

/** A view in the place of a table runs when it is read, and never needs to end. */
export function refuseViews(connection: Database.Database, tables: readonly string[]): void {
    const names = new Set(['versions', 'settings', ...tables].map(name => name.toLowerCase()));
    const views = connection.prepare("SELECT name FROM sqlite_schema WHERE type = 'view' OR sql LIKE 'CREATE VIRTUAL%'").pluck().all() as string[];
    const found = views.find(name => names.has(name.toLowerCase()));
    if (found !== undefined) throw new CodedError(`"${connection.name}" can't be used: "${found}" in it is no table`, 'foreign');
}
