import { closeSync, openSync } from 'node:fs';
import Database from 'better-sqlite3';
import type { StoreWriter } from '../../common/database/database-backend.ts';
import type { Properties } from '../../common/database/property-types.ts';
import { CodedError } from '../../common/messages/peer.ts';
import { type GoneRow, StoreChange, type StoreMessageData } from '../../common/database/store-messages.ts';
import { allStores, type Store } from '../../common/database/store.ts';
import { Belongings } from './belongings.ts';
import { describeDatabaseError, isDamage } from './database-errors.ts';
import { checkFile, checkTables } from './foreign-files.ts';
import { MANY_ROWS, type Move, moveRows } from './move-rows.ts';
import { NotificationHub } from './notification-hub.ts';
import { upgradeTables } from './schema.ts';
import { Table, type TableOwner } from './table.ts';
import { type Command, UndoableTransaction, UndoManager } from './undo-manager.ts';
import { WriteGate } from './write-gate.ts';

/** How long the opening of a file waits for another program that has locked it. */
const LOCK_TIMEOUT = 1000;

/** What SQLite keeps beside a database. It would take what a former file has left there for changes of a new one. */
export const filesBeside = (path: string): string[] => ['-wal', '-shm', '-journal'].map(ending => path + ending);

/** Opens a database file as every connection of the application should. A new file is readable by its owner alone. */
export function openConnection(path: string): Database.Database {
    if (path !== ':memory:') {
        checkFile(path);
        closeSync(openSync(path, 'a', 0o600));
    }
    return new Database(path, { timeout: LOCK_TIMEOUT });
}

/**
 * The one writer of the application database. It belongs to the main process; everything here is done when it returns,
 * so no transaction is ever open while something else runs.
 */
export class ApplicationDatabase {
    readonly path: string;
    /** For SQL of your own, in `node/` modules; several writes belong into `atomically`. */
    readonly connection: Database.Database;
    readonly notifications: NotificationHub;
    readonly undoManager: UndoManager;
    /** Called whenever SQLite finds the file damaged. */
    onDamaged = () => {};
    /** Work in the background tells the user what it can't do, and without a text that it can again. */
    tellTrouble: (matter: string, text?: string) => void = () => {};
    readonly belongings = new Belongings(this);
    #tables = new Map<string, Table>();
    #open: OpenTransaction | undefined;
    #waitsForDisk = true;
    #atomically: Database.Transaction<(change: () => unknown) => unknown>;
    #owner: TableOwner;
    #gate: WriteGate;

    /** Opens the file and brings its tables up to date. Throws, and leaves the file as it was, when it can't be used. */
    constructor(path: string, { stores = allStores, notifications = new NotificationHub() } = {}) {
        this.path = path;
        this.notifications = notifications;
        this.connection = openConnection(path);
        try {
            checkTables(this.connection, stores.map(({ storeName }) => storeName));
            this.connection.pragma('journal_mode = WAL');
            this.connection.pragma('synchronous = FULL');
            upgradeTables(this.connection, stores);
            if (path !== ':memory:') tryTables(this.connection, stores);
        } catch (error) {
            this.connection.close();
            throw error;
        }
        this.#gate = new WriteGate(this.connection);
        this.#atomically = this.connection.transaction((change: () => unknown) => change());
        this.undoManager = new UndoManager({
            atomically: change => {
                if (this.#open) throw new Error('Undo and redo must wait until the open transaction has ended');
                this.atomically(change);
            },
            whenWritable: work => this.whenWritable(work),
            moveRows: path === ':memory:' ? undefined : (move, onMoved) => moveRows(this, move, onMoved)
        });
        this.#owner = this.#createOwner();
        for (const store of stores) this.#addTable(store);
    }

    table<Type extends Properties>(store: Store<Type, any>): Table<Type> {
        return this.tableNamed(store.storeName);
    }

    tableNamed(storeName: string): Table {
        const table = this.#tables.get(storeName);
        if (!table) throw new Error(`The application database has no table "${storeName}"`);
        return table;
    }

    /** `transaction` of common/database without waiting. Inside another one, the changes join it. */
    transaction<Result>(label: string, change: (writer: StoreWriter) => Result): Result {
        return this.atomically(() => {
            this.#open!.undoable ??= new UndoableTransaction(label);
            return change(this.writer);
        });
    }

    /** A transaction that moves rows to the trash, or out of it. However many there are, everything else goes on. */
    move(label: string, { table, ids, isTrashed }: Move): void | Promise<void> {
        if (ids.length >= MANY_ROWS && this.path !== ':memory:')
            return moveRows(this, { table, ids, isTrashed }, commands => this.undoManager.committed(new UndoableTransaction(label, commands)));
        return this.whenWritable(() => this.transaction(label, () => ids.forEach(id => (isTrashed ? table.delete({ id }) : table.undelete({ id })))));
    }

    /**
     * Commits all that `change` writes or nothing of it, without an undo step, and tells watchers afterwards. What is
     * traffic doesn't wait for the disk.
     */
    atomically<Result>(change: () => Result, isTraffic = false): Result {
        if (this.#open) return change();
        this.#waitForDisk(!isTraffic);
        const open: OpenTransaction = (this.#open = { undoable: undefined, removals: [], announcements: [], leaving: [] });
        let result: Result;
        try {
            result = this.attempt(() => this.#atomically.immediate(() => refusePromise(change()))) as Result;
        } finally {
            this.#open = undefined;
        }
        this.#committed(open);
        return result;
    }

    readonly writer: StoreWriter = {
        create: (store, object, options) => this.table(store).create(object, options),
        createAll: (store, objects, options) => this.table(store).createAll(objects, options),
        update: (store, changes, options) => this.table(store).update(changes, options),
        delete: (store, object, options) => this.table(store).delete(object, options),
        undelete: (store, object, options) => this.table(store).undelete(object, options),
        deleteAll: (store, ids) => ids.forEach(id => this.table(store).delete({ id })),
        undeleteAll: (store, ids) => ids.forEach(id => this.table(store).undelete({ id }))
    };

    /** Does something with the file. When SQLite refuses, the error tells the user what to do. */
    attempt<Result>(work: () => Result): Result {
        try {
            return work();
        } catch (error) {
            if (isDamage(error)) this.onDamaged();
            throw describeDatabaseError(this.path, error);
        }
    }

    /**
     * Lets a worker write to the file for long, after others that do. What comes through `whenWritable` waits meanwhile,
     * other writes block until it has finished.
     */
    async writeInWorker<Result>(work: () => Promise<Result>): Promise<Result> {
        return this.whenWritable(() => {
            const result = work();
            this.#gate.hold(result);
            return result;
        });
    }

    /** Whether a worker or another program is writing: to write now would stop the main process until it's done. */
    get isHeld(): boolean {
        return this.#gate.isShut;
    }

    /**
     * Works at once unless writes are held. What waits is done in the order in which it came, before anything else. It
     * fails when another program doesn't let go of the file.
     */
    whenWritable<Result>(work: () => Result): Result | Promise<Awaited<Result>> {
        return this.#gate.whenOpen(() => this.attempt(work));
    }

    close(): void {
        this.#gate.close();
        this.connection.close();
    }

    #addTable(store: Store): void {
        const table = new Table(this.#owner, store);
        this.#tables.set(store.storeName, table);
        this.notifications.registerSource(table.source);
    }

    #announce({ table, change }: Announcement): void {
        this.notifications.sendMessage(table.source, new StoreChange(table.store, change));
    }

    /** First the undo stacks, then the watchers, who may write in turn. */
    #committed({ undoable, removals, announcements, leaving }: OpenTransaction): void {
        for (const removal of removals) this.#forget(removal);
        if (undoable) {
            for (const { table, ids } of removals) undoable.forgetRows(table, ids);
            this.undoManager.committed(undoable);
        }
        for (const announcement of announcements) this.#announce(announcement);
        for (const { table, ids } of leaving) this.belongings.remove(table, ids);
    }

    #forget({ table, row, ids, isPermanent }: Removal): void {
        if (isPermanent) this.undoManager.removeAllTransactionsReferencingObject(table, row);
        this.undoManager.forgetRows(table, ids);
    }

    #createOwner(): TableOwner {
        const database = this;
        return {
            connection: this.connection,
            notifications: this.notifications,
            get isRecording() {
                return database.#open?.undoable !== undefined;
            },
            atomically: (change, isTraffic) => this.atomically(change, isTraffic),
            record: (command: Command) => this.#open!.undoable!.commands.push(command),
            removed: (table, row, ids, isPermanent) => {
                const removal = { table, row, ids: new Set(ids), isPermanent };
                if (this.#open) this.#open.removals.push(removal);
                else this.#forget(removal);
            },
            announce: (table, change) => {
                if (!this.#open) this.#announce({ table, change });
                else if (!joinRows(this.#open.announcements.at(-1), table, change)) this.#open.announcements.push({ table, change });
            },
            leave: (table, ids) => {
                if (this.#open) this.#open.leaving.push({ table, ids });
                else this.belongings.remove(table, ids);
            },
            beforeWrite: isTraffic => {
                if (!this.#open && !this.connection.inTransaction) this.#waitForDisk(!isTraffic);
            }
        };
    }

    /** With a write that waits, everything before it is on the disk too. */
    #waitForDisk(waits: boolean): void {
        if (waits === this.#waitsForDisk) return;
        this.connection.pragma(`synchronous = ${waits ? 'FULL' : 'NORMAL'}`);
        this.#waitsForDisk = waits;
    }
}

/** What the application needs of each table to start at all: its columns, and the last row. While a file is opened, another one can still take its place. */
function tryTables(connection: Database.Database, stores: readonly Store[]): void {
    for (const { storeName, format } of stores) {
        const present = connection.pragma(`table_info("${storeName}")`) as { name: string }[];
        const missing = format.columns.find(column => !present.some(({ name }) => name === column));
        if (missing !== undefined) throw new CodedError(`"${connection.name}" can't be used: "${storeName}" in it has no "${missing}". It may come from another version of Brivon.`, 'foreign');
        connection.prepare(`SELECT max(id) FROM "${storeName}"`).get();
    }
}

/** With what it leaves to do after its commit. */
interface OpenTransaction {
    /** Absent while none of its writes is a step of undo. */
    undoable: UndoableTransaction | undefined;
    removals: Removal[];
    announcements: Announcement[];
    /** Rows that go for good once what belongs to them has gone. */
    leaving: { table: Table; ids: string[] }[];
}

interface Removal {
    table: Table;
    row: GoneRow;
    ids: ReadonlySet<string>;
    isPermanent: boolean;
}

interface Announcement {
    table: Table;
    change: StoreMessageData;
}

/** Rows that a transaction creates, trashes or restores one after another are told in one message. */
function joinRows(last: Announcement | undefined, table: Table, change: StoreMessageData): boolean {
    if (last?.table !== table || last.change.op !== change.op || last.change.options !== change.options) return false;
    if (!('rows' in last.change) || !('rows' in change)) return false;
    for (const row of change.rows) last.change.rows.push(row);
    return true;
}

function refusePromise<Result>(result: Result): Result {
    if (result instanceof Promise) throw new Error('A transaction must make its changes at once, without waiting');
    return result;
}
