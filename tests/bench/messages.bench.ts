import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'esbuild';
import { WebSocketServer } from 'ws';
import { writeFileSafely } from '../../src/base/node/safe-write.ts';
import { Pages } from '../../src/platform/node/messages/pages.ts';
import { ApplicationServer } from '../../src/platform/node/server/application-server.ts';
import { echoService } from './echo-service.ts';
import { openBrowser, type PlainPage } from './plain-browser.ts';
import { measureByTurns, timeOf } from './times.ts';

const ROUNDS = 15;

export const name = 'Calls and saving';

export async function run() {
    const folder = mkdtempSync(join(tmpdir(), 'bench-'));
    try {
        return [
            { label: 'a call from a page and back, to a bare echo', value: await compareCalls(folder), limit: 2, unit: 'times' },
            { label: 'saving a text of 48 MB, to writing it in place', value: await compareSaving(folder), limit: 1.3, unit: 'times' }
        ];
    } finally {
        rmSync(folder, { recursive: true });
    }
}

async function compare(own: () => Promise<number>, bare: () => Promise<number>): Promise<number> {
    const [ownTime, bareTime] = await measureByTurns([own, bare], { warmUp: 1, rounds: ROUNDS });
    return ownTime! / bareTime!;
}

async function compareCalls(folder: string): Promise<number> {
    const pagesFolder = join(folder, 'pages');
    await build({ entryPoints: { home: 'tests/bench/messages-page.ts' }, outdir: pagesFolder, bundle: true, minify: true, format: 'esm' });
    const pages = new Pages();
    pages.serve(echoService, { echo: (_, number) => number });
    const server = await ApplicationServer.listen({ pages, pagesFolder, withPort: true });
    const bareServer = await openBareServer();
    const browser = openBrowser();
    const open = async (address: string) => {
        const page = await browser.open(address);
        while (!(await page.evaluate('!!globalThis.timeCalls').catch(() => false)));
        return page;
    };
    try {
        const [own, bare] = [await open(server.createEntrance()), await open(bareServer.address)];
        const time = (page: PlainPage) => page.evaluate<number>('timeCalls()');
        return await compare(() => time(own), () => time(bare));
    } finally {
        await browser.close();
        await server.close();
        bareServer.close();
    }
}

/** A page that sends a number through a WebSocket and gets it back, and nothing more. */
async function openBareServer() {
    const page = `<script>
        const socket = new WebSocket('ws://' + location.host);
        socket.onopen = () => globalThis.timeCalls = async () => {
            const start = performance.now();
            for (let call = 0; call < 1000; call++) {
                const answered = new Promise(resolve => socket.onmessage = resolve);
                socket.send(String(call));
                await answered;
            }
            return performance.now() - start;
        };
    </script>`;
    const server = createServer((_, response) => response.setHeader('content-type', 'text/html').end(page));
    new WebSocketServer({ server, perMessageDeflate: false }).on('connection', socket => socket.on('message', data => socket.send(String(data))));
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    return { address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`, close: () => server.close() };
}

/** Both wait until the disk has the text. */
function compareSaving(folder: string): Promise<number> {
    const text = 'All that a large project holds, line by line.\n'.repeat((48 << 20) / 46);
    const [safe, plain] = [join(folder, 'safe'), join(folder, 'plain')];
    return compare(
        () => timeOf(() => writeFileSafely(safe, text)),
        () => timeOf(() => writeFileSync(plain, text, { flush: true }))
    );
}
