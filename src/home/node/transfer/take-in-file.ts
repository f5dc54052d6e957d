import type Database from 'better-sqlite3';
import { activityLogStore } from '../../../history/common/activity-log-store.ts';
import { historySessionsStore } from '../../../history/common/history-sessions-store.ts';
import { getReferencedItemIds, remapReferencedItemIds } from '../../../history/common/item-references.ts';
import { listsStore } from '../../../instrument-lists/common/lists-store.ts';
import { giveUuids, instrumentStore } from '../../../instrument/common/instrument-store.ts';
import { LEAVING, type Store } from '../../../platform/common/database/store.ts';
import { CodedError } from '../../../platform/common/messages/peer.ts';
import { highestIdOf } from '../../../platform/node/database/kept-ids.ts';
import {
    SHORTCUTS_GROUP_NAME_FOR_EXTENSION_PREFIX as EXTENSION,
    SHORTCUTS_GROUP_NAME_FOR_INSTRUMENT_PREFIX as INSTRUMENT
} from '../../../shortcuts/common/shortcut.ts';
import { shortcutsStore } from '../../../shortcuts/common/shortcuts-store.ts';
import { KNOWN_INSTRUMENT } from '../../common/database-transfer.ts';
import { columnsOf, copyInSteps } from './copy-history.ts';
import { untilAgreed } from './what-starts.ts';

/** The ids of the new rows by table, without those of the history. */
export type TakenIn = Record<'instrument' | 'instrument/lists' | 'history/sessions' | 'shortcuts/groups' | 'shortcuts/shortcuts', string[]>;

/** So many ids stay free above the present ones: the application may have given some to rows that it writes later. */
const GAP = 1_000_000;

/** New rows are counted on from the highest id. Beyond what numbers tell apart, one row would be taken for another, and then there would be none left. */
const HIGHEST_ID = 1e12;

/** For shortcuts of an instrument that isn't in the file. */
const LOST_GROUP = 'Imported';

/**
 * Copies all of a file that is attached as `file`, or nothing. Every table gets its rows with the same distance to their
 * former ids.
 */
export function takeInFile(database: Database.Database, areShortcutsOwn: boolean, onProgress: (done: number) => void): TakenIn {
    return database.transaction(() => {
        refuseStrangeIds(database);
        refuseKnownInstruments(database);
        const instrument = copyRows(database, instrumentStore, { deleted: 'deleted <> 0' });
        giveUuids(database);
        const lists = copyRows(database, listsStore, { oid: `oid + ${instrument.shift}` }, 'oid IN (SELECT id FROM file.instrument)');
        const sessions = takeInSessions(database);
        const owner = `CASE WHEN oid IS NULL OR oid IN (SELECT id FROM file.instrument) THEN oid + ${instrument.shift} ELSE 0 END`;
        takeInHistory(database, { oid: owner, sid: '(SELECT id FROM sessionIds WHERE former = sid)' }, onProgress);
        return { instrument: instrument.ids, 'instrument/lists': lists.ids, 'history/sessions': sessions, ...takeInShortcuts(database, instrument.shift, areShortcutsOwn) };
    })();
}

function refuseStrangeIds(database: Database.Database): void {
    for (const { storeName } of [instrumentStore, listsStore, historySessionsStore, activityLogStore, shortcutsStore]) {
        const isStrange = `(SELECT min(id) FROM file."${storeName}") < 0 OR (SELECT max(id) FROM file."${storeName}") > ${HIGHEST_ID}`;
        if (database.prepare(`SELECT ${isStrange}`).pluck().get()) throw new Error(`The file can't be imported: "${storeName}" in it has rows with numbers that Brivon never gives`);
    }
}

/** An instrument is the same in every file. */
function refuseKnownInstruments(database: Database.Database): void {
    const find = database.prepare(`SELECT deleted FROM main.instrument WHERE deleted <> ${LEAVING} AND uuid IN (SELECT uuid FROM file.instrument) ORDER BY deleted DESC`);
    const isInTrash = find.pluck().get();
    if (isInTrash !== undefined) throw new CodedError(`instrument already exists!${isInTrash ? ' It is in the trash.' : ''}`, KNOWN_INSTRUMENT);
}

/** A session that both know stays one. None of the others is the one that is going on here. */
function takeInSessions(database: Database.Database): string[] {
    const known = '(SELECT id FROM main."history/sessions" WHERE uuid = other.uuid ORDER BY id LIMIT 1)';
    database.exec(`
        DROP TABLE IF EXISTS sessionIds;
        CREATE TEMP TABLE sessionIds(former INTEGER PRIMARY KEY, id INTEGER);
        INSERT INTO sessionIds SELECT id, ${known} FROM file."history/sessions" other;`);
    const { ids, shift } = copyRows(database, historySessionsStore, { isActive: '0' }, 'id IN (SELECT former FROM sessionIds WHERE id IS NULL)');
    database.exec(`UPDATE sessionIds SET id = former + ${shift} WHERE id IS NULL`);
    return ids;
}

function takeInHistory(database: Database.Database, changes: Record<string, string>, onProgress: (done: number) => void): void {
    const shift = highestId(database, activityLogStore) + GAP;
    const ids = database.prepare('SELECT id FROM file.activityLog ORDER BY id').pluck().all() as number[];
    copyInSteps(ids, database.prepare(`${copyWith(database, 'activityLog', shift, changes)} WHERE id BETWEEN ? AND ?`), onProgress);

    // Charts name their waveforms.
    const isThere = database.prepare('SELECT 1 FROM file.activityLog WHERE id = ?');
    const change = database.prepare('UPDATE main.activityLog SET message = ? WHERE id = ?');
    const charts = database.prepare("SELECT id, type, message FROM file.activityLog WHERE type = 'instrument/chart'").all();
    for (const chart of charts as { id: number; type: string; message: string }[]) {
        const present = getReferencedItemIds(chart).filter(id => isThere.get(id));
        change.run(remapReferencedItemIds(chart, new Map(present.map(id => [id, String(Number(id) + shift)]))), chart.id + shift);
    }
}

/** Those of extensions come with the extension. */
function takeInShortcuts(database: Database.Database, instrumentShift: number, areOwn: boolean): Pick<TakenIn, 'shortcuts/groups' | 'shortcuts/shortcuts'> {
    const former = `CAST(substr(groupName, ${INSTRUMENT.length + 1}) AS INTEGER)`;
    const groupName = `CASE
        WHEN substr(groupName, 1, ${INSTRUMENT.length}) <> '${INSTRUMENT}' THEN groupName
        WHEN ${former} IN (SELECT id FROM file.instrument) THEN '${INSTRUMENT}' || (${former} + ${instrumentShift})
        ELSE '${LOST_GROUP}' END`;
    const isOfUser = `coalesce(substr(groupName, 1, ${EXTENSION.length}), '') <> '${EXTENSION}'`;
    const shortcuts = copyRows(database, shortcutsStore, { groupName, ...(areOwn && { source: 'source' }) }, isOfUser);
    const groups = database
        .prepare(
            `INSERT INTO main."shortcuts/groups"(name) SELECT DISTINCT groupName FROM main."shortcuts/shortcuts"
             WHERE id > ? AND groupName <> '' AND substr(groupName, 1, ${INSTRUMENT.length}) <> '${INSTRUMENT}'
             AND groupName NOT IN (SELECT name FROM main."shortcuts/groups" WHERE deleted = 0) RETURNING CAST(id AS TEXT)`
        )
        .pluck()
        .all(shortcuts.shift) as string[];
    return { 'shortcuts/groups': groups, 'shortcuts/shortcuts': shortcuts.ids };
}

const highestId = (database: Database.Database, store: Store): number => database.prepare(highestIdOf(store)).pluck().get() as number;

/** Answers the new ids, and their distance to the former ones. */
function copyRows(database: Database.Database, store: Store, changes?: Record<string, string>, condition = 'TRUE'): { shift: number; ids: string[] } {
    const shift = highestId(database, store);
    const copy = `${copyWith(database, store.storeName, shift, changes)} WHERE ${condition} RETURNING CAST(id AS TEXT)`;
    return { shift, ids: database.prepare(copy).pluck().all() as string[] };
}

/** SQL that copies rows with new ids. Changed columns are given as SQL on the former row. */
function copyWith(database: Database.Database, table: string, shift: number, changes: Record<string, string> = {}): string {
    const columns = columnsOf(database, 'main', table);
    const given = { ...untilAgreed(table), ...changes };
    const values = columns.map(column => (column === '"id"' ? `id + ${shift}` : (given[column.slice(1, -1)] ?? column)));
    return `INSERT INTO main."${table}"(${columns.join()}) SELECT ${values.join()} FROM file."${table}"`;
}
