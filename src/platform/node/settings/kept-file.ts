import { describeWriteError } from '../../../base/common/file-errors.ts';
import { writeFileSafely } from '../../../base/node/safe-write.ts';
import type { Notice } from '../../common/notices.ts';
import type { Notices } from '../messages/notices.ts';

/** There may be room on the disk again, in milliseconds. */
const RETRY_DELAY = 5000;

/** What the user hears for as long as the file can't be written. The reason comes behind the text. */
interface Trouble extends Notice {
    matter: string;
}

/** A file of the user's data that follows what it keeps. What can't be written is told, and tried again until it can be. */
export class KeptFile {
    /** Absent while there are no windows yet. */
    notices: Notices | undefined;
    readonly #path: string;
    readonly #getText: () => string;
    readonly #trouble: Trouble;
    /** Nothing while that isn't sure. */
    #written: string | undefined;
    #saving: Promise<void> = Promise.resolve();
    #isWaiting = false;
    #retry: NodeJS.Timeout | undefined;

    /** Nothing is written until the text is another one. */
    constructor(path: string, getText: () => string, trouble: Trouble) {
        this.#path = path;
        this.#getText = getText;
        this.#trouble = trouble;
        this.#written = getText();
    }

    /** Completes when the file holds every change so far, or can't be written. Changes that come while it is being written are written together. */
    save(): Promise<void> {
        if (!this.#isWaiting) this.#saving = this.#saving.then(() => this.#write());
        this.#isWaiting = true;
        return this.#saving;
    }

    async #write(): Promise<void> {
        this.#isWaiting = false;
        clearTimeout(this.#retry);
        const text = this.#getText();
        if (text === this.#written) return;
        this.#written = undefined;
        const { matter, kind, text: complaint } = this.#trouble;
        try {
            await writeFileSafely(this.#path, text, { mode: 0o600 });
            this.#written = text;
            this.notices?.settle(matter);
        } catch (error) {
            console.error(`"${this.#path}" can't be written:`, error);
            this.notices?.tell(matter, kind, `${complaint} ${describeWriteError(error)}`);
            this.#retry = setTimeout(() => void this.save(), RETRY_DELAY).unref();
        }
    }
}
