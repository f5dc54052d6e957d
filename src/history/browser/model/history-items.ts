import { provideBlockItems } from '../../../instrument/browser/ipc-connection.ts';
import type { RowValues } from '../../../platform/common/database/row-format.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import { activityLogStore } from '../../common/activity-log-store.ts';
import { logGet } from './history-rows.ts';
import { HistoryItem, type HistoryRow } from './history-item.ts';

/** How rows of some type become items. */
export interface HistoryItemKind {
    /** The row types, or a test of a row. */
    accepts: readonly string[] | ((row: Pick<HistoryRow, 'type' | 'message'>) => boolean);
    /** Makes the item; `data` are the row's bytes, if they are at hand. */
    create(store: Store, row: HistoryRow, data?: Uint8Array): HistoryItem;
    /** Kinds of a higher rank are asked first: a waveform (1) before any file (0) before what is shown plainly (-1). */
    rank?: number;
}

const kinds: HistoryItemKind[] = [];
const kindOfItem = new WeakMap<HistoryItem, HistoryItemKind | undefined>();

/** A kind of items registers itself when its module loads. Answers the way to take it back. */
export function registerHistoryItem(kind: HistoryItemKind): () => void {
    kinds.push(kind);
    kinds.sort((a, b) => (b.rank ?? 0) - (a.rank ?? 0));
    return () => void kinds.splice(kinds.indexOf(kind), 1);
}

/** The item of a row. One of a type that nobody knows is a plain `HistoryItem`. */
export function createHistoryItem(store: Store, row: HistoryRow, data?: Uint8Array): HistoryItem {
    return createOfKind(findKind(row), store, row, data);
}

/** The item itself or, when its changed message makes it one of another kind, a new one in its place. */
export function updateHistoryItemClass(item: HistoryItem): HistoryItem {
    const kind = findKind(item);
    return kind === kindOfItem.get(item) ? item : createOfKind(kind, item.store, item);
}

/** Makes items of rows as a query gives them. */
export function rowsToHistoryItems(store: Store, rows: RowValues[]): HistoryItem[] {
    return rows.map(row => createHistoryItem(store, store.format.fromValues(row) as HistoryRow));
}

/** The item of a row that needn't be loaded anywhere; nothing when there is no such row. */
export async function getHistoryItemById(store: Store, id: string): Promise<HistoryItem | undefined> {
    const row = await logGet(store, id);
    return row && createHistoryItem(store, row);
}

/** Whether there is more to show of such rows than their message. */
export function isKnownType(type: string): boolean {
    const kind = findKind({ type, message: '' });
    return kind !== undefined && (kind.rank ?? 0) >= 0;
}

function findKind(row: Pick<HistoryRow, 'type' | 'message'>): HistoryItemKind | undefined {
    return kinds.find(({ accepts }) => (typeof accepts === 'function' ? accepts(row) : accepts.includes(row.type)));
}

function createOfKind(kind: HistoryItemKind | undefined, store: Store, row: HistoryRow, data?: Uint8Array): HistoryItem {
    const item = kind ? kind.create(store, row, data) : new HistoryItem(store, row, data);
    kindOfItem.set(item, kind);
    return item;
}

// A script that asks an instrument for a block of bytes gets the item that holds them.
provideBlockItems(({ logEntry, data }) =>
    createHistoryItem(activityLogStore, { sid: null, deleted: false, date: new Date(), ...logEntry }, data)
);
