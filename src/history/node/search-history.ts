import type Database from 'better-sqlite3';
import type { RowValues } from '../../platform/common/database/row-format.ts';
import type { Store } from '../../platform/common/database/store.ts';
import { activityLogStore } from '../common/activity-log-store.ts';
import { type HistoryConditions, PLAIN_TEXT_TYPES } from '../common/history-conditions.ts';
import type { SearchStep } from '../common/history-queries.ts';
import { getSearchText } from '../common/search-text.ts';
import { toWhereClause } from './conditions-sql.ts';
import { historyStore, weigh } from './read-history.ts';
import { findCandidates } from './search-index.ts';

export interface SearchRequest {
    conditions: HistoryConditions;
    text: string;
    /** What the last step answered as `next`. */
    from: string | null;
    limit: number;
}

/** How long one step may search before it answers what it has. */
const STEP_TIME = 40;

/** Rows that are tested by one statement. */
const STRETCH = 10_000;

/** Most rows are what was said; only of others the words must be taken out first. */
const SEARCHED = `CASE WHEN type IN (${PLAIN_TEXT_TYPES.map(type => `'${type}'`)}) THEN message ELSE searchText(type, message) END`;

/** The place of a row in the order of date and id. */
type Key = [date: number, id: number];

/** Where a search goes on, and how: whatever is too frequent for the index stays so. */
interface Progress {
    key: Key;
    readsAll?: boolean;
}

const START: Key = [-8.64e15, 0];
const END: Key = [8.64e15, Number.MAX_SAFE_INTEGER];

/** Finds the next hits in the order of the rows: among the few that the index names, or else by reading them all. */
export function searchStep(connection: Database.Database, databasePath: string, request: SearchRequest): SearchStep {
    const { conditions, text, from } = request;
    const store = historyStore(conditions.storeName);
    const { key: start, readsAll = store !== activityLogStore }: Progress = from === null ? { key: START } : JSON.parse(from);
    connection.function('searchText', { deterministic: true }, getSearchText as (...values: unknown[]) => string);
    const search = connection.transaction(() => {
        // The first read fixes the state of the database that is searched; the index may be ahead of it but not behind.
        connection.prepare('SELECT 1 FROM activityLogChanges LIMIT 1').get();
        const candidates = readsAll ? undefined : findCandidates(databasePath, connection, text);
        if (!candidates) return searchAll(connection, store, request, start);
        const rows: RowValues[] = [];
        const isEnough = prepareSearch(connection, store, request, rows, candidates)(start, END);
        return { rows, next: isEnough ? { key: keyOf(store, rows.at(-1)!) } : null };
    });
    const { rows, next } = search();
    return { rows, next: next && JSON.stringify(next) };
}

interface Found {
    rows: RowValues[];
    next: Progress | null;
}

function searchAll(connection: Database.Database, store: Store, request: SearchRequest, start: Key): Found {
    const rows: RowValues[] = [];
    const search = prepareSearch(connection, store, request, rows);
    const deleted = `deleted = ${request.conditions.deleted ? 1 : 0}`;
    const findEnd = connection
        .prepare(`SELECT date, id FROM "${store.storeName}" WHERE ${deleted} AND (date, id) > (?, ?) ORDER BY date, id LIMIT 1 OFFSET ${STRETCH}`)
        .raw();
    const deadline = performance.now() + STEP_TIME;
    for (let key = start; ; ) {
        const end = findEnd.get(...key) as Key | undefined;
        if (search(key, end ?? END)) return { rows, next: { key: keyOf(store, rows.at(-1)!), readsAll: true } };
        if (!end) return { rows, next: null };
        if (performance.now() > deadline) return { rows, next: { key: end, readsAll: true } };
        key = end;
    }
}

/**
 * Adds the hits after one key up to another one, among the candidates if there are any, and answers whether that's enough:
 * so many as were asked for, or fewer when they are long.
 */
function prepareSearch(
    connection: Database.Database,
    store: Store,
    { conditions, text, limit }: SearchRequest,
    rows: RowValues[],
    candidates?: number[]
): (from: Key, to: Key) => boolean {
    const { whereClause, params } = toWhereClause(conditions);
    const table = `"${store.storeName}"`;
    const source = candidates ? `(SELECT value AS candidate FROM json_each(?)) CROSS JOIN ${table} ON ${table}.id = candidate` : table;
    const given = candidates ? [JSON.stringify(candidates)] : [];
    const statement = connection
        .prepare(
            `SELECT ${store.format.selectList} FROM ${source}
             WHERE ${whereClause} AND ${SEARCHED} LIKE ? AND (date, id) > (?, ?) AND (date, id) <= (?, ?) ORDER BY date, id LIMIT ?`
        )
        .raw();
    const isHeavy = weigh(store);
    return (from, to) => {
        const hits = statement.iterate(...given, ...params, `%${text}%`, ...from, ...to, limit - rows.length) as IterableIterator<RowValues>;
        for (const row of hits) {
            rows.push(row);
            if (isHeavy(row)) return true;
        }
        return rows.length >= limit;
    };
}

const keyOf = (store: Store, row: RowValues): Key => [Number(row[store.format.readColumns.indexOf('date') + 1]), Number(row[0])];
