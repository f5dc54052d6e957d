/*
 * Holds a serial port for flows, with its state, its incoming bytes and its entry among the object
 * variable types. Connecting opens a stream to the main process and starts a loop that gives each
 * chunk to the interceptor, else to the reader, else to a limited store. The current stream marks
 * the current connection: whatever finishes late compares its own stream with it before it changes
 * anything. Each way of closing goes through one method, which resets the state and tells whoever
 * was listening.
 */
import { makeObservable, observable, runInAction } from 'mobx';
import { validators } from '../../../base/common/validators.ts';
import { type ObjectStatus, registerObjectVariableType } from '../../../flow/common/types/object-variable-types.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';
import { connectorPicture } from '../connections/connector-picture.ts';
import { askForConnection } from '../connections/ask-for-connection.ts';
import type { Intercept } from '../connections/intercept.ts';
import { reportError } from '../../../project/common/dialogs/project-dialogs.ts';
import { mainProcess } from '../outside/main-process.ts';
import { pageAccess } from '../outside/page-access.ts';
import { type ListedPort, PARITIES, type SerialParameters, serialService } from './serial-service.ts';

/** What nobody has read is kept up to so many bytes; then the oldest goes. */
const MAX_UNREAD = 1 << 20;

/**
 * The loop waits for the promise of push before it takes the next chunk, so a slow reader slows
 * down the receiving.
 */
interface SerialReader {
    push(chunk: Uint8Array): Promise<void>;
    end(): void;
}

/**
 * Shared by all connections; the first gets 0.
 */
let lastId = 0;

/** A serial port, as flows hold it. It can be connected again and again. */
export class SerialConnection {
    readonly id = lastId++;
    isConnected = false;
    error: string | undefined = undefined;
    /**
     * Set from the start of connecting, not only when the port is open; isConnected tells the two
     * apart.
     */
    private stream: ByteStream | undefined;
    /** What was written last may still be on its way. */
    private finishing: ByteStream | undefined;
    /**
     * In the order of arrival. unreadLength is the sum of their bytes and must change along with
     * them.
     */
    private readonly unread: Uint8Array[] = [];
    private unreadLength = 0;
    private reader: SerialReader | undefined;
    private interceptor: Intercept | undefined;

    constructor(readonly constructorParams: SerialParameters) {
        makeObservable(this, { isConnected: observable, error: observable });
    }

    /**
     * An error wins over the connection state for the colour. Connecting shows as gray, or red if
     * an earlier error is left.
     */
    get status(): ObjectStatus {
        const { port, baudRate, dataBits, stopBits, parity } = this.constructorParams;
        return {
            label: `Port: ${port}, Baud rate: ${baudRate}, Data bits: ${dataBits}, Stop bits: ${stopBits}, Parity: ${parity}`,
            image: connectorPicture,
            color: this.error ? 'red' : this.isConnected ? 'green' : 'gray',
            error: this.error
        };
    }

    async connect(): Promise<void> {
        // Returns at once also while another call is still opening the port, so a return doesn't
        // prove that it is open.
        if (this.stream) return;
        // Set before the first await, so that a second call can't open the port twice.
        const stream = (this.stream = mainProcess().openStream());
        // Bytes of an earlier connection must not be taken for those of the new one.
        this.dropUnread();
        try {
            await mainProcess().client(serialService).open(this.constructorParams, stream.id);
        } catch (error) {
            // Clears the stream, so that connecting can be tried again, and keeps the message for
            // the status.
            this.closed(stream, (error as Error).message);
            throw error;
        }
        // Somebody may have given it up meanwhile.
        if (this.stream !== stream) throw new Error('disconnected');
        runInAction(() => {
            this.isConnected = true;
            this.error = undefined;
        });
        // Not awaited, because it runs as long as the port is open. It catches its errors itself.
        void this.receive(stream);
    }

    /** What was written still goes out, however much it is; at the end of a run only what is on its way. */
    disconnect(isRunOver = false): void {
        // A stream from an earlier disconnect may still be sending though there is no current one,
        // so this comes before the check below.
        if (isRunOver) this.finishing?.end();
        if (!this.stream) return;
        if (isRunOver) this.stream.end();
        else void (this.finishing = this.stream).finish();
        // Doesn't wait for finish: the connection counts as closed at once and can be opened again
        // while the old stream still sends.
        this.closed(this.stream);
    }

    async write(bytes: Uint8Array): Promise<void> {
        if (!this.isConnected) throw new Error('not connected');
        await this.stream!.write(bytes);
    }

    /** Gives everything to one reader: what nobody has read yet, and what comes. Whoever read before gets no more. */
    read(reader: SerialReader): () => void {
        // The old reader is told of its end while it is still the current one; only then does the
        // new one take its place.
        this.reader?.end();
        this.reader = reader;
        // Not awaited, but pushed in one go, so no chunk that arrives now can get in between.
        for (const chunk of this.dropUnread()) void reader.push(chunk);
        return () => {
            // A reader that was replaced must not remove its successor.
            if (this.reader === reader) this.reader = undefined;
        };
    }

    /**
     * Empties the store in place and gives what was in it, so the caller can pass it on or ignore
     * it.
     */
    dropUnread(): Uint8Array[] {
        this.unreadLength = 0;
        return this.unread.splice(0);
    }

    /**
     * Takes the incoming bytes before any reader does, starting with what comes from now on. The
     * reader stays registered and gets chunks again when the returned function has been called.
     */
    intercept(take: Intercept): () => void {
        this.dropUnread();
        this.interceptor = take;
        return () => (this.interceptor = undefined);
    }

    private async receive(stream: ByteStream): Promise<void> {
        try {
            for await (const chunk of stream) {
                if (this.interceptor) this.interceptor(chunk);
                else if (this.reader) await this.reader.push(chunk);
                else this.keep(chunk);
            }
            // An end without an error leaves the status without one. After a disconnect this does
            // nothing, as the stream is no longer the current one.
            this.closed(stream);
        } catch (error) {
            this.closed(stream, (error as Error).message);
        }
    }

    private keep(chunk: Uint8Array): void {
        this.unread.push(chunk);
        this.unreadLength += chunk.length;
        // Whole chunks go, the oldest first. With 1,048,000 bytes kept, the first chunk being
        // 4,000, another 1,000 make 1,049,000, over the limit of 1,048,576; dropping the first
        // leaves 1,045,000. A single chunk above the limit isn't kept at all.
        while (this.unreadLength > MAX_UNREAD) this.unreadLength -= this.unread.shift()!.length;
    }

    private closed(stream: ByteStream, error?: string): void {
        // The end of an old stream may come after a new connection was made and must not close
        // that one. It also makes a second call for the same stream harmless.
        if (this.stream !== stream) return;
        this.stream = undefined;
        runInAction(() => {
            this.isConnected = false;
            this.error = error;
        });
        this.reader?.end();
        this.reader = undefined;
        // Called with undefined instead of a chunk, as nothing more comes from this stream.
        this.interceptor?.(undefined);
    }
}

const DEFAULTS: SerialParameters = { port: '', baudRate: 9600, dataBits: 8, stopBits: 1, parity: 'none' };
const choice = (...values: readonly (string | number)[]) => values.map(value => ({ id: String(value), label: String(value) }));
/**
 * Leaves out what a port doesn't tell: the path COM3 with only the product id 0043 gives 'COM3 -
 * 0043'.
 */
const describePort = ({ path, manufacturer, productId }: ListedPort) => [path, manufacturer, productId].filter(Boolean).join(' - ');

registerObjectVariableType('SerialConnection', {
    editConstructorParams: async (variable, params) => {
        const list = () => mainProcess().client(serialService).list();
        // Not deep, because the list is only replaced as a whole. If this first listing fails, the
        // form isn't opened; a failed refresh is reported and leaves the old list.
        const ports = observable.box(await list(), { deep: false });
        const refresh = () =>
            list().then(
                found => runInAction(() => ports.set(found)),
                (error: Error) => reportError(error.message)
            );
        const refreshButton = { inputGroupButton: pageAccess().makeRefreshButton('Refresh list of available serial ports', () => void refresh()) };
        // What the stored parameters lack comes from the defaults. Data and stop bits are taken
        // out because their choices have texts as ids; read turns them back into numbers.
        const { dataBits, stopBits, ...others } = { ...DEFAULTS, ...(params as SerialParameters | undefined) };
        const read = (values: Record<string, any>): SerialParameters => ({
            port: values.port,
            baudRate: Number(values.baudRate),
            dataBits: Number(values.dataBits),
            stopBits: Number(values.stopBits),
            parity: values.parity
        });
        return askForConnection(variable as Variable, {
            fields: [
                {
                    name: 'port',
                    type: 'enum',
                    // A function, so that the choices follow the list after a refresh.
                    enumItems: () => ports.get().map(port => ({ id: port.path, label: describePort(port) })),
                    validators: [validators.required],
                    ...refreshButton
                },
                { name: 'baudRate', type: 'integer' },
                { name: 'dataBits', type: 'enum', enumItems: choice(8, 7, 6, 5) },
                { name: 'stopBits', type: 'enum', enumItems: choice(1, 2) },
                { name: 'parity', type: 'enum', enumItems: choice(...PARITIES), validators: [validators.required] }
            ],
            values: { ...others, dataBits: String(dataBits), stopBits: String(stopBits) },
            read,
            // Opens the port with the entered parameters and closes it again. If it can't be
            // opened, the error of connect goes to the caller.
            tryOut: async parameters => {
                const connection = new SerialConnection(parameters);
                await connection.connect();
                connection.disconnect();
            }
        });
    },
    // Without a port there is no connection to make, and the variable gets undefined.
    createValue: params => (params.port ? new SerialConnection({ ...DEFAULTS, ...params }) : undefined),
    // Disconnects without the flag, so what was written still goes out.
    destroyValue: value => value instanceof SerialConnection && value.disconnect(),
    getValue: value => value ?? null,
    valueFieldDescriptions: [
        ...(['port', 'baudRate', 'dataBits', 'stopBits', 'parity'] as const).map(name => ({
            name,
            valueType: name === 'port' || name === 'parity' ? 'string' : 'integer',
            // Shows the parameters that the connection was made with, whether or not it is open.
            getFieldValue: ({ constructorParams }: SerialConnection) => constructorParams[name]
        })),
        { name: 'isConnected', valueType: 'boolean', getFieldValue: ({ isConnected }) => isConnected },
        { name: 'id', valueType: 'integer', getFieldValue: ({ id }) => id }
    ]
});
