import { type CharacterSet, makeTextReader } from '../../../base/common/text-of-bytes.ts';

/** Where the bytes of a stream come from. `end` gives up what hasn't come yet. */
export interface ByteSource extends AsyncIterable<Uint8Array> {
    end(): void;
}

type ReadChunk = (chunk: Uint8Array) => void | Promise<void>;

/**
 * A value of the type "stream": bytes on their way, such as the output of a program. Components pass it on; whoever reads it gets what
 * comes from then on. Nothing comes while nobody reads, and nothing faster than the slowest reader takes it.
 */
export class FlowStream {
    /** Completes when no more bytes will come, however that came about. */
    readonly closed: Promise<void>;
    private readonly readers = new Set<ReadChunk>();
    private isClosed = false;
    private isStarted = false;
    private wake: () => void = () => {};
    private close!: () => void;

    /** The characters are those that its bytes stand for. */
    constructor(
        private readonly source: ByteSource,
        private readonly characterSet?: CharacterSet
    ) {
        this.closed = new Promise(resolve => {
            this.close = () => {
                this.isClosed = true;
                resolve();
            };
        });
    }

    /** Gives each piece to the reader, and the next when it is done with that, until the answer is called. */
    pipe(read: ReadChunk): () => void {
        this.readers.add(read);
        if (!this.isStarted) {
            this.isStarted = true;
            void this.run();
        }
        this.wake();
        return () => this.readers.delete(read);
    }

    /** The same as text, until `stop`. `finished` completes when the last of it was read. */
    pipeText(read: (text: string) => void | Promise<void>, characterSet = this.characterSet): { stop: () => void; finished: Promise<void> } {
        const reader = makeTextReader(characterSet);
        let isStopped = false;
        const pass = async (text: string) => void (text && !isStopped && (await read(text)));
        const release = this.pipe(chunk => pass(reader.read(chunk)));
        const stop = () => {
            isStopped = true;
            release();
        };
        return { stop, finished: this.closed.then(() => pass(reader.end())) };
    }

    /** Ends the stream for everybody. */
    destroy(): void {
        if (this.isClosed) return;
        this.close();
        this.wake();
        this.source.end();
    }

    private async run(): Promise<void> {
        try {
            for await (const chunk of this.source) {
                while (this.readers.size === 0 && !this.isClosed) await new Promise<void>(resolve => (this.wake = resolve));
                if (this.isClosed) break;
                await Promise.all([...this.readers].map(read => read(chunk)));
            }
        } catch {
            // What a stream can't say is told by whoever has opened its source.
        }
        this.close();
    }
}

/** Bytes that somebody pushes, without being asked for them. */
export class PushedBytes implements ByteSource {
    private readonly chunks: { chunk: Uint8Array; taken: () => void }[] = [];
    private isOver = false;
    private wake: () => void = () => {};

    /** `onEnd` is called once, whoever ends it. */
    constructor(private readonly onEnd: () => void = () => {}) {}

    /** Completes when somebody has taken it, or nobody will. */
    push(chunk: Uint8Array): Promise<void> {
        if (this.isOver) return Promise.resolve();
        return new Promise(taken => {
            this.chunks.push({ chunk, taken });
            this.wake();
        });
    }

    end(): void {
        if (this.isOver) return;
        this.isOver = true;
        for (const { taken } of this.chunks) taken();
        this.wake();
        this.onEnd();
    }

    async *[Symbol.asyncIterator](): AsyncIterator<Uint8Array> {
        while (true) {
            const next = this.chunks.shift();
            if (next) {
                next.taken();
                yield next.chunk;
            } else if (this.isOver) return;
            else await new Promise<void>(resolve => (this.wake = resolve));
        }
    }
}
