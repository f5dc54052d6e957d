/*
 * Opens a real connection on this computer and feeds `endWhenLost` made-up delivery figures, while
 * a fake clock drives its looks.
 */
import { once } from 'node:events';
import { connect, createServer, type Socket } from 'node:net';
import { afterEach, expect, it, vi } from 'vitest';
import { type Delivery, endWhenLost } from './quiet-connection.ts';

afterEach(() => vi.useRealTimers());

/** The second one looks after silence as the first is told to. */
async function openConnection(look?: () => Delivery): Promise<{ near: Socket; far: Socket; end: () => void }> {
    // Only intervals are faked; the sockets still need the real event loop to connect.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    const server = createServer().listen(0, '127.0.0.1');
    await once(server, 'listening');
    const near = connect((server.address() as { port: number }).port, '127.0.0.1');
    // The socket is still connecting here, so the interval starts with its `connect` event, which
    // is awaited below.
    endWhenLost(near, look);
    const [[far]] = await Promise.all([once(server, 'connection'), once(near, 'connect')]);
    return { near, far, end: () => [near.destroy(), far.destroy(), server.close()] };
}

it('ends a connection when nobody has received what was sent, however much that was', async () => {
    const delivery = { failures: 3, silence: 19_000 };
    const { near, end } = await openConnection(() => delivery);
    // Listens before the connection is lost: an `error` event without a listener would be thrown.
    const failure = once(near, 'error');
    vi.advanceTimersByTime(2000);
    expect(near.destroyed).toBe(false);
    // The next look reads this same object: 21,000 is over the limit of 20,000, where 19,000 was
    // not, and 3 failures are more than 1.
    delivery.silence = 21_000;
    vi.advanceTimersByTime(2000);
    expect(await failure).toMatchObject([{ code: 'ETIMEDOUT' }]);
    end();
});
