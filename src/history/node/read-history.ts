import type Database from 'better-sqlite3';
import type { RowValues } from '../../platform/common/database/row-format.ts';
import { allStores, type Store } from '../../platform/common/database/store.ts';
import { type PageKey, readPage } from '../../platform/node/database/read-page.ts';
import type { HistoryConditions } from '../common/history-conditions.ts';
import type { HistoryBlock, HistoryPosition } from '../common/history-queries.ts';
import { toBranches } from './conditions-sql.ts';

/** The tables that hold history rows are known by their columns. */
export function historyStore(storeName: string): Store {
    const store = allStores.find(store => store.storeName === storeName);
    if (!store?.format.isLazy('data') || !store.format.has('message')) throw new Error(`"${storeName}" holds no history`);
    return store;
}

/** Bytes were kept as text once, a character for each. */
export function readRowData(connection: Database.Database, { storeName }: Pick<Store, 'storeName'>, id: string): Uint8Array | null {
    const data = connection.prepare(`SELECT data FROM "${storeName}" WHERE id = ?`).pluck().get(id) as string | Buffer | null | undefined;
    return typeof data === 'string' ? Buffer.from(data, 'latin1') : (data ?? null);
}

export interface BlockRequest {
    conditions: HistoryConditions;
    from: HistoryPosition | null;
    before: number;
    after: number;
}

/** Characters of the messages that one answer brings beside its first row. More would hold up the main process on their way to a page. */
const MAX_LENGTH = 1 << 20;

/** Tells, row by row, when there are enough: notes can hold pictures. */
export function weigh(store: Store): (row: RowValues) => boolean {
    const place = store.format.readColumns.indexOf('message') + 1;
    let length: number | undefined;
    return row => (length = length === undefined ? 0 : length + String(row[place]).length) > MAX_LENGTH;
}

/** Reads one row more on either side, which tells whether there are more. */
export function readBlock(connection: Database.Database, { conditions, from, before, after }: BlockRequest): HistoryBlock {
    const store = historyStore(conditions.storeName);
    const branches = toBranches(connection, conditions);
    const read = (direction: 'before' | 'after', key: PageKey | undefined, count: number) => {
        const pages = branches.map(where =>
            readPage(connection, store, { key: ['date'], from: key, direction, limit: count + 1, where, isEnough: weigh(store) })
        );
        return takeNearest(store, direction, pages, count);
    };
    const older = read('before', from ? [from.date, from.id] : undefined, before);
    // Rows after this key are those from the position on.
    const newer = from ? read('after', [from.date, String(BigInt(from.id) - 1n)], after) : { rows: [], hasMore: false };
    return { rows: [...older.rows.reverse(), ...newer.rows], hasOlder: older.hasMore, hasNewer: newer.hasMore };
}

/** The rows of all pages that are nearest to where these begin, the nearest first: so many, or fewer when they are long. */
function takeNearest(store: Store, direction: 'before' | 'after', pages: RowValues[][], count: number) {
    const rows = pages.length === 1 ? pages[0]! : pages.flat().sort(byDate(store));
    if (direction === 'before') rows.reverse();
    const enough = rows.findIndex(weigh(store));
    const taken = rows.slice(0, enough < 0 ? count : Math.min(count, enough));
    return { rows: taken, hasMore: taken.length < rows.length };
}

function byDate(store: Store): (a: RowValues, b: RowValues) => number {
    const place = store.format.readColumns.indexOf('date') + 1;
    return (a, b) => Number(a[place]) - Number(b[place]) || Number(a[0]) - Number(b[0]);
}
