import type { ConnectionParameters } from '../../../common/connection-parameters.ts';
import { AttemptLog } from './attempt-log.ts';
import type { ConnectionLog } from './connection-log.ts';

/** A longer answer goes on in a row of its own. */
const MAX_ANSWER_LOG_ENTRY_MESSAGE_LENGTH = 102_400;

/** A row that grows is written again this often at most, in milliseconds. */
const REWRITE_INTERVAL = 100;

/** Records what goes over one connection, while it is asked to. */
export class TrafficLog {
    /** Whether requests and answers are recorded; connecting and disconnecting always are. */
    traceEnabled = true;
    readonly attempts: AttemptLog;
    #log: ConnectionLog;
    #instrumentId: string;
    /** Answers that don't come in lines are gathered in one row until the next request. */
    #gathersAnswers: () => boolean;
    #lastAnswer: { id: string; message: string; written: number } | undefined;
    #rewriteTimer: NodeJS.Timeout | undefined;

    constructor(log: ConnectionLog, instrumentId: string, gathersAnswers: () => boolean) {
        this.#log = log;
        this.attempts = new AttemptLog(log);
        this.#instrumentId = instrumentId;
        this.#gathersAnswers = gathersAnswers;
    }

    /** What the user has sent past all others is recorded in any case. */
    logRequest(text: string, always = false): void {
        if (!this.traceEnabled && !always) return;
        this.forgetAnswer();
        const request = { oid: this.#instrumentId, type: 'instrument/request', message: text };
        if (!this.attempts.takes(request)) this.#log.logWithNext(request);
    }

    /** What the instrument says unasked is recorded in any case. */
    logAnswer(text: string, always = false): void {
        if (!(this.traceEnabled || always) || text.trim() === '') return;
        const answer = this.#answer(text);
        if (!this.#gathersAnswers()) return this.attempts.takes(answer) ? undefined : this.#log.logSoon(answer);
        if (!this.#lastAnswer) return this.#startAnswer(text);
        this.#lastAnswer.message += text;
        if (this.#lastAnswer.message.length > MAX_ANSWER_LOG_ENTRY_MESSAGE_LENGTH) this.forgetAnswer();
        else this.#rewriteTimer ??= setTimeout(() => this.#rewriteAnswer(), REWRITE_INTERVAL);
    }

    /** What the instrument hasn't said itself stands in a row of its own. */
    logError(reason: string): void {
        this.forgetAnswer();
        this.logAnswer(`**ERROR: ${reason}\n`);
        this.forgetAnswer();
    }

    /** What comes next starts a row of its own. */
    forgetAnswer(): void {
        this.#rewriteAnswer();
        this.#lastAnswer = undefined;
    }

    logConnected(connectionParameters: ConnectionParameters): void {
        const event = { oid: this.#instrumentId, type: 'instrument/connected', message: JSON.stringify({ connectionParameters }) };
        if (!this.attempts.takes(event)) void this.#log.logAll([event]);
    }

    logConnectFailed(connectionParameters: ConnectionParameters | undefined, error: string | undefined): void {
        this.attempts.end(this.#instrumentId, 'instrument/connect-failed', { connectionParameters, error });
    }

    logDisconnected(duration: number, error: string | undefined): void {
        this.attempts.end(this.#instrumentId, 'instrument/disconnected', { duration, error });
    }

    #answer(message: string) {
        return { oid: this.#instrumentId, type: 'instrument/answer', message };
    }

    #startAnswer(message: string): void {
        this.attempts.release();
        this.#lastAnswer = { id: this.#log.log(this.#answer(message)), message, written: message.length };
    }

    #rewriteAnswer(): void {
        clearTimeout(this.#rewriteTimer);
        this.#rewriteTimer = undefined;
        const last = this.#lastAnswer;
        if (!last || last.written === last.message.length) return;
        const rest = last.message.slice(last.written);
        last.written = last.message.length;
        // The user may have deleted the row meanwhile.
        if (!this.#log.update(last.id, { oid: this.#instrumentId, message: last.message })) this.#startAnswer(rest);
    }
}
