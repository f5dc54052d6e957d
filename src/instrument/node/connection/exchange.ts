import type { Answer, BlockAnswer } from '../../common/connection-service.ts';
import type { CommandValueType } from '../../common/scpi/command-definition.ts';
import { parseScpiValue } from '../../common/scpi/scpi-value.ts';
import { findLineEnd, isBlank, isBlockStart, skipBlank, toText } from './received-text.ts';
import type { TrafficLog } from './traffic-log.ts';

/** Received text that nobody waits for counts as complete after this much silence, in milliseconds. */
const COMBINE_BELOW = 250;
/** After so much silence an identification stands, although it isn't the one that the instrument gave before, in milliseconds. */
const SETTLE_TIME = 500;
/** Text without an end isn't gathered beyond this many characters. */
const MAX_UNASKED_LENGTH = 102_400;

/** One command line on its way to the instrument. */
export interface Send {
    command: string;
    isQuery: boolean;
    /** The least time since the write before, in milliseconds. */
    delay: number;
    /** How long a query waits for its answer, in milliseconds. */
    timeout: number;
    responseType?: CommandValueType;
    /** Whether the request is recorded. */
    log: boolean;
    /** Whoever wants to know the answer. */
    owner?: object;
}

interface Pending extends Send {
    resolve: (answer: Answer | undefined) => void;
    reject: (error: Error) => void;
    /** An "**ERROR" line may be the answer to a command sent before this query. */
    followsCommands?: boolean;
}

/**
 * Who asked what, and which line answers it, for instruments that answer in lines.
 *
 * One query waits at a time; further ones, and everything sent after them, wait behind it. An answer never slips to
 * another query: what came before a query was sent is recorded and dropped. When something may still come, because a
 * query was given up or a line was cut, the next query is preceded by "*IDN?", which the instrument has answered before:
 * all up to that known answer is old.
 */
export class Exchange {
    #write: (command: string, delay: number) => void;
    #log: TrafficLog;
    /** The instrument's answer to "*IDN?". */
    identification: string | undefined;

    #current: Pending | undefined;
    #phase: 'idle' | 'syncing' | 'synced' | 'waiting' = 'idle';
    #held: Pending[] = [];
    /** The start of a line. */
    #text: string[] = [];
    /** Answers that may still come would be taken for those of the next query. */
    #isUnsure = false;
    /** A line that looks like an identification, but is another one than expected. */
    #otherIdentification: string | undefined;
    /** How many identification answers are still to come that nobody asked for. */
    #strayIdentifications = 0;
    #commandsSent = false;
    /** The rest of a broken block comes in: it isn't worth recording. */
    #isMuted = false;
    #timeoutTimer: NodeJS.Timeout | undefined;
    #silenceTimer: NodeJS.Timeout | undefined;

    constructor(write: (command: string, delay: number) => void, log: TrafficLog) {
        this.#write = write;
        this.#log = log;
    }

    /** A query gives its answer; a command nothing, once it's on its way. */
    send(send: Send): Promise<Answer | undefined> {
        return new Promise((resolve, reject) => {
            this.#held.push({ ...send, resolve, reject });
            this.proceed();
        });
    }

    /** Whoever asked is gone: what it has waiting is not sent, and what it was asking is given up. */
    cancel(owner: object, reason: string): void {
        const gone = this.#held.filter(send => send.owner === owner);
        this.#held = this.#held.filter(send => send.owner !== owner);
        for (const { reject } of gone) reject(new Error(reason));
        if (this.#current?.owner === owner) this.#giveUp(reason);
    }

    /** The connection has ended: everyone is told, and nothing is remembered. */
    close(reason: string): void {
        const unanswered = this.#current ? [this.#current, ...this.#held] : this.#held;
        this.#held = [];
        this.#finish();
        this.#flush();
        this.#isUnsure = this.#isMuted = this.#commandsSent = false;
        this.#strayIdentifications = 0;
        for (const { reject } of unanswered) reject(new Error(reason));
    }

    /**
     * Takes what was received. Gives back the rest where a block of bytes begins, which is not read here. Call `proceed`
     * when all is taken.
     */
    receive(bytes: Uint8Array, endOfMessage?: boolean): Uint8Array | undefined {
        clearTimeout(this.#silenceTimer);
        while (bytes.length > 0) {
            if (this.#text.length === 0 && !this.#isMuted) {
                bytes = skipBlank(bytes);
                if (this.#beginsBlock(bytes)) return bytes;
            }
            // What nobody waits for is recorded as it came, in one row.
            const all = this.#current === undefined && this.#strayIdentifications === 0;
            const end = endOfMessage === undefined ? findLineEnd(bytes, all) : endOfMessage ? bytes.length : 0;
            if (end === 0) {
                this.#text.push(toText(bytes));
                break;
            }
            this.#hear(this.#takeText() + toText(bytes.subarray(0, end)));
            bytes = bytes.subarray(end);
        }
        this.#awaitSilence();
        return undefined;
    }

    /** A block of bytes begins: whether it is the answer to the waiting query, which then waits for `endBlock`. */
    beginBlock(): boolean {
        if (this.#phase !== 'waiting') return false;
        clearTimeout(this.#timeoutTimer);
        return true;
    }

    /** The block that answers the waiting query is there, or the reason why it never will be. */
    endBlock(answer: BlockAnswer | Error): void {
        const query = this.#current;
        if (!query) return;
        if (answer instanceof Error) return this.#giveUp(answer.message);
        this.#finish();
        query.resolve(answer);
    }

    /** What still comes of a block that broke off is neither text nor an answer. */
    mute(): void {
        this.#isUnsure = this.#isMuted = true;
        this.#awaitSilence();
    }

    /** The waiting query, if any. */
    get query(): Send | undefined {
        return this.#phase === 'waiting' ? this.#current : undefined;
    }

    /** Sends what can be sent now. */
    proceed(): void {
        if (this.#phase === 'synced') this.#writeQuery();
        while (this.#held.length > 0 && !(this.#current && this.#mustWait())) {
            const send = this.#held.shift()!;
            if (send.isQuery) this.#startQuery(send);
            else this.#sendCommand(send);
        }
    }

    /** While a query waits, commands pass, but nothing overtakes another query. */
    #mustWait(): boolean {
        return this.#held[0].isQuery || this.#phase !== 'waiting';
    }

    #sendCommand(send: Pending): void {
        this.#commandsSent = true;
        this.#write(send.command, send.delay);
        if (send.log) this.#log.logRequest(send.command);
        send.resolve(undefined);
    }

    #startQuery(query: Pending): void {
        this.#current = query;
        this.#flush();
        this.#timeoutTimer = setTimeout(() => this.#giveUp(`Timeout while executing query: ${query.command}`), query.timeout);
        if (this.#isUnsure && this.identification !== undefined) {
            this.#phase = 'syncing';
            this.#otherIdentification = undefined;
            this.#strayIdentifications++;
            this.#write('*IDN?', query.delay);
        } else {
            this.#writeQuery();
        }
    }

    #writeQuery(): void {
        const query = this.#current!;
        this.#phase = 'waiting';
        this.#flush();
        this.#isUnsure = this.#isMuted = false;
        query.followsCommands = this.#commandsSent;
        this.#commandsSent = false;
        // The instrument works on its answer while the request is recorded.
        this.#write(query.command, query.delay);
        if (query.log) this.#log.logRequest(query.command);
    }

    /** A whole line, or several when nobody waits for one. */
    #hear(line: string): void {
        if (isBlank(line)) return;
        if (this.#strayIdentifications > 0 && this.#isStrayIdentification(line)) {
            this.#strayIdentifications--;
            this.#isMuted = false;
            if (this.#phase === 'syncing') this.#phase = 'synced';
            return;
        }
        if (this.#phase !== 'waiting') {
            if (!this.#isMuted) this.#log.logAnswer(line);
            this.#otherIdentification = /,.*,/.test(line) ? line.trim() : undefined;
            return;
        }
        this.#log.logAnswerSoon(line);
        const query = this.#current!;
        const value = parseScpiValue(line);
        this.#finish();
        if (typeof value === 'object' && query.followsCommands) this.#isUnsure = true;
        query.resolve(value);
    }

    #isStrayIdentification(line: string): boolean {
        const text = line.trim();
        if (this.#phase !== 'waiting') return text.endsWith(this.identification!);
        // Whoever asks for the identification takes the first that comes: they are all the same.
        return text === this.identification && !asksIdentification(this.#current!.command);
    }

    #giveUp(reason: string): void {
        const query = this.#current!;
        if (this.#phase === 'waiting') {
            this.#isUnsure = true;
            if (asksIdentification(query.command) && this.identification !== undefined) this.#strayIdentifications++;
        }
        this.#finish();
        this.#awaitSilence();
        query.reject(new Error(reason));
        this.proceed();
    }

    #finish(): void {
        clearTimeout(this.#timeoutTimer);
        this.#current = undefined;
        this.#phase = 'idle';
    }

    /** The start of a line is kept while a query waits for it; otherwise silence ends it. */
    #awaitSilence(): void {
        clearTimeout(this.#silenceTimer);
        if (this.#phase === 'waiting') return;
        if (this.#phase === 'syncing') {
            if (this.#otherIdentification !== undefined && this.#text.length === 0)
                this.#silenceTimer = setTimeout(() => this.#settle(), SETTLE_TIME);
        } else if (this.#text.length > 0 || this.#isMuted) {
            if (this.#text.reduce((length, part) => length + part.length, 0) > MAX_UNASKED_LENGTH) this.#flush();
            this.#silenceTimer = setTimeout(() => {
                this.#flush();
                this.#isMuted = false;
            }, COMBINE_BELOW);
        }
    }

    /** What was taken for the instrument's identification was something else, such as a greeting. */
    #settle(): void {
        this.identification = this.#otherIdentification;
        this.#strayIdentifications--;
        this.#phase = 'synced';
        this.proceed();
    }

    /** Records the start of a line that nobody waits for. The rest of it may still come. */
    #flush(): void {
        clearTimeout(this.#silenceTimer);
        const text = this.#takeText();
        if (isBlank(text)) return;
        if (!this.#isMuted) this.#log.logAnswer(text);
        this.#isUnsure = true;
    }

    #takeText(): string {
        const text = this.#text.join('');
        this.#text = [];
        return text;
    }

    #beginsBlock(bytes: Uint8Array): boolean {
        return isBlockStart(bytes, this.query?.responseType === 'non-standard-data-block');
    }
}

function asksIdentification(command: string): boolean {
    return command.trim().toUpperCase() === '*IDN?';
}
