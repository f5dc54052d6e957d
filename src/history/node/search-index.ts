import { chmodSync, closeSync, existsSync, openSync, rmSync } from 'node:fs';
import Database from 'better-sqlite3';
import { getSearchText } from '../common/search-text.ts';

/*
 * Finds rows by any three characters in a row of their text, so that a rare word is found at once among millions.
 *
 * The index is a file beside the database. Worker threads write it, in the background: the writer of the database never
 * waits for it, and whoever loses the file loses nothing. It may lag behind. Then the rows that are new and those listed
 * in `activityLogChanges`, which triggers keep, are searched without it.
 */

interface State {
    /** All rows up to this id are in the index, but for those that `activityLogChanges` lists. */
    through: number;
    /** No row above this id has ever been. */
    highest: number;
    /** What `activityLogChanges` lists up to this number is in the index too. */
    change: number;
}

const NOTHING: State = { through: 0, highest: 0, change: 0 };

/** Rows of one transaction. */
const BATCH = 1000;

/** Longer texts are always searched themselves. */
const MAX_LENGTH = 200_000;

/** Above this, reading the rows in their order finds the first hits sooner. */
const MAX_CANDIDATES = 20_000;

/** Some megabytes. */
const MANY_FREE_PAGES = 1000;

const SCHEMA = `
    CREATE VIRTUAL TABLE IF NOT EXISTS messages USING fts5(message, content='', contentless_delete=1, tokenize='trigram', detail=none);
    CREATE TABLE IF NOT EXISTS long(id INTEGER PRIMARY KEY);
    CREATE TABLE IF NOT EXISTS state(version INTEGER PRIMARY KEY, highest INTEGER, change INTEGER, lastId INTEGER, lastDate INTEGER);`;

const VERSION = 2;

const pathOf = (databasePath: string) => `${databasePath}-search`;

export interface IndexingStep {
    isComplete: boolean;
    /** `activityLogChanges` isn't needed any more up to this number. */
    change: number;
}

/** Goes on with the index for a while. An index that is damaged, or of another database, begins anew. */
export function continueIndex(databasePath: string, database: Database.Database, time: number): IndexingStep {
    const path = pathOf(databasePath);
    try {
        return extendIndex(path, database, time);
    } catch (error) {
        if (!/^SQLITE_(CORRUPT|NOTADB|ERROR)/.test((error as { code?: string }).code ?? '')) throw error;
        removeIndex(path);
        return extendIndex(path, database, time);
    }
}

function removeIndex(path: string): void {
    for (const suffix of ['', '-wal', '-shm']) rmSync(path + suffix, { force: true });
}

/**
 * Removes the index of a later state, as after a backup took the place of the database. To be called before anything is written: as many
 * changes as the backup lacks would make both look alike.
 */
export function dropLaterIndex(databasePath: string, database: Database.Database): void {
    const path = pathOf(databasePath);
    if (!existsSync(path)) return;
    try {
        const index = new Database(path, { readonly: true });
        const state = readState(index, database);
        index.close();
        if (!state) removeIndex(path);
    } catch (error) {
        // Indexing will find out what is wrong with it.
        console.warn('The index of the history can\'t be read:', error);
    }
}

function extendIndex(path: string, database: Database.Database, time: number): IndexingStep {
    const end = performance.now() + time;
    // Like the database, it is readable by its owner alone.
    closeSync(openSync(path, 'a', 0o600));
    chmodSync(path, 0o600);
    const index = new Database(path);
    try {
        index.pragma('journal_mode = WAL');
        index.pragma('synchronous = NORMAL');
        index.exec(SCHEMA);
        // All reads of a batch see one state of the database.
        const addBatch = index.transaction(() => database.transaction(() => indexBatch(index, database))());
        for (;;) {
            const step = addBatch();
            if (step.isComplete) shrink(index);
            if (step.isComplete || performance.now() > end) return step;
        }
    } finally {
        index.close();
    }
}

/** After much was removed, most of the file is empty. What remains is written anew, which is little. */
function shrink(index: Database.Database): void {
    const count = (pages: string) => index.pragma(pages, { simple: true }) as number;
    const free = count('freelist_count');
    if (free > MANY_FREE_PAGES && free > count('page_count') / 2) index.exec('VACUUM');
}

function indexBatch(index: Database.Database, database: Database.Database): IndexingStep {
    let state = readState(index, database);
    if (!state) {
        index.exec("INSERT INTO messages(messages) VALUES ('delete-all'); DELETE FROM long; DELETE FROM state;");
        state = NOTHING;
    }
    const { through, highest, change } = state;
    const { add, remove } = prepareWrites(index);
    const find = database.prepare('SELECT type, message FROM activityLog WHERE id = ?').raw();
    const changes = database
        .prepare(`SELECT number, id FROM activityLogChanges WHERE number > ? ORDER BY number LIMIT ${BATCH}`)
        .raw()
        .all(change) as [number, number][];
    for (const [, id] of changes) {
        remove(id);
        const row = id <= through ? (find.get(id) as [string, string] | undefined) : undefined;
        if (row) add(id, ...row);
    }
    const rows = database
        .prepare(`SELECT id, type, message FROM activityLog WHERE id > ? ORDER BY id LIMIT ${BATCH}`)
        .raw()
        .all(through) as [number, string, string][];
    for (const [id, type, message] of rows) {
        // The ids of the newest rows, once deleted, are given to others.
        if (id <= highest) remove(id);
        add(id, type, message);
    }
    const last = rows.at(-1)?.[0] ?? through;
    const lastChange = changes.at(-1)?.[0] ?? change;
    const date = database.prepare('SELECT date FROM activityLog WHERE id = ?').pluck().get(last) ?? 0;
    index.prepare('REPLACE INTO state VALUES (?, ?, ?, ?, ?)').run(VERSION, Math.max(highest, last), lastChange, last, date);
    return { isComplete: rows.length < BATCH && changes.length < BATCH, change: lastChange };
}

function prepareWrites(index: Database.Database) {
    const add = index.prepare('INSERT INTO messages(rowid, message) VALUES (?, ?)');
    const addLong = index.prepare('INSERT INTO long VALUES (?)');
    const remove = index.prepare('DELETE FROM messages WHERE rowid = ?');
    const removeLong = index.prepare('DELETE FROM long WHERE id = ?');
    return {
        add: (id: number, type: string, message: string) => {
            const text = getSearchText(type, message);
            if (text.length > MAX_LENGTH) addLong.run(id);
            else add.run(id, text);
        },
        remove: (id: number) => {
            remove.run(id);
            removeLong.run(id);
        }
    };
}

/** Nothing when there is no index yet, or one that was made of another database or of a later state of this one. */
function readState(index: Database.Database, database: Database.Database): State | undefined {
    const state = index.prepare('SELECT highest, change, lastId, lastDate FROM state WHERE version = ?').get(VERSION) as
        | { highest: number; change: number; lastId: number; lastDate: number }
        | undefined;
    if (!state) return undefined;
    const { highest, change, lastId, lastDate } = state;
    const newestChange = database.prepare("SELECT seq FROM sqlite_sequence WHERE name = 'activityLogChanges'").pluck().get() ?? 0;
    if ((newestChange as number) < change) return undefined;
    const isChanged = database.prepare('SELECT 1 FROM activityLogChanges WHERE id = ? AND number > ?').pluck();
    const dateOf = database.prepare('SELECT date FROM activityLog WHERE id = ?').pluck();
    if (lastId && !isChanged.get(lastId, change) && dateOf.get(lastId) !== lastDate) return undefined;
    // As long as a row stands, no id below it is given again.
    for (const id of index.prepare('SELECT id FROM messages_docsize WHERE id <= ? ORDER BY id DESC').pluck().iterate(lastId) as Iterable<number>)
        if (!isChanged.get(id, change)) return { through: id, highest, change };
    return { through: 0, highest, change };
}

/**
 * The ids of all rows that can hold the text, "%" and "_" standing for others; nothing when the index can't narrow the
 * search. Call it in a transaction of the database, begun before.
 */
export function findCandidates(databasePath: string, database: Database.Database, text: string): number[] | undefined {
    const trigrams = listTrigrams(text);
    const path = pathOf(databasePath);
    if (!trigrams.length || !existsSync(path)) return undefined;
    const index = new Database(path, { readonly: true });
    try {
        const find = index.transaction(() => {
            const state = readState(index, database);
            if (!state) return undefined;
            const select = (from: Database.Database, sql: string, ...params: unknown[]) =>
                from.prepare(`${sql} LIMIT ${MAX_CANDIDATES + 1}`).pluck().all(...params) as number[];
            const found = [
                ...select(index, 'SELECT rowid FROM messages WHERE messages MATCH ?', trigrams.join(' AND ')),
                ...select(index, 'SELECT id FROM long'),
                ...select(database, 'SELECT id FROM activityLog WHERE id > ?', state.through),
                ...select(database, 'SELECT id FROM activityLogChanges WHERE number > ?', state.change)
            ];
            return found.length > MAX_CANDIDATES ? undefined : [...new Set(found)];
        });
        return find();
    } catch (error) {
        console.error('The index of the history can\'t be used:', error);
        return undefined;
    } finally {
        index.close();
    }
}

/** Enough of them to tell rows apart, as the index wants to be asked. */
function listTrigrams(text: string): string[] {
    if (text.includes('\0')) return [];
    const trigrams = new Set<string>();
    for (const part of text.split(/[%_]/)) {
        const characters = [...part];
        for (let i = 0; i + 3 <= characters.length && trigrams.size < 50; i++) trigrams.add(characters.slice(i, i + 3).join(''));
    }
    return [...trigrams].map(trigram => `"${trigram.replaceAll('"', '""')}"`);
}
