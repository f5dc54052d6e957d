/** How long a request for the lock waits, in milliseconds. */
const ACQUIRE_TIMEOUT = 3000;

/** After so many milliseconds in line it is its turn, whoever would be the heir. */
const PATIENCE_WITH_HEIRS = 1000;

/** The exclusive right to talk to an instrument. */
export interface Lock {
    /** Whoever holds it, such as a page; all that an owner holds or waits for ends together. */
    readonly owner: object;
    /** Whether what is said under this lock is recorded in the history. */
    readonly traced: boolean;
    /** When it was asked for, by `performance.now()`. */
    readonly askedAt: number;
    /** What talks to the instrument, for whoever waits in vain: "the script "Ramp"". */
    readonly user?: string | undefined;
    /** It is held for one request. */
    readonly isBrief?: boolean | undefined;
    /** The number of that request, where its page has given it one. */
    readonly request?: number | undefined;
}

interface Request {
    lock: Lock;
    grant: (lock: Lock) => void;
    refuse: (error: Error) => void;
    timer: NodeJS.Timeout;
}

/** One holder at a time, the others wait in line; every request is answered. */
export class ConnectionLock {
    #holder: Lock | undefined;
    #queue: Request[] = [];
    #onChange: (holder: Lock | undefined) => void;

    constructor(onChange: (holder: Lock | undefined) => void) {
        this.#onChange = onChange;
    }

    get holder(): Lock | undefined {
        return this.#holder;
    }

    /** Fails with "timeout" after 3 seconds in line, or with "not connected" when the connection ends before. The user himself goes first. */
    acquire(lock: Lock, isOfUser = false): Promise<Lock> {
        if (!this.#holder) {
            this.#hold(lock);
            return Promise.resolve(lock);
        }
        return new Promise((grant, refuse) => {
            const timer = setTimeout(() => {
                this.#queue = this.#queue.filter(request => request.lock !== lock);
                refuse(new Error('timeout'));
            }, ACQUIRE_TIMEOUT);
            this.#queue.splice(isOfUser ? 0 : this.#queue.length, 0, { lock, grant, refuse, timer });
        });
    }

    /** Only the lock itself can release; an old one does nothing. An heir goes before those who don't wait for long yet. */
    release(lock: Lock, heir?: Lock): void {
        if (this.#holder !== lock) return;
        const isWaitingLong = this.#queue.some(({ lock: { askedAt } }) => performance.now() > askedAt + PATIENCE_WITH_HEIRS);
        if (heir && !isWaitingLong) return this.#hold(heir);
        const next = this.#queue.shift();
        this.#hold(next?.lock);
        if (next) {
            clearTimeout(next.timer);
            next.grant(next.lock);
        }
    }

    /** The owner is gone: it neither holds nor waits any more. */
    releaseAll(owner: object): void {
        this.cancel(lock => lock.owner === owner, 'not connected');
        if (this.#holder?.owner === owner) this.release(this.#holder);
    }

    /** These don't wait in line any more. */
    cancel(isMeant: (lock: Lock) => boolean, reason: string): void {
        const requests = this.#queue.filter(({ lock }) => isMeant(lock));
        this.#queue = this.#queue.filter(({ lock }) => !isMeant(lock));
        this.#refuse(requests, reason);
    }

    /** The connection has ended. */
    close(): void {
        const queue = this.#queue;
        this.#queue = [];
        this.#hold(undefined);
        this.#refuse(queue, 'not connected');
    }

    #refuse(requests: Request[], reason: string) {
        for (const { timer, refuse } of requests) {
            clearTimeout(timer);
            refuse(new Error(reason));
        }
    }

    #hold(lock: Lock | undefined) {
        this.#holder = lock;
        this.#onChange(lock);
    }
}
