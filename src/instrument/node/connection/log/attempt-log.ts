import type { ActivityLogEntry } from './activity-log.ts';
import type { ConnectionLog } from './connection-log.ts';

/** A row counts failures for so long, in milliseconds: whoever looks for another hour or day finds a row there too. */
const LONGEST_COUNT = 3_600_000;

/** A connection that ends sooner was good for nothing, in milliseconds. */
const SETTLING_TIME = 500;

/** How an attempt or a connection has ended. */
interface Ending {
    connectionParameters?: object | undefined;
    duration?: number;
    error?: string | undefined;
}

interface Failure {
    /** What the history tells of it, without times. */
    story: string;
    /** The row that tells how it ended. */
    id: string;
    since: number;
    ending: Ending;
    count: number;
}

/**
 * The rows of attempts to connect. A dashboard wants an instrument that is off again and again, for hours: an attempt that
 * fails as the one before has no rows of its own, but is counted in the last row of that.
 */
export class AttemptLog {
    #log: ConnectionLog;
    #lastFailure: Failure | undefined;
    /** Of the present attempt. */
    #rows: ActivityLogEntry[] | undefined;
    /** They wait until it is clear whether they tell anything new. */
    #isHeld = false;
    #timer: NodeJS.Timeout | undefined;

    constructor(log: ConnectionLog) {
        this.#log = log;
    }

    begin(): void {
        this.#rows = [];
        this.#isHeld = this.#lastFailure !== undefined;
    }

    /** Whether a row is kept here for now. */
    takes(entry: ActivityLogEntry): boolean {
        if (this.#rows) this.#rows.push({ ...entry, date: new Date() });
        else this.#lastFailure = undefined;
        return this.#isHeld;
    }

    /** The instrument can be used: what follows is no attempt any more, unless it ends at once. */
    succeed(): void {
        this.#timer = setTimeout(() => this.release(), SETTLING_TIME);
    }

    /** The attempt tells something new. */
    release(): void {
        this.#writeHeld();
        this.#rows = this.#lastFailure = undefined;
    }

    end(oid: string, type: string, ending: Ending): void {
        const story = this.#rows && ending.error !== undefined ? tell(this.#rows, type, ending) : undefined;
        if (!this.#countOnceMore(oid, story)) {
            this.#writeHeld();
            const id = this.#log.log({ oid, type, message: JSON.stringify(ending) });
            this.#lastFailure = story === undefined ? undefined : { story, id, since: Date.now(), ending, count: 1 };
        }
        clearTimeout(this.#timer);
        this.#isHeld = false;
        this.#rows = undefined;
    }

    /** Whether the row of the last failure tells of this one too. The user may have deleted it. */
    #countOnceMore(oid: string, story: string | undefined): boolean {
        const last = this.#lastFailure;
        const until = Date.now();
        // The clock may have been set back.
        if (!last || last.story !== story || until < last.since || until - last.since > LONGEST_COUNT) return false;
        last.count++;
        return this.#log.update(last.id, { oid, message: JSON.stringify({ ...last.ending, count: last.count, until }) });
    }

    #writeHeld(): void {
        clearTimeout(this.#timer);
        if (this.#isHeld && this.#rows!.length > 0) void this.#log.logAll(this.#rows!);
        this.#isHeld = false;
    }
}

const tell = (rows: ActivityLogEntry[], type: string, { duration, ...ending }: Ending): string =>
    JSON.stringify([...rows.map(({ type, message }) => [type, message]), type, ending]);
