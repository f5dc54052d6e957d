import type { Duplex } from 'node:stream';
import { delay } from '../../base/common/delay.ts';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import { describeNetworkError } from './describe-network-error.ts';
import { GatheredWrites } from './gathered-writes.ts';
import { writeAll } from './write-all.ts';

/** How long the other side may take none of the last bytes, in milliseconds. */
const PATIENCE = 5000;

/** Passes bytes between a socket and a page until one of them ends, no faster than the slower side takes them. */
export async function joinDuplex(duplex: Duplex, stream: ByteStream): Promise<void> {
    const received = new GatheredWrites(stream);
    duplex.on('error', error => void received.finish(describeNetworkError(error)));
    const closed = new Promise<void>(resolve => void duplex.once('close', resolve));
    void stream.closed.then(() => finish(duplex, closed));
    await Promise.all([receive(duplex, received), send(duplex, stream), closed]);
}

/** The other side may neither read nor hang up. */
async function finish(duplex: Duplex, closed: Promise<void>): Promise<void> {
    for (let left = Infinity; duplex.writableLength < left; await Promise.race([closed, delay(PATIENCE)])) left = duplex.writableLength;
    duplex.destroy();
}

async function receive(duplex: Duplex, received: GatheredWrites): Promise<void> {
    try {
        // Reading to the end must not throw away what still has to be sent.
        for await (const chunk of duplex.iterator({ destroyOnReturn: false })) await received.write(chunk);
    } catch {
        // The socket has failed, which its own event tells.
    }
    await received.finish();
}

async function send(duplex: Duplex, stream: ByteStream): Promise<void> {
    await writeAll(stream, duplex);
    // What the other side still says interests nobody any more.
    duplex.end(() => duplex.destroy());
}
