import type Database from 'better-sqlite3';
import type { Properties, RecordOf, RowOf } from '../../common/database/property-types.ts';
import type { ColumnValues, RowValues } from '../../common/database/row-format.ts';
import { type GoneRow, StoreChange, type StoreMessageData, toPlainMessage } from '../../common/database/store-messages.ts';
import { allStores, LEAVING, type Store, type WatchFilter, type WriteOptions } from '../../common/database/store.ts';
import { KeptIds } from './kept-ids.ts';
import type { NotificationHub, NotificationSource } from './notification-hub.ts';
import type { Command } from './undo-manager.ts';

/** What a table needs of the database that it belongs to. */
export interface TableOwner {
    readonly connection: Database.Database;
    readonly notifications: NotificationHub;
    /** A labelled transaction is being made. */
    readonly isRecording: boolean;
    record(command: Command): void;
    atomically<Result>(change: () => Result, isTraffic?: boolean): Result;
    /** Rows are gone for good: after the commit, undo steps forget them. `row` is what the caller named, `ids` what was there. */
    removed(table: Table, row: GoneRow, ids: string[], isPermanent: boolean): void;
    /** Tells watchers, after the commit. */
    announce(table: Table, change: StoreMessageData): void;
    /** Called before each write; `isTraffic` spares it the wait for the disk. */
    beforeWrite(isTraffic: boolean | undefined): void;
    /** Rows are `LEAVING`: after the commit, what belongs to them goes, and then they. */
    leave(table: Table, ids: string[]): void;
}

export interface TableWriteOptions extends WriteOptions {
    /**
     * One of a stream of rows, such as instrument traffic: it doesn't wait for the disk, and pages may hear of it a moment
     * later. The row survives a crash of the application; a power cut may take the last ones.
     */
    isTraffic?: boolean;
}

/** A store's table in the main process: reads and writes that are done when they return. */
export class Table<Type extends Properties = any> {
    readonly store: Store<Type, any>;
    readonly source: NotificationSource<StoreChange, WatchFilter>;
    #owner: TableOwner;
    #insertSql: string;
    #placeholders: string;
    #insert: Database.Statement<any[], any> | undefined;
    #insertBatch: Database.Statement<any[], any> | undefined;
    /** Of `RowValues`; 0 when there is none. */
    #oidPlace: number;
    /** Absent where the database itself numbers the rows. */
    #keptIds: KeptIds | undefined;
    /** Rows of other tables belong to those of this one. */
    #isOwner: boolean;
    #statements = new Map<string, Database.Statement<any[], any>>();

    constructor(owner: TableOwner, store: Store<Type, any>) {
        const { filterMessage } = store.declaration;
        const { columns } = store.format;
        this.#owner = owner;
        this.store = store;
        this.#insertSql = `INSERT INTO "${store.storeName}"(${['id', ...columns].map(name => `"${name}"`)}) VALUES `;
        this.#placeholders = `(?${', ?'.repeat(columns.length)})`;
        if (store.declaration.keepsIds) this.#keptIds = new KeptIds(owner.connection, store);
        this.#isOwner = allStores.some(({ declaration }) => declaration.belongsTo?.owner === store);
        this.#oidPlace = store.format.readColumns.indexOf('oid') + 1;
        this.source = {
            id: store.storeName,
            filterMessage: filterMessage && ((change, filter) => change.filtered(message => filterMessage(message, filter ?? {}))),
            onNewTarget: (target, filter) => this.#sendFirstRows(target, filter ?? {}),
            toPlain: change => toPlainMessage(change.data),
            canWait: ({ data }) => 'isTraffic' in data && data.isTraffic === true
        };
    }

    /** Answers the new id. */
    create(object: RecordOf<Type>, options?: TableWriteOptions): string {
        return this.insert(this.store.format.toColumns(object), options);
    }

    createAll(objects: RecordOf<Type>[], options?: TableWriteOptions): string[] {
        return this.insertAll(objects.map(object => this.store.format.toColumns(object)), options);
    }

    update(changes: RecordOf<Type> & { id: string }, options?: TableWriteOptions): void {
        this.setColumns(changes.id, this.store.format.changesToColumns(changes), options);
    }

    /** In a labelled transaction to the trash, otherwise for good. Without an id: all rows of this `oid`. */
    delete(row: GoneRow, options: TableWriteOptions = NO_OPTIONS): void {
        const [column, value] = row.id !== undefined ? (['id', row.id] as const) : (['oid', row.oid] as const);
        if (value === undefined || value === null) throw new Error(`A delete in "${this.store.storeName}" must name an id or an oid`);
        if (this.#isRecorded(options) && !options.deletePermanently) {
            const ids = column === 'id' ? [value] : this.#statement(`SELECT CAST(id AS TEXT) FROM ${this.#name} WHERE oid = ? AND deleted = 0`).pluck().all(value);
            for (const id of ids) this.#setTrashed(id, true, options);
            return;
        }
        const remove = this.#isOwner ? `UPDATE ${this.#name} SET deleted = ${LEAVING}` : `DELETE FROM ${this.#name}`;
        const sql = `${remove} WHERE ${column} = ?${this.#butLeaving} RETURNING CAST(id AS TEXT)`;
        this.#owner.beforeWrite(options.isTraffic);
        const removed: string[] = this.#statement(sql).pluck().all(value);
        if (this.#isOwner) this.#owner.leave(this, removed);
        this.#owner.removed(this, row, removed, options.deletePermanently === true);
        this.#announce({ op: 'delete', gone: [{ id: row.id, oid: row.oid }], options });
    }

    /** Takes the row out of the trash. */
    undelete({ id }: { id: string }, options: TableWriteOptions = NO_OPTIONS): void {
        if (this.#isRecorded(options) && !options.deletePermanently) return this.#setTrashed(id, false, options);
        this.#owner.beforeWrite(options.isTraffic);
        this.#write(id, { deleted: 0 });
        this.#announceRow('restore', id, options);
    }

    /** The row with this id, also when it is in the trash. */
    findById(id: string): RowOf<Type> | undefined {
        return this.#toRow(this.findValues('id', id));
    }

    findByOid(oid: string): RowOf<Type> | undefined {
        return this.#toRow(this.findValues('oid', oid));
    }

    findValues(column: 'id' | 'oid', value: string): RowValues | undefined {
        const sql = `SELECT ${this.store.format.selectList} FROM ${this.#name} WHERE ${column} = ?${this.#butLeaving} LIMIT 1`;
        return this.#statement(sql).raw().get(value);
    }

    /**
     * Tells watchers of rows that were written past the store, by SQL on the database's connection or in a worker: created
     * ones by their ids, changed ones with what they have now, removed ones as records with `id` or `oid`.
     */
    announceCreated(ids: string[]): void {
        for (const id of ids) this.#announceRow('create', id);
    }

    announceUpdated(changes: RecordOf<Type> & { id: string }): void {
        this.#announceUpdate(changes.id, this.store.format.changesToColumns(changes));
    }

    /** The same for rows that went to the trash, or came out of it. Who has moved one again since has told so himself. */
    announceMoved(ids: string[], isTrashed: boolean): void {
        if (!this.#owner.notifications.isWatched(this.source.id)) return;
        const find = this.#statement(`SELECT ${this.store.format.selectList} FROM ${this.#name} WHERE id = ? AND deleted = ${Number(isTrashed)}`).raw();
        const rows = ids.map(id => find.get(id) as RowValues | undefined).filter(row => row !== undefined);
        if (rows.length) this.#announce({ op: isTrashed ? 'delete' : 'restore', rows });
    }

    announceDeleted(gone: GoneRow[], options?: WriteOptions): void {
        const ids = gone.map(({ id }) => id).filter(id => id !== undefined);
        this.#owner.removed(this, {}, ids, false);
        this.#announce({ op: 'delete', gone, options });
    }

    /** The id of a row that is inserted later, in a table with `keepsIds`. */
    reserveId(): string {
        return this.#keptIds!.reserve();
    }

    /** `create` with the values as they stand in the columns, and the id if it was reserved. */
    insert(columns: ColumnValues, options: TableWriteOptions = NO_OPTIONS): string {
        this.#keptIds?.giveTo([columns]);
        const insert = (this.#insert ??= this.#prepareInsert(1));
        this.#owner.beforeWrite(options.isTraffic);
        const id = String(insert.run(...columns).lastInsertRowid);
        columns[0] = id;
        this.#inserted([columns], options);
        return id;
    }

    insertAll(rows: ColumnValues[], options: TableWriteOptions = NO_OPTIONS): string[] {
        const insertBatch = (this.#insertBatch ??= this.#prepareInsert(BATCH));
        return this.#owner.atomically(() => {
            this.#keptIds?.giveTo(rows);
            const inBatches = rows.length - (rows.length % BATCH);
            for (let start = 0; start < inBatches; start += BATCH) {
                const values: unknown[] = [];
                for (let i = start; i < start + BATCH; i++) values.push(...rows[i]!);
                // One statement numbers its rows in a line.
                const last = insertBatch.run(...values).lastInsertRowid as bigint;
                for (let i = 0; i < BATCH; i++) rows[start + i]![0] ??= String(last - BigInt(BATCH - 1 - i));
            }
            if (inBatches) this.#inserted(rows.slice(0, inBatches), options);
            for (const columns of rows.slice(inBatches)) this.insert(columns, options);
            return rows.map(([id]) => id!);
        }, options.isTraffic);
    }

    /** Sets columns by name, with the values as they stand in the table. */
    setColumns(id: string, columns: Record<string, unknown>, options: TableWriteOptions = NO_OPTIONS): void {
        if (this.#isRecorded(options)) {
            const standing = this.#read(id, columns);
            if (!standing) throw new Error(`"${this.store.storeName}" has no record ${id} any more`);
            this.#owner.record({ table: this, id, oid: textOf(columns.oid), columns: standing });
        }
        this.#owner.beforeWrite(options.isTraffic);
        this.#write(id, columns);
        this.#announceUpdate(id, columns, options);
    }

    /** For undo and redo: writes the columns and answers what stood there, or nothing when the row is gone. */
    replay(id: string, columns: Record<string, unknown>): Record<string, unknown> | undefined {
        const standing = this.#read(id, columns);
        if (!standing) return undefined;
        this.#write(id, columns);
        const names = Object.keys(columns);
        if (names.length !== 1 || names[0] !== 'deleted') this.#announceUpdate(id, columns);
        else if (Number(standing.deleted) !== Number(columns.deleted)) this.#announceRow(columns.deleted ? 'delete' : 'restore', id);
        return standing;
    }

    /** The name of a row that isn't in the trash, if another one has it too, though each is given once. */
    findNameTakenTwice(id: string): string | undefined {
        const { uniqueNamesWithin: column } = this.store.declaration;
        if (column === undefined) return undefined;
        const isBeside = `other.id <> row.id AND other.name = row.name${column && ` AND other."${column}" = row."${column}"`}`;
        const sql = `SELECT name FROM ${this.#name} row WHERE id = ? AND deleted = 0 AND EXISTS (SELECT 1 FROM ${this.#name} other WHERE ${isBeside} AND other.deleted = 0)`;
        return this.#statement(sql).pluck().get(id) as string | undefined;
    }

    #prepareInsert(rows: number): Database.Statement<any[], any> {
        const sql = this.#insertSql + new Array(rows).fill(this.#placeholders).join();
        return this.#owner.connection.prepare(sql).safeIntegers();
    }

    #inserted(inserted: ColumnValues[], options: TableWriteOptions): void {
        const isRecorded = this.#isRecorded(options);
        if (!isRecorded && !this.#owner.notifications.isWatched(this.source.id)) return;
        const rows = inserted.map(columns => this.store.format.toRowValues(columns));
        if (isRecorded) for (const row of rows) this.#owner.record({ table: this, id: row[0], oid: this.#oidOf(row), columns: TRASHED });
        this.#announce({ op: 'create', rows, options, isTraffic: options.isTraffic });
    }

    get #name(): string {
        return `"${this.store.storeName}"`;
    }

    /** For conditions: what is leaving is gone for everybody. */
    get #butLeaving(): string {
        return this.#isOwner ? ` AND deleted IS NOT ${LEAVING}` : '';
    }

    #isRecorded(options: WriteOptions): boolean {
        return this.#owner.isRecording && options.undoable !== false;
    }

    #setTrashed(id: string, isTrashed: boolean, options: WriteOptions): void {
        const columns = { deleted: isTrashed ? 1 : 0 };
        const standing = this.#read(id, columns);
        if (!standing) return;
        this.#write(id, columns);
        const row = this.findValues('id', id)!;
        this.#owner.record({ table: this, id, oid: this.#oidOf(row), columns: standing });
        this.#announce({ op: isTrashed ? 'delete' : 'restore', rows: [row], options });
    }

    #read(id: string, columns: Record<string, unknown>): Record<string, unknown> | undefined {
        const names = Object.keys(columns);
        if (names.length === 0) return this.findValues('id', id) && {};
        const selected = names.map(name => `${this.store.format.selected(name)} AS "${name}"`);
        return this.#statement(`SELECT ${selected} FROM ${this.#name} WHERE id = ?${this.#butLeaving}`).get(id);
    }

    #write(id: string, columns: Record<string, unknown>): void {
        const names = Object.keys(columns);
        if (names.length === 0) return;
        this.#statement(`UPDATE ${this.#name} SET ${names.map(name => `"${name}" = ?`)} WHERE id = ?${this.#butLeaving}`).run(...Object.values(columns), id);
    }

    #announceUpdate(id: string, columns: Record<string, unknown>, options?: WriteOptions): void {
        const told = Object.entries(columns).map(([name, value]) => [name, this.store.format.isLazy(name) ? null : value]);
        this.#announce({ op: 'update', id, columns: Object.fromEntries(told), options });
    }

    #announceRow(op: 'create' | 'restore' | 'delete', id: string, options?: WriteOptions): void {
        const row = this.findValues('id', id);
        if (row) this.#announce({ op, rows: [row], options });
    }

    #announce(data: StoreMessageData): void {
        const { options } = data;
        if (options && options.undoable === undefined && !options.deletePermanently) delete data.options;
        this.#owner.announce(this, data);
    }

    #sendFirstRows(target: number, filter: WatchFilter): void {
        const { prepareWhereClause, orderBy = 'id' } = this.store.declaration;
        const { whereClause, params = [] } = prepareWhereClause?.(filter) ?? {};
        const conditions = whereClause ? [`(${whereClause})`] : [];
        if (this.store.format.has('deleted') && filter.deletedOption !== 'include')
            conditions.push(`deleted = ${filter.deletedOption === 'only' ? 1 : 0}`);
        else if (this.#isOwner) conditions.push(`deleted IS NOT ${LEAVING}`);
        const where = conditions.length ? `WHERE ${conditions.join(' AND ')}` : '';
        const sql = `SELECT ${this.store.format.selectList} FROM ${this.#name} ${where} ORDER BY ${orderBy}`;
        const rows = this.#statement(sql).raw().all(...params);
        if (rows.length) this.#owner.notifications.sendMessage(this.source, new StoreChange(this.store, { op: 'read', rows }), target);
    }

    #oidOf(row: RowValues): string | undefined {
        return this.#oidPlace ? textOf(row[this.#oidPlace]) : undefined;
    }

    #toRow(values: RowValues | undefined): RowOf<Type> | undefined {
        return values && this.store.format.fromValues(values);
    }

    #statement(sql: string): Database.Statement<any[], any> {
        let statement = this.#statements.get(sql);
        if (!statement) this.#statements.set(sql, (statement = this.#owner.connection.prepare(sql)));
        return statement;
    }
}

/** Rows of one INSERT. */
const BATCH = 16;

const TRASHED = Object.freeze({ deleted: 1 });

const NO_OPTIONS: TableWriteOptions = Object.freeze({});

const textOf = (value: unknown): string | undefined => (value === undefined || value === null ? undefined : String(value));
