import { connect, type Socket } from 'node:net';
import { endWhenLost, LOOKS_AFTER_SILENCE } from '../../../base/node/quiet-connection.ts';
import { ConnectionErrorCode } from '../../common/connection-state.ts';
import type { Transport, TransportHost } from '../connection/transport.ts';

/** Received bytes come in pieces of this size at most. */
const READ_SIZE = 64 * 1024;
/** Those of a large block may be longer. Node reads up to 32 of them before it does anything else. */
const BLOCK_READ_SIZE = 256 * 1024;

/** A TCP connection to an instrument. */
export class EthernetInterface implements Transport {
    #host: TransportHost;
    #socket: Socket | undefined;

    constructor(host: TransportHost) {
        this.#host = host;
    }

    connect(): void {
        const { address, port } = this.#host.connectionParameters.ethernetParameters;
        let socket: Socket;
        try {
            socket = connect({ host: address, port, noDelay: true, ...LOOKS_AFTER_SILENCE, onread: this.#reader });
        } catch (error) {
            this.#host.setError(ConnectionErrorCode.NONE, (error as Error).message);
            this.#host.disconnected();
            return;
        }
        this.#socket = socket;
        endWhenLost(socket);
        socket.on('connect', () => this.#host.connected());
        socket.on('error', error => {
            this.#host.setError(...describe(error, `${address}:${port}`));
            this.#destroy();
        });
        socket.on('end', () => {
            this.#host.setError(ConnectionErrorCode.CLOSED_BY_INSTRUMENT, 'The instrument has closed the connection.');
            this.#destroy();
        });
        socket.on('close', () => this.#destroy());
    }

    /** Reads everything into the same place, which is twice as fast as new memory for each piece, or to where it belongs. */
    get #reader() {
        const usual = Buffer.allocUnsafeSlow(READ_SIZE);
        return {
            buffer: () => this.#host.destination?.()?.subarray(0, BLOCK_READ_SIZE) ?? usual,
            callback: (length: number, buffer: Uint8Array) => {
                if (this.#socket) this.#host.onData(buffer.subarray(0, length));
                return true;
            }
        };
    }

    write(bytes: Uint8Array): void {
        this.#socket?.write(bytes);
    }

    pause(): void {
        this.#socket?.pause();
    }

    resume(): void {
        this.#socket?.resume();
    }

    disconnect(): void {
        // The instrument is told that this is the end, so that it's free for the next one.
        if (process.platform !== 'win32' && !this.#socket?.connecting) this.#socket?.end();
        this.#destroy();
    }

    #destroy(): void {
        const socket = this.#socket;
        if (!socket) return;
        this.#socket = undefined;
        socket.removeAllListeners();
        // An error may still come of what was written last.
        socket.on('error', () => {});
        socket.destroy();
        this.#host.disconnected();
    }
}

/** What helps the user stands before what the system says. */
const EXPLANATIONS: Record<string, (address: string) => string> = {
    ETIMEDOUT: address => `Nothing answers at ${address}. Is the instrument switched on, and in the same network?`,
    EHOSTUNREACH: address => `There is no way to ${address}. Is the instrument switched on, and in the same network?`,
    ENETUNREACH: address => `There is no way to ${address}. Is this computer connected to the instrument's network?`,
    ENOTFOUND: address => `No device has the name in "${address}". Is it typed correctly?`,
    EAI_AGAIN: address => `The name in "${address}" can't be looked up. Is this computer connected to the network?`
};

function describe(error: NodeJS.ErrnoException, address: string): [ConnectionErrorCode, string] {
    switch (error.code) {
        case 'ECONNRESET':
            return [ConnectionErrorCode.CLOSED_BY_INSTRUMENT, 'A connection was forcibly closed by an instrument.'];
        case 'ECONNREFUSED':
            return [ConnectionErrorCode.NOT_FOUND, 'No connection could be made because the target instrument actively refused it.'];
        default: {
            // A name with several addresses fails with an error for each.
            const text = String(error instanceof AggregateError ? error.errors[0] : error);
            const explanation = EXPLANATIONS[error.code ?? '']?.(address);
            return [ConnectionErrorCode.UNKNOWN, explanation ? `${explanation} (${text})` : text];
        }
    }
}
