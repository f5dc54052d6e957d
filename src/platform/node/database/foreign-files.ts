import { closeSync, lstatSync, openSync, readSync, realpathSync, statSync } from 'node:fs';
import type Database from 'better-sqlite3';
import { CodedError } from '../../common/messages/peer.ts';

/* Database files may come from anybody, and so may what lies beside them. */

/** The last bytes of a journal that names another file. */
const NAMES_ANOTHER = Buffer.from('d9d505f920a163d7', 'hex');

/**
 * To be called before a file is opened for writing. A pipe would never answer, and SQLite deletes the file that an unfinished journal beside
 * the database names, wherever that is.
 */
export function checkFile(path: string): void {
    const info = statSync(path, { throwIfNoEntry: false });
    // What SQLite says of folders is plain enough.
    if (info && !info.isFile() && !info.isDirectory()) throw new CodedError(`The database "${path}" can't be used: it is no file.`, 'foreign');
    const journal = `${findFile(path)}-journal`;
    const journalInfo = lstatSync(journal, { throwIfNoEntry: false });
    if (!journalInfo || (journalInfo.isFile() && !namesAnother(journal))) return;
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

/** What the application keeps beside the tables of its stores, and what older versions of it did. */
const BESIDE = ['versions', 'settings', 'highestIds', 'activityLogChanges', 'notebookCopies', 'workbench/objects'];

/**
 * To be called before tables are used. A view in the place of one runs when it is read; columns that are calculated, and conditions, when
 * rows are read or written. None of that ever needs to end. SQLite itself says what a table is: a text has many ways to say the same.
 */
export function checkTables(connection: Database.Database, tables: readonly string[]): void {
    const used = new Set([...BESIDE, ...tables, ...tables.map(name => `${name}/version`)].map(name => name.toLowerCase()));
    const isUsed = (name: string) => used.has(name.toLowerCase());
    const present = (connection.pragma('main.table_list') as TableEntry[]).filter(({ name }) => isUsed(name));
    const parts = connection.prepare<[], SchemaPart>('SELECT type, name, tbl_name AS "table", sql FROM sqlite_schema WHERE sql IS NOT NULL').all();
    const found = present.find(table => !isPlain(connection, table)) ?? parts.find(part => isUsed(part.table) && CALCULATES[part.type]?.test(part.sql));
    if (found) throw new CodedError(`"${connection.name}" can't be used: "${found.name}" in it is no table of Brivon.`, 'foreign');
}

interface TableEntry {
    name: string;
    /** Such as "view" and "virtual". */
    type: string;
}

interface SchemaPart extends Trigger {
    type: string;
}

/** It holds what was written, and nothing else. */
function isPlain(connection: Database.Database, { name, type }: TableEntry): boolean {
    const columns = connection.prepare<[string], { value: string | null; hidden: number }>('SELECT dflt_value AS value, hidden FROM pragma_table_xinfo(?)').all(name);
    return type === 'table' && columns.every(({ value, hidden }) => hidden === 0 && (value === null || LITERAL.test(value)));
}

const LITERAL = /^\s*[-+]?\s*(?:[\w.]+|'(?:[^']|'')*'|"[^"]*")\s*$/;

/** Of this SQLite tells nothing but the text. Indices of the application name columns once, and compare them with plain values. */
const CALCULATES: Record<string, RegExp | undefined> = {
    table: /\bCHECK\b/i,
    index: /\(.*\(|\b(LIKE|GLOB)\b/is
};
