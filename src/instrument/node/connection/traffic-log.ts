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
        if (!this.traceEnabled || text.trim() === '') return;
        if (this.#lastAnswer && this.#appendToLast(text)) return;
        const id = this.#write('instrument/answer', text);
        this.#lastAnswer = this.#gathersAnswers() ? { id, message: text } : undefined;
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

    #appendToLast(text: string): boolean {
        const last = this.#lastAnswer!;
        last.message += text;
        if (!this.#log.update(last.id, { oid: this.#instrumentId, message: last.message })) return false;
        if (last.message.length > MAX_ANSWER_LENGTH) this.forgetAnswer();
        return true;
    }

    #write(type: string, message: string): string {
        return this.#log.log({ oid: this.#instrumentId, type, message });
    }
}
