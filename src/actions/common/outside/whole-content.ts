import { joinBytes } from '../../../base/common/bytes.ts';

/** In bytes: no text can be longer. What has no end must not fill the memory. */
const MAX_LENGTH = 1 << 29;

/** All that a stream brings. */
export async function readWhole(stream: AsyncIterable<Uint8Array>): Promise<Uint8Array> {
    const chunks: Uint8Array[] = [];
    let length = 0;
    for await (const chunk of stream) {
        length += chunk.length;
        if (length > MAX_LENGTH) throw new Error('More than 512 MB have come, which is too much for one value');
        chunks.push(chunk);
    }
    return joinBytes(chunks);
}
