import type Database from 'better-sqlite3';
import type { RowValues } from '../../platform/common/database/row-format.ts';
import type { HistoryConditions } from '../common/history-conditions.ts';
import type { SearchStep } from '../common/history-queries.ts';
import { toWhereClause } from './conditions-sql.ts';
import { historyStore } from './read-history.ts';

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

/** The place of a row in the order of date and id. */
type Key = [date: number, id: number];

const START: Key = [-8.64e15, 0];

/** Reads the rows in their order and tests the message of each. */
export function searchStep(connection: Database.Database, { conditions, text, from, limit }: SearchRequest): SearchStep {
    const stretches = new Stretches(connection, conditions, text);
    const end = performance.now() + STEP_TIME;
    const rows: RowValues[] = [];
    let key = from === null ? START : (JSON.parse(from) as Key);
    do {
        const next = stretches.endOf(key);
        const found = stretches.search(key, next, limit - rows.length);
        rows.push(...found);
        if (rows.length >= limit) return { rows, next: JSON.stringify(stretches.keyOf(rows.at(-1)!)) };
        if (!next) return { rows, next: null };
        key = next;
    } while (performance.now() < end);
    return { rows, next: JSON.stringify(key) };
}

class Stretches {
    #params: unknown[];
    #end;
    #search;
    #datePlace: number;

    constructor(connection: Database.Database, conditions: HistoryConditions, text: string) {
        const store = historyStore(conditions.storeName);
        const { whereClause, params } = toWhereClause(conditions);
        const deleted = `deleted = ${conditions.deleted ? 1 : 0}`;
        this.#params = [...params, `%${text}%`];
        this.#datePlace = store.format.readColumns.indexOf('date') + 1;
        this.#end = connection
            .prepare(`SELECT date, id FROM "${store.storeName}" WHERE ${deleted} AND (date, id) > (?, ?) ORDER BY date, id LIMIT 1 OFFSET ${STRETCH}`)
            .raw();
        this.#search = connection
            .prepare(
                `SELECT ${store.format.selectList} FROM "${store.storeName}" WHERE ${whereClause} AND message LIKE ?
                 AND (date, id) > (?, ?) AND (date, id) <= (?, ?) ORDER BY date, id LIMIT ?`
            )
            .raw();
    }

    /** The last row of the stretch that begins after a key; nothing when that is the last one. */
    endOf(key: Key): Key | undefined {
        return this.#end.get(...key) as Key | undefined;
    }

    search(from: Key, to: Key | undefined, limit: number): RowValues[] {
        return this.#search.all(...this.#params, ...from, ...(to ?? [8.64e15, Number.MAX_SAFE_INTEGER]), limit) as RowValues[];
    }

    keyOf(row: RowValues): Key {
        return [Number(row[this.#datePlace]), Number(row[0])];
    }
}
