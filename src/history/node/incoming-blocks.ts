import type { ActivityLogChanges, IncomingBlock } from '../../instrument/node/connection/activity-log.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { activityLogStore } from '../common/activity-log.ts';
import { storeHistoryData } from '../common/history-queries.ts';
import { DataSpool, type SpooledBlock, type SpooledData, type SpooledPlace } from './data-spool.ts';

/** After a failure, in milliseconds. */
const RETRY_INTERVAL = 30_000;

/** What the blocks need of the log that their rows belong to. */
export interface BlockRows {
    /** When the row was written; nothing when there is none. */
    dateOf(id: string): number | undefined;
    update(id: string, changes: ActivityLogChanges): boolean;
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
        }
    }

    open(length: number): IncomingBlock {
        const spooled = this.#isInMemory ? undefined : this.#spool.open(length);
        return {
            advance: bytes => spooled?.advance(bytes),
            store: (id, changes) => {
                const stored = this.#store(id, changes, spooled).finally(() => this.#storing.delete(id));
                this.#storing.set(id, stored);
                return stored;
            },
            discard: () => void spooled?.release()
        };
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

    async #store(id: string, changes: ActivityLogChanges, spooled: SpooledBlock | undefined): Promise<void> {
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
            await this.#database.writeInWorker(() => storeHistoryData({ ...row, data: place ?? data }));
            this.#incoming.delete(id);
            await spooled?.release();
            if (this.#rows.dateOf(id) === date) this.#database.table(activityLogStore).announceUpdated({ id, ...changes });
        };
        const moved = move();
        const isSafe = kept.then(place => place !== undefined || moved.then(() => true, () => false));
        this.#incoming.set(id, { date, data, isSafe });
        try {
            await moved;
        } catch (error) {
            if (await kept) this.#tryLater(move);
            else this.#lose(id, changes, spooled, error as Error);
            throw error;
        }
    }

    /** Whoever waits for the bytes has them first: each of these steps takes a moment. */
    async #keep(row: SpooledData, spooled: SpooledBlock | undefined): Promise<SpooledPlace | undefined> {
        await new Promise(setImmediate);
        // Without the row, nobody would find them after a crash.
        await this.#rows.whenWritten(row.id);
        return spooled?.keep(row);
    }

    /** Nobody takes the bytes: the row tells why. */
    #lose(id: string, { oid, message = '{}' }: ActivityLogChanges, spooled: SpooledBlock | undefined, { message: reason }: Error): void {
        this.#incoming.delete(id);
        void spooled?.release();
        const { dataLength: _, ...fileState } = JSON.parse(message);
        const lost = JSON.stringify({ ...fileState, state: 'error', error: `The history can't be written: ${reason}` });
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
        this.#endBrokenTransfers();
    }

    /** Ends what was being transferred when the process was killed: it's among the newest files. */
    #endBrokenTransfers(): void {
        const end = this.#database.connection.prepare(`
            UPDATE activityLog SET message =
                json_set(json_remove(message, '$.dataLength', '$.expectedDataLength', '$.transferSpeed'), '$.state', 'error', '$.error', ?)
            WHERE id IN (SELECT id FROM activityLog WHERE type = ? AND deleted = 0 ORDER BY date DESC LIMIT 50) AND data IS NULL AND
                CASE WHEN json_valid(message) THEN coalesce(message ->> 'state', 'init') END
                IN ('init', 'progress', 'upload-filesize', 'upload-start', 'upload-error')`);
        const reason = 'Brivon ended before the file was complete';
        for (const type of ['instrument/file-download', 'instrument/file-upload']) this.#database.atomically(() => end.run(reason, type));
    }

    get #isInMemory(): boolean {
        return this.#database.path === ':memory:';
    }
}
