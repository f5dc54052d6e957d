import { runInAction } from 'mobx';
import { type PackedRows, packRows, unpackRows } from './packed-rows.ts';
import type { RowValues } from './row-format.ts';
import type { Store, StoreCollection, StoreMessage, WatchFilter, WriteOptions } from './store.ts';

/** A `StoreMessage` with the values as they stand in the columns, until somebody needs the records. Traffic may reach pages a moment later. */
export type StoreMessageData =
    | { op: 'create' | 'restore' | 'delete' | 'read'; rows: RowValues[]; options?: WriteOptions; isTraffic?: boolean }
    | { op: 'update'; id: string; columns: Record<string, unknown>; options?: WriteOptions }
    | { op: 'delete'; gone: GoneRow[]; options?: WriteOptions };

/** The same as it travels to a page. */
export type PlainStoreMessage = Exclude<StoreMessageData, { rows: RowValues[] }> | (Omit<Extract<StoreMessageData, { rows: RowValues[] }>, 'rows'> & { packed: PackedRows });

export function toPlainMessage(data: StoreMessageData): PlainStoreMessage {
    if (!('rows' in data)) return data;
    const { rows, ...rest } = data;
    return { ...rest, packed: packRows(rows) };
}

export function fromPlainMessage(message: PlainStoreMessage): StoreMessageData {
    if (!('packed' in message)) return message;
    const { packed, ...rest } = message;
    return { ...rest, rows: unpackRows(packed) };
}

/** A row that was removed for good, or all rows of an `oid`. */
export interface GoneRow {
    id?: string;
    oid?: string | null;
}

const NO_OPTIONS: WriteOptions = Object.freeze({});

/** The message of its travelling form, with the record made when first asked for. */
export class StoreChange implements StoreMessage {
    readonly data: StoreMessageData;
    #store: Store;
    #records: any[] | undefined;

    constructor(store: Store, data: StoreMessageData) {
        this.#store = store;
        this.data = data;
    }

    get op() {
        return this.data.op;
    }

    get options(): WriteOptions {
        return this.data.options ?? NO_OPTIONS;
    }

    /** The record or changes; of several at once, and of rows that were read, the list. */
    get object(): any {
        const { records } = this;
        return records.length === 1 && this.op !== 'read' ? records[0] : records;
    }

    get records(): any[] {
        return (this.#records ??= this.#read());
    }

    /** The rows of a delete still exist, in the trash. */
    get isTrashed(): boolean {
        return this.data.op === 'delete' && 'rows' in this.data;
    }

    /** The part of this message that passes a store's filter, each created, deleted or restored record tested by itself. */
    filtered(accepts: (message: StoreMessage) => boolean): StoreChange | undefined {
        const { data } = this;
        if (!('rows' in data) || data.op === 'read' || data.rows.length === 1) return accepts(this) ? this : undefined;
        const rows = data.rows.filter(row => accepts(new StoreChange(this.#store, { ...data, rows: [row] })));
        if (rows.length === data.rows.length) return this;
        return rows.length ? new StoreChange(this.#store, { ...data, rows }) : undefined;
    }

    #read(): any[] {
        const { data } = this;
        const { format } = this.#store;
        if ('rows' in data) return data.rows.map(row => format.fromValues(row));
        return 'gone' in data ? data.gone : [format.columnsToChanges(data.id, data.columns)];
    }
}

/** Lets a collection follow the messages, in one action of the observable state. */
export function applyToCollection(store: Store, collection: StoreCollection, filter: WatchFilter, changes: StoreChange[]): void {
    const ofTrash = filter.deletedOption === 'only';
    runInAction(() => {
        for (const change of changes) applyChange(store, collection, ofTrash, change);
    });
}

function applyChange(store: Store, collection: StoreCollection, ofTrash: boolean, change: StoreChange): void {
    const { op, records, options } = change;
    const { create } = store.declaration;
    const entersCollection = op === 'read' || (ofTrash ? change.isTrashed : op === 'create' || op === 'restore');

    if (op === 'update') for (const changes of records) collection.updateObject(changes, op, options);
    else if (entersCollection) for (const row of records) collection.createObject(create ? create(row) : row, op, options);
    else if (op !== 'create') for (const row of records) collection.deleteObject(row, op, options);
}
