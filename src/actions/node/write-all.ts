import type { Writable } from 'node:stream';
import type { ByteStream } from '../../platform/common/messages/stream.ts';

/** Writes what a page sends until it ends the stream or has gone, no faster than the output takes it. The output stays open. */
export async function writeAll(stream: ByteStream, output: Writable): Promise<void> {
    try {
        for await (const chunk of stream)
            if (output.writable && !output.write(chunk)) await new Promise(resolve => output.once('drain', resolve).once('close', resolve));
    } catch {
        // The page has gone.
    }
}
