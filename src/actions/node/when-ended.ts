import type { ByteStream } from '../../platform/common/messages/stream.ts';

/** Completes when the page has ended a stream in which it writes nothing, or has gone. */
export async function whenEnded(stream: ByteStream): Promise<void> {
    try {
        for await (const _ of stream);
    } catch {
        // Then the page has gone.
    }
}
