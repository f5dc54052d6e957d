interface Write {
    command: string;
    /** The least time since the write before, in milliseconds. */
    delay: number;
}

/** Writes commands in order, each no sooner after the last one than it asks for. */
export class SendQueue {
    #write: (command: string) => void;
    #queue: Write[] = [];
    #lastSend = -Infinity;
    #timer: NodeJS.Timeout | undefined;

    constructor(write: (command: string) => void) {
        this.#write = write;
    }

    push(command: string, delay: number): void {
        this.#queue.push({ command, delay });
        if (!this.#timer) this.#dump();
    }

    /** Forgets what was not written; the time of the last write still counts. */
    clear(): void {
        this.#queue = [];
        clearTimeout(this.#timer);
        this.#timer = undefined;
    }

    #dump(): void {
        this.#timer = undefined;
        while (this.#queue.length > 0) {
            const remaining = this.#lastSend + this.#queue[0].delay - performance.now();
            if (remaining > 0) {
                this.#timer = setTimeout(() => this.#dump(), Math.ceil(remaining));
                return;
            }
            this.#lastSend = performance.now();
            this.#write(this.#queue.shift()!.command);
        }
    }
}
