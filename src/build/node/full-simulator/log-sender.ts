import { type LogLine, MAX_BUILD_LOG_ENTRIES } from '../../common/full-simulator/full-simulator-service.ts';
import type { Log } from './docker-command.ts';

/** In milliseconds. */
const TIME_BETWEEN_MESSAGES = 40;

/** Sends the lines of a log together: a build script can write a million. Of what comes too quickly only the end is sent. */
export class LogSender {
    #lines: LogLine[] = [];
    #timer: NodeJS.Timeout | undefined;
    readonly #send: (lines: LogLine[]) => void;

    constructor(send: (lines: LogLine[]) => void) {
        this.#send = send;
    }

    readonly log: Log = (message, type = 'info') => {
        this.#timer ??= setTimeout(() => this.flush(), TIME_BETWEEN_MESSAGES);
        this.#lines.push({ message, type });
        if (this.#lines.length >= 2 * MAX_BUILD_LOG_ENTRIES) this.#lines.splice(0, MAX_BUILD_LOG_ENTRIES);
    };

    flush(): void {
        clearTimeout(this.#timer);
        this.#timer = undefined;
        if (this.#lines.length > 0) this.#send(this.#lines.splice(0).slice(-MAX_BUILD_LOG_ENTRIES));
    }
}
