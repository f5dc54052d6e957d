import type { ByteStream } from '../../../platform/common/messages/stream.ts';

/** In bytes: what is sent at once. */
const PART = 1 << 18;

/** All that a stream brings. */
export async function joinBytes(stream: AsyncIterable<Uint8Array>): Promise<Uint8Array> {
    const chunks: Uint8Array[] = [];
    for await (const chunk of stream) chunks.push(chunk);
    const all = new Uint8Array(chunks.reduce((length, chunk) => length + chunk.length, 0));
    let position = 0;
    for (const chunk of chunks) {
        all.set(chunk, position);
        position += chunk.length;
    }
    return all;
}

/** Writes everything and ends the stream. */
export async function sendAll(stream: ByteStream, content: Uint8Array): Promise<void> {
    for (let start = 0; start < content.length; start += PART) await stream.write(content.subarray(start, start + PART));
    stream.end();
}
