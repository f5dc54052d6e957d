interface Turn {
    /** It goes before the commands that wait, but not before a question that could go now. */
    atOnce?: boolean | undefined;
    /** But not before what its owner has sent. */
    followsOwn?: boolean | undefined;
    owner?: object | undefined;
    isQuery?: boolean | undefined;
    /** By `performance.now()`. */
    earliest?: number | undefined;
}

interface Item extends Turn {
    command: string;
    /** The least time since the write before, in milliseconds. */
    delay: number;
    send: (write: () => void) => void;
}

/** Writes commands in order, each no sooner after the last one, and no earlier, than it asks for. */
export class SendQueue {
    #write: (command: string) => void;
    #queue: Item[] = [];
    #lastSend = -Infinity;
    #timer: NodeJS.Timeout | undefined;

    constructor(write: (command: string) => void) {
        this.#write = write;
    }

    /** When the command's time has come, `send` may still decide not to write it. */
    push(command: string, delay: number, send: Item['send'] = write => write(), turn: Turn = {}): void {
        const mayPass = ({ atOnce, isQuery, earliest = 0 }: Item) => !atOnce && !(isQuery && earliest <= performance.now());
        const first = turn.followsOwn ? this.#queue.findLastIndex(({ owner }) => owner === turn.owner) + 1 : 0;
        const place = turn.atOnce ? this.#queue.findIndex((item, index) => index >= first && mayPass(item)) : -1;
        this.#queue.splice(place < 0 ? this.#queue.length : place, 0, { ...turn, command, delay, send });
        if (!this.#timer || turn.atOnce) this.#dump();
    }

    /** Forgets what was not written; the time of the last write still counts. */
    clear(): void {
        this.#queue = [];
        clearTimeout(this.#timer);
        this.#timer = undefined;
    }

    #dump(): void {
        clearTimeout(this.#timer);
        this.#timer = undefined;
        while (this.#queue.length > 0) {
            const { delay, earliest = 0 } = this.#queue[0]!;
            const remaining = Math.max(this.#lastSend + delay, earliest) - performance.now();
            if (remaining > 0) {
                // There is one already if `send` has pushed more.
                this.#timer ??= setTimeout(() => this.#dump(), Math.ceil(remaining));
                return;
            }
            const { command, send } = this.#queue.shift()!;
            send(() => {
                this.#lastSend = performance.now();
                this.#write(command);
            });
        }
    }
}
