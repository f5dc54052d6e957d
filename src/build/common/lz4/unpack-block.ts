import { MIN_MATCH } from './format.ts';

/** Unpacks a bare LZ4 block of a known size. Throws when the block is damaged. */
export function unpackBlock(block: Uint8Array, size: number): Uint8Array<ArrayBuffer> {
    // No byte of a block stands for more.
    if (size > block.length * 255) fail();
    const output = new Uint8Array(size);
    let from = 0;
    let to = 0;
    const readLength = (length: number) => {
        if (length < 15) return length;
        for (let more = 255; more === 255; length += more) {
            if (from >= block.length) fail();
            more = block[from++]!;
        }
        return length;
    };
    while (from < block.length) {
        const token = block[from++]!;
        const literals = readLength(token >> 4);
        if (from + literals > block.length || to + literals > size) fail();
        output.set(block.subarray(from, from + literals), to);
        from += literals;
        to += literals;
        if (from === block.length) break;
        if (from + 2 > block.length) fail();
        const distance = block[from]! | (block[from + 1]! << 8);
        from += 2;
        const end = to + readLength(token & 15) + MIN_MATCH;
        if (distance === 0 || distance > to || end > size) fail();
        // Byte by byte: a match may go on in what it has just written.
        for (; to < end; to++) output[to] = output[to - distance]!;
    }
    if (to !== size) fail();
    return output;
}

function fail(): never {
    throw new Error('The compressed data is damaged');
}
