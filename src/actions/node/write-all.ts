import type { Writable } from 'node:stream';
import type { ByteStream } from '../../platform/common/messages/stream.ts';

/** In bytes: whether the other side takes anything is seen by parts of this size. */
const PART = 1 << 16;

/** Writes what a page sends until it ends the stream or has gone, no faster than the output takes it. Then the rest needn't be taken. The output stays open. */
export async function writeAll(stream: ByteStream, output: Writable): Promise<void> {
    try {
        for await (const chunk of stream)
            for (let start = 0; start < chunk.length && output.writable; start += PART)
                if (!output.write(chunk.subarray(start, start + PART))) await Promise.race([drained(output), stream.closed]);
    } catch {
        // The page has gone.
    }
}

/** Completes when there is room again, or never will be. */
function drained(output: Writable): Promise<void> {
    return new Promise(resolve => {
        const end = () => {
            output.off('drain', end).off('close', end);
            resolve();
        };
        output.on('drain', end).on('close', end);
    });
}
