/*
 * Keeps a connection for each stored instrument and serves what pages ask of it. A watch on the
 * store drives the map of entries: a row that appears gets a connection, a change replaces the
 * record that the connection reads, and a deletion ends it. Pages talk under a lock, either one
 * they hold by number or one taken for a single request, while urgent commands go without waiting
 * for it. Status flows back through a mirror, and raw input through a stream to the page that
 * reads. What a page holds or waits for ends when it goes.
 */
import type { Pages, PageConnection } from '../../platform/node/messages/pages.ts';
import type { MirrorSource } from '../../platform/node/messages/mirrors.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import type { StoreWatch } from '../../platform/common/database/store.ts';
import type { ConnectionParameters } from '../common/connection-parameters.ts';
import { connectionService, connectionsMirror, usbDevicesChanged } from '../common/connection-service.ts';
import { ConnectionState, type ConnectionStatus, IDLE_STATUS } from '../common/connection-state.ts';
import { completeInstrumentRecord, type InstrumentRecord } from '../common/instrument-record.ts';
import { instrumentStore } from '../common/instrument-store.ts';
import type { SendOptions } from '../common/send-options.ts';
import type { UploadInstructions } from '../common/upload-instructions.ts';
import type { ActivityLog } from './connection/log/activity-log.ts';
import { Connection } from './connection/connection.ts';
import type { Lock } from './connection/connection-lock.ts';
import { Plotter } from './connection/plotter.ts';
import type { TransportFactories } from './connection/transport.ts';
import { listSerialPorts } from './transports/serial-port-library.ts';
import { TRANSPORTS } from './transports/transports.ts';
import { getUsbDevices, watchUsbDevices } from './transports/usbtmc/usb-devices.ts';
import { listVisaResources } from './transports/visa/visa-process.ts';

/**
 * The record is replaced with every change of the row, while the connection stays the same until
 * the instrument is removed.
 */
interface InstrumentEntry {
    record: InstrumentRecord;
    connection: Connection;
}

/**
 * The connection is kept beside its lock because the instrument may be deleted and restored with a
 * new one, which knows nothing of this lock.
 */
interface HeldLock {
    connection: Connection;
    lock: Lock;
}

export interface InstrumentConnectionsOptions {
    pages: Pages;
    database: ApplicationDatabase;
    activityLog: ActivityLog;
    /**
     * TRANSPORTS is used when this is left out.
     */
    transports?: TransportFactories;
}

/** The one connection of every stored instrument, and what pages may ask of them. */
export class InstrumentConnections {
    #options: InstrumentConnectionsOptions;
    #instruments = new Map<string, InstrumentEntry>();
    #mirror: MirrorSource<Record<string, ConnectionStatus>>;
    /**
     * By the number that a page was given. Numbers are counted over all instruments, so one is
     * enough to find both lock and connection.
     */
    #locks = new Map<number, HeldLock>();
    /**
     * Counted up before use, so the first lock is 1 and no number comes twice.
     */
    #lastLock = 0;
    /** The connections that a page has talked to; they forget it when it goes. */
    #known = new WeakMap<PageConnection, Set<Connection>>();
    /** Which page gets all that an instrument sends. */
    #readers = new Map<string, PageConnection>();
    #watch: StoreWatch;

    /** Instruments that ask for it are connected at once. */
    constructor(options: InstrumentConnectionsOptions) {
        this.#options = options;
        this.#mirror = options.pages.mirror(connectionsMirror);
        this.#serve(options.pages);
        // Rows that were stored before are reported here too. They come with another op than
        // create or restore, so they are added without an entry in the log.
        this.#watch = instrumentStore.watch({
            createObject: (row, op) => {
                this.#add(completeInstrumentRecord(row));
                if (op === 'create') this.#log(row.id, 'instrument/created');
                else if (op === 'restore') this.#log(row.id, 'instrument/restored');
            },
            updateObject: changes => this.#update(changes),
            deleteObject: ({ id }, _, { deletePermanently }) => {
                if (id === undefined) return;
                this.#remove(id);
                // An instrument that is deleted for good leaves no such entry.
                if (!deletePermanently) this.#log(id, 'instrument/deleted');
            }
        });
    }

    /** The connection of an instrument that isn't deleted. */
    get(instrumentId: string): Connection | undefined {
        return this.#instruments.get(instrumentId)?.connection;
    }

    /** For the end of the application: ends all connections when the instruments have been told all that the user and his dashboards have ordered. */
    async finish(): Promise<void> {
        // All connections end side by side, and their entries stay in the map.
        await Promise.all(Array.from(this.#instruments.values(), ({ connection }) => connection.end()));
    }

    /** Nothing is connected afterwards. */
    close(): void {
        // Unwatching comes first, so that no change of a row can add a connection while they are
        // being removed.
        this.#watch.unwatch();
        // The ids are copied because #remove deletes from the map.
        for (const id of [...this.#instruments.keys()]) this.#remove(id);
    }

    #add(record: InstrumentRecord): void {
        const { id } = record;
        // This object becomes the entry itself: Object.assign below adds the connection to it
        // instead of making a copy. So the connection sees each record that #update puts in later.
        const stored = { record };
        const connection = new Connection({
            instrument: () => stored.record,
            activityLog: this.#options.activityLog,
            transports: this.#options.transports ?? TRANSPORTS,
            onStatus: status => {
                // One that was deleted may come back with a new connection before the link of the former one has closed.
                if (this.get(id) === connection) this.#mirror.change({ [id]: status });
            },
            onIdentified: idn => this.#remember(id, { idn })
        });
        this.#instruments.set(id, Object.assign(stored, { connection }));
        // Comes after the entry is in the map, as onStatus passes nothing on for a connection that
        // isn't found there.
        if (record.autoConnect && record.lastConnection) connection.connect();
    }

    /**
     * Merges the changed columns into the whole record. Nothing reconnects here: new parameters
     * are there for the next connect.
     */
    #update(changes: Partial<InstrumentRecord> & { id: string }): void {
        const entry = this.#instruments.get(changes.id);
        if (entry) entry.record = completeInstrumentRecord({ ...entry.record, ...changes });
    }

    /**
     * Once the entry is gone, onStatus drops whatever the ending connection still reports. That is
     * why the idle status is written to the mirror here.
     */
    #remove(id: string): void {
        const connection = this.get(id);
        if (connection && connection.status.state !== IDLE_STATUS.state) connection.disconnect();
        this.#instruments.delete(id);
        this.#mirror.change({ [id]: IDLE_STATUS });
    }

    #log(id: string, type: string): void {
        void this.#options.activityLog.logAll([{ oid: id, type, message: '' }]);
    }

    /** Waits while a worker compacts the database. */
    async #store(id: string, changes: Partial<InstrumentRecord>): Promise<void> {
        const { database } = this.#options;
        // Not undoable, so the user's undo doesn't take back what was stored along the way. The
        // update returns through the watch, and that is how the entry's record gets it.
        await database.whenWritable(() => database.table(instrumentStore).update({ id, ...changes }, { undoable: false }));
    }

    /** Stores what the instrument can be used without. */
    #remember(id: string, changes: Partial<InstrumentRecord>): void {
        // Nobody waits for this: a failure is reported here and doesn't stop the connecting or the
        // upload that led to it.
        const { database } = this.#options;
        // Named by instrument, so that storing one with success doesn't settle the trouble of
        // another.
        const matter = `instrument ${id}`;
        this.#store(id, changes).then(
            () => database.tellTrouble(matter),
            error => {
                console.error(`An instrument's ${Object.keys(changes)} can't be stored:`, error);
                database.tellTrouble(matter, `What Brivon has learned of an instrument is lost at the next start. ${(error as Error).message}`);
            }
        );
    }

    #serve(pages: Pages): void {
        let isWatchingUsb = false;
        pages.serve(connectionService, {
            connect: (_, id, parameters) => this.#connect(id, parameters),
            disconnect: (_, id) => this.#find(id).disconnect(),
            switchOff: (_, id) => this.#find(id).switchOff(),
            dismissError: (_, id) => this.#find(id).dismissError(),
            acquire: (page, id, traced, user) => this.#acquire(page, id, traced, user),
            describeBusy: (_, id) => this.#find(id).describeBusy(),
            release: (page, lock) => this.#release(page, lock),
            send: (page, id, lock, command, options) => this.#send(page, id, lock, command, options),
            give: (page, id, command, options) => this.#give(page, id, command, options),
            // The number of a request comes from the page, so the owner is compared as well.
            whenWritten: (page, id, request) => this.#find(id).whenWritten(lock => lock.owner === page && lock.request === request),
            giveUp: (page, id, number) => {
                // With null, the page gives up its brief locks, those taken for single requests.
                // With a number, it gives up what runs under that lock. An unknown number leaves
                // held undefined, which equals no lock, so nothing happens.
                const held = number === null ? undefined : this.#locks.get(number)?.lock;
                this.#find(id).giveUp(lock => lock.owner === page && (number === null ? lock.isBrief === true : lock === held));
            },
            giveUpRequest: (page, id, request) => this.#find(id).giveUp(lock => lock.owner === page && lock.request === request),
            upload: (page, id, lock, instructions) => this.#upload(page, id, lock, instructions),
            // Passes null, so a list is transferred under a lock of its own, even if the page
            // holds one.
            transferList: (page, id, transfer) => this.#withLock(page, id, null, (connection, lock) => connection.transferList(transfer, lock), { traced: false, user: 'the transfer of a list' }),
            // The page gets no result of the plotter: void drops what startLongOperation returns.
            enablePlotter: (_, id) => void this.#find(id).startLongOperation(host => new Plotter(host)),
            abortLongOperation: (_, id) => this.#find(id).abortLongOperation(),
            startReading: (page, id, streamId) => this.#startReading(page, id, page.stream(streamId)),
            stopReading: (page, id) => {
                // Another page's call must not end the reading. For an instrument that is gone
                // this does nothing, where #find would throw.
                if (this.#readers.get(id) === page) this.get(id)?.offRead();
            },
            // Old records lack the parameters of other kinds of connection.
            serialPorts: () => listSerialPorts(Array.from(this.#instruments.values(), ({ record }) => record.lastConnection?.serialParameters?.port ?? '')),
            usbDevices: async () => {
                // The watch starts with the first question for devices and then stays. It starts
                // before the list is read, so a device plugged in meanwhile isn't missed.
                if (!isWatchingUsb) watchUsbDevices(() => pages.emit(usbDevicesChanged, null));
                isWatchingUsb = true;
                return getUsbDevices();
            },
            visaResources: (_, searchesNetwork) => listVisaResources(searchesNetwork)
        });
    }

    /**
     * For requests that need an instrument: one that is unknown or deleted is refused like one
     * without a link.
     */
    #find(id: string): Connection {
        const connection = this.get(id);
        if (!connection) throw new Error('not connected');
        return connection;
    }

    /**
     * Null connects with the parameters that are stored. Others are stored first, because the
     * connection takes them from its record and not from this call.
     */
    async #connect(id: string, parameters: ConnectionParameters | null): Promise<void> {
        // What is stored is shown as the connection that there is.
        if (parameters && this.get(id)?.status.state !== ConnectionState.IDLE) throw new Error('The instrument is connected already');
        if (parameters) await this.#store(id, { lastConnection: parameters });
        // It may have been deleted while this waited.
        this.#find(id).connect({ isChosen: parameters !== null });
    }

    async #acquire(page: PageConnection, id: string, traced: boolean, user: string | null): Promise<number> {
        const connection = this.#find(id);
        // Before the wait for the lock, so that a page that goes meanwhile is forgotten by the
        // connection.
        this.#know(page, connection);
        const lock = await connection.acquire(page, traced, { user: user ?? undefined });
        this.#locks.set(++this.#lastLock, { connection, lock });
        // Nothing is awaited since the count went up, so this is still the number of this lock.
        return this.#lastLock;
    }

    #release(page: PageConnection, number: number): void {
        const held = this.#locks.get(number);
        // Covers a number that is unknown, released before or another page's. None of these is an
        // error, so releasing twice does no harm.
        if (held?.lock.owner !== page) return;
        this.#locks.delete(number);
        held.connection.release(held.lock);
    }

    #send(page: PageConnection, id: string, lock: number | null, command: string, options: SendOptions) {
        const say = async (connection: Connection, heldLock: Lock) => {
            // Runs under the page's own lock or under one that #withLock has just taken.
            const answer = await connection.send(command, options, page, heldLock);
            // Messages can't hold infinite numbers.
            return answer === Infinity || answer === -Infinity ? String(answer) : answer;
        };
        // Without the option a request is logged. One that isn't is neither traced nor brief, so
        // giving up with null passes it by.
        const isVisible = options.log !== false;
        // The user gives up only what he can see.
        return this.#withLock(page, id, lock, say, { traced: isVisible, isBrief: isVisible, request: options.request, user: options.user });
    }

    /**
     * Doesn't wait for a lock through acquire. The one made here never gets a number, but its
     * owner and request let whenWritten, giveUpRequest and the page's leaving find the command.
     */
    async #give(page: PageConnection, id: string, command: string, { isQuery = false, queryResponseType, request, followsOwn }: SendOptions): Promise<void> {
        const connection = this.#find(id);
        this.#know(page, connection);
        await connection.give({ command, isQuery, queryResponseType, followsOwn, lock: { owner: page, traced: true, askedAt: performance.now(), request } });
    }

    #upload(page: PageConnection, id: string, lock: number | null, instructions: UploadInstructions): Promise<void> {
        const upload = (connection: Connection) => {
            // The content of the file is left out of what is remembered, while the upload itself
            // gets the full instructions. They are stored even if the upload fails later.
            const { sourceData, ...kept } = instructions;
            this.#remember(id, { lastFileUploadInstructions: kept });
            return connection.upload(instructions);
        };
        return this.#withLock(page, id, lock, upload, { user: 'the transfer of a file' });
    }

    /** Nobody talks between another one's question and answer: who holds no lock takes it for the time of the request. */
    async #withLock<Result>(
        page: PageConnection,
        id: string,
        number: number | null,
        talk: (connection: Connection, lock: Lock) => Promise<Result>,
        { traced = true, isBrief = true, request, user }: { traced?: boolean; isBrief?: boolean; request?: number | undefined; user?: string | undefined } = {}
    ): Promise<Result> {
        // A numbered lock leads to its own connection, whatever the id says. It may have been lost
        // while its number was still known, so holds is asked too. It isn't released afterwards:
        // that is up to the page.
        if (number !== null) {
            const held = this.#locks.get(number);
            if (held?.lock.owner !== page || !held.connection.holds(held.lock)) throw new Error('not connected');
            return talk(held.connection, held.lock);
        }
        const connection = this.#find(id);
        this.#know(page, connection);
        const lock = await connection.acquire(page, traced, { isBrief, request, user });
        // The lock may be gone again by the time the wait ends. This stands before the try, as
        // there is nothing to release then.
        if (!connection.holds(lock)) throw new Error('Given up');
        try {
            // The await matters: without it, finally would release the lock while the answer is
            // still under way.
            return await talk(connection, lock);
        } finally {
            connection.release(lock);
        }
    }

    #startReading(page: PageConnection, id: string, stream: ByteStream): void {
        const connection = this.#find(id);
        // Ends the reading of a former page first. Its callback deletes the entry in #readers,
        // which would hit the new page if that were set before.
        connection.offRead();
        // Reading ends with its page even if that never asks to stop.
        const takeBack = page.own(() => connection.offRead());
        this.#readers.set(id, page);
        connection.onRead(bytes => {
            // A page that has gone, or has ended the stream, is told of by others.
            if (bytes) return stream.write(bytes.slice()).catch(() => {});
            // No bytes mean that reading has ended: the page's claim is withdrawn, and finishing
            // the stream ends the loop of the one who reads it.
            takeBack();
            this.#readers.delete(id);
            return stream.finish();
        });
    }

    /** When the page goes, what it holds, waits for and has asked goes with it. */
    #know(page: PageConnection, connection: Connection): void {
        let known = this.#known.get(page);
        if (!known) {
            // The function below keeps this very set, so connections added later are covered too,
            // and one registration per page is enough.
            const connections = new Set<Connection>();
            this.#known.set(page, (known = connections));
            page.own(() => {
                for (const connection of connections) connection.forget(page);
                // The connections have dropped the page's locks already; this removes their
                // numbers.
                for (const [number, { lock }] of this.#locks) if (lock.owner === page) this.#locks.delete(number);
            });
        }
        known.add(connection);
    }
}
