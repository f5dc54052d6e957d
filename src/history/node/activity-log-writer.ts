import type { ActivityLog, ActivityLogChanges, IncomingBlock } from '../../instrument/node/connection/log/activity-log.ts';
import type { Store } from '../../platform/common/database/store.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { canPass } from '../../platform/node/database/database-errors.ts';
import type { TableWriteOptions } from '../../platform/node/database/table.ts';
import { activityLogStore, type ActivityLogRow } from '../common/activity-log-store.ts';
import type { HistoryEntry } from '../common/history-entry.ts';
import { type HistoryBytes, readHistoryData, storeHistoryData } from '../common/history-queries.ts';
import { IncomingBlocks } from './incoming-blocks.ts';

export interface LogOptions extends TableWriteOptions {
    /** Makes the new row an undo step of its own, with this label. */
    transaction?: string;
}

/** A new row with bytes of which there may be hundreds of millions. */
type LargeEntry = Omit<HistoryEntry, 'data'> & { message: string; data: HistoryBytes };

/** A row that can't be written yet, or what has changed in one. */
interface WaitingRow {
    isNew: boolean;
    values: HistoryEntry;
}

interface RowState {
    type: string;
    deleted: number;
    date: number;
    sid: string | null;
}

/** Who deletes one of these, or begins a session, wants to see in a new row what comes after it. A deleted file is completed. */
const GROWING_ROW = /^instrument\/(answer|connect-failed|disconnected)$/;

/** How many rows stay of instruments whose history isn't recorded, of all of them together. */
const MAX_TEMPORARY_ROWS = 50;

/** How often it is tried to write what another program keeps from being written, in milliseconds. */
const RETRY_INTERVAL = 1000;

/** So much may wait for a worker before instruments do, in letters. A row costs some, whatever it says. */
const MOST_WAITING = 16 << 20;
const ROW_COST = 200;
const costOf = ({ message }: HistoryEntry): number => ROW_COST + (message?.length ?? 0);

/** So many rows are kept while the disk is full. What comes beyond them is lost. */
const MOST_KEPT = 10_000;

const TRAFFIC: LogOptions = Object.freeze({ isTraffic: true });

/**
 * Writes the history in the main process. Every write is done when it returns; those of traffic don't wait for the disk.
 * The store is the activity log unless another table with the same columns is named.
 */
export class ActivityLogWriter implements ActivityLog {
    #database: ApplicationDatabase;
    #activeSession;
    #recordHistory;
    #surplus;
    #state;
    /** What came while a worker or another program was writing: rows, and by their id those that may still change. */
    #waiting: HistoryEntry[] = [];
    #waitingRows = new Map<string, WaitingRow>();
    /** In letters. */
    #waitingLength = 0;
    #whenRoom: (() => void)[] = [];
    #retry: NodeJS.Timeout | undefined;
    /** Why what waits could not be written a moment ago, as when the disk is full. */
    #refusal: unknown;
    #blocks: IncomingBlocks;
    /** They want to know when nothing waits any more. */
    #whenRecovered: (() => void)[] = [];

    constructor(database: ApplicationDatabase) {
        const { connection } = database;
        this.#database = database;
        this.#activeSession = connection
            .prepare('SELECT CAST(id AS TEXT) FROM "history/sessions" WHERE isActive = 1 AND deleted = 0 ORDER BY id LIMIT 1')
            .pluck();
        this.#recordHistory = connection.prepare('SELECT recordHistory FROM instrument WHERE id = ?').pluck();
        // By date, a clock that was set back would make the newest the oldest. Without the plus, SQLite would walk through the whole table.
        this.#surplus = connection.prepare(
            `SELECT CAST(id AS TEXT) AS id, CAST(oid AS TEXT) AS oid FROM activityLog WHERE temporary = 1
             ORDER BY +activityLog.id DESC LIMIT -1 OFFSET ${MAX_TEMPORARY_ROWS}`
        );
        this.#state = connection.prepare('SELECT type, deleted, date, CAST(sid AS TEXT) AS sid FROM activityLog WHERE id = ?');
        this.#blocks = new IncomingBlocks(database, {
            dateOf: id => this.#stateOf(id)?.date,
            update: (id, changes) => this.update(id, changes),
            whenWritten: id => this.#whenWritten(id)
        });
    }

    /** Answers the new row's id. Traffic has it at once, but is written later when a worker is writing. */
    log(entry: HistoryEntry, options: LogOptions = TRAFFIC, store: Store = activityLogStore): string {
        if (options === TRAFFIC && store === activityLogStore && this.#database.isHeld) return this.#logLater(entry);
        this.#writeWaiting();
        const { transaction, ...writeOptions } = options;
        const row = store === activityLogStore ? this.#place(complete(entry), this.getActiveSession()) : complete(entry);
        const table = this.#database.table(store);
        const create = () => table.create(row, writeOptions);
        const id = transaction === undefined ? create() : this.#database.transaction(transaction, create);
        if (store === activityLogStore) this.#removeSurplus();
        return id;
    }

    /** For connections: all in one go, and later when a worker is writing. */
    logAll(entries: HistoryEntry[]): void | Promise<void> {
        for (const entry of entries) {
            if (this.#refusal && this.#waiting.length >= MOST_KEPT) break;
            this.#waiting.push(complete(entry));
            this.#waitingLength += costOf(entry);
        }
        return this.#writeSoon();
    }

    /** For connections: false when the row can't take more, because it is gone, deleted, or of an earlier session. */
    update(id: string, changes: Partial<ActivityLogChanges>): boolean {
        const state = this.#stateOf(id);
        if (!state || (GROWING_ROW.test(state.type) && (state.deleted || state.sid !== (this.getActiveSession() ?? null)))) return false;
        if (this.#database.isHeld) {
            this.#changeLater(id, changes);
        } else {
            this.#writeWaiting();
            this.logUpdate({ id, ...changes }, TRAFFIC);
        }
        return true;
    }

    /** For connections. */
    whenRecovered(): Promise<void> | undefined {
        const waits = this.#waiting.length > 0 || this.#waitingRows.size > 0;
        return waits ? new Promise(resolve => this.#whenRecovered.push(resolve)) : undefined;
    }

    /** For connections. While the history can't be written at all, there is room: what is too much then is lost. */
    whenRoom(): Promise<void> | undefined {
        const isFull = this.#waitingLength > MOST_WAITING && !this.#refusal;
        return isFull ? new Promise(resolve => this.#whenRoom.push(resolve)) : undefined;
    }

    /** For connections: a row that never said anything. */
    remove(row: { id: string; oid: string }): void {
        void this.#whenGone(row).catch(error => console.error('An empty row stays in the history:', error));
    }

    /** For connections: many bytes, written by a worker thread. */
    openBlock(length: number): IncomingBlock {
        return this.#blocks.open(length);
    }

    /**
     * Writes a row with many bytes and holds up nobody. Answers its id when the bytes are safe; without them there is no row.
     * Those of a file are stored as they are there.
     */
    async logLarge({ data, ...entry }: LargeEntry, options: LogOptions, store: Store = activityLogStore): Promise<string> {
        const isFile = 'filePath' in data;
        // Until the file has been read, the row says that it is being attached.
        const message = isFile ? JSON.stringify({ ...JSON.parse(entry.message), state: 'init' }) : entry.message;
        const id = await this.#database.whenWritable(() => this.log({ ...entry, message }, options, store));
        try {
            if (!isFile && store === activityLogStore) await this.#blocks.complete(id, entry.message, data);
            else await this.#storeInWorker(id, { ...entry, data }, store);
            return id;
        } catch (error) {
            const remove = async () => this.#database.whenWritable(() => this.logDelete({ id, oid: entry.oid }, { deletePermanently: true }, store));
            await remove().catch(reason => console.error('A row without its bytes stays in the history:', reason));
            throw error;
        }
    }

    /** Completes when nothing is being written in the background. */
    async finish(): Promise<void> {
        // Worker threads alone don't keep the process alive.
        const keepAlive = setInterval(() => {}, 1000);
        await this.#blocks.whenStored();
        clearInterval(keepAlive);
        this.#refusal = undefined;
        await this.#writeSoon();
    }

    /** The bytes of a row, also those that have just come. */
    async readData(storeName: string, id: string): Promise<Uint8Array | null> {
        if (storeName !== activityLogStore.storeName) return readHistoryData({ storeName, id });
        const incoming = await this.#blocks.read(id);
        if (incoming) return incoming;
        await this.#whenWritten(id);
        return readHistoryData({ storeName, id });
    }

    /** Completes when no bytes are on their way into the row: its message changes with them. */
    whenStored(id: string): Promise<void> {
        return this.#blocks.whenStored(id);
    }

    /** Name the row's `oid` too: it tells watchers whether the change is theirs. */
    logUpdate(changes: HistoryEntry & { id: string }, options?: TableWriteOptions, store: Store = activityLogStore): void {
        this.#database.table(store).update(changes, options);
    }

    /** In a labelled transaction to the trash, otherwise for good. */
    logDelete(row: { id: string; oid?: string | null }, options?: TableWriteOptions, store: Store = activityLogStore): void {
        this.#database.table(store).delete(row, options);
    }

    /** Takes the row out of the trash. */
    logUndelete(row: { id: string; oid?: string | null }, options?: TableWriteOptions, store: Store = activityLogStore): void {
        this.#database.table(store).undelete(row, options);
    }

    logGet(id: string): ActivityLogRow | undefined {
        return this.#database.table(activityLogStore).findById(id);
    }

    /** The id of the session that new rows belong to. */
    getActiveSession(): string | undefined {
        return this.#activeSession.get() as string | undefined;
    }

    async #storeInWorker(id: string, { oid, message, data }: LargeEntry, store: Store): Promise<void> {
        const table = this.#database.table(store);
        const date = (table.findById(id) as ActivityLogRow).date!.getTime();
        await this.#database.writeInWorker(() => storeHistoryData({ storeName: store.storeName, id, date, message, data }));
        table.announceUpdated({ id, oid, message, data: null });
    }

    async #whenGone(row: { id: string; oid: string }): Promise<void> {
        await this.#whenWritten(row.id);
        await this.#database.whenWritable(() => this.logDelete(row, { deletePermanently: true, isTraffic: true }));
    }

    #stateOf(id: string): RowState | undefined {
        const waiting = this.#waitingRows.get(id);
        if (waiting?.isNew) return { type: waiting.values.type!, deleted: 0, date: waiting.values.date!.getTime(), sid: this.getActiveSession() ?? null };
        return this.#state.get(id) as RowState | undefined;
    }

    #logLater(entry: HistoryEntry): string {
        const id = this.#database.table(activityLogStore).reserveId();
        this.#waitingRows.set(id, { isNew: true, values: complete(entry) });
        this.#waitingLength += costOf(entry);
        void this.#whenWritten(id);
        return id;
    }

    #changeLater(id: string, changes: Partial<ActivityLogChanges>): void {
        const waiting = this.#waitingRows.get(id) ?? { isNew: false, values: {} };
        Object.assign(waiting.values, changes);
        this.#waitingRows.set(id, waiting);
        void this.#whenWritten(id);
    }

    /** Completes when nothing that was logged of the row waits any more. */
    async #whenWritten(id: string): Promise<void> {
        if (!this.#waitingRows.has(id)) return;
        try {
            await this.#writeSoon();
        } catch (error) {
            console.error('The history can\'t be written:', error);
        }
    }

    /** When another program has the file locked for long, this fails, and what waits is written later. */
    #writeSoon(): void | Promise<void> {
        const written = this.#database.whenWritable(() => this.#writeWaiting());
        if (!(written instanceof Promise)) return;
        return written.catch(error => {
            if (this.#waiting.length > 0) this.#refusal ??= error;
            this.#tryLater();
            this.#tellRoom();
            throw error;
        });
    }

    #tryLater(): void {
        const write = async () => {
            this.#refusal = undefined;
            await this.#writeSoon();
        };
        clearTimeout(this.#retry);
        // Whoever logs something meanwhile hears why it can't be written.
        this.#retry = setTimeout(() => void write().catch(() => {}), RETRY_INTERVAL).unref();
    }

    #writeWaiting(): void {
        if (this.#waiting.length === 0 && this.#waitingRows.size === 0) return;
        if (this.#refusal) throw this.#refusal;
        const [entries, rows, length] = [this.#waiting, this.#waitingRows, this.#waitingLength];
        this.#waiting = [];
        this.#waitingLength = 0;
        this.#waitingRows = new Map();
        const table = this.#database.table(activityLogStore);
        const session = this.getActiveSession();
        const toColumns = (entry: HistoryEntry) => table.store.format.toColumns(this.#place(entry, session));
        const write = () => {
            const created = entries.map(toColumns);
            for (const [id, { isNew, values }] of rows) {
                if (isNew) created.push([id, ...toColumns(values).slice(1)]);
                else table.update({ id, ...values });
            }
            table.insertAll(created, TRAFFIC);
            this.#removeSurplus();
        };
        try {
            this.#database.atomically(write, true);
            for (const tell of this.#whenRecovered.splice(0)) tell();
        } catch (error) {
            if (canPass(error)) {
                [this.#waiting, this.#waitingRows, this.#waitingLength, this.#refusal] = [entries, rows, length, error];
                this.#tryLater();
            }
            throw error;
        } finally {
            this.#tellRoom();
        }
    }

    #tellRoom(): void {
        for (const tell of this.#whenRoom.splice(0)) tell();
    }

    /** Where a new row belongs. */
    #place(entry: HistoryEntry, session: string | undefined): HistoryEntry {
        return { ...entry, sid: session ?? entry.sid, temporary: entry.temporary ?? this.#isTemporary(entry.oid) };
    }

    #isTemporary(oid: string | null | undefined): boolean {
        return oid !== undefined && oid !== null && this.#recordHistory.get(oid) === 0;
    }

    #removeSurplus(): void {
        const surplus = this.#surplus.all() as { id: string; oid: string | null }[];
        for (const row of surplus) this.logDelete(row, { deletePermanently: true, isTraffic: true });
    }
}

function complete(entry: HistoryEntry): HistoryEntry {
    return { ...entry, date: entry.date ?? new Date(), message: entry.message ?? '' };
}
