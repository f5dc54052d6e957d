import type { Readable, Writable } from 'node:stream';

type Params = Record<string, any>;
type Listener = (params: Params, session: string) => void;

/**
 * The debugging connection to the browser that the application has started. It runs over two pipes that only these two
 * processes hold: JSON texts, each ended by a NUL byte. Events of a page carry that page's session; the browser's own
 * have the session "".
 */
export class BrowserPipe {
    #toBrowser: Writable;
    #waiting = new Map<number, { resolve: (result: Params) => void; reject: (error: Error) => void; method: string }>();
    #listeners = new Map<string, Set<Listener>>();
    #lastId = 0;
    #rest: Buffer[] = [];
    #closed = false;

    constructor(toBrowser: Writable, fromBrowser: Readable) {
        this.#toBrowser = toBrowser;
        toBrowser.on('error', () => this.#close());
        fromBrowser.on('error', () => this.#close());
        fromBrowser.on('close', () => this.#close());
        fromBrowser.on('data', (chunk: Buffer) => this.#read(chunk));
    }

    /** Rejects when the browser refuses, and when it ends before it has answered. */
    send(method: string, params: Params = {}, session = ''): Promise<Params> {
        return new Promise((resolve, reject) => {
            if (this.#closed) return reject(new Error(`${method}: the browser has ended`));
            const id = ++this.#lastId;
            this.#waiting.set(id, { resolve, reject, method });
            this.#toBrowser.write(`${JSON.stringify({ id, method, params, ...(session && { sessionId: session }) })}\0`);
        });
    }

    /** The browser has ended. */
    get isClosed(): boolean {
        return this.#closed;
    }

    on(method: string, listener: Listener): () => void {
        const listeners = this.#listeners.get(method) ?? new Set();
        this.#listeners.set(method, listeners.add(listener));
        return () => listeners.delete(listener);
    }

    #read(chunk: Buffer) {
        let start = 0;
        for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
            const text = Buffer.concat([...this.#rest, chunk.subarray(start, end)]).toString();
            this.#rest = [];
            start = end + 1;
            this.#receive(JSON.parse(text));
        }
        if (start < chunk.length) this.#rest.push(chunk.subarray(start));
    }

    #receive(message: { id?: number; method: string; params: Params; sessionId?: string; result: Params; error?: { message: string } }) {
        if (message.id === undefined) {
            for (const listener of [...(this.#listeners.get(message.method) ?? [])]) {
                // What follows in the same chunk must still be read.
                try {
                    listener(message.params, message.sessionId ?? '');
                } catch (error) {
                    console.error(`Hearing "${message.method}" failed:`, error);
                }
            }
            return;
        }
        const waiting = this.#waiting.get(message.id);
        this.#waiting.delete(message.id);
        if (message.error) waiting?.reject(new Error(`${waiting.method}: ${message.error.message}`));
        else waiting?.resolve(message.result);
    }

    #close() {
        if (this.#closed) return;
        this.#closed = true;
        for (const { reject, method } of this.#waiting.values()) reject(new Error(`${method}: the browser has ended`));
        this.#waiting.clear();
    }
}
