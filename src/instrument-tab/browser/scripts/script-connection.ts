import { delay } from '../../../base/common/delay.ts';
import { IpcConnection } from '../../../instrument/browser/ipc-connection.ts';
import type { SendOptions } from '../../../instrument/common/send-options.ts';
import type { UploadInstructions } from '../../../instrument/common/upload-instructions.ts';
import { STOPPED } from './running-shortcut.ts';

/** What fails at once tells so after this time, in milliseconds: a loop that goes on whatever happens must leave the page some. */
const PAUSE = 10;
/** What has taken longer has left it enough. */
const LONG = 25;
/** It grows while everything fails, as when the instrument is gone for the night. */
const LONGEST_PAUSE = 1000;

/**
 * The connection that one run of a script has for itself. Its errors tell which line of the script has asked, what the
 * script holds can be taken back, and a script that is stopped can't reach the instrument any more.
 */
export class ScriptConnection extends IpcConnection {
    /** What the script has asked and not heard yet, each with the way to let it fail. */
    #pending = new Map<Promise<unknown>, (error: Error) => void>();
    /** So many of its own are on their way. */
    #uploads = 0;
    #isStopped = false;
    #hasEnded = false;
    /** In a row, of requests that failed at once. */
    #failures = 0;
    /** So many have still to be told. */
    #untold = 0;

    override acquire(traceEnabled: boolean): Promise<void> {
        return this.#follow(() => super.acquire(traceEnabled));
    }

    protected override request(command: string, options?: SendOptions): Promise<unknown> {
        return this.#follow(() => super.request(command, options));
    }

    override sendAtOnce(command: string): Promise<void> {
        return this.#follow(() => super.sendAtOnce(command));
    }

    override upload(instructions: UploadInstructions, onSuccess?: () => void, onError?: (error: string) => void): void {
        const send = (upload: IpcConnection['upload']) =>
            new Promise<void>(resolve => {
                const succeeded = () => {
                    onSuccess?.();
                    resolve();
                };
                const failed = (error: string) => {
                    // Whoever has stopped it is told so.
                    if (!this.#isStopped) onError?.(error);
                    resolve();
                };
                this.#uploads++;
                upload(instructions, succeeded, failed);
            }).finally(() => this.#uploads--);
        // Who waits for the upload of somebody else must not stop that one.
        const sendAlone = () => {
            const alone = new IpcConnection(this.instrument);
            return alone.talk(async () => {
                if (!this.#isStopped) await send(alone.upload.bind(alone));
            });
        };
        this.#follow(() => (this.holdsLock ? send(super.upload.bind(this)) : sendAlone())).catch((error: Error) => onError?.(error.message));
    }

    /** Whatever the script asks or has asked fails. */
    stop(): void {
        this.#isStopped = true;
        for (const refuse of this.#pending.values()) refuse(new Error(STOPPED));
        this.giveUp().catch(() => {});
        if (this.#uploads > 0) this.abortLongOperation().catch(() => {});
    }

    protected override checkOpen(): void {
        if (this.#isStopped) throw new Error(STOPPED);
    }

    /** The script has ended. What it began without waiting may still need the lock, unless the script has failed. */
    async finish({ hasFailed }: { hasFailed: boolean }): Promise<void> {
        this.#hasEnded = true;
        if (hasFailed) this.#letGo();
        while (this.#pending.size || this.#untold) {
            await Promise.allSettled(this.#pending.keys());
            // The script's own callbacks come first: they may begin the next request.
            await delay(this.#untold ? PAUSE : 0);
        }
        // One of them may have got the lock only now.
        this.#letGo();
    }

    #letGo(): void {
        this.offRead();
        this.release();
    }

    async #follow<Result>(start: () => Promise<Result>): Promise<Result> {
        // Its text takes long to make, and is wanted only when something fails.
        const place = new Error();
        const begin = performance.now();
        try {
            if (this.#isStopped) throw new Error(STOPPED);
            const result = await this.#untilStopped(start());
            this.#failures = 0;
            return result;
        } catch (error) {
            if (performance.now() - begin < LONG || this.#isStopped) await this.#tellLater();
            if (error instanceof Error) error.stack = (place.stack ?? '').replace(/^Error/, () => `${error.name}: ${error.message}`);
            throw error;
        }
    }

    #untilStopped<Result>(request: Promise<Result>): Promise<Result> {
        return new Promise((resolve, reject) => {
            this.#pending.set(request, reject);
            const done = () => this.#pending.delete(request);
            request.then(
                result => {
                    done();
                    resolve(result);
                },
                error => {
                    done();
                    reject(error);
                }
            );
        });
    }

    async #tellLater(): Promise<void> {
        // Nobody waits any more for a script that goes on though it was stopped: it stays where it is for good.
        if (this.#isStopped && this.#hasEnded) return new Promise(() => {});
        this.#untold++;
        await delay(this.#isStopped ? PAUSE : Math.min(PAUSE * 2 ** this.#failures++, LONGEST_PAUSE));
        this.#untold--;
    }
}
