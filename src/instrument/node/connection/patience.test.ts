/*
 * A real loopback connection answers while a busy loop blocks the event loop, which shows that
 * `Patience` lets waiting data in first.
 */
import { once } from 'node:events';
import { type AddressInfo, connect, createServer } from 'node:net';
import { expect, test } from 'vitest';
import { Patience } from './patience.ts';

test('what came while the computer stood still is heard in time', async () => {
    const server = createServer(socket => socket.end('42')).listen(0, '127.0.0.1');
    await once(server, 'listening');
    const socket = connect((server.address() as AddressInfo).port, '127.0.0.1');
    await once(socket, 'connect');
    const events: string[] = [];
    socket.on('data', () => events.push('answer'));
    await new Promise<void>(resolve => {
        // The timer runs about 40 ms late, more than the 20 ms of a standstill, so `onEnd` waits
        // another 100 ms.
        new Patience().start(10, () => resolve(void events.push('end')));
        // Longer than anybody's patience.
        for (const start = performance.now(); performance.now() - start < 50; );
    });
    expect(events).toEqual(['answer', 'end']);
    server.close();
});
