import { delay } from '../../../base/common/delay.ts';
import { IpcConnection } from '../../../instrument/browser/ipc-connection.ts';
import type { SendOptions } from '../../../instrument/common/send-options.ts';
import type { UploadInstructions } from '../../../instrument/common/upload-instructions.ts';

/**
 * The connection that one run of a script has for itself. Its errors tell which line of the script has asked, and what
 * the script holds can be taken back.
 */
export class ScriptConnection extends IpcConnection {
    #pending = new Set<Promise<unknown>>();

    override acquire(traceEnabled: boolean): Promise<void> {
        return this.#follow(super.acquire(traceEnabled));
    }

    override send(command: string, options?: SendOptions): Promise<unknown> {
        return this.#follow(super.send(command, options));
    }

    override query(command: string, options?: SendOptions): Promise<unknown> {
        return this.#follow(super.query(command, options));
    }

    override upload(instructions: UploadInstructions, onSuccess?: () => void, onError?: (error: string) => void): void {
        const uploaded = new Promise<void>(resolve => {
            const succeeded = () => {
                onSuccess?.();
                resolve();
            };
            const failed = (error: string) => {
                onError?.(error);
                resolve();
            };
            super.upload(instructions, succeeded, failed);
        });
        void this.#follow(uploaded);
    }

    /** The script has ended. What it began without waiting may still need the lock, unless the script has failed. */
    async finish({ hasFailed }: { hasFailed: boolean }): Promise<void> {
        if (hasFailed) this.#letGo();
        while (this.#pending.size) {
            await Promise.allSettled(this.#pending);
            // The script's own callbacks come first: they may begin the next request.
            await delay(0);
        }
        // One of them may have got the lock only now.
        this.#letGo();
    }

    #letGo(): void {
        this.offRead();
        this.release();
    }

    #follow<Result>(request: Promise<Result>): Promise<Result> {
        const { stack = '' } = new Error();
        const followed = request.catch(error => {
            if (error instanceof Error) error.stack = stack.replace(/^Error/, () => `${error.name}: ${error.message}`);
            throw error;
        });
        this.#pending.add(followed);
        const done = () => void this.#pending.delete(followed);
        followed.then(done, done);
        return followed;
    }
}
