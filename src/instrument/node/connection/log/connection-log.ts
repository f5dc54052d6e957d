import type { ActivityLog, ActivityLogChanges, ActivityLogEntry, IncomingBlock } from './activity-log.ts';

/** A request is recorded together with its answer if that comes within this time, in milliseconds. */
const GATHERING_TIME = 5;
/** After so many writes in quick succession, rows are written this often at most, in milliseconds. */
const STREAMING = 10;
const STREAMING_TIME = 16;

/**
 * The history as a connection writes it: what goes to and fro is written when nobody waits, several rows at once, and
 * everything stays in order. An instrument can be used while the history can't be written, as with a full disk.
 */
export class ConnectionLog implements ActivityLog {
    #log: ActivityLog;
    #onFailure: (error: Error | undefined) => void;
    #hasFailed = false;
    #waiting: ActivityLogEntry[] = [];
    #timer: NodeJS.Timeout | undefined;
    #immediate: NodeJS.Immediate | undefined;
    #lastWrite = -Infinity;
    /** How many writes in a row came soon after the one before. */
    #streak = 0;

    /** `onFailure` is called without an error when the history can be written again. */
    constructor(log: ActivityLog, onFailure: (error: Error | undefined) => void) {
        this.#log = log;
        this.#onFailure = onFailure;
    }

    log(entry: ActivityLogEntry): string {
        this.#flush();
        return this.#attempt(() => this.#log.log(entry), '');
    }

    logAll(entries: ActivityLogEntry[]): Promise<void> {
        this.#flush();
        return this.#attemptLater(async () => this.#log.logAll(entries));
    }

    update(id: string, changes: ActivityLogChanges): boolean {
        this.#flush();
        return this.#attempt(() => this.#log.update(id, changes), true);
    }

    whenRoom(): Promise<void> | undefined {
        return this.#log.whenRoom?.();
    }

    remove(row: { id: string; oid: string }): void {
        this.#attempt(() => this.#log.remove(row), undefined);
    }

    openBlock(length: number): IncomingBlock {
        const block = this.#log.openBlock(length);
        const store = (id: string, changes: ActivityLogChanges) => {
            this.#flush();
            return this.#attemptLater(() => block.store(id, changes));
        };
        return { advance: bytes => block.advance(bytes), store, discard: () => block.discard() };
    }

    /** Writes the row after the present event: by then an answer is on its way to whoever has asked. */
    logSoon(entry: ActivityLogEntry): void {
        this.#waiting.push({ ...entry, date: new Date() });
        if (this.#streak < STREAMING) this.#immediate ??= setImmediate(() => this.#flush());
        else this.#timer ??= setTimeout(() => this.#flush(), STREAMING_TIME);
    }

    /** Writes the row together with the next one, or alone after a few milliseconds. */
    logWithNext(entry: ActivityLogEntry): void {
        this.#waiting.push({ ...entry, date: new Date() });
        this.#timer ??= setTimeout(() => this.#flush(), this.#streak < STREAMING ? GATHERING_TIME : STREAMING_TIME);
    }

    #flush(): void {
        clearTimeout(this.#timer);
        clearImmediate(this.#immediate);
        this.#timer = this.#immediate = undefined;
        const entries = this.#waiting;
        if (entries.length === 0) return;
        this.#waiting = [];
        const now = performance.now();
        this.#streak = now - this.#lastWrite < 2 * STREAMING_TIME ? this.#streak + 1 : 0;
        this.#lastWrite = now;
        void this.#attemptLater(async () => this.#log.logAll(entries));
    }

    #attempt<Result>(write: () => Result, instead: Result): Result {
        try {
            const result = write();
            this.#succeed();
            return result;
        } catch (error) {
            this.#fail(error as Error);
            return instead;
        }
    }

    #attemptLater(write: () => Promise<void>): Promise<void> {
        return write().then(
            () => this.#succeed(),
            error => this.#fail(error)
        );
    }

    #fail(error: Error): void {
        console.error(error);
        this.#hasFailed = true;
        this.#onFailure(error);
        void this.#log.whenRecovered?.()?.then(() => this.#succeed());
    }

    #succeed(): void {
        if (!this.#hasFailed) return;
        this.#hasFailed = false;
        this.#onFailure(undefined);
    }
}
