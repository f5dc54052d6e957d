import type { ActivityLogChanges, IncomingBlock } from '../../instrument/node/connection/log/activity-log.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { activityLogStore } from '../common/activity-log-store.ts';
import { type FilePart, storeHistoryData } from '../common/history-queries.ts';
import { DataSpool, type SpooledBlock, type SpooledData } from './data-spool.ts';
import { endTransfers } from './end-transfers.ts';

/** After a failure, in milliseconds. */
const RETRY_INTERVAL = 30_000;

type RowChanges = Partial<ActivityLogChanges>;

/** What the blocks need of the log that their rows belong to. */
export interface BlockRows {
    /** When the row was written; nothing when there is none. */
    dateOf(id: string): number | undefined;
    update(id: string, changes: RowChanges): boolean;
    /** Completes when the database has the row. */
    whenWritten(id: string): Promise<void>;
}

interface IncomingData {
    date: number;
    data: Uint8Array;
    /** Completes when not even a crash can take the bytes any more; false when they couldn't be stored. */
    isSafe: Promise<boolean>;
}

/** Large blocks on their way into rows of the activity log: worker threads write them, and the spool keeps them until then. */
export class IncomingBlocks {
    #database: ApplicationDatabase;
    #rows: BlockRows;
    #spool: DataSpool;
    /** By the id of the row: the bytes that the database doesn't have yet, and the work on it. */
    #incoming = new Map<string, IncomingData>();
    #storing = new Map<string, Promise<void>>();

    constructor(database: ApplicationDatabase, rows: BlockRows) {
        this.#database = database;
        this.#rows = rows;
        this.#spool = new DataSpool(database.path);
        try {
            if (!this.#isInMemory) this.#recover();
        } catch (error) {
            console.error('What was being received when the application ended can\'t be stored:', error);
            database.tellTrouble('received bytes', `What an instrument sent when Brivon ended can't be stored in the history yet. It is tried again at the next start. ${(error as Error).message}`);
        }
    }

    open(length: number): IncomingBlock {
        const spooled = this.#isInMemory ? undefined : this.#spool.open(length);
        return {
            advance: bytes => spooled?.advance(bytes),
            store: (id, changes) => this.#begin(id, changes, spooled),
            discard: () => void spooled?.release()
        };
    }

    /** Gives a row that was just made its bytes. They can be read from now on. Completes when they are safe, and fails when they are lost. */
    async complete(id: string, message: string, data: Uint8Array): Promise<void> {
        const stored = this.#begin(id, { message, data }, this.#isInMemory ? undefined : this.#spool.open(data.length), true);
        // What is safe comes into the row sooner or later.
        if (await this.#incoming.get(id)?.isSafe) stored.catch(error => console.error('The history can\'t be written yet:', error));
        else await stored;
    }

    /** Bytes that have just come are answered as soon as they are safe. */
    async read(id: string): Promise<Uint8Array | undefined> {
        const incoming = this.#incoming.get(id);
        return incoming && (await incoming.isSafe) && incoming.date === this.#rows.dateOf(id) ? incoming.data : undefined;
    }

    /** Completes when nothing is being written into the row, or into any. */
    async whenStored(id?: string): Promise<void> {
        await Promise.allSettled(id === undefined ? this.#storing.values() : [this.#storing.get(id)]);
    }

    #begin(id: string, changes: RowChanges, spooled: SpooledBlock | undefined, isNew = false): Promise<void> {
        const stored = this.#store(id, changes, spooled, isNew).finally(() => this.#storing.delete(id));
        this.#storing.set(id, stored);
        return stored;
    }

    /** A new row had its bytes from the start, as far as others can see: nobody is told when they are there, and it goes with them. */
    async #store(id: string, changes: RowChanges, spooled: SpooledBlock | undefined, isNew: boolean): Promise<void> {
        const { message = '', data } = changes;
        const date = this.#rows.dateOf(id);
        if (!data || date === undefined || this.#isInMemory) {
            void spooled?.release();
            this.#rows.update(id, changes);
            return;
        }
        const row = { id, date, message, data };
        const kept = this.#keep(row, spooled);
        const move = async () => {
            const place = await kept;
            await new Promise(setImmediate);
            // The worker reads them from there: to send it a copy would hold up this thread.
            await this.#database.writeInWorker(() => storeHistoryData({ storeName: activityLogStore.storeName, ...row, data: place ?? data }));
            this.#incoming.delete(id);
            await spooled?.release();
            if (!isNew && this.#rows.dateOf(id) === date) this.#database.table(activityLogStore).announceUpdated({ id, ...changes });
        };
        const moved = move();
        const isSafe = kept.then(place => place !== undefined || moved.then(() => true, () => false));
        this.#incoming.set(id, { date, data, isSafe });
        try {
            await moved;
        } catch (error) {
            if (await kept) this.#tryLater(move);
            else this.#lose(id, changes, spooled, isNew ? undefined : (error as Error));
            throw error;
        }
    }

    /** Whoever waits for the bytes has them first: each of these steps takes a moment. */
    async #keep(row: SpooledData, spooled: SpooledBlock | undefined): Promise<FilePart | undefined> {
        await new Promise(setImmediate);
        // Without the row, nobody would find them after a crash.
        await this.#rows.whenWritten(row.id);
        return spooled?.keep(row);
    }

    /** Nobody takes the bytes: the row tells why, if it stays. */
    #lose(id: string, { oid, message = '{}' }: RowChanges, spooled: SpooledBlock | undefined, error: Error | undefined): void {
        this.#incoming.delete(id);
        void spooled?.release();
        if (!error) return;
        const { dataLength: _, ...fileState } = JSON.parse(message);
        const lost = JSON.stringify({ ...fileState, state: 'error', error: `The history can't be written: ${error.message}` });
        const tell = async () => void this.#rows.update(id, { oid, message: lost });
        tell().catch(() => this.#tryLater(tell));
    }

    /** The database takes nothing, as with a full disk. Bytes in the spool can be read meanwhile, and at the latest the next start moves them. */
    #tryLater(work: () => Promise<void>): void {
        setTimeout(() => work().catch(() => this.#tryLater(work)), RETRY_INTERVAL).unref();
    }

    /** Completes rows whose bytes a killed process has left in the spool. */
    #recover(): void {
        const store = this.#database.connection.prepare('UPDATE activityLog SET message = ?, data = ? WHERE id = ? AND date = ? AND data IS NULL');
        this.#spool.recover(({ id, date, message, data }) => this.#database.atomically(() => store.run(message, data, id, date)));
        endTransfers(this.#database);
    }

    get #isInMemory(): boolean {
        return this.#database.path === ':memory:';
    }
}
