import type { DatabaseBackend, StoreWriter } from '../../common/database/database-backend.ts';
import { packRows } from '../../common/database/packed-rows.ts';
import type { RowValues } from '../../common/database/row-format.ts';
import { applyToCollection, fromPlainMessage, type PlainStoreMessage, StoreChange } from '../../common/database/store-messages.ts';
import type { Store, StoreCollection, StoreWatch, WatchFilter, WriteOptions } from '../../common/database/store.ts';
import { replaceStandIns, standIn, storesService, type StoreWrite } from '../../common/database/stores-service.ts';
import type { ServiceClient } from '../../common/messages/contract.ts';
import { guid } from '../../../base/common/guid.ts';
import type { MainProcessConnection, PageNotifications } from './page-notifications.ts';

/** The application database as a page reaches it: every operation is one message to the main process. */
export class PageDatabase implements DatabaseBackend {
    #service: ServiceClient<typeof storesService>;
    #notifications: PageNotifications;

    constructor(mainProcess: MainProcessConnection, notifications: PageNotifications) {
        this.#service = mainProcess.client(storesService);
        this.#notifications = notifications;
    }

    /**
     * Takes the same path as `transaction`, with null in place of the label.
     */
    write<Result>(change: (writer: StoreWriter) => Result): Promise<Result> {
        return this.#send(null, change);
    }

    transaction<Result>(label: string, change: (writer: StoreWriter) => Result): Promise<Result> {
        return this.#send(label, change);
    }

    undo(): Promise<void> {
        return this.#service.undo();
    }

    redo(): Promise<void> {
        return this.#service.redo();
    }

    /**
     * The answer holds row values, which the store's format turns into an object here; an empty
     * answer becomes undefined.
     */
    async find(store: Store, column: 'id' | 'oid', value: string): Promise<unknown> {
        const values = await this.#service.find(store.storeName, column, value);
        return values ? store.format.fromValues(values) : undefined;
    }

    watch(store: Store, collection: StoreCollection, filter: WatchFilter): StoreWatch {
        const apply = (messages: PlainStoreMessage[]) =>
            applyToCollection(store, collection, filter, messages.map(message => new StoreChange(store, fromPlainMessage(message))));
        // Bound because the notifications call it as a bare function. A collection without
        // `readAnew` hands over undefined, and the main process is then told that this watcher
        // can't read anew.
        return this.#notifications.watch(store.storeName, filter, apply, collection.readAnew?.bind(collection));
    }

    runService(name: string, input: unknown): Promise<unknown> {
        return this.#service.runService(name, input);
    }

    async #send<Result>(label: string | null, change: (writer: StoreWriter) => Result): Promise<Result> {
        const writes = new GatheredWrites();
        // If this throws, nothing has been sent, so none of the gathered writes take effect.
        const result = change(writes);
        // The list is sent right after the function returns, so a write made after an `await`
        // would come too late to be in it.
        if (result instanceof Promise) throw new Error('A transaction must make its changes at once, without waiting');
        const ids = await this.#service.write(label, writes.marker, writes.list);
        return withIds(result, writes.marker, ids) as Result;
    }
}

/** The writes of one transaction, until they are sent together. */
class GatheredWrites implements StoreWriter {
    readonly marker = guid();
    readonly list: StoreWrite[] = [];
    /**
     * One count for `create` and `createAll` together: a `create` followed by a `createAll` of two
     * objects gives the numbers 0, 1 and 2.
     */
    #created = 0;

    create(store: Store, object: any, options?: WriteOptions): string {
        this.list.push(withOptions(['create', store.storeName, store.format.toColumns(object)], options));
        return standIn(this.marker, this.#created++);
    }

    createAll(store: Store, objects: any[], options?: WriteOptions): string[] {
        // No objects means no write in the list and no number used up.
        if (objects.length === 0) return [];
        const rows = objects.map(object => store.format.toColumns(object));
        this.list.push(withOptions(['createAll', store.storeName, packRows(rows as RowValues[])], options));
        return objects.map(() => standIn(this.marker, this.#created++));
    }

    update(store: Store, changes: any, options?: WriteOptions): void {
        const columns = store.format.changesToColumns(changes);
        this.list.push(withOptions(['update', store.storeName, { id: changes.id, columns }], options));
    }

    delete(store: Store, { id, oid }: { id?: string; oid?: string | null }, options?: WriteOptions): void {
        this.list.push(withOptions(['delete', store.storeName, { id, oid }], options));
    }

    undelete(store: Store, { id }: { id: string }, options?: WriteOptions): void {
        this.list.push(withOptions(['undelete', store.storeName, { id }], options));
    }

    deleteAll(store: Store, ids: string[]): void {
        this.list.push(['deleteAll', store.storeName, ids]);
    }

    undeleteAll(store: Store, ids: string[]): void {
        this.list.push(['undeleteAll', store.storeName, ids]);
    }
}

/**
 * Adds the options as a last element, and only when they have a key: `{}` gives the same write as
 * no options at all. The given array itself is changed and returned.
 */
function withOptions(write: StoreWrite, options?: WriteOptions): StoreWrite {
    if (options && Object.keys(options).length) (write as unknown[]).push(options);
    return write;
}

/** Puts the real ids into whatever a transaction returned. */
function withIds(value: unknown, marker: string, ids: string[]): unknown {
    if (typeof value === 'string') return replaceStandIns(value, marker, ids);
    if (Array.isArray(value)) return value.map(item => withIds(item, marker, ids));
    if (value && Object.getPrototypeOf(value) === Object.prototype)
        return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, withIds(item, marker, ids)]));
    return value;
}
