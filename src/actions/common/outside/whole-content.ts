import { joinBytes } from '../../../base/common/bytes.ts';

/** All that a stream brings. */
export async function readWhole(stream: AsyncIterable<Uint8Array>): Promise<Uint8Array> {
    const chunks: Uint8Array[] = [];
    for await (const chunk of stream) chunks.push(chunk);
    return joinBytes(chunks);
}
