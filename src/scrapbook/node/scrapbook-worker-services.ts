/*
 * Reads and changes scrapbook files, which are SQLite databases with one table, items1. Each
 * request goes through withFile, where prepare makes or checks the table before the actual work
 * starts. Reading turns every row into a short description with a digest in place of the project's
 * text. A change hands such values back as from; change compares them with the row, writes only if
 * they agree, and answers what undoing the step takes.
 */
import { createHash } from 'node:crypto';
import { closeSync, existsSync, mkdirSync, openSync } from 'node:fs';
import { dirname } from 'node:path';
import type Database from 'better-sqlite3';
import { getFileName } from '../../base/common/file-names.ts';
import { CodedError } from '../../platform/common/messages/peer.ts';
import { checkTables } from '../../platform/node/database/foreign-files.ts';
import { withDatabaseFile } from '../../platform/node/database/with-database-file.ts';
import { implement, type WorkerService } from '../../platform/node/workers/worker-services.ts';
import { getAllObjects, nameOf } from '../common/item-contents.ts';
import { changeItem, type ItemValues, type KnownItem, LONGEST_ITEM, OUTDATED, readItemProject, readScrapbook, type StoredItem } from '../common/scrapbook-services.ts';

// Scrapbook files are exchanged between users. Each piece of work opens the file and closes it, so that nothing lies beside it.

/** How long a write waits for another window or program, in milliseconds. */
const LOCK_TIMEOUT = 5000;

/**
 * The key is text and thus no alias of SQLite's rowid. The rowid stays a separate number, which
 * serves as the place of an item.
 */
const TABLE = 'CREATE TABLE items1(id TEXT PRIMARY KEY NOT NULL UNIQUE, name TEXT NOT NULL, description TEXT, qel_project TEXT NOT NULL)';

/**
 * A row as ROWS selects it, not as the table holds it: the project comes from qel_project.
 */
interface Row {
    id: string;
    name: string;
    description: string;
    /** Absent when it is too long. */
    project: string | null;
}

/** Foreign files may hold any type in any column. */
const ROWS = `SELECT CAST(id AS TEXT) id, CAST(name AS TEXT) name, CAST(coalesce(description, '') AS TEXT) description,
    iif(octet_length(qel_project) <= ${LONGEST_ITEM}, CAST(qel_project AS TEXT), NULL) project FROM items1 WHERE id IS NOT NULL`;

/**
 * Names of columns get into the SQL text from here, while values are always bound as parameters.
 */
const COLUMNS = { name: 'name', description: 'description', project: 'qel_project' };

/**
 * A change runs in an immediate transaction, which takes the write lock before the row is read.
 * Otherwise another window could write between the comparison and the update. An error thrown
 * inside rolls everything back.
 */
export const scrapbookWorkerServices: WorkerService[] = [
    implement(readScrapbook, ({ path, mayCreate }) => {
        if (mayCreate && !existsSync(path)) {
            // Folder and file are made for the user alone.
            mkdirSync(dirname(path), { recursive: true, mode: 0o700 });
            // Opening with "a" empties nothing, should another process have made the file since
            // the check. An empty file is a valid empty database, which prepare then fills with
            // the table.
            closeSync(openSync(path, 'a', 0o600));
        }
        // Each row is described while the query runs, so the texts of all projects need not be in
        // memory together.
        return withFile(path, file => Array.from(file.prepare(ROWS).iterate() as Iterable<Row>, describe));
    }),
    implement(readItemProject, ({ path, id }) => withFile(path, file => findProject(file, id))),
    implement(changeItem, ({ path, id, from, to }) => withFile(path, file => file.transaction(() => change(file, id, from, to)).immediate()))
];

const withFile = <Result>(path: string, work: (file: Database.Database) => Result): Result =>
    withDatabaseFile(path, { timeout: LOCK_TIMEOUT }, file => {
        prepare(file);
        return work(file);
    });

/**
 * The order matters: views and triggers are ruled out before items1 is made or looked into.
 */
function prepare(file: Database.Database): void {
    // What was answered is on the disk, also when the power fails right after that.
    file.pragma('synchronous = EXTRA');
    // Takes all that follows FROM, including the condition. Only fixed texts may be passed, as
    // nothing is bound.
    const count = (sql: string) => file.prepare(`SELECT count(*) FROM ${sql}`).pluck().get() as number;
    // They would run here, and never need to end.
    const isForeign = count("sqlite_schema WHERE type IN ('view', 'trigger') OR sql LIKE 'CREATE VIRTUAL%'") > 0;
    // This is the case for a file that was just created. An existing items1 is never altered, only
    // checked below.
    if (!isForeign && count("sqlite_schema WHERE name = 'items1'") === 0) file.exec(TABLE);
    // Further columns do no harm, but all four of these have to be there: a table with only an id
    // counts 1 and is refused.
    if (isForeign || count("pragma_table_info('items1') WHERE name IN ('id', 'name', 'description', 'qel_project')") < 4)
        throw new CodedError(`"${getFileName(file.name)}" is no scrapbook.`, 'foreign');
    checkTables(file, ['items1']);
}

const encode = (text: string) => new TextEncoder().encode(text);

/**
 * The hash is taken from the text as it was read, so the same text gives the same digest in every
 * window, and a change can be checked without sending the project along.
 */
const digestOf = (project: string) => createHash('sha256').update(project).digest('hex');

function describe({ id, name, description, project }: Row): StoredItem {
    // CAST leaves NULL as it is, so the name of a foreign row can be null here in spite of its
    // type.
    return { id, name: name ?? '', description, digest: digestOf(project ?? ''), contents: contentsOf(project) };
}

/**
 * A project that can't be parsed gives undefined and no error, so that one bad item doesn't keep
 * the rest of the list from being shown.
 */
function contentsOf(project: string | null): StoredItem['contents'] {
    try {
        // Only names are kept of the objects; the group's name and icon stay.
        return getAllObjects(JSON.parse(project ?? '')).map(group => ({ ...group, objects: group.objects.map(nameOf) }));
    } catch {
        return undefined;
    }
}

/**
 * ROWS ends with its WHERE clause, which is why a condition can be appended. The result is
 * undefined when there is no such row.
 */
const findRow = (file: Database.Database, id: string) => file.prepare(`${ROWS} AND id = ?`).get(id) as Row | undefined;

function findProject(file: Database.Database, id: string) {
    const row = findRow(file, id);
    if (!row) throw new Error('Scrapbook item not found');
    if (row.project === null) throw new Error(`"${row.name}" is too large to be used.`);
    return { project: encode(row.project), digest: digestOf(row.project) };
}

/**
 * No from means a new item, no to means deletion, and both together mean a change. It must be
 * called inside the transaction, since it reads first and writes later.
 */
function change(file: Database.Database, id: string, from: KnownItem | null, to: ItemValues | null) {
    const row = findRow(file, id);
    const isAsKnown = (key: string, value: string) => value === (key === 'digest' ? digestOf(row!.project ?? '') : row![key as 'name' | 'description']);
    // Only the values named in from are compared: with { name: 'Card' }, a description that was
    // changed elsewhere is no obstacle. Without from, the id must not exist yet.
    const isKnown = from && row ? Object.entries(from).every(([key, value]) => isAsKnown(key, value)) : !from === !row;
    // This comes first because the next message needs the row's name.
    if (!row && from) throw new CodedError('The item was deleted in another window.', OUTDATED);
    if (!isKnown) throw new CodedError(`"${row!.name}" was changed in another window. What it has now is shown here.`, OUTDATED);

    const { place, ...texts } = to ?? {};
    // Bytes that are no valid UTF-8 throw here, before anything is written, instead of being
    // stored with replacement characters.
    const project = to?.project && new TextDecoder('utf-8', { fatal: true }).decode(to.project);
    // An undefined value leaves its column alone, while an empty text is written. { name:
    // 'Reading' } thus sets just the name.
    const columns = Object.entries({ ...texts, project }).filter(([, value]) => value !== undefined) as [keyof typeof COLUMNS, string][];
    const names = columns.map(([key]) => COLUMNS[key]);
    const newValues = columns.map(([, value]) => value);
    // The place has to be read before the row is gone.
    const formerPlace = to ? undefined : (file.prepare('SELECT rowid FROM items1 WHERE id = ?').pluck().get(id) as number | undefined);
    if (!to) file.prepare('DELETE FROM items1 WHERE id = ?').run(id);
    else if (from) file.prepare(`UPDATE items1 SET ${names.map(name => `${name} = ?`).join()} WHERE id = ?`).run(...newValues, id);
    else {
        // Without a number, the row comes last.
        const isFree = place !== undefined && !file.prepare('SELECT 1 FROM items1 WHERE rowid = ?').get(place);
        // With null, SQLite picks the number, normally one above the largest. If item 3 of 3 is
        // deleted and a new one takes 3, bringing the old one back finds its place taken and gives
        // it 4.
        file.prepare(`INSERT INTO items1(rowid, id, ${names.join()}) VALUES (?, ?, ${names.map(() => '?').join()})`).run(isFree ? place : null, id, ...newValues);
    }

    // The former text, which may be large, is answered only when this change removes it from the
    // file.
    const isReplaced = !to || project !== undefined;
    return {
        ...(formerPlace !== undefined && { formerPlace }),
        ...(isReplaced && typeof row?.project === 'string' && { formerProject: encode(row.project) }),
        ...(project !== undefined && { digest: digestOf(project), contents: contentsOf(project) })
    };
}
