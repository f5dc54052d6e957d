import { onlyAsks } from '../../common/scpi/command-line.ts';
import type { SendOptions } from '../../common/send-options.ts';
import type { Lock } from './connection-lock.ts';

/** Most answers come sooner, in milliseconds: what waits for one isn't held up yet. */
const USUAL_TIME = 250;
/** Many quick answers in a row hold up a command no longer than this, in milliseconds. */
const LONGEST_WAIT = 1000;

/** A typed line or a shortcut. */
export interface GivenLine extends Pick<SendOptions, 'isQuery' | 'queryResponseType' | 'followsOwn'> {
    command: string;
    /** Under which it is asked, and by which it is known. */
    lock: Lock;
}

/** In characters. */
const LONGEST_NAME = 50;

interface Line extends GivenLine {
    isStarted: boolean;
    /** By `performance.now()`, as all times here. */
    writtenAt: number | undefined;
    /** How long it has waited for answers that have come since. */
    waited: number;
    resolve: () => void;
    reject: (error: Error) => void;
    /** Hear whether it was written, once that is known. */
    onWritten: ((isWritten: boolean) => void)[];
}

export interface GivenLinesHost {
    /** The least time between two lines, in milliseconds. */
    delay: () => number;
    /** When the question was sent whose answer hasn't come. */
    askedAt: () => number | undefined;
    /** Whether a question only has to keep its distance from what was sent before it. */
    keepsDistance: () => boolean;
    acquire: (lock: Lock) => Promise<unknown>;
    release: (lock: Lock, heir?: Lock) => void;
    /** Ends what waits or is asked under this lock. */
    cancel: (lock: Lock, reason: string) => void;
    send: (line: GivenLine, onWritten: () => void) => Promise<unknown>;
}

/**
 * What the user gives to the instrument himself, typed lines and shortcuts, in the order in which he gives it. Questions
 * wait for each other's answers, and for whoever else talks to the instrument. Commands need no lock: they may have to
 * switch an output off. So a command passes what is held up, but nothing that is merely on its way.
 *
 * The last command counts: a line that was passed isn't sent any more if it also sets something.
 */
export class GivenLines {
    /** Commands until they are written, questions until they are answered. */
    #lines: Line[] = [];
    #host: GivenLinesHost;
    /** When the last one was written, or a question got its turn. */
    #movedAt = -Infinity;
    #lastCommand: GivenLine | undefined;
    /** The question whose turn it is: it waits for the lock, for its time or for its answer. */
    #asked: Line | undefined;
    #isProceeding = false;
    /** Looks again when a command has been patient. */
    #timer: NodeJS.Timeout | undefined;

    constructor(host: GivenLinesHost) {
        this.#host = host;
    }

    /** Completes when the question is answered, or the command written. Lines of a shortcut come one by one, but were given with it. */
    give(line: GivenLine): Promise<void> {
        const done = this.#add(line);
        this.#proceed();
        return done;
    }

    #add(line: GivenLine): Promise<void> {
        return new Promise((resolve, reject) => {
            const later = this.#lines.findIndex(({ lock }) => lock.askedAt > line.lock.askedAt);
            const place = later < 0 ? this.#lines.length : later;
            this.#lines.splice(place, 0, { ...line, isStarted: false, writtenAt: undefined, waited: 0, resolve, reject, onWritten: [] });
        });
    }

    get hasCommands(): boolean {
        return this.#lines.some(({ isQuery }) => !isQuery);
    }

    /** Completes when the question has been written, or never will be. */
    whenWritten(isMeant: (lock: Lock) => boolean): Promise<boolean> {
        const line = this.#lines.find(({ lock }) => isMeant(lock));
        if (!line || line.writtenAt !== undefined) return Promise.resolve(line !== undefined);
        return new Promise(resolve => line.onWritten.push(resolve));
    }

    /** Fails when a command was given after this lock was asked for: what sets something must not come after it. */
    checkTurn({ askedAt }: Lock): void {
        if (this.#lastCommand && this.#lastCommand.lock.askedAt > askedAt) throw new Error(describePassing(this.#lastCommand));
    }

    /** These are wanted no more. */
    cancel(isMeant: (lock: Lock) => boolean, reason: string): void {
        for (const line of this.#lines.filter(({ lock }) => isMeant(lock))) this.#drop(line, reason);
        this.#proceed();
    }

    /** Whoever has given these is gone. What sets something is sent all the same, but nobody waits for its answer. */
    leave(owner: object, reason: string): void {
        const questions = this.#lines.filter(({ isQuery, lock }) => isQuery && lock.owner === owner);
        for (const { command, lock, writtenAt } of questions) if (writtenAt === undefined && !onlyAsks(command)) this.#add({ command, lock }).catch(() => {});
        for (const line of questions) this.#drop(line, reason);
        this.#proceed();
    }

    /** The connection has ended. What is on its way hears it from others. */
    close(): void {
        clearTimeout(this.#timer);
        for (const line of this.#lines.filter(line => line !== this.#asked)) this.#drop(line, 'not connected');
    }

    /** Starts what need not wait. What that changes is looked at in the same loop. */
    #proceed(): void {
        if (this.#isProceeding) return;
        this.#isProceeding = true;
        for (let line = this.#findReady(); line; line = this.#findReady()) {
            if (line.isQuery) void this.#ask(line);
            else this.#command(line);
        }
        this.#isProceeding = false;
    }

    #findReady(): Line | undefined {
        clearTimeout(this.#timer);
        const unwritten: Line[] = [];
        for (const line of this.#lines) {
            if (line.isQuery) {
                if (!this.#asked) return line;
                if (line.writtenAt === undefined) unwritten.push(line);
                continue;
            }
            // Whatever is behind it has to wait as well.
            if (line.isStarted) return undefined;
            const patience = Math.max(0, ...unwritten.map(question => this.#getPatience(line, question)));
            if (patience === 0) return line;
            this.#timer = setTimeout(() => this.#proceed(), Math.ceil(patience));
            return undefined;
        }
        return undefined;
    }

    /** How much longer a command waits for a question that isn't written yet, in milliseconds. */
    #getPatience(command: Line, question: Line): number {
        const { askedAt, delay, keepsDistance } = this.#host;
        const now = performance.now();
        const begin = Math.max(question.lock.askedAt, this.#movedAt);
        if (keepsDistance()) return begin + delay() + USUAL_TIME - now;
        const heldSince = askedAt() ?? now;
        const waited = command.waited + now - Math.max(heldSince, command.lock.askedAt);
        return Math.min(Math.min(begin, heldSince) + USUAL_TIME - now, LONGEST_WAIT - waited);
    }

    #command(line: Line): void {
        const passed = this.#lines.slice(0, this.#lines.indexOf(line)).filter(({ writtenAt }) => writtenAt === undefined);
        line.isStarted = true;
        for (const question of passed) if (!onlyAsks(question.command)) this.#drop(question, describePassing(line));
        this.#lastCommand = line;
        this.#host.send(line, () => this.#wrote(line)).then(line.resolve, (error: Error) => {
            this.#drop(line, error.message);
            this.#proceed();
        });
    }

    /** Whoever is next in line here keeps the lock. */
    async #ask(line: Line): Promise<void> {
        const { lock } = line;
        this.#asked = line;
        line.isStarted = true;
        try {
            await this.#host.acquire(lock);
            this.#movedAt = performance.now();
            // It may have been given up meanwhile.
            if (this.#lines.includes(line)) await this.#host.send(line, () => this.#wrote(line));
            line.resolve();
        } catch (error) {
            line.reject(error as Error);
        }
        this.#remove(line);
        const now = performance.now();
        for (const other of this.#lines) other.waited += now - Math.max(line.writtenAt ?? now, other.lock.askedAt);
        this.#asked = undefined;
        this.#host.release(lock, this.#lines.find(({ isQuery }) => isQuery)?.lock);
        this.#proceed();
    }

    #wrote(line: Line): void {
        line.writtenAt = this.#movedAt = performance.now();
        for (const tell of line.onWritten) tell(true);
        if (!onlyAsks(line.command)) this.#lastCommand = line;
        if (!line.isQuery) this.#remove(line);
        this.#proceed();
    }

    #drop(line: Line, reason: string): void {
        this.#remove(line);
        line.reject(new Error(reason));
        if (line.isStarted) this.#host.cancel(line.lock, reason);
    }

    #remove(line: Line): void {
        this.#lines = this.#lines.filter(other => other !== line);
        if (line.writtenAt === undefined) for (const tell of line.onWritten) tell(false);
    }
}

/** A shortcut may hold many lines. */
function describePassing({ command }: GivenLine): string {
    const line = command.trim().replace(/\s+/g, ' ');
    const name = line.length > LONGEST_NAME ? `${line.slice(0, LONGEST_NAME)}…` : line;
    return `Not sent: "${name}" came later and has gone before it`;
}
