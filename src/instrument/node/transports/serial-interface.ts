import type { AutoDetectTypes } from '@serialport/bindings-cpp';
import type { SerialPort, SerialPortOpenOptions } from 'serialport';
import { ConnectionErrorCode } from '../../common/connection-state.ts';
import type { Transport, TransportHost } from '../connection/transport.ts';
import { loadSerialPort, watchPort } from './serial-port-library.ts';

/** The most bytes that are written at once. */
const CONF_CHUNK_SIZE = process.platform === 'darwin' ? 48 : 64;

/** In milliseconds. */
const FINISH_TIME = 5000;

const GONE = 'The serial port has gone. Is the cable still plugged in?';

/** What helps the user stands before what the system says. */
const EXPLANATIONS: [RegExp, string][] = [
    [/cannot lock port|access denied/i, 'Another program or instrument is using this serial port.'],
    [/permission denied/i, 'You may not use this serial port. On Linux, members of the group "dialout" may.'],
    [/no such file|cannot open|file not found/i, 'This serial port is not there. Is the device plugged in?']
];

export type OpenPort = (options: SerialPortOpenOptions<AutoDetectTypes>, opened: (error: Error | null) => void) => SerialPort;

/** An instrument on a serial port. Slow ones lose bytes, so each piece waits until the one before has left the computer. */
export class SerialInterface implements Transport {
    #host: TransportHost;
    #open: OpenPort;
    #port: SerialPort | undefined;
    #stopWatching = () => {};
    /** What still waits to be written; a chain of pieces is on its way as long as there is any. */
    #data = Buffer.alloc(0);
    #written: (() => void)[] = [];
    #isFinishing = false;

    constructor(host: TransportHost, open: OpenPort = (options, opened) => new (loadSerialPort())(options, opened)) {
        this.#host = host;
        this.#open = open;
    }

    connect(): void {
        try {
            const port = this.#open(this.#options, error => this.#opened(port, error));
            this.#port = port;
            port.on('data', (bytes: Buffer) => this.#port === port && this.#host.onData(bytes));
            port.on('error', error => this.#fail(port, error));
            port.on('close', () => this.#fail(port, new Error(GONE)));
        } catch (error) {
            console.error(error);
            this.#host.setError(ConnectionErrorCode.NONE, 'Invalid port!');
            this.#destroy();
        }
    }

    /** Old records have no such parameters, or not all. */
    get #options() {
        const { port: path, baudRate, dataBits, stopBits, parity, flowControl } = this.#host.connectionParameters.serialParameters;
        return {
            path,
            baudRate,
            dataBits: dataBits ?? 8,
            stopBits: stopBits ?? 1,
            parity: parity ?? 'none',
            rtscts: flowControl === 'rts/cts',
            xon: flowControl === 'xon/xoff',
            xoff: flowControl === 'xon/xoff'
        } as SerialPortOpenOptions<AutoDetectTypes>;
    }

    /** Completes when nothing waits any more, which whoever has much to write should wait for. */
    async write(bytes: Uint8Array): Promise<void> {
        if (!this.#port) return;
        const isWriting = this.#data.length > 0;
        this.#data = Buffer.concat([this.#data, bytes]);
        const written = new Promise<void>(resolve => this.#written.push(resolve));
        if (!isWriting) this.#writeNext(this.#port);
        await written;
    }

    pause(): void {
        this.#port?.pause();
    }

    resume(): void {
        this.#port?.resume();
    }

    /** Closes when all that was written has left the computer, or when that takes too long. Called twice it doesn't wait. */
    disconnect(): void {
        const port = this.#port;
        if (!port?.isOpen || this.#isFinishing) return this.#destroy();
        this.#isFinishing = true;
        const close = () => {
            clearTimeout(timer);
            if (this.#port === port) this.#destroy();
        };
        const timer = setTimeout(close, FINISH_TIME).unref();
        const wait = () => port.drain(() => (this.#data.length > 0 ? wait() : port.drain(close)));
        wait();
    }

    #opened(port: SerialPort, error: Error | null): void {
        if (error) return this.#fail(port, error);
        if (this.#port !== port) return port.close();
        this.#stopWatching = watchPort(port.path, () => this.#fail(port, new Error(GONE)));
        // What came before belongs to whoever had the port then.
        port.flush(() => this.#port === port && this.#host.connected());
    }

    #writeNext(port: SerialPort): void {
        if (this.#data.length === 0) return this.#tellWritten();
        port.drain(() => {
            if (this.#port !== port) return;
            port.write(this.#data.subarray(0, CONF_CHUNK_SIZE));
            this.#data = this.#data.subarray(CONF_CHUNK_SIZE);
            this.#writeNext(port);
        });
    }

    #tellWritten(): void {
        for (const tell of this.#written.splice(0)) tell();
    }

    #fail(port: SerialPort, error: Error): void {
        if (this.#port !== port) return;
        const { message } = error;
        const explanation = EXPLANATIONS.find(([pattern]) => pattern.test(message))?.[1];
        this.#host.setError(ConnectionErrorCode.NONE, explanation ? `${explanation} (${message})` : message);
        this.#destroy();
    }

    #destroy(): void {
        const port = this.#port;
        this.#port = undefined;
        this.#stopWatching();
        this.#data = Buffer.alloc(0);
        this.#tellWritten();
        // Until it has closed, nobody can open it again.
        if (port?.isOpen) port.close(() => this.#host.disconnected());
        else this.#host.disconnected();
    }
}
