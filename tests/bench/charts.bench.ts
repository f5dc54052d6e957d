/*
 * Times how a browser page draws and moves recorded waveforms, against uPlot for the same number
 * of samples, and how its cursor does on a recording ten times as long. `run` bundles the page,
 * registers a loader over sample buffers held in memory, serves the page and waits until its
 * functions exist. `compare` and `measureCursor` then call these functions as text through
 * `evaluate` and get numbers back. They share one page and run one after the other, since a
 * picture has to be shown before it can be moved.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'esbuild';
import { serveCharts } from '../../src/charts/node/serve-charts.ts';
import { registerWaveformLoader } from '../../src/charts/node/waveforms.ts';
import { type DatabaseBackend, setDatabaseBackend } from '../../src/platform/common/database/database-backend.ts';
import { Pages } from '../../src/platform/node/messages/pages.ts';
import { ApplicationServer } from '../../src/platform/node/server/application-server.ts';
import { WorkerPool } from '../../src/platform/node/workers/worker-pool.ts';
import { openBrowser, type PlainPage } from './plain-browser.ts';
import { median } from './times.ts';

export const name = 'Charts, against uPlot with the same samples at the same width';

const MANY = 10_000_000;
const VERY_MANY = 100_000_000;
const ROUNDS = 5;
/** From all samples to fewer than there are pixels. */
const ZOOMS = [0.5, 0.1, 0.001, 0.0002, 0.00005];

export async function run() {
    const folder = mkdtempSync(join(tmpdir(), 'bench-'));
    const pagesFolder = join(folder, 'pages');
    await build({
        entryPoints: { home: 'tests/bench/charts-page.tsx' },
        outdir: pagesFolder,
        bundle: true,
        minify: true,
        format: 'esm',
        jsx: 'automatic',
        define: { 'process.env.NODE_ENV': '"production"' },
        loader: { '.woff2': 'dataurl' }
    });
    const workers = new WorkerPool(pathToFileURL(resolve('out/worker.js')), { databasePath: ':memory:' });
    setDatabaseBackend({ runService: workers.run } as DatabaseBackend);
    // The buffers are made before anything is timed. Their keys are lengths as text, because the
    // loader gets the length as part of an address.
    const recorded = new Map([MANY, VERY_MANY].map(length => [String(length), makeSamples(length)]));
    // Only the part before the slash picks the samples: '10000000/3' finds the buffer of
    // 10,000,000. An unknown length gives undefined.
    registerWaveformLoader('bench', async address => recorded.get(address.split('/')[0]!));
    const pages = new Pages();
    const server = await ApplicationServer.listen({ pages, pagesFolder, withPort: true });
    serveCharts(pages, server.routes);
    const browser = openBrowser();
    try {
        const page = await browser.open(server.createEntrance());
        // An evaluation that fails while the page is still loading counts as "not ready yet" and
        // is tried again.
        while (!(await page.evaluate('!!globalThis.showOwn').catch(() => false)));
        return [...(await compare(page)), ...(await measureCursor(page))];
    } finally {
        await browser.close();
        await server.close();
        await workers.close();
        // The folder goes last, because the server takes its pages from inside it.
        rmSync(folder, { recursive: true });
    }
}

async function compare(page: PlainPage) {
    const first: { own: number; other: number }[] = [];
    for (let round = 0; round < ROUNDS; round++) {
        const other = await page.evaluate<number>(`showOther(${MANY})`);
        // The round makes a new address each time, although the samples behind it stay the same.
        first.push({ other, own: await page.evaluate<number>(`showOwn('${MANY}/${round}')`) });
    }
    const pans: number[] = [];
    // Of 10,000,000 samples these parts are 5,000,000 down to 500. The first must stay 0.5, since
    // `pans[0]` is set against `panOther(0.5)`.
    for (const part of ZOOMS) pans.push(await page.evaluate<number>(`panOwn(${part})`));
    await page.evaluate(`showOther(${MANY})`);
    const otherPan = await page.evaluate<number>('panOther(0.5)');
    return [
        { label: 'first picture of 10,000,000 samples', value: median(first.map(({ own, other }) => own / other)), limit: 0.4, unit: 'x the time' },
        { label: 'moving it with half of them in view', value: pans[0]! / otherPan, limit: 0.1, unit: 'x the time' },
        { label: 'moving it at the slowest zoom', value: Math.max(...pans), limit: 4, unit: 'ms' }
    ];
}

async function measureCursor(page: PlainPage) {
    await page.evaluate(`showOwn('${VERY_MANY}/0')`);
    const times = [await page.evaluate<number>('moveCursor(false)'), await page.evaluate<number>('moveCursor(true)')];
    return [{ label: 'the cursor at both ends of 100,000,000 samples', value: Math.max(...times), limit: 16, unit: 'ms' }];
}

function makeSamples(length: number): SharedArrayBuffer {
    const buffer = new SharedArrayBuffer(length);
    const samples = new Uint8Array(buffer);
    // The two terms reach at most 96 and 99, so a sample is at most 195 and fits its byte. Sample
    // 4 is 124 % 97 = 27, and sample 16,384 is 12 + 1 = 13.
    for (let i = 0; i < length; i++) samples[i] = ((i * 31) % 97) + ((i >> 14) % 100);
    return buffer;
}
