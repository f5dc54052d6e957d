import { databaseBackend } from './database-backend.ts';
import type { Properties, RecordOf, RowOf } from './property-types.ts';
import { RowFormat } from './row-format.ts';

/**
 * One step of a table's schema: SQL text, or a function that gets the connection. Step number i leaves the table at
 * version i and records that itself in the table `versions`.
 */
export type SchemaStep = string | ((connection: SchemaConnection) => void);

/** What a schema step may use of the database connection. */
export interface SchemaConnection {
    exec(sql: string): unknown;
    prepare(sql: string): { run(...values: unknown[]): unknown; get(...values: unknown[]): any; all(...values: unknown[]): any[] };
}

export type StoreOperation = 'create' | 'update' | 'delete' | 'restore' | 'read';

/** What a watcher is told. */
export interface StoreMessage {
    readonly op: StoreOperation;
    /** The record, the changes with their `id`, or for a bulk message a list. */
    readonly object: any;
    readonly options: WriteOptions;
}

export interface WriteOptions {
    /** False: the write is no part of the undo step of its transaction. */
    undoable?: boolean;
    /** For deletes: remove the row for good, and all undo steps that know it. */
    deletePermanently?: boolean;
}

export interface WatchFilter {
    /** Rows in the trash: "exclude" (the default), "include", or "only". */
    deletedOption?: 'exclude' | 'include' | 'only';
    /** Tell only what changes from now on. */
    skipInitialQuery?: boolean;
    /** What the store's own `filterMessage` and `prepareWhereClause` read. */
    [field: string]: unknown;
}

export interface WhereClause {
    /** SQL with "?" for each parameter. */
    whereClause: string;
    params: unknown[];
}

export interface StoreDeclaration<Type extends Properties, Live> {
    /** The table's name. */
    storeName: string;
    versions: SchemaStep[];
    /** Tables in which the version was kept before there was the table `versions`. */
    versionTables?: string[];
    /** The columns, in their order. */
    properties: Type;
    /** Makes the live object of a record that a watcher receives; without it, that is the record itself. */
    create?: (row: RowOf<Type>) => Live;
    /** Runs in the main process: does a message reach a watcher with this filter? */
    filterMessage?: (message: StoreMessage, filter: any) => boolean;
    /** Runs in the main process: which rows does a watcher with this filter get first? */
    prepareWhereClause?: (filter: any) => WhereClause | undefined;
    /** The order of a watcher's first rows; by default their id. */
    orderBy?: string;
    getSourceDescription?: (sid: string) => string | null;
    /** As SQLite keeps them: `CREATE TRIGGER …`, without a semicolon at the end. A file with other triggers loses those. */
    triggers?: string[];
    /** What makes reading fast, by name, as it stands behind the table in `CREATE INDEX`. */
    indexes?: Record<string, string>;
    /**
     * No id is given twice, not even that of a row that is gone for good. For tables whose ids are known elsewhere: in other rows, or in what
     * windows remember.
     */
    keepsIds?: boolean;
    /** A column: rows that have the same there never have the same `name`. Empty where that holds for the whole table. */
    uniqueNamesWithin?: string;
    /** To what the rows belong. They go for good with it, and before it. */
    belongsTo?: Belonging;
    /** Runs once in the main process, after the table's schema steps and in the same transaction. */
    onInit?: (connection: SchemaConnection) => void;
}

export interface Belonging {
    /** The owners' table, which must have a trash. */
    owner: Store<any, any>;
    /** SQL that finds the rows of one, with "?" for its id. */
    rows: string;
}

/** The columns by which rows name their owner. */
type OwnerColumn = 'oid' | 'instrumentId';

/** Whatever receives the records of a watched store; `createStoreObjectsCollection` makes the usual one. */
export interface StoreCollection<Live = any> {
    createObject(object: Live, op: StoreOperation, options: WriteOptions): void;
    /** The changed fields with their `id`. A lazy field stands there as undefined: it changed, read it again. */
    updateObject(changes: any, op: StoreOperation, options: WriteOptions): void;
    /** The record's `id`; without one, all records of the given `oid` are gone. */
    deleteObject(object: { id?: string; oid?: string }, op: StoreOperation, options: WriteOptions): void;
    /**
     * Changes were left out, because the page didn't keep up with them. Who follows a table of traffic must have this; a
     * collection without it is told every change, however many wait.
     */
    readAnew?(): void;
}

export interface StoreWatch {
    /** The first rows are in the collection. */
    readonly ready: Promise<void>;
    unwatch(): void;
}

/** In the column `deleted` of a row that is gone for good, while what belongs to it is still being removed. */
export const LEAVING = 2;

/** All stores of this process, in the order of their declaration. */
export const allStores: Store<any, any>[] = [];

/**
 * One table of the application database. The same object works in pages and in the main process, which alone writes;
 * there `database.table(store)` offers the same operations without waiting.
 */
export class Store<Type extends Properties = any, Live = any> {
    readonly storeName: string;
    readonly declaration: StoreDeclaration<Type, Live>;
    readonly format: RowFormat<Type>;

    constructor(declaration: StoreDeclaration<Type, Live>) {
        this.storeName = declaration.storeName;
        this.declaration = declaration;
        this.format = new RowFormat(declaration.properties);
    }

    /** The stored columns without the lazy ones, as they stand in a SELECT after `id`. @contract */
    get nonTransientAndNonLazyProperties(): string {
        return this.format.readColumns.join(',');
    }

    get getSourceDescription() {
        return this.declaration.getSourceDescription;
    }

    /** Turns a row of a query of your own into a record. */
    dbRowToObject = (row: Record<string, unknown>): RowOf<Type> => this.format.fromRow(row);

    /** Answers the new id. */
    createObject(object: RecordOf<Type>, options: WriteOptions = {}): Promise<string> {
        return databaseBackend().write(table => table.create(this, object, options));
    }

    /** Changes the given fields of the row with this id. */
    updateObject(changes: RecordOf<Type> & { id: string }, options: WriteOptions = {}): Promise<void> {
        return databaseBackend().write(table => table.update(this, changes, options));
    }

    /** Removes the row with this id or, without an id, all rows of this `oid`. Only in a `transaction` it goes to the trash. */
    deleteObject(object: { id?: string; oid?: string | null }, options: WriteOptions = {}): Promise<void> {
        return databaseBackend().write(table => table.delete(this, object, options));
    }

    /** Takes the row out of the trash. */
    undeleteObject(object: { id: string }, options: WriteOptions = {}): Promise<void> {
        return databaseBackend().write(table => table.undelete(this, object, options));
    }

    /** The row with this id, also when it is in the trash. */
    findById(id: string): Promise<RowOf<Type> | undefined> {
        return databaseBackend().find(this, 'id', id) as Promise<RowOf<Type> | undefined>;
    }

    findByOid(oid: string): Promise<RowOf<Type> | undefined> {
        return databaseBackend().find(this, 'oid', oid) as Promise<RowOf<Type> | undefined>;
    }

    /** Fills the collection with the rows that fit the filter and keeps it current until `unwatch`. */
    watch(collection: StoreCollection<Live>, filter: WatchFilter = {}): StoreWatch {
        return databaseBackend().watch(this, collection, filter);
    }
}

/**
 * Declares a table. Call it once for each, at the top of a module in `common/` that both sides load. One whose rows name an owner must say
 * `belongsTo`.
 */
export function createStore<const Type extends Properties, Live = RowOf<Type>>(
    declaration: StoreDeclaration<Type, Live> & (OwnerColumn & keyof Type extends never ? unknown : { belongsTo: Belonging })
): Store<Type, Live> {
    if (allStores.some(({ storeName }) => storeName === declaration.storeName))
        throw new Error(`The table "${declaration.storeName}" is declared twice`);
    const store = new Store(declaration);
    allStores.push(store);
    return store;
}
