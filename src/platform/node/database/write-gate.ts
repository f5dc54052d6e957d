import type Database from 'better-sqlite3';
import { describeDatabaseError, isBusy } from './database-errors.ts';

/** In milliseconds. A direct write that meets another program at the very moment may hold up the main process for so long. */
const LOCK_TIMEOUT = 20;

/** How often it is looked at whether another program has locked the file. */
const CHECK_INTERVAL = 20;

/** After so long, whoever waits for another program hears of it. */
const PATIENCE = 1000;

/** A worker that writes has ended long before. */
const WORKER_TIMEOUT = 3_600_000;

interface WaitingWork {
    start(): void;
    refuse(error: unknown): void;
}

/**
 * Only one connection can write to a SQLite file, and the main process must not stand still until others have finished: a
 * worker thread, or another program that keeps the file locked until its changes are committed. What is to be written
 * waits here meanwhile.
 */
export class WriteGate {
    #connection: Database.Database;
    #isHeld = false;
    /** Since when another program has the file locked. */
    #lockedSince: number | undefined;
    #lastCheck = -Infinity;
    #timer: NodeJS.Timeout | undefined;
    #waiting: WaitingWork[] = [];
    #begin;
    #rollback;

    constructor(connection: Database.Database) {
        this.#connection = connection;
        this.#begin = connection.prepare('BEGIN IMMEDIATE');
        this.#rollback = connection.prepare('ROLLBACK');
        this.#waitForLocks(LOCK_TIMEOUT);
    }

    /** To write now would stop the main process, or fail. */
    get isShut(): boolean {
        return this.#isHeld || this.#lockedSince !== undefined || this.#meetsLock();
    }

    /** Works at once if it can. What waits is done in the order in which it came, before anything else. */
    whenOpen<Result>(work: () => Result): Result | Promise<Awaited<Result>> {
        if (!this.isShut) return work();
        return new Promise<Awaited<Result>>((resolve, reject) => {
            const start = () => {
                try {
                    resolve(work() as Awaited<Result>);
                } catch (error) {
                    reject(error);
                }
            };
            this.#waiting.push({ start, refuse: reject });
        });
    }

    /** Keeps the gate shut until a worker has finished. Writes that don't come through it block meanwhile. */
    hold(work: Promise<unknown>): void {
        this.#isHeld = true;
        this.#waitForLocks(WORKER_TIMEOUT);
        const release = () => {
            this.#isHeld = false;
            this.#waitForLocks(LOCK_TIMEOUT);
            this.#open();
        };
        work.then(release, release);
    }

    close(): void {
        clearTimeout(this.#timer);
    }

    /** What has waited may shut the gate again. */
    #open(): void {
        while (this.#waiting.length > 0 && !this.isShut) this.#waiting.shift()!.start();
    }

    #meetsLock(): boolean {
        if (this.#connection.inTransaction || performance.now() < this.#lastCheck + CHECK_INTERVAL) return false;
        if (!this.#findLock()) return false;
        this.#lockedSince = performance.now();
        this.#waitForLocks(0);
        this.#timer = setTimeout(() => this.#checkAgain(), CHECK_INTERVAL);
        return true;
    }

    #checkAgain(): void {
        const lock = this.#findLock();
        if (!lock) {
            this.#lockedSince = undefined;
            this.#waitForLocks(LOCK_TIMEOUT);
            return this.#open();
        }
        if (performance.now() > this.#lockedSince! + PATIENCE) {
            const error = describeDatabaseError(this.#connection.name, lock);
            for (const { refuse } of this.#waiting.splice(0)) refuse(error);
        }
        this.#timer = setTimeout(() => this.#checkAgain(), CHECK_INTERVAL);
    }

    /** What SQLite says when another program has the file locked. All else is told by the write itself. */
    #findLock(): unknown {
        this.#lastCheck = performance.now();
        try {
            this.#begin.run();
            this.#rollback.run();
            return undefined;
        } catch (error) {
            return isBusy(error) ? error : undefined;
        }
    }

    #waitForLocks(milliseconds: number): void {
        this.#connection.pragma(`busy_timeout = ${milliseconds}`);
    }
}
