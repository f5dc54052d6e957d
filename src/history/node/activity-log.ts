import type { ActivityLog, ActivityLogChanges, IncomingBlock } from '../../instrument/node/connection/activity-log.ts';
import type { Store } from '../../platform/common/database/store.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { TableWriteOptions } from '../../platform/node/database/table.ts';
import { activityLogStore, type ActivityLogRow } from '../common/activity-log.ts';
import type { HistoryEntry } from '../common/history-entry.ts';
import { readHistoryData, storeHistoryData } from '../common/history-queries.ts';
import { DataSpool, type SpooledBlock } from './data-spool.ts';

export interface LogOptions extends TableWriteOptions {
    /** Makes the new row an undo step of its own, with this label. */
    transaction?: string;
}

interface IncomingData {
    date: number;
    data: Uint8Array;
    /** Completes when not even a crash can take the bytes any more; false when they couldn't be stored. */
    isSafe: Promise<boolean>;
}

/** How many rows stay of instruments whose history isn't recorded, of all of them together. */
const MAX_TEMPORARY_ROWS = 50;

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
    /** Rows that came while a worker was writing. */
    #waiting: HistoryEntry[] = [];
    #storing: Promise<unknown> = Promise.resolve();
    #spool: DataSpool;
    /** Bytes that the database doesn't have yet, by the id of their row. */
    #incoming = new Map<string, IncomingData>();

    constructor(database: ApplicationDatabase) {
        const { connection } = database;
        this.#database = database;
        this.#activeSession = connection
            .prepare('SELECT CAST(id AS TEXT) FROM "history/sessions" WHERE isActive = 1 AND deleted = 0 ORDER BY id LIMIT 1')
            .pluck();
        this.#recordHistory = connection.prepare('SELECT recordHistory FROM instrument WHERE id = ?').pluck();
        this.#surplus = connection.prepare(
            `SELECT CAST(id AS TEXT) AS id, CAST(oid AS TEXT) AS oid FROM activityLog WHERE temporary = 1
             ORDER BY date DESC, activityLog.id DESC LIMIT -1 OFFSET ${MAX_TEMPORARY_ROWS}`
        );
        this.#state = connection.prepare('SELECT type, deleted, date FROM activityLog WHERE id = ?');
        this.#spool = new DataSpool(database.path);
        if (!this.#isInMemory) this.#recover();
    }

    /** Answers the new row's id. */
    log(entry: HistoryEntry, options: LogOptions = TRAFFIC, store: Store = activityLogStore): string {
        this.#writeWaiting();
        const { transaction, ...writeOptions } = options;
        const row = store === activityLogStore ? this.#complete(entry, this.getActiveSession()) : complete(entry);
        const table = this.#database.table(store);
        const create = () => table.create(row, writeOptions);
        const id = transaction === undefined ? create() : this.#database.transaction(transaction, create);
        if (store === activityLogStore) this.#removeSurplus();
        return id;
    }

    /** For connections: all in one go, and later when a worker is writing. */
    logAll(entries: HistoryEntry[]): void | Promise<void> {
        this.#waiting.push(...entries);
        return this.#database.whenWritable(() => this.#writeWaiting());
    }

    /** For connections: false when the row can't take more, because it is gone or an answer that the user has deleted. */
    update(id: string, changes: ActivityLogChanges): boolean {
        const state = this.#stateOf(id);
        if (!state || (state.deleted && state.type === 'instrument/answer')) return false;
        this.logUpdate({ id, ...changes }, TRAFFIC);
        return true;
    }

    /** For connections: many bytes, written by a worker thread. Until it has done that, the spool keeps them. */
    openBlock(length: number): IncomingBlock {
        const spooled = this.#isInMemory ? undefined : this.#spool.open(length);
        return {
            advance: bytes => spooled?.advance(bytes),
            store: (id, changes) => {
                const stored = this.#store(id, changes, spooled);
                this.#storing = Promise.allSettled([this.#storing, stored]);
                return stored;
            },
            discard: () => void spooled?.release()
        };
    }

    /** Completes when nothing is being written in the background. */
    async finish(): Promise<void> {
        // Worker threads alone don't keep the process alive.
        const keepAlive = setInterval(() => {}, 1000);
        await this.#storing;
        clearInterval(keepAlive);
    }

    /** The bytes of a row. Those that have just come are answered as soon as they are safe. */
    async readData(storeName: string, id: string): Promise<Uint8Array | null> {
        const incoming = storeName === activityLogStore.storeName ? this.#incoming.get(id) : undefined;
        if (incoming && (await incoming.isSafe) && incoming.date === this.#stateOf(id)?.date) return incoming.data;
        return readHistoryData({ storeName, id });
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

    async #store(id: string, changes: ActivityLogChanges, spooled: SpooledBlock | undefined): Promise<void> {
        const { message = '', data } = changes;
        const date = this.#stateOf(id)?.date;
        if (!data || date === undefined || this.#isInMemory) {
            this.update(id, changes);
            return spooled?.release();
        }
        const row = { id, date, message, data };
        // Whoever waits for the bytes has them first: each of these steps takes a moment.
        const kept = new Promise(setImmediate).then(() => spooled?.keep(row));
        const stored = kept.then(async place => {
            await new Promise(setImmediate);
            // The worker reads them from there: to send it a copy would hold up this thread.
            await this.#database.writeInWorker(() => storeHistoryData({ ...row, data: place ?? data }));
        });
        const isSafe = kept.then(place => place !== undefined || stored.then(() => true, () => false));
        const incoming = { date, data, isSafe };
        this.#incoming.set(id, incoming);
        try {
            await stored;
        } finally {
            if (this.#incoming.get(id) === incoming) this.#incoming.delete(id);
        }
        // Not when that has failed, as on a full disk: the next start tries again.
        await spooled?.release();
        this.#database.table(activityLogStore).announceUpdated({ id, ...changes });
    }

    /** Completes rows whose bytes a killed process has left in the spool. */
    #recover(): void {
        const store = this.#database.connection.prepare('UPDATE activityLog SET message = ?, data = ? WHERE id = ? AND date = ? AND data IS NULL');
        this.#spool.recover(({ id, date, message, data }) => this.#database.atomically(() => store.run(message, data, id, date)));
    }

    get #isInMemory(): boolean {
        return this.#database.path === ':memory:';
    }

    #stateOf(id: string): { type: string; deleted: number; date: number } | undefined {
        return this.#state.get(id) as { type: string; deleted: number; date: number } | undefined;
    }

    #writeWaiting(): void {
        if (this.#waiting.length === 0) return;
        const entries = this.#waiting;
        this.#waiting = [];
        const write = () => {
            const session = this.getActiveSession();
            this.#database.table(activityLogStore).createAll(entries.map(entry => this.#complete(entry, session)));
            this.#removeSurplus();
        };
        this.#database.atomically(write, true);
    }

    #complete(entry: HistoryEntry, session: string | undefined): HistoryEntry {
        return { ...complete(entry), sid: session ?? entry.sid, temporary: entry.temporary ?? this.#isTemporary(entry.oid) };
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
