import { createHash } from 'node:crypto';
import { createReadStream } from 'node:fs';

/** The bytes of a file, or those that it has where lines end as git keeps them. */
async function* read(path: string, keepsReturns: boolean): AsyncGenerator<Buffer> {
    let isHeld = false;
    for await (const piece of createReadStream(path, { highWaterMark: 1 << 20 }) as AsyncIterable<Buffer>) {
        if (keepsReturns) {
            yield piece;
            continue;
        }
        // A return at the end of a piece waits for what follows.
        const bytes: Buffer = isHeld ? Buffer.concat([Buffer.from('\r'), piece]) : piece;
        isHeld = bytes.at(-1) === 13;
        yield Buffer.from((isHeld ? bytes.subarray(0, -1) : bytes).toString('latin1').replaceAll('\r\n', '\n'), 'latin1');
    }
    if (isHeld) yield Buffer.from('\r');
}

async function hash(path: string, algorithm: string, keepsReturns: boolean): Promise<string> {
    let length = 0;
    for await (const piece of read(path, keepsReturns)) length += piece.length;
    const hash = createHash(algorithm).update(`blob ${length}\0`);
    for await (const piece of read(path, keepsReturns)) hash.update(piece);
    return hash.digest('hex');
}

/** Whether a file holds what git knows by this name. Git may have given it the line ends of this system. */
export async function hasContent(path: string, name: string): Promise<boolean> {
    const algorithm = name.length > 40 ? 'sha256' : 'sha1';
    return (await hash(path, algorithm, true)) === name || (await hash(path, algorithm, false)) === name;
}
