import type { Duplex } from 'node:stream';
import type { ByteStream } from '../../platform/common/messages/stream.ts';
import { describeNetworkError } from './describe-network-error.ts';
import { writeAll } from './write-all.ts';

/** How long the last bytes may take to go out, in milliseconds. */
const FLUSH_TIME = 5000;

/** Passes bytes between a socket and a page until one of them ends, no faster than the slower side takes them. */
export async function joinDuplex(duplex: Duplex, stream: ByteStream): Promise<void> {
    duplex.on('error', error => stream.end(describeNetworkError(error)));
    const closed = new Promise<void>(resolve => void duplex.once('close', resolve));
    await Promise.all([receive(duplex, stream), send(duplex, stream)]);
    const timer = setTimeout(() => duplex.destroy(), FLUSH_TIME);
    await closed;
    clearTimeout(timer);
}

async function receive(duplex: Duplex, stream: ByteStream): Promise<void> {
    try {
        // Reading to the end must not throw away what still has to be sent.
        for await (const chunk of duplex.iterator({ destroyOnReturn: false })) await stream.write(chunk);
    } catch {
        // The page has ended the stream, or the socket has failed, which its own event tells.
    }
    stream.end();
}

async function send(duplex: Duplex, stream: ByteStream): Promise<void> {
    await writeAll(stream, duplex);
    // What the other side still says interests nobody any more.
    duplex.end(() => duplex.destroy());
}
