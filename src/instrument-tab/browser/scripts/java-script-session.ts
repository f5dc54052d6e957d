import { log, logDelete, logUpdate } from '../../../history/browser/model/history-rows.ts';
import { activityLogStore } from '../../../history/common/activity-log-store.ts';
import type { HistoryEntry } from '../../../history/common/history-entry.ts';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { runningScriptsService } from '../../../instrument/common/running-scripts.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { type ChartOptions, createChartRow } from '../../common/chart-row.ts';
import { STOPPED } from './running-shortcut.ts';

const runningScripts = mainProcess.client(runningScriptsService);

interface ScriptMessage {
    name: string;
    type: 'JavaScript';
    done: boolean;
    parameters?: unknown;
    error?: string;
}

/**
 * One run of a script: what the script can tell about itself, and the row of the history that shows it. The names are
 * those that users' scripts know. What a script sets is written in order, without it having to wait.
 */
export class JavaScriptSession {
    readonly instrument: InstrumentObject;
    scriptLogId: string | undefined;
    readonly scriptMessage: ScriptMessage;
    _isStopped = false;
    #isClosed = false;
    #rowId = '';
    #written: Promise<unknown> = Promise.resolve();
    #failure: unknown;

    private constructor(instrument: InstrumentObject, { name }: IShortcut) {
        this.instrument = instrument;
        this.scriptMessage = { name, type: 'JavaScript', done: false };
    }

    /** The run stands in the history when this completes. */
    static async start(instrument: InstrumentObject, shortcut: IShortcut): Promise<JavaScriptSession> {
        const session = new JavaScriptSession(instrument, shortcut);
        const row = { oid: instrument.id, type: 'instrument/script', message: JSON.stringify(session.scriptMessage) };
        session.scriptLogId = await log(activityLogStore, row);
        session.#rowId = session.scriptLogId;
        void runningScripts.began(session.#rowId).catch(() => {});
        return session;
    }

    get isStopped(): boolean {
        return this._isStopped;
    }

    _stop(): void {
        this._isStopped = true;
    }

    set scriptParameters(parameters: unknown) {
        this.#update({ parameters });
    }

    set _scriptDone(done: boolean) {
        this.#update({ done });
        // The row says it first.
        void this.#written.then(() => runningScripts.ended(this.#rowId)).catch(() => {});
    }

    set scriptError(error: string) {
        this.#update({ error });
    }

    /** For scripts that leave something better in the history than that they ran. */
    deleteScriptLogEntry(): Promise<void> {
        const id = this.scriptLogId;
        this.scriptLogId = undefined;
        return this.#write(async () => {
            if (id !== undefined) await logDelete(activityLogStore, { id, oid: this.instrument.id });
        });
    }

    /** Shows samples as a chart; answers the id of its row. */
    addChart(options: ChartOptions): Promise<string> {
        return this.add({ oid: this.instrument.id, ...createChartRow(options) });
    }

    add({ oid, type, message, data }: HistoryEntry & { type: string }): Promise<string> {
        return this.#write(() => log(activityLogStore, { oid, type, message, data }));
    }

    /** A script that goes on after it was stopped can't do anything any more. */
    close(): void {
        this.#isClosed = true;
    }

    /** What a script can do only until it is closed. */
    lend<Values extends unknown[], Result>(use: (...values: Values) => Result): (...values: Values) => Result {
        return (...values) => {
            if (this.#isClosed) throw new Error(STOPPED);
            return use(...values);
        };
    }

    /** Completes when all is written for which the script did not wait. Fails when something of it is missing. */
    async finish(): Promise<void> {
        await this.#written;
        if (this.#failure) throw this.#failure;
    }

    #update(changes: Partial<ScriptMessage>): void {
        const { scriptLogId: id, instrument } = this;
        // Parameters that can't be written fail here, and don't get in the way of what follows.
        const message = JSON.stringify({ ...this.scriptMessage, ...changes });
        Object.assign(this.scriptMessage, changes);
        if (id !== undefined) void this.#write(() => logUpdate(activityLogStore, { id, oid: instrument.id, message }));
    }

    #write<Result>(write: () => Promise<Result>): Promise<Result> {
        if (this.#isClosed) return Promise.reject(new Error(STOPPED));
        const written = this.#written.then(write);
        this.#written = written.catch(error => {
            console.error('The history of a script is incomplete:', error);
            this.#failure ??= error;
        });
        return written;
    }
}
