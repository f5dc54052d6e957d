import { delay } from '../../../base/common/delay.ts';
import { DEFAULT_TIMEOUT } from '../../common/connection-parameters.ts';
import { ConnectionErrorCode } from '../../common/connection-state.ts';
import type { Transport, TransportHost } from '../connection/transport.ts';
import { Pausable } from './pausable.ts';

/** An answer that is about to come is let through first, in milliseconds: many instruments drop it when they hear something new. */
const PATIENCE = 250;

/** How often somebody looks whether an answer is still wanted, in milliseconds. */
const CHECK_INTERVAL = 500;

/** What was sent before the connection is ended has so many milliseconds to get there. */
const FINISH_TIME = 1000;

/** Some have nothing to say yet, and tell so. They are asked again after so many milliseconds. */
const PAUSE_AFTER_NOTHING = 10;

export interface MessagePart {
    /** Their memory belongs to the link again when the next part is read. */
    bytes: Uint8Array;
    /** Whether the message ends here; undefined where messages have no end of their own, and lines must do. */
    isEnd: boolean | undefined;
}

/** A way on which an instrument says something only when it is asked to speak, message by message. */
export interface MessageLink {
    write(bytes: Uint8Array): Promise<void>;
    /** Asks the instrument to speak, and waits. Gives nothing when it has not said anything yet, or when this was cancelled. */
    read(): Promise<MessagePart | undefined>;
    cancelRead(): void;
    close(): Promise<void>;
}

/** Opens a link. When the signal comes meanwhile, it closes what it has opened and fails. */
export type OpenLink = (host: TransportHost, isAbandoned: AbortSignal, onLost: (error: Error) => void) => Promise<MessageLink>;

/**
 * An instrument that sends nothing by itself. It is read after every question until an answer has come, and as long as
 * somebody waits for what it says.
 */
export class MessageTransport extends Pausable implements Transport {
    #host: TransportHost;
    #open: OpenLink;
    #abandon = new AbortController();
    #opening: Promise<unknown> = Promise.resolve();
    #link: MessageLink | undefined;
    #outgoing: Uint8Array[] = [];
    #isWriting = false;
    /** Settles when nothing waits to be written. */
    #written: Promise<void> | undefined;
    #isReading = false;
    /** When the question was written that has no answer yet. */
    #askedAt: number | undefined;
    #onAnswer = () => {};
    #isFinishing = false;

    constructor(host: TransportHost, open: OpenLink) {
        super();
        this.#host = host;
        this.#open = open;
    }

    connect(): void {
        this.#opening = this.#open(this.#host, this.#abandon.signal, error => this.#fail(error)).then(
            link => {
                this.#link = link;
                if (!this.#isOver) this.#host.connected();
            },
            error => this.#fail(error as Error)
        );
    }

    write(bytes: Uint8Array): void {
        if (!this.#link || this.#isOver) return;
        this.#outgoing.push(bytes);
        this.#written ??= this.#writeAll(this.#link);
    }

    listen(): void {
        if (this.#link && !this.#isOver && !this.#isReading && !this.#isWriting && this.#isAnswerWanted) void this.#readAll(this.#link);
    }

    /** Called twice it doesn't wait. */
    disconnect(): void {
        const written = this.#isFinishing ? undefined : this.#written;
        this.#isFinishing = true;
        this.#onAnswer();
        void Promise.race([written, written && delay(FINISH_TIME)]).then(() => this.#end());
    }

    get #isOver(): boolean {
        return this.#abandon.signal.aborted;
    }

    get #isAnswerWanted(): boolean {
        const { timeout = DEFAULT_TIMEOUT } = this.#host.connectionParameters;
        const isDue = this.#askedAt !== undefined && performance.now() < this.#askedAt + timeout;
        return isDue || this.#host.isListening?.() === true;
    }

    async #writeAll(link: MessageLink): Promise<void> {
        try {
            while (this.#outgoing.length > 0) {
                const wait = this.#askedAt === undefined || this.#isFinishing ? 0 : this.#askedAt + PATIENCE - performance.now();
                if (wait > 0) await this.#answered(wait);
                if (this.#isOver) break;
                const bytes = this.#outgoing.shift()!;
                if (asksSomething(bytes)) this.#askedAt = performance.now();
                this.#isWriting = true;
                await link.write(bytes);
                this.#isWriting = false;
                // The question that somebody waits for may still have to be written.
                if (this.#outgoing.length === 0 || this.#askedAt !== undefined) this.listen();
            }
        } catch (error) {
            this.#fail(error as Error);
        }
        // At once, so that what comes next is written too.
        this.#written = undefined;
    }

    #answered(time: number): Promise<void> {
        return new Promise(resolve => {
            const timer = setTimeout(resolve, time);
            this.#onAnswer = () => {
                clearTimeout(timer);
                resolve();
            };
        });
    }

    async #readAll(link: MessageLink): Promise<void> {
        this.#isReading = true;
        const check = setInterval(() => !this.#isAnswerWanted && link.cancelRead(), CHECK_INTERVAL);
        try {
            let isWhole: boolean;
            // What has to be written is written between two messages.
            do {
                const part = await link.read();
                isWhole = part?.isEnd !== false;
                if (part) this.#take(part);
                if (!part?.bytes.length) await delay(PAUSE_AFTER_NOTHING);
                await this.paused;
            } while (!this.#isOver && this.#isAnswerWanted && !(isWhole && (this.#isWriting || this.#outgoing.length > 0)));
        } catch (error) {
            this.#fail(error as Error);
        }
        clearInterval(check);
        this.#isReading = false;
        this.#onAnswer();
    }

    #take({ bytes, isEnd }: MessagePart): void {
        if (this.#isOver || bytes.length === 0) return;
        if (isEnd !== false) {
            this.#askedAt = undefined;
            this.#onAnswer();
        }
        this.#host.onData(bytes, isEnd);
    }

    #fail(error: Error): void {
        if (this.#isOver) return;
        this.#host.setError(ConnectionErrorCode.NONE, error.message);
        void this.#end();
    }

    /** Until all is closed, nobody can open it again. */
    async #end(): Promise<void> {
        if (this.#isOver) return;
        this.#abandon.abort();
        this.resume();
        this.#onAnswer();
        await this.#opening;
        await this.#link?.close().catch(error => console.error('The connection of an instrument was not closed properly:', error));
        this.#host.disconnected();
    }
}

/** Whether an instrument answers this. What stands in quotes is text. */
function asksSomething(bytes: Uint8Array): boolean {
    if (!bytes.includes(0x3f)) return false;
    const text = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length).toString('latin1');
    return text.replace(/"[^"]*"|'[^']*'/g, '').includes('?');
}
