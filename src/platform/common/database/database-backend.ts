import type { RecordOf, Properties } from './property-types.ts';
import type { Store, StoreCollection, StoreWatch, WatchFilter, WriteOptions } from './store.ts';

/** The changes that one transaction can hold. */
export interface StoreWriter {
    /** Answers the new row's id; in a page a stand-in for it, good for any later value of the same transaction. */
    create<Type extends Properties>(store: Store<Type, any>, object: RecordOf<Type>, options?: WriteOptions): string;
    /** Many rows at once, faster than one by one. */
    createAll<Type extends Properties>(store: Store<Type, any>, objects: RecordOf<Type>[], options?: WriteOptions): string[];
    update<Type extends Properties>(store: Store<Type, any>, changes: RecordOf<Type> & { id: string }, options?: WriteOptions): void;
    delete(store: Store, object: { id?: string; oid?: string | null }, options?: WriteOptions): void;
    undelete(store: Store, object: { id: string }, options?: WriteOptions): void;
    /** The same for many rows. Alone in a transaction they hold up nobody, however many. */
    deleteAll(store: Store, ids: string[]): void;
    undeleteAll(store: Store, ids: string[]): void;
}

/** How the stores of this process reach the database: directly in the main process, by messages in a page. */
export interface DatabaseBackend {
    write<Result>(change: (writer: StoreWriter) => Result): Promise<Result>;
    transaction<Result>(label: string, change: (writer: StoreWriter) => Result): Promise<Result>;
    undo(): Promise<void>;
    redo(): Promise<void>;
    find(store: Store, column: 'id' | 'oid', value: string): Promise<unknown>;
    watch(store: Store, collection: StoreCollection, filter: WatchFilter): StoreWatch;
    runService(name: string, input: unknown): Promise<unknown>;
}

let current: DatabaseBackend | undefined;

/** Each process sets this once when it starts. */
export function setDatabaseBackend(backend: DatabaseBackend | undefined): void {
    current = backend;
}

export function databaseBackend(): DatabaseBackend {
    if (!current) throw new Error('The database is not open yet');
    return current;
}
