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

export interface BlockRequest {
    conditions: HistoryConditions;
    from: HistoryPosition | null;
    before: number;
    after: number;
}

/** Reads one row more on either side, which tells whether there are more. */
export function readBlock(connection: Database.Database, { conditions, from, before, after }: BlockRequest): HistoryBlock {
    const store = historyStore(conditions.storeName);
    const branches = toBranches(connection, conditions);
    const older = merge(store, 'before', before + 1, limit =>
        branches.map(where => readPage(connection, store, { ...BY_DATE, from: from ? keyOf(from) : undefined, direction: 'before', limit, where }))
    );
    const newer = from
        ? merge(store, 'after', after + 1, limit =>
              branches.map(where => readPage(connection, store, { ...BY_DATE, from: keyBefore(from), direction: 'after', limit, where }))
          )
        : [];
    const hasOlder = older.length > before;
    const hasNewer = newer.length > after;
    return { rows: [...older.slice(hasOlder ? 1 : 0), ...newer.slice(0, after)], hasOlder, hasNewer };
}

const BY_DATE = { key: ['date'] };

const keyOf = ({ date, id }: HistoryPosition): PageKey => [date, id];

/** Rows after this key are those from the position on. */
const keyBefore = ({ date, id }: HistoryPosition): PageKey => [date, String(BigInt(id) - 1n)];

/** The nearest rows of all pages, in ascending order. */
function merge(store: Store, direction: 'before' | 'after', limit: number, read: (limit: number) => RowValues[][]): RowValues[] {
    const pages = read(limit);
    if (pages.length === 1) return pages[0]!;
    const rows = pages.flat().sort(byDate(store));
    return direction === 'before' ? rows.slice(-limit) : rows.slice(0, limit);
}

function byDate(store: Store): (a: RowValues, b: RowValues) => number {
    const place = store.format.readColumns.indexOf('date') + 1;
    return (a, b) => Number(a[place]) - Number(b[place]) || Number(a[0]) - Number(b[0]);
}
