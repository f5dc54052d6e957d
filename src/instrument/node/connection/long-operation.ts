import type { ActivityLog } from './log/activity-log.ts';

/** Something that takes over what an instrument sends until it's done: a file transfer, a live chart. */
export interface LongOperation {
    readonly kind: 'file-transfer' | 'plotter';
    readonly isDone: boolean;
    /** Whether it waits for what the instrument says by itself, and not only for answers to its questions. */
    readonly isListening: boolean;
    /** Takes received bytes and gives back what came after its own end. The flag is that of `TransportHost.onData`. */
    receive(bytes: Uint8Array, endOfMessage?: boolean): Uint8Array | undefined;
    /** Where it would copy the next bytes. Those that are there already are only counted. */
    readonly destination?: Uint8Array | undefined;
    /** Somebody has sent a command past it. What the instrument says of that comes to the operation, too. */
    hearPassing?(command: string): void;
    /** Ends it at once. */
    abort(): void;
}

/** What a long operation may do. */
export interface LongOperationHost {
    readonly instrumentId: string;
    readonly activityLog: ActivityLog;
    /** Sends a command of the operation itself; it isn't recorded. */
    send(command: string): void;
    /** To be called when the operation is done, with what came after its end unless `receive` gives that back. */
    operationDone(surplus?: Uint8Array): void;
}
