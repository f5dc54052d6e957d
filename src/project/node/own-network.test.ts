import dns from 'node:dns';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test, vi } from 'vitest';
import { fetchForProject } from './own-network.ts';

const agreed = vi.hoisted(() => new Set<string>());
/** What the name of a stranger stands for, each time that somebody looks. */
const lookups = vi.hoisted(() => [] as { address: string; family: number }[]);
vi.mock('node:dns/promises', async load => {
    const dns = await load<typeof import('node:dns/promises')>();
    return { ...dns, lookup: async (name: string, options: object) => (name === 'stranger.example' ? [lookups.shift()] : dns.lookup(name, options)) };
});
const interfaces = vi.hoisted(() => [] as { cidr: string; family: string }[]);
vi.mock('node:os', async load => ({ ...(await load<typeof import('node:os')>()), networkInterfaces: () => ({ eth0: interfaces }) }));
vi.mock('./project-agreements.ts', () => ({ isAgreedForProject: async (_: string, project: string, host: string) => agreed.has(`${project} ${host}`) }));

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
    expect([await fetchForProject(address, 'own'), asked]).toEqual([{ host: `127.0.0.1:${port}` }, []]);
    agreed.add(`own 127.0.0.1:${port}`);
    expect([await fetchForProject(address, 'own'), asked]).toEqual([{ host: `localhost:${port}` }, [`127.0.0.1:${port}/picture`]]);
    agreed.add(`own localhost:${port}`);
    expect(new TextDecoder().decode((await fetchForProject(address, 'own')) as Uint8Array)).toBe('done');
    expect(await fetchForProject(address, 'foreign')).toEqual({ host: `127.0.0.1:${port}` });
    server.close();
});

test.each([
    ['198.51.100.2/24', 'IPv4', '198.51.100.9'],
    ['198.51.100.2/24', 'IPv4', '[::ffff:c633:6409]'],
    ['2001:db8:5::2/128', 'IPv6', '[2001:db8:5::1]']
])('a device beside the computer, which is %s, is one of the own network', async (cidr, family, device) => {
    interfaces.splice(0, 1, { cidr, family });
    expect(await fetchForProject(`http://${device}:9/output?on`, 'foreign')).toEqual({ host: `${device}:9` });
});

test('a name that stands for a device as soon as it was checked leads nowhere near it', async () => {
    const asked: string[] = [];
    const server = createServer((_, response) => response.end(asked.push('device'))).listen(0, '127.0.0.1');
    await once(server, 'listening');
    const { port } = server.address() as AddressInfo;
    // The first answer is an address of the documentation, where nobody is.
    lookups.push({ address: '192.0.2.1', family: 4 }, { address: '127.0.0.1', family: 4 });
    // A connection that isn't told where to go looks by itself.
    const lookUpAgain = vi.spyOn(dns, 'lookup').mockImplementation(((_name: string, _options: object, answer: (...found: unknown[]) => void) => answer(null, lookups.splice(0, 1))) as never);
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const clock = setInterval(() => vi.advanceTimersByTime(20_000), 10);
    await expect(fetchForProject(`http://stranger.example:${port}/`, 'foreign')).rejects.toThrow();
    clearInterval(clock);
    vi.useRealTimers();
    lookUpAgain.mockRestore();
    expect([asked, lookups.length]).toEqual([[], 1]);
    server.close();
});
