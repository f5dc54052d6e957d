import { type FileStateMessage, type FileTransferState, isTransferDone } from '../../../common/files/file-state.ts';
import type { IncomingBlock } from '../log/activity-log.ts';
import type { LongOperation, LongOperationHost } from '../long-operation.ts';
import { Patience } from '../patience.ts';

/** A transfer without data for so long has failed, in milliseconds. */
export const CONF_FILE_TRANSFER_TIMEOUT_MS = 10_000;

/** The speed is measured, and progress recorded, this often at most, in milliseconds. */
const PROGRESS_INTERVAL = 100;

/** From this length on, bytes are stored in the background. */
const MANY_BYTES = 1 << 20;

/** A file on its way, and the history row that shows how far it is. */
export abstract class FileTransfer implements LongOperation {
    readonly kind = 'file-transfer';
    state: FileTransferState | undefined;
    error: string | undefined;
    protected host: LongOperationHost;
    /** What has many bytes keeps them here while they come. */
    protected block: IncomingBlock | undefined;
    #type: string;
    #logId: string | undefined;
    #patience = new Patience();
    #measured: { length: number; time: number; speed: number } | undefined;
    #lastUpdate = 0;
    #nextUpdate: NodeJS.Timeout | undefined;

    constructor(host: LongOperationHost, type: 'instrument/file-download' | 'instrument/file-upload') {
        this.host = host;
        this.#type = type;
    }

    get isDone(): boolean {
        return isTransferDone(this.state);
    }

    /** The row as it was last written, without its data. */
    get logEntry(): { id: string; oid: string; type: string; message: string } {
        return { id: this.#logId!, oid: this.host.instrumentId, type: this.#type, message: JSON.stringify(this.message()) };
    }

    abstract readonly isListening: boolean;
    abstract receive(bytes: Uint8Array, endOfMessage?: boolean): Uint8Array | undefined;
    abstract abort(): void;
    protected abstract message(): FileStateMessage;
    protected abstract onTimeout(): void;

    /** Writes the row, or changes it to what is true now. Progress is written now and then only. */
    protected updateRow(data?: Uint8Array): void {
        const now = performance.now();
        const wait = this.#logId !== undefined && this.state === 'progress' ? this.#lastUpdate + PROGRESS_INTERVAL - now : 0;
        if (wait > 0) {
            this.#nextUpdate ??= setTimeout(() => this.updateRow(), wait);
            return;
        }
        this.#forgetUpdate();
        this.#lastUpdate = now;
        const { instrumentId: oid, activityLog } = this.host;
        const changes = { oid, message: JSON.stringify(this.message()), ...(data && { data }) };
        if (this.#logId === undefined) this.#logId = activityLog.log({ type: this.#type, ...changes });
        else if (data && data.length >= MANY_BYTES) void this.#takeBlock(data.length).store(this.#logId, changes);
        else activityLog.update(this.#logId, changes);
    }

    /** The row will get so many bytes, in place of any that were expected before; `block` is told how far they have come. */
    protected expectBlock(length: number): void {
        this.block?.discard();
        this.block = length >= MANY_BYTES ? this.host.activityLog.openBlock(length) : undefined;
    }

    /** Starts to wait for data anew. */
    protected awaitData(timeout: number): void {
        if (!this.isDone) this.#patience.start(timeout, () => this.onTimeout());
    }

    protected stopWaiting(): void {
        this.#patience.stop();
        this.#forgetUpdate();
        this.block?.discard();
        this.block = undefined;
    }

    /** Bytes per second, measured over at least 100 ms. */
    protected transferSpeed(length: number): number {
        const time = performance.now();
        const last = this.#measured;
        if (!last) this.#measured = { length, time, speed: 0 };
        else if (time - last.time >= PROGRESS_INTERVAL)
            this.#measured = { length, time, speed: (1000 * (length - last.length)) / (time - last.time) };
        return this.#measured!.speed;
    }

    #forgetUpdate(): void {
        clearTimeout(this.#nextUpdate);
        this.#nextUpdate = undefined;
    }

    #takeBlock(length: number): IncomingBlock {
        const block = this.block ?? this.host.activityLog.openBlock(length);
        this.block = undefined;
        return block;
    }
}
