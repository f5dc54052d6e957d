import { describeRecording, PlotterInput, type PlotterRecording } from '../../common/plotter/plotter-lines.ts';
import type { LongOperation, LongOperationHost } from './long-operation.ts';
import { toText } from './received-text.ts';

/** The history is written this often at most, in milliseconds, and so much of it in a second, in bytes. */
const UPDATE_LOG_DEBOUNCE = 100;
const MAX_WRITTEN = 1 << 20;

const RATE_INTERVAL = 1000;

/** The user has asked for this chart. It stays also while the instrument's history isn't recorded: nobody could make it again. */
const ROW = { type: 'instrument/plotter', temporary: false };

const findStart = (): number => Date.now() - performance.now();

/** Takes lines of numbers that an instrument sends, and keeps them as a chart that grows in the history. Its row waits for them. */
export class Plotter implements LongOperation {
    readonly kind = 'plotter';
    readonly isListening = true;
    isDone = false;
    /** The points of a recording get their times from here on: the clock may be set meanwhile. While the computer sleeps, this stands still. */
    #start = 0;
    #host: LongOperationHost;
    #input = new PlotterInput(recording => this.#end(recording));
    #logId: string | undefined;
    #timer: NodeJS.Timeout | undefined;
    #measured: { points: number; time: number; rate: number } | undefined;

    constructor(host: LongOperationHost) {
        this.#host = host;
        this.#logId = host.activityLog.log({ ...ROW, oid: host.instrumentId, message: '{}' });
    }

    receive(bytes: Uint8Array): undefined {
        if (!this.#input.recording) this.#start = findStart();
        if (!this.#input.receive(toText(bytes), this.#start + performance.now())) return;
        const length = this.#input.recording?.dataLength ?? 0;
        this.#timer ??= setTimeout(() => this.#update(this.#input.recording!, 'live'), Math.max(UPDATE_LOG_DEBOUNCE, (1000 * length) / MAX_WRITTEN));
    }

    abort(): void {
        if (this.isDone) return;
        this.isDone = true;
        if (this.#input.recording) this.#end(this.#input.recording);
        else if (this.#logId) this.#host.activityLog.remove({ id: this.#logId, oid: this.#host.instrumentId });
        this.#host.operationDone();
    }

    /** What comes next gets a row of its own. */
    #end(recording: PlotterRecording): void {
        this.#update(recording, 'success');
        this.#logId = this.#measured = undefined;
        this.#start = findStart();
    }

    #update(recording: PlotterRecording, state: 'live' | 'success'): void {
        clearTimeout(this.#timer);
        this.#timer = undefined;
        const { instrumentId: oid, activityLog } = this.#host;
        const message = JSON.stringify(describeRecording(recording, state, this.#measureRate(recording)));
        const changes = { oid, message, data: recording.data };
        if (this.#logId === undefined) this.#logId = activityLog.log({ ...ROW, ...changes });
        else activityLog.update(this.#logId, changes);
    }

    /** Points in a second. */
    #measureRate({ totalNumPoints: points }: PlotterRecording): number {
        const time = performance.now();
        const last = this.#measured;
        if (!last) this.#measured = { points, time, rate: 0 };
        else if (time - last.time >= RATE_INTERVAL) this.#measured = { points, time, rate: ((points - last.points) / (time - last.time)) * 1000 };
        return this.#measured!.rate;
    }
}
