/** How many bytes a writer may be ahead of its reader. */
const WINDOW = 1 << 20;

/** What a stream needs of the connection that it runs over. */
export interface StreamCarrier {
    sendChunk(id: number, chunk: Uint8Array): void;
    /** The reader has taken this many bytes. */
    sendCredit(id: number, bytes: number): void;
    sendEnd(id: number, error?: string): void;
    forget(id: number): void;
}

/**
 * Bytes in order, both ways, between a page and the main process. A page opens a stream and passes its `id` in a call;
 * the other side finds it by that id. Read it with `for await`; a `write` completes when there is room for more.
 */
export class ByteStream implements AsyncIterable<Uint8Array> {
    readonly id: number;
    #carrier: StreamCarrier;
    #received: Uint8Array[] = [];
    #unread = 0;
    #ahead = 0;
    #ended = false;
    #error: Error | undefined;
    #wakeReader: (() => void) | undefined;
    #wakeWriters: (() => void)[] = [];

    constructor(id: number, carrier: StreamCarrier) {
        this.id = id;
        this.#carrier = carrier;
    }

    async write(chunk: Uint8Array): Promise<void> {
        while (this.#ahead >= WINDOW && !this.#ended) await new Promise<void>(wake => this.#wakeWriters.push(wake));
        if (this.#ended) throw this.#error ?? new Error('The stream has ended');
        this.#ahead += chunk.length;
        this.#carrier.sendChunk(this.id, chunk);
    }

    /** No more bytes either way. With an error, the other side's reader fails with it after it has read what came before. */
    end(error?: string): void {
        if (this.#ended) return;
        this.#carrier.sendEnd(this.id, error);
        this.#finish();
    }

    async *[Symbol.asyncIterator](): AsyncIterator<Uint8Array> {
        try {
            while (true) {
                const chunk = this.#received.shift();
                if (chunk) {
                    this.#unread -= chunk.length;
                    if (!this.#ended) this.#carrier.sendCredit(this.id, chunk.length);
                    yield chunk;
                } else if (this.#ended) {
                    if (this.#error) throw this.#error;
                    return;
                } else {
                    await new Promise<void>(wake => (this.#wakeReader = wake));
                }
            }
        } finally {
            this.end();
        }
    }

    /** For the connection: a chunk came. A sender that ignores the reader's pace is cut off. */
    receive(chunk: Uint8Array): void {
        if (this.#ended) return;
        this.#unread += chunk.length;
        if (this.#unread > 2 * WINDOW + chunk.length) return this.end('The stream was not read as fast as it was written');
        this.#received.push(chunk);
        this.#wakeReader?.();
    }

    /** For the connection: the other side has read this many bytes. */
    credit(bytes: number): void {
        this.#ahead -= bytes;
        if (this.#ahead < WINDOW) for (const wake of this.#wakeWriters.splice(0)) wake();
    }

    /** For the connection: the other side has ended the stream, or is gone. */
    ended(error?: string): void {
        if (this.#ended) return;
        if (error) this.#error = new Error(error);
        this.#finish();
    }

    #finish() {
        this.#ended = true;
        this.#carrier.forget(this.id);
        this.#wakeReader?.();
        for (const wake of this.#wakeWriters.splice(0)) wake();
    }
}
