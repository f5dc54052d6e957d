import type { Writable } from 'node:stream';
import type { ByteStream } from '../../platform/common/messages/stream.ts';

/** Writes what a page sends until it ends the stream or has gone, no faster than the output takes it. Then the rest needn't be taken. The output stays open. */
export async function writeAll(stream: ByteStream, output: Writable): Promise<void> {
    try {
        for await (const chunk of stream) if (output.writable && !output.write(chunk)) await Promise.race([drained(output), stream.closed]);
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
