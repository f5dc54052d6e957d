import type { ConnectionParameters, ConnectionType } from '../../common/connection-parameters.ts';
import type { ConnectionErrorCode } from '../../common/connection-state.ts';

/** The link to an instrument, made anew for every attempt to connect. */
export interface Transport {
    /** Starts to open; how it went is told to the host. */
    connect(): void;
    write(bytes: Uint8Array): void;
    /** Nothing more is read until `resume`: the instrument waits. */
    pause?(): void;
    resume?(): void;
    /** The host has begun to listen. A transport that has to ask the instrument to speak does so now. */
    listen?(): void;
    /** Closes; the host hears `disconnected`, at once or later. */
    disconnect(): void;
}

/** Who hears what happens on the link. */
export interface TransportHost {
    readonly connectionParameters: ConnectionParameters;
    /** The link is open; once at most. */
    connected(): void;
    /** The link has closed, by whomever, or could not be opened; exactly once. */
    disconnected(): void;
    /**
     * Received bytes; their memory belongs to the transport again after the call. A transport that reads whole messages
     * tells whether this piece ends one; others leave `endOfMessage` out.
     */
    onData(bytes: Uint8Array, endOfMessage?: boolean): void;
    /** Where the next bytes belong, while a large block comes. A transport that reads them into it saves a copy. */
    destination?(): Uint8Array | undefined;
    /** Whether somebody waits for what the instrument says, be it an answer or not. */
    isListening?(): boolean;
    /** Why the link is about to close. */
    setError(code: ConnectionErrorCode, text: string): void;
}

export type TransportFactory = (host: TransportHost) => Transport;
export type TransportFactories = Partial<Record<ConnectionType, TransportFactory>>;
