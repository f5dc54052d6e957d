import * as v from 'valibot';
import { defineEvent, defineService, method } from '../messages/contract.ts';
import type { PackedRows } from './packed-rows.ts';
import type { ColumnValues, RowValues } from './row-format.ts';
import type { GoneRow } from './store-messages.ts';
import type { WriteOptions } from './store.ts';

/** A write as a page asks for it, with the values as they stand in the columns. */
export type StoreWrite =
    | [op: 'create', storeName: string, columns: ColumnValues, options?: WriteOptions]
    /** Of many rows at once, whose first column is null. */
    | [op: 'createAll', storeName: string, rows: PackedRows, options?: WriteOptions]
    | [op: 'update', storeName: string, changes: { id: string; columns: Record<string, unknown> }, options?: WriteOptions]
    | [op: 'delete', storeName: string, row: GoneRow, options?: WriteOptions]
    | [op: 'undelete', storeName: string, row: { id: string }, options?: WriteOptions]
    | [op: 'deleteAll' | 'undeleteAll', storeName: string, ids: string[]];

/** What a page asks of the application database. */
export const storesService = defineService('stores', {
    /**
     * Answers the ids of the created rows. With a label, the writes are one transaction. Later writes name the new id of
     * an earlier one by `standIn(marker, index)`, also in the middle of a text.
     */
    write: method<string[]>()(
        v.nullable(v.string()),
        v.string(),
        v.custom<StoreWrite[]>(writes => Array.isArray(writes) && writes.every(isWrite), 'a list of writes is expected')
    ),
    undo: method()(),
    redo: method()(),
    find: method<RowValues | null>()(v.string(), v.picklist(['id', 'oid']), v.string()),
    runService: method<unknown>()(v.string(), v.unknown())
});

const WRITES = ['create', 'createAll', 'update', 'delete', 'undelete', 'deleteAll', 'undeleteAll'];

function isWrite(write: unknown): boolean {
    return Array.isArray(write) && WRITES.includes(write[0]) && typeof write[1] === 'string' && typeof write[2] === 'object' && write[2] !== null;
}

/** Stands for the id of a transaction's `index`th new row until the database has given it. */
export const standIn = (marker: string, index: number): string => `{${marker}:${index}}`;

export function replaceStandIns(text: string, marker: string, ids: string[]): string {
    const start = `{${marker}:`;
    if (!text.includes(start)) return text;
    const whole = ids[Number(text.slice(start.length, -1))];
    if (whole !== undefined && text.startsWith(start)) return whole;
    const [first, ...others] = text.split(start);
    const replaced = others.map(part => {
        const end = part.indexOf('}');
        const id = ids[Number(part.slice(0, end))];
        return id === undefined ? start + part : id + part.slice(end + 1);
    });
    return first + replaced.join('');
}

/** What a page asks of the main process's notification hub. The watcher's number is the page's own. */
export const noticesService = defineService('notices', {
    /** Who can read anew is told nothing while the page is behind, and then once that something was left out. */
    watch: method()(v.number(), v.string(), v.unknown(), v.boolean()),
    unwatch: method()(v.number())
});

/** Without a message, some were left out: the watcher reads anew. */
export type PageNotice = [watcher: number, message?: unknown];

/** Messages for watchers of the page, in order, gathered over a moment. */
export const noticesEvent = defineEvent<PageNotice[]>('notices');
