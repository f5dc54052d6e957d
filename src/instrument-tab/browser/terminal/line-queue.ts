import { makeObservable, observable, runInAction, when } from 'mobx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { IpcConnection } from '../../../instrument/browser/ipc-connection.ts';
import { showFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { askLine, isAnswered } from './send-line.ts';

/** Most lines are done sooner, and need not be shown, in milliseconds. */
const SHOWN_AFTER = 400;
/** A question is on its way by then, unless it has to wait for others; in milliseconds. */
const USUAL_WAY = 50;

const EXPLANATIONS: Record<string, string> = {
    timeout: 'The instrument is busy: a script, its start page or another window is talking to it',
    'not connected': 'The instrument is not connected'
};

/** A line that was typed and isn't done yet. */
export class QueuedLine {
    readonly text: string;
    /** Waits for its turn, waits for its answer, or could not be sent. */
    state: 'waiting' | 'sent' | 'failed' = 'waiting';
    error = '';
    isShown = false;

    constructor(text: string) {
        this.text = text;
        makeObservable(this, { state: observable, isShown: observable });
    }
}

/**
 * The lines that were typed for an instrument. Questions go out one after the other, each when the one before has its
 * answer. Commands wait for nothing: they may have to switch an output off.
 */
export class LineQueue {
    readonly lines = observable<QueuedLine>([], { deep: false });
    readonly #instrument: InstrumentObject;
    readonly #connection: IpcConnection;
    readonly #questions: QueuedLine[] = [];
    #isAsking = false;
    /** Lines are looked at in the order in which they were typed. */
    #last: Promise<void> = Promise.resolve();

    constructor(instrument: InstrumentObject) {
        this.#instrument = instrument;
        this.#connection = new IpcConnection(instrument);
    }

    /** The question that the instrument has not answered yet. */
    get asked(): QueuedLine | undefined {
        return this.lines.find(({ state }) => state === 'sent');
    }

    send(text: string): void {
        const line = new QueuedLine(text);
        runInAction(() => this.lines.push(line));
        setTimeout(() => runInAction(() => (line.isShown = true)), SHOWN_AFTER);
        this.#last = this.#last.then(() => this.#start(line));
    }

    /** One that waits is not sent, and the answer of one that was sent reaches nobody. */
    giveUp(line: QueuedLine): void {
        const isAsked = line === this.asked;
        this.#remove(line);
        if (isAsked) this.#connection.giveUp().catch(showFailure);
    }

    close(): void {
        for (const line of [...this.lines]) this.giveUp(line);
    }

    async #start(line: QueuedLine): Promise<void> {
        if (await isAnswered(line.text, this.#instrument)) {
            this.#questions.push(line);
            void this.#askAll();
            // What follows passes it only when it is held up.
            await when(() => line.state !== 'waiting', { timeout: USUAL_WAY }).catch(() => {});
        } else {
            this.#connection.sendAtOnce(line.text).then(
                () => this.#remove(line),
                error => this.#fail(line, error)
            );
        }
    }

    /** Has the lock until no question is left. */
    async #askAll(): Promise<void> {
        if (this.#isAsking) return;
        this.#isAsking = true;
        for (let line = this.#questions.shift(); line; line = this.#questions.shift()) {
            if (this.lines.includes(line)) await this.#ask(line);
        }
        this.#connection.release();
        this.#isAsking = false;
    }

    async #ask(line: QueuedLine): Promise<void> {
        try {
            if (!this.#connection.hasLock) await this.#connection.acquire(true);
            if (!this.lines.includes(line)) return;
            runInAction(() => (line.state = 'sent'));
            await askLine(this.#connection, line.text);
            this.#remove(line);
        } catch (error) {
            // It may have fallen with the connection.
            this.#connection.release();
            this.#fail(line, error as Error);
        }
    }

    /** What could not be sent stays until the user has seen it. Of a question that was sent, the history tells more. */
    #fail(line: QueuedLine, error: Error): void {
        if (!this.lines.includes(line)) return;
        if (line.state === 'sent' && error.message !== 'not connected') {
            this.#remove(line);
            showFailure(error);
            return;
        }
        line.error = EXPLANATIONS[error.message] ?? error.message;
        runInAction(() => {
            line.state = 'failed';
            line.isShown = true;
        });
    }

    #remove(line: QueuedLine): void {
        runInAction(() => this.lines.remove(line));
    }
}
