import { formatBytes } from '../../../base/common/sizes.ts';
import type { Answer, BlockAnswer } from '../../common/connection-service.ts';
import { parseScpiValue } from '../../common/scpi/scpi-value.ts';
import { Echoes } from './echoes.ts';
import { asksIdentification, LateAnswers } from './late-answers.ts';
import { LineStart } from './line-start.ts';
import { Patience } from './patience.ts';
import { LONGEST_PROMPT, Prompt } from './prompt.ts';
import { findBlockInLine, findLineEnd, isBlank, isBlockStart, skipLineEnd, toText } from './received-text.ts';
import type { SendQueue } from './send-queue.ts';
import { isAnswered, isOwnAnswer, isWholeAnswer, type Send } from './send.ts';
import { TalkativeQuestions } from './talkative-questions.ts';
import type { TrafficLog } from './log/traffic-log.ts';
import { UntimelyAnswers } from './untimely-answers.ts';

/** Received text that nobody waits for counts as complete after this much silence, in milliseconds. */
const COMBINE_BELOW = 250;
/** Text without an end isn't gathered beyond this many characters. */
const MAX_UNASKED_LENGTH = 102_400;

/** No line is gathered beyond this many characters: some instruments never end it. */
const LONGEST_LINE = 128 << 20;

type Write = SendQueue['push'];

interface Pending extends Send {
    resolve: (answer: Answer | undefined) => void;
    reject: (error: Error) => void;
    /** An "**ERROR" line may be the answer to a command sent before this query. */
    followsCommands?: boolean;
    /** Something has come that may be the answer after all. */
    hasHeard?: boolean;
}

/**
 * Who asked what, and which line answers it, for instruments that answer in lines.
 *
 * One query waits at a time; further ones, and everything sent after them, wait behind it. An answer never slips to
 * another query: what came before a query was sent is recorded and dropped. When something may still come, because a
 * query was given up or the instrument says more than it was asked, the next query is only sent when `LateAnswers` knows
 * that all has come.
 */
export class Exchange {
    #write: Write;
    #log: TrafficLog;
    #late: LateAnswers;
    #echoes = new Echoes();
    #prompt = new Prompt();
    #current: Pending | undefined;
    /**
     * The current query waits for its time to be written, until old answers have come, for its time after that, or for
     * its own answer.
     */
    #phase: 'idle' | 'queued' | 'clearing' | 'cleared' | 'waiting' = 'idle';
    #held: Pending[] = [];
    /** Commands that still have to keep their distance. */
    #unwritten = new Set<Pending>();
    #line = new LineStart();
    #commandsSent = false;
    #talkative = new TalkativeQuestions();
    #untimely = new UntimelyAnswers();
    /** The instrument speaks only when it is asked to: it never says more than one answer. */
    #hasMessages = false;
    /** What still comes may answer a query that isn't recorded. */
    #isRestHidden = false;
    /** The rest of a broken block comes in: it isn't worth recording. */
    #isMuted = false;
    /** Of the last query. */
    #delay = 0;
    #patience = new Patience();
    #silenceTimer: NodeJS.Timeout | undefined;
    /** What has come may be the answer, or the identification once more: the next line tells. */
    #doubtful: string | undefined;

    constructor(write: Write, log: TrafficLog) {
        this.#write = (command, ...rest) => {
            this.#echoes.wrote(command);
            write(command, ...rest);
        };
        this.#log = log;
        this.#late = new LateAnswers(() => this.#write('*IDN?', this.#delay));
    }

    /** What the instrument has answered to "*IDN?", and how often it may still do so. */
    identify(identification: string, outstanding: number): void {
        this.#late.identification = identification;
        this.#late.expectIdentifications(outstanding);
    }

    get isAsking(): boolean {
        return this.#current !== undefined;
    }

    /** Whether the instrument says everything twice, as far as it was heard. */
    get saysAllTwice(): boolean {
        return this.#late.saysAllTwice;
    }

    /** Whether an answer of the instrument is waited for, which it has been asked for. */
    get isListening(): boolean {
        return this.#phase === 'waiting' || this.#phase === 'clearing';
    }

    /** When the question was sent whose answer hasn't come, by `performance.now()`. */
    get askedAt(): number | undefined {
        return this.#phase === 'waiting' ? this.#untimely.askedAt : undefined;
    }

    /** Whether a query has only to keep its distance from what was sent before it. */
    get keepsDistance(): boolean {
        return this.#phase === 'queued' || this.#phase === 'cleared';
    }

    /** Whether something may still come that would be taken for an answer to what is sent next, such as a command's error. */
    get isBehind(): boolean {
        return this.isAsking || this.#commandsSent || this.#late.mayCome || !this.#line.isBlank;
    }

    /** A query gives its answer; a command nothing, once it's on its way, and one that goes at once when it has been written. */
    send(send: Send): Promise<Answer | undefined> {
        return new Promise((resolve, reject) => {
            const pending = { ...send, resolve, reject };
            if (send.atOnce) return this.#sendCommand(pending);
            this.#held.push(pending);
            this.proceed();
        });
    }

    /** Nobody wants to know any more: what waits of these for others is not sent, and what was asked is given up. */
    cancel(isMeant: (send: Send) => boolean, reason: string): void {
        const gone = this.#held.filter(isMeant);
        this.#held = this.#held.filter(send => !isMeant(send));
        for (const { reject } of gone) reject(new Error(reason));
        if (this.#current && isMeant(this.#current)) this.#giveUp(reason, `${reason}: ${this.#current.command}`, reason);
    }

    /** Whether commands still keep their distance. */
    get hasUnwritten(): boolean {
        return this.#unwritten.size > 0;
    }

    /** These are not sent any more. */
    takeBack(isMeant: (send: Send) => boolean, reason: string): void {
        for (const send of this.#unwritten) {
            if (!isMeant(send)) continue;
            this.#unwritten.delete(send);
            send.reject(new Error(reason));
        }
    }

    /** The connection has ended: everyone is told, and nothing is remembered. */
    close(reason: string): void {
        const unanswered = this.#current ? [this.#current, ...this.#held] : this.#held;
        const isCutOff = this.#phase === 'waiting' && this.#current!.log && !this.#line.isBlank;
        this.#held = [];
        this.#finish();
        this.#flush();
        if (isCutOff) this.#log.logError('the connection ended before the whole answer had come');
        this.#late.stop();
        this.#late.settle();
        this.#late.identification = undefined;
        this.takeBack(() => true, reason);
        this.#echoes.forget();
        this.#prompt.forget();
        this.#talkative.forget();
        this.#untimely.forget();
        this.#isMuted = this.#commandsSent = false;
        for (const { reject } of unanswered) reject(new Error(reason));
    }

    /**
     * Takes what was received. Gives back the rest where a block of bytes begins, which is not read here. Call `proceed`
     * when all is taken.
     */
    receive(bytes: Uint8Array, endOfMessage?: boolean): Uint8Array | undefined {
        clearTimeout(this.#silenceTimer);
        this.#hasMessages = endOfMessage !== undefined;
        bytes = this.#line.withHeader(bytes);
        while (bytes.length > 0) {
            if (this.#line.length === 0 && !this.#isMuted) {
                const expectsNonStandardBlock = this.#phase === 'waiting' && this.#current!.responseType === 'non-standard-data-block';
                bytes = skipLineEnd(bytes, expectsNonStandardBlock);
                if (this.#prompt.isKnown && !expectsNonStandardBlock) bytes = this.#takePrompt(bytes);
                if (isBlockStart(bytes, expectsNonStandardBlock)) return bytes;
            }
            // What nobody waits for is recorded as it came, in one row.
            const all = this.#current === undefined && !this.#late.mayIdentify && !this.#echoes.isOn;
            const end = endOfMessage === undefined ? findLineEnd(bytes, all) : endOfMessage ? bytes.length : 0;
            const block = this.#isMuted ? -1 : findBlockInLine(this.#line, end === 0 ? bytes : bytes.subarray(0, end));
            if (block >= 0 && isBlockStart(bytes.subarray(block), false)) {
                const before = this.#line.take(bytes.subarray(0, block));
                if (/[^\s\0;,]/.test(before)) this.#log.logAnswer(before);
                return bytes.subarray(block);
            }
            if (end === 0) {
                this.#line.add(bytes);
                if (this.#line.length > LONGEST_LINE) this.#refuseLine();
                else if (this.#isPrompt()) this.#log.logAnswer(this.#line.take());
                break;
            }
            for (const line of this.#echoes.split(this.#line.take(bytes.subarray(0, end)))) this.#hear(line);
            bytes = bytes.subarray(end);
        }
        this.#awaitSilence();
        return undefined;
    }

    /** Whether what has come of a line only says that the instrument is ready. */
    #isPrompt(): boolean {
        return !this.#isMuted && this.#line.length <= LONGEST_PROMPT && this.#prompt.isAll(this.#line.text, !this.isListening);
    }

    #takePrompt(bytes: Uint8Array): Uint8Array {
        const length = this.#prompt.measure(toText(bytes.subarray(0, LONGEST_PROMPT)));
        if (length > 0) this.#log.logAnswer(toText(bytes.subarray(0, length)));
        return bytes.subarray(length);
    }

    /** What has come of it is thrown away, and so is the rest. */
    #refuseLine(): void {
        this.#line.forget();
        this.#isMuted = true;
        const reason = `The answer is longer than ${formatBytes(LONGEST_LINE)} and has not ended`;
        if (this.#phase === 'waiting') this.#giveUp(reason, reason);
    }

    /** A block of bytes begins. Gives the query that it answers, if any, which then waits for `endBlock`. */
    beginBlock(): Send | undefined {
        if (this.#phase !== 'waiting' || this.#current!.accepts) {
            this.#hearUnasked();
            return undefined;
        }
        this.#patience.stop();
        this.#judgeTime(this.#current!);
        return this.#current;
    }

    /** The block that answers the query is there, or the reason why it never will be. Call `proceed` after it. */
    endBlock(query: Send, answer: BlockAnswer | Error): void {
        const current = this.#current;
        // It may have been given up.
        if (!current || current !== query) return;
        if (answer instanceof Error) return this.#giveUp(answer.message);
        const wasRepeated = this.#doubtful !== undefined;
        this.#finish();
        if (!wasRepeated) this.#late.settle();
        if (this.#late.saysAllTwice || !isWholeAnswer(query.command, '')) this.#expectRest();
        current.resolve(answer);
    }

    /** Others have taken what came before, and the rest of it is no answer. */
    expectMore(): void {
        this.#late.expect();
    }

    /** What still comes of a block that broke off is neither text nor an answer. */
    mute(): void {
        // The identification that is asked for comes after it.
        if (this.#phase !== 'clearing') this.expectMore();
        this.#isMuted = true;
        // Its identification comes after the rest. Who doesn't tell it is believed to be silent.
        if (this.#phase === 'idle' && this.#late.mayCome) this.#late.tryOnce();
        else this.#awaitSilence();
    }

    /** Sends what can be sent now. While a query waits, commands pass, but nothing overtakes another question. */
    proceed(): void {
        if (this.#phase === 'clearing' && !this.#late.mayCome) this.#queueQuery('cleared');
        while (this.#held.length > 0 && !(this.#current && isAnswered(this.#held[0]))) {
            const send = this.#held.shift()!;
            if (send.isQuery) this.#startQuery(send);
            else this.#sendCommand(send);
        }
    }

    #sendCommand(send: Pending): void {
        this.#unwritten.add(send);
        const sendNow = (write: () => void) => {
            if (!this.#unwritten.delete(send)) return;
            // A query that still waits for its time is written before it.
            this.#commandsSent = true;
            this.#talkative.somethingSent();
            write();
            if (send.log) this.#log.logRequest(send.command, send.atOnce);
            send.onWritten?.();
            send.resolve(undefined);
        };
        const { atOnce, followsOwn, owner } = send;
        this.#write(send.command, send.delay, sendNow, { atOnce, followsOwn, owner });
        // A question among commands is answered, but to nobody.
        if (isAnswered(send)) this.#late.expect(send.command);
        if (!send.atOnce) send.resolve(undefined);
    }

    #startQuery(query: Pending): void {
        this.#current = query;
        this.#delay = query.delay;
        clearTimeout(this.#silenceTimer);
        this.#beginTime(query);
        this.#queueQuery('queued', this.#untimely.getEarliest(query));
    }

    #beginTime(query: Pending): void {
        this.#patience.start(query.timeout, () => this.#endTime(query));
    }

    #endTime(query: Pending): void {
        if (this.#doubtful !== undefined) {
            this.#believe(query);
            // The instrument may still tell who it is.
            this.#late.expect('*IDN?');
            return this.proceed();
        }
        const reason = `Timeout while executing query: ${query.command}`;
        this.#giveUp(reason, reason);
    }

    #queueQuery(phase: 'queued' | 'cleared', earliest?: number): void {
        const query = this.#current!;
        this.#phase = phase;
        this.#late.stop();
        const send = (write: () => void) => {
            if (this.#current === query) this.#writeQuery(query, write);
        };
        this.#write(query.command, query.delay, send, { isQuery: true, earliest });
    }

    /** What is received from now on is the answer, unless something older may still come. */
    #writeQuery(query: Pending, write: () => void): void {
        // The rest of a line that has begun would come too late.
        if (this.#phase === 'queued' && !this.#late.mayCome && !this.#line.isBlank) this.#late.expect();
        if (this.#late.mayCome) {
            this.#phase = 'clearing';
            // What they have left to say comes before the identification that is asked for now.
            if (!this.#late.mayIdentify) this.#commandsSent = false;
            return this.#late.start();
        }
        this.#phase = 'waiting';
        // The instrument has all of its time, however long older answers have held up the question.
        this.#beginTime(query);
        this.#isRestHidden = false;
        // What has come of a line may be the start of an identification, an error or a prompt.
        const mayGoOn = this.#late.mayIdentify || this.#commandsSent || this.#prompt.beginsWith(this.#line.text);
        if (this.#line.isBlank || !mayGoOn) this.#flush();
        this.#isMuted = false;
        query.followsCommands = this.#commandsSent;
        this.#commandsSent = false;
        this.#untimely.asked();
        this.#talkative.somethingSent();
        // The instrument works on its answer while the request is recorded.
        write();
        if (query.log) this.#log.logRequest(query.command);
        query.onWritten?.();
    }

    /** A whole line, or several when nobody waits for one. */
    #hear(received: string): void {
        const query = this.#phase === 'waiting' ? this.#current! : undefined;
        // Whoever asks for the identification takes the first that comes.
        const asksForIt = query !== undefined && asksIdentification(query.command);
        const line = this.#echoes.skip(received.slice(this.#prompt.measure(received)), asksForIt || this.#late.mayIdentify);
        if (isBlank(line)) return;
        if (!asksForIt && this.#late.takes(line)) {
            this.#isMuted = false;
            if (query && this.#doubtful !== undefined) this.#believe(query);
            return;
        }
        if (query && !asksForIt && this.#doubtful === undefined && this.#late.mayRepeat(line)) this.#doubt(line);
        else this.#take(line, query, asksForIt);
    }

    /** Some have other questions for who they are. The instrument is asked once more: what comes before it tells is the answer. */
    #doubt(line: string): void {
        this.#doubtful = line;
        this.#beginTime(this.#current!);
        this.#late.expect();
        this.#late.tryOnce();
    }

    /** It was no repetition. */
    #believe(query: Pending): void {
        const line = this.#doubtful!;
        this.#doubtful = undefined;
        this.#take(line, query, false);
    }

    #take(line: string, query: Pending | undefined, asksForIt: boolean): void {
        if (!this.#isMuted && !isOwnAnswer(query, line)) this.#log.logAnswer(line, !query && !this.#isRestHidden);
        if (!query) {
            this.#late.heardUnasked(line);
            this.#hearUnasked();
        } else if (!query.accepts || query.accepts(line)) this.#answer(query, line, asksForIt);
        else query.hasHeard = true;
    }

    #answer(query: Pending, line: string, asksForIt: boolean): void {
        const value = parseScpiValue(line);
        const mayBeOfCommand = typeof value === 'object' && (query.followsCommands || this.#commandsSent);
        const wasRepeated = this.#doubtful !== undefined;
        if (!mayBeOfCommand) this.#judgeTime(query);
        this.#finish();
        if (wasRepeated) this.#late.suspect(line);
        if (mayBeOfCommand) this.#expectRest(query.command);
        else if (asksForIt) {
            // It may be an earlier one, while the commands before this query still wait for the instrument.
            if (this.#late.mayIdentify && query.followsCommands) this.#commandsSent = true;
            this.#late.told();
        } else if (!wasRepeated) this.#late.settle();
        if (!mayBeOfCommand && (!isWholeAnswer(query.command, line) || this.#late.saysAllTwice || this.#talkative.has(query))) this.#expectRest();
        if (!query.followsCommands && !this.#commandsSent) this.#talkative.answered(query);
        query.resolve(value);
    }

    #judgeTime(query: Pending): void {
        if (!this.#hasMessages && !this.#talkative.has(query)) this.#untimely.answered(query);
    }

    #expectRest(command?: string): void {
        this.#late.expect(command);
        this.#isRestHidden = !this.#log.traceEnabled;
    }

    /** The instrument says more than it was asked, and perhaps still more. */
    #hearUnasked(): void {
        if (!this.#isMuted) this.#explainSurplus();
        if (this.#phase !== 'idle' && this.#phase !== 'queued') return;
        // The identification that was asked for comes after the rest of a broken block.
        if (this.#isMuted && this.#late.mayIdentify) return;
        this.#late.expect();
    }

    #explainSurplus(): void {
        const isUsual = this.#talkative.heardMore();
        if (!isUsual && this.#untimely.heardMore()?.log) this.#log.logError('one of the last two answers was not asked for, or came late');
    }

    /** The history gets the error, unless it shows already what has happened. */
    #giveUp(reason: string, error?: string, whyUnsent = 'not sent, the instrument is busy'): void {
        const query = this.#current!;
        const wasSent = this.#phase === 'waiting';
        if (wasSent) {
            this.#expectRest(query.command);
            this.#untimely.gaveUp(query);
        } else if (query.log) this.#log.logRequest(query.command);
        if (query.log && error && !query.hasHeard) this.#log.logError(wasSent ? error : whyUnsent);
        this.#late.stop();
        this.#finish();
        this.#awaitSilence();
        query.reject(new Error(reason));
        this.proceed();
    }

    #finish(): void {
        this.#patience.stop();
        this.#doubtful = undefined;
        this.#current = undefined;
        this.#phase = 'idle';
    }

    /** The start of a line is kept while a query waits for it; otherwise silence ends it. */
    #awaitSilence(): void {
        clearTimeout(this.#silenceTimer);
        if (this.#phase !== 'idle') return;
        if (this.#line.length === 0 && !this.#isMuted) return;
        if (this.#line.length > MAX_UNASKED_LENGTH) this.#flush();
        this.#silenceTimer = setTimeout(() => {
            this.#flush();
            // It may only pause. Its identification, if it was asked for, comes after all.
            if (!this.#late.mayIdentify) this.#isMuted = false;
        }, COMBINE_BELOW);
    }

    /** Records the start of a line that nobody waits for. The rest of it may still come. */
    #flush(): void {
        clearTimeout(this.#silenceTimer);
        const text = this.#line.take();
        if (isBlank(text)) return;
        if (!this.#isMuted) this.#log.logAnswer(text);
        if (!this.#isMuted || !this.#late.mayIdentify) this.#late.expect();
    }
}
