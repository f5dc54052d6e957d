/** How many bytes cross at once, and how many a writer may be ahead of its reader before it waits. */
const WINDOW = 1 << 20;

interface Write {
    rest: Uint8Array;
    resolve: () => void;
    reject: (error: Error) => void;
}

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
 * the other side finds it by that id. Read it with `for await`; a `write` of any size completes when the last of it is on its way.
 * What was written at once may be read in parts.
 */
export class ByteStream implements AsyncIterable<Uint8Array> {
    readonly id: number;
    /** Completes when the stream has ended, or the connection. */
    readonly closed: Promise<void>;
    #carrier: StreamCarrier;
    #received: Uint8Array[] = [];
    #unread = 0;
    #ahead = 0;
    #ended = false;
    #error: Error | undefined;
    #wakeReader: (() => void) | undefined;
    #writes: Write[] = [];
    #close!: () => void;

    constructor(id: number, carrier: StreamCarrier) {
        this.id = id;
        this.#carrier = carrier;
        this.closed = new Promise(resolve => (this.#close = resolve));
    }

    write(chunk: Uint8Array): Promise<void> {
        if (this.#ended) return Promise.reject(this.#endReason);
        return new Promise((resolve, reject) => {
            this.#writes.push({ rest: chunk, resolve, reject });
            this.#send();
        });
    }

    /** Sends what there is room for, in the order in which it was written. */
    #send() {
        while (this.#ahead < WINDOW && this.#writes.length > 0) {
            const write = this.#writes[0]!;
            const part = write.rest.subarray(0, WINDOW);
            write.rest = write.rest.subarray(WINDOW);
            this.#ahead += part.length;
            if (part.length > 0) this.#carrier.sendChunk(this.id, part);
            if (write.rest.length > 0) continue;
            this.#writes.shift();
            write.resolve();
        }
    }

    get #endReason(): Error {
        return this.#error ?? new Error('The stream has ended');
    }

    /** Ends the stream when all that was written is on its way, which may take for ever. */
    async finish(): Promise<void> {
        await this.write(new Uint8Array()).catch(() => {});
        this.end();
    }

    /** No more bytes either way, not even those that still wait for room. With an error, the other side's reader fails with it after it has read what came before. */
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
        this.#send();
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
        this.#close();
        this.#wakeReader?.();
        for (const { reject } of this.#writes.splice(0)) reject(this.#endReason);
    }
}
