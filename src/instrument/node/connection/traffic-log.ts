import type { ConnectionParameters } from '../../common/connection-parameters.ts';
import type { ActivityLog } from './activity-log.ts';

/** A longer answer goes on in a row of its own. */
const MAX_ANSWER_LENGTH = 102_400;

/** Records what goes over one connection, while it is asked to. */
export class TrafficLog {
    /** Whether requests and answers are recorded; connecting and disconnecting always are. */
    traceEnabled = true;
    #log: ActivityLog;
    #instrumentId: string;
    /** Answers that don't come in lines are gathered in one row until the next request. */
    #gathersAnswers: () => boolean;
    #lastAnswer: { id: string; message: string } | undefined;
    /** An answer that is recorded as soon as whoever waits for it has it. */
    #soon: { text: string; immediate: NodeJS.Immediate } | undefined;

    constructor(log: ActivityLog, instrumentId: string, gathersAnswers: () => boolean) {
        this.#log = log;
        this.#instrumentId = instrumentId;
        this.#gathersAnswers = gathersAnswers;
    }

    logRequest(text: string): void {
        if (!this.traceEnabled) return;
        this.#write('instrument/request', text);
        this.forgetAnswer();
    }

    logAnswer(text: string): void {
        if (this.traceEnabled && text.trim() !== '') this.#writeAnswer(text);
    }

    /** The same, after the present event: the answer is on its way before the row is written. */
    logAnswerSoon(text: string): void {
        this.#flush();
        if (this.traceEnabled) this.#soon = { text, immediate: setImmediate(() => this.#flush()) };
    }

    /** What comes next starts a row of its own. */
    forgetAnswer(): void {
        this.#lastAnswer = undefined;
    }

    logConnected(connectionParameters: ConnectionParameters): void {
        this.#write('instrument/connected', JSON.stringify({ connectionParameters }));
    }

    logConnectFailed(connectionParameters: ConnectionParameters | undefined, error: string | undefined): void {
        this.#write('instrument/connect-failed', JSON.stringify({ connectionParameters, error }));
    }

    logDisconnected(duration: number, error: string | undefined): void {
        this.#write('instrument/disconnected', JSON.stringify({ duration, error }));
    }

    /** What was put off comes before everything else. */
    #flush(): void {
        const soon = this.#soon;
        if (!soon) return;
        this.#soon = undefined;
        clearImmediate(soon.immediate);
        this.#writeAnswer(soon.text);
    }

    #writeAnswer(text: string): void {
        this.#flush();
        if (this.#lastAnswer && this.#appendToLast(text)) return;
        const id = this.#write('instrument/answer', text);
        this.#lastAnswer = this.#gathersAnswers() ? { id, message: text } : undefined;
    }

    #appendToLast(text: string): boolean {
        const last = this.#lastAnswer!;
        last.message += text;
        if (!this.#log.update(last.id, { oid: this.#instrumentId, message: last.message })) return false;
        if (last.message.length > MAX_ANSWER_LENGTH) this.forgetAnswer();
        return true;
    }

    #write(type: string, message: string): string {
        this.#flush();
        return this.#log.log({ oid: this.#instrumentId, type, message });
    }
}
