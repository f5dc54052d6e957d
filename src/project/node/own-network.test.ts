import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test, vi } from 'vitest';
import { fetchForProject } from './own-network.ts';

const agreed = vi.hoisted(() => new Set<string>());
vi.mock('../../platform/node/agreements.ts', () => ({ isAgreed: async (_: string, host: string) => agreed.has(host) }));

test('a device of the own network is asked for nothing before the user agrees, also where another address leads there', async () => {
    const asked: string[] = [];
    const server = createServer(({ headers, url }, response) => {
        asked.push(`${headers.host}${url}`);
        if (url === '/picture') response.writeHead(302, { location: `http://localhost:${port}/output?on` });
        response.end('done');
    }).listen(0);
    await once(server, 'listening');
    const { port } = server.address() as AddressInfo;
    const address = `http://127.0.0.1:${port}/picture`;
    expect([await fetchForProject(address), asked]).toEqual([{ host: `127.0.0.1:${port}` }, []]);
    agreed.add(`127.0.0.1:${port}`);
    expect([await fetchForProject(address), asked]).toEqual([{ host: `localhost:${port}` }, [`127.0.0.1:${port}/picture`]]);
    agreed.add(`localhost:${port}`);
    expect(new TextDecoder().decode((await fetchForProject(address)) as Uint8Array)).toBe('done');
    server.close();
});
