/*
 * Runs `fetchBytes` against a local server that falls silent, at once or after one piece, and
 * expects it to give up.
 */
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, expect, test, vi } from 'vitest';
import { fetchBytes } from './fetch-url.ts';

afterEach(() => void vi.useRealTimers());

test.each([
    ['never answers', () => {}],
    ['never ends its answer', (response: ServerResponse) => void response.write('{')]
])('a server that %s is given up', async (_, answer) => {
    const server = createServer((_, response) => answer(response));
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    // `setInterval` stays real and drives the faked clock: each tick passes 20 s, more than the 15
    // s of patience.
    const clock = setInterval(() => vi.advanceTimersByTime(20_000), 10);
    await expect(fetchBytes(`http://127.0.0.1:${(server.address() as AddressInfo).port}/`)).rejects.toThrow('does not answer');
    clearInterval(clock);
    // The unfinished answers would otherwise keep the server from closing.
    server.closeAllConnections();
    server.close();
});
