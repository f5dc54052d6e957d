import { makeObservable, observable, runInAction } from 'mobx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { IpcConnection } from '../../../instrument/browser/ipc-connection.ts';
import { onlyAsks } from '../../../instrument/common/scpi/command-line.ts';
import { nextRequest } from '../../../instrument/common/send-options.ts';
import { showFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { explainFailure } from '../explain-failure.ts';

/** Most lines are done sooner, and need not be shown, in milliseconds. */
const SHOWN_AFTER = 400;

/** A line that was typed and isn't done yet. */
export class QueuedLine {
    readonly text: string;
    /** By which its connection knows it. */
    readonly request = nextRequest();
    /** Waits for its turn, waits for its answer, or could not be sent. */
    state: 'waiting' | 'sent' | 'failed' = 'waiting';
    error = '';
    isShown = false;

    constructor(text: string) {
        this.text = text;
        makeObservable(this, { state: observable, isShown: observable });
    }
}

/** The lines that were typed for an instrument. Which of them goes first is the connection's business. */
export class LineQueue {
    readonly lines = observable<QueuedLine>([], { deep: false });
    readonly #connection: IpcConnection;
    #isClosed = false;

    constructor(instrument: InstrumentObject) {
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
        const onSent = () => runInAction(() => (line.state = 'sent'));
        this.#connection.give(text, { request: line.request, onSent }).then(
            () => this.#remove(line),
            error => this.#fail(line, error)
        );
    }

    /** One that waits is not sent, and the answer of one that was sent reaches nobody. */
    giveUp(line: QueuedLine): void {
        this.#remove(line);
        if (line.state !== 'failed') this.#connection.giveUpRequest(line.request).catch(showFailure);
    }

    /** Nobody waits for answers any more. What sets something is sent. */
    close(): void {
        this.#isClosed = true;
        for (const line of this.lines.filter(({ text, state }) => state === 'sent' || onlyAsks(text))) this.giveUp(line);
    }

    /** What could not be sent stays until the user has seen it. Of a question that was sent, the history tells more. */
    #fail(line: QueuedLine, error: Error): void {
        if (!this.lines.includes(line)) return;
        if (line.state === 'sent' && error.message !== 'not connected') {
            this.#remove(line);
            showFailure(error);
            return;
        }
        line.error = explainFailure(error);
        // Nobody sees the line any more.
        if (this.#isClosed) return showFailure(new Error(`${line.text}: ${line.error}`));
        runInAction(() => {
            line.state = 'failed';
            line.isShown = true;
        });
    }

    #remove(line: QueuedLine): void {
        runInAction(() => this.lines.remove(line));
    }
}
