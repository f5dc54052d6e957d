import { setImmediate } from 'node:timers/promises';
import { joinBytes } from '../../base/common/bytes.ts';
import { delay } from '../../base/common/delay.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';

/** Pieces that come sooner after others were sent travel together, in milliseconds. */
const INTERVAL = 4;
/** In bytes: who has more to say waits until the page has room. */
const ENOUGH = 1 << 16;

/** Lets small pieces travel to a page together when many come: each journey takes longer than to read what a small one says. */
export class GatheredWrites {
    private parts: Uint8Array[] = [];
    private length = 0;
    private sending: Promise<void> | undefined;
    private lastSent = -Infinity;

    constructor(private readonly stream: ByteStream) {}

    /** Completes when there is room for more. What the page doesn't want any more is dropped. */
    async write(part: Uint8Array): Promise<void> {
        this.parts.push(part);
        this.length += part.length;
        this.sending ??= this.send();
        if (this.length > ENOUGH) await this.sending;
    }

    /** Ends the stream behind all that was written, with an error if there was one. */
    async finish(error?: string): Promise<void> {
        await this.sending;
        if (error) this.stream.end(error);
        else await this.stream.finish();
    }

    private async send(): Promise<void> {
        while (this.parts.length > 0) {
            const pause = this.lastSent + INTERVAL - performance.now();
            await (pause > 0 ? delay(pause) : setImmediate());
            const parts = this.parts.splice(0);
            this.length = 0;
            this.lastSent = performance.now();
            await this.stream.write(parts.length === 1 ? parts[0]! : joinBytes(parts)).catch(() => {});
        }
        this.sending = undefined;
    }
}
