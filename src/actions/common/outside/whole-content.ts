import { joinBytes } from '../../../base/common/bytes.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';

/** In bytes: what is sent at once. */
const PART = 1 << 18;

/** All that a stream brings. */
export async function readWhole(stream: AsyncIterable<Uint8Array>): Promise<Uint8Array> {
    const chunks: Uint8Array[] = [];
    for await (const chunk of stream) chunks.push(chunk);
    return joinBytes(chunks);
}

/** Writes everything and ends the stream. */
export async function sendAll(stream: ByteStream, content: Uint8Array): Promise<void> {
    for (let start = 0; start < content.length; start += PART) await stream.write(content.subarray(start, start + PART));
    stream.end();
}
