/*
 * Compares the program's own ways with bare ones and reports ratios: calls from a page over the
 * application's server against a socket that sends text back, and safe saving against plain
 * writing. Both comparisons go through `compare`, which lets the two sides take turns and divides
 * their times. They share one temporary folder, which holds the bundled page and the saved texts
 * and is removed at the end, also after a failure.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'esbuild';
import { writeFileSafely } from '../../src/base/node/safe-write.ts';
import { Pages } from '../../src/platform/node/messages/pages.ts';
import { ApplicationServer } from '../../src/platform/node/server/application-server.ts';
import { openBareServer, openTimedPage } from './bare-server.ts';
import { echoService } from './echo-service.ts';
import { openBrowser } from './plain-browser.ts';
import { measureByTurns, timeOf } from './times.ts';

const ROUNDS = 15;
const CALLS = 1000;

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

/**
 * A ratio depends less on the computer than milliseconds do: 30 ms against 20 ms gives 1.5, and
 * twice as slow a machine gives the same.
 */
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
    // This echo parses nothing and looks nothing up, so what the other side takes beyond it is the
    // cost of the call layer.
    const bareServer = await openBareServer(socket => socket.on('message', data => socket.send(String(data))));
    const browser = openBrowser();
    try {
        const [own, bare] = [await openTimedPage(browser, server.createEntrance()), await openTimedPage(browser, bareServer.address)];
        // Both sides make the same number of calls, so the ratio of the totals is also that of
        // single calls.
        return await compare(() => own(CALLS), () => bare(CALLS));
    } finally {
        await browser.close();
        await server.close();
        bareServer.close();
    }
}

/** Both wait until the disk has the text. */
function compareSaving(folder: string): Promise<number> {
    // The line has 46 characters of one byte each, and `repeat` drops the fraction: 50,331,648 /
    // 46 gives 1,094,166 lines, 12 bytes short of 48 MiB.
    const text = 'All that a large project holds, line by line.\n'.repeat((48 << 20) / 46);
    const [safe, plain] = [join(folder, 'safe'), join(folder, 'plain')];
    return compare(
        () => timeOf(() => writeFileSafely(safe, text)),
        () => timeOf(() => writeFileSync(plain, text, { flush: true }))
    );
}
