import type { ActivityLogEntry } from './activity-log.ts';
import type { ConnectionLog } from './connection-log.ts';

/** A row counts failures for so long, in milliseconds: whoever looks for another hour or day finds a row there too. */
const LONGEST_COUNT = 3_600_000;

/** Who tries again after a longer pause, in milliseconds, doesn't look for a row far above. */
const LONGEST_PAUSE = 60_000;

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
    until: number;
    ending: Ending;
    count: number;
}

/**
 * The rows of attempts to connect. A dashboard wants an instrument that is off again and again, for hours: an attempt that
 * fails as the one before has no rows of its own, but is counted in the last row of that.
 */
export class AttemptLog {
    #log: ConnectionLog;
    /** Of the attempt before. The rows of the present one wait until it's clear whether it fails in the same way. */
    #lastFailure: Failure | undefined;
    /** Of the present attempt. */
    #rows: ActivityLogEntry[] | undefined;

    constructor(log: ConnectionLog) {
        this.#log = log;
    }

    begin(): void {
        this.#rows = [];
        if (this.#lastFailure && Date.now() - this.#lastFailure.until > LONGEST_PAUSE) this.#lastFailure = undefined;
    }

    /** Whether a row is kept here for now. */
    takes(entry: ActivityLogEntry): boolean {
        if (this.#rows) this.#rows.push({ ...entry, date: new Date() });
        else this.#lastFailure = undefined;
        return this.#lastFailure !== undefined;
    }

    /** The attempt tells something new: it has succeeded, or somebody else has a say in it. */
    release(): void {
        this.#writeHeld();
        this.#rows = this.#lastFailure = undefined;
    }

    end(oid: string, type: string, ending: Ending): void {
        const story = this.#rows && ending.error !== undefined ? tell(this.#rows, type, ending) : undefined;
        if (!this.#countOnceMore(oid, story)) {
            this.#writeHeld();
            const id = this.#log.log({ oid, type, message: JSON.stringify(ending) });
            const now = Date.now();
            this.#lastFailure = story === undefined ? undefined : { story, id, since: now, until: now, ending, count: 1 };
        }
        this.#rows = undefined;
    }

    /** Whether the row of the last failure tells of this one too. The user may have deleted it. */
    #countOnceMore(oid: string, story: string | undefined): boolean {
        const last = this.#lastFailure;
        const until = Date.now();
        // The clock may have been set back.
        if (!last || last.story !== story || until < last.since || until - last.since > LONGEST_COUNT) return false;
        last.until = until;
        last.count++;
        return this.#log.update(last.id, { oid, message: JSON.stringify({ ...last.ending, count: last.count, until }) });
    }

    #writeHeld(): void {
        if (this.#lastFailure && this.#rows?.length) void this.#log.logAll(this.#rows);
    }
}

const tell = (rows: ActivityLogEntry[], type: string, { duration, ...ending }: Ending): string =>
    JSON.stringify([...rows.map(({ type, message }) => [type, message]), type, ending]);
