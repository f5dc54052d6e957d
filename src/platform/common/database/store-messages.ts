import { runInAction } from 'mobx';
import type { RowValues } from './row-format.ts';
import type { Store, StoreCollection, StoreMessage, WatchFilter, WriteOptions } from './store.ts';

/** A `StoreMessage` as it travels to a page. Rows stay as their columns until somebody needs the record. */
export type StoreMessageData =
    | { op: 'create' | 'restore' | 'delete'; row: RowValues; options?: WriteOptions }
    | { op: 'read'; rows: RowValues[]; options?: WriteOptions }
    | { op: 'update'; id: string; columns: Record<string, unknown>; options?: WriteOptions }
    | { op: 'delete'; gone: GoneRow | GoneRow[]; options?: WriteOptions };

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
    #object: any;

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

    get object(): any {
        return (this.#object ??= this.#read());
    }

    /** The row of a delete still exists, in the trash. */
    get isTrashed(): boolean {
        return this.data.op === 'delete' && 'row' in this.data;
    }

    #read() {
        const { data } = this;
        const { format } = this.#store;
        if ('row' in data) return format.fromValues(data.row);
        if ('rows' in data) return data.rows.map(row => format.fromValues(row));
        if ('gone' in data) return data.gone;
        return format.columnsToChanges(data.id, data.columns);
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
    const { op, object, options } = change;
    const add = (row: any) => collection.createObject(store.declaration.create ? store.declaration.create(row) : row, op, options);
    const remove = (row: any) => collection.deleteObject(row, op, options);

    if (op === 'read') object.forEach(add);
    else if (op === 'update') collection.updateObject(object, op, options);
    else if (op === 'create') ofTrash || add(object);
    else if (op === 'restore') ofTrash ? remove(object) : add(object);
    else if (ofTrash && change.isTrashed) add(object);
    else [object].flat().forEach(remove);
}
