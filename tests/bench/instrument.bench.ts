/*
 * Measures what the application adds to talking with an instrument, by running its database,
 * workers, connections and page server against a bench instrument on this machine. It sets all
 * this up in a temporary folder, compares queries from a page with those of a bare page and of a
 * flow, and repeats them while three other instruments stream. Then it reads large blocks and
 * reconnects many times. The order matters: the quiet figures come before the streams, and the
 * streams end before the blocks are timed. Most figures are ratios, so that the speed of the
 * machine largely cancels out.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'esbuild';
import { decodersOfImages } from '../../scripts/image-decoders.mjs';
import { delay } from '../../src/base/common/delay.ts';
import { activityLogStore } from '../../src/history/common/activity-log-store.ts';
import { historySessionsStore } from '../../src/history/common/history-sessions-store.ts';
import { ActivityLogWriter } from '../../src/history/node/activity-log-writer.ts';
import type { ConnectionParameters } from '../../src/instrument/common/connection-parameters.ts';
import type { BlockAnswer } from '../../src/instrument/common/connection-service.ts';
import { ConnectionState } from '../../src/instrument/common/connection-state.ts';
import { getDefaultConnectionParameters } from '../../src/instrument/common/extension/instrument-defaults.ts';
import { instrumentStore } from '../../src/instrument/common/instrument-store.ts';
import type { Connection } from '../../src/instrument/node/connection/connection.ts';
import { InstrumentConnections } from '../../src/instrument/node/instrument-connections.ts';
import { setDatabaseBackend } from '../../src/platform/common/database/database-backend.ts';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { startCheckpoints } from '../../src/platform/node/database/checkpoints.ts';
import { createMainBackend } from '../../src/platform/node/database/main-backend.ts';
import { type PageConnection, Pages } from '../../src/platform/node/messages/pages.ts';
import { ApplicationServer } from '../../src/platform/node/server/application-server.ts';
import { WorkerPool } from '../../src/platform/node/workers/worker-pool.ts';
import { openBareServer, openTimedPage } from './bare-server.ts';
import { startBenchInstrument } from './bench-instrument.ts';
import { instrumentBenchService, QUERIES_PER_ROUND } from './instrument-bench-service.ts';
import { openBrowser } from './plain-browser.ts';
import { measureByTurns, median } from './times.ts';

export const name = 'Instruments';

const TURNS = 9;
const ROUNDS = 20;
const BLOCKS = 51;
const BLOCK_LENGTH = 10_000_000;
const RECONNECTS = 1000;

export async function run() {
    const folder = mkdtempSync(join(tmpdir(), 'bench-'));
    const instrument = await startBenchInstrument();
    const database = new ApplicationDatabase(join(folder, 'storage.db'), { stores: [instrumentStore, historySessionsStore, activityLogStore] });
    const workers = new WorkerPool(pathToFileURL('out/worker.js'), { databasePath: database.path });
    setDatabaseBackend(createMainBackend(database, workers.run));
    const stopCheckpoints = startCheckpoints(database);
    // All four instruments in the database get this same port, so the one bench instrument serves
    // several connections at once.
    const parameters = { ...getDefaultConnectionParameters({}), ethernetParameters: { address: '127.0.0.1', port: instrument.port } };
    const pages = new Pages();
    const activityLog = new ActivityLogWriter(database);
    const connections = new InstrumentConnections({ pages, database, activityLog });
    const page = await openPage(folder, pages);
    const bare = await openBarePage(page.browser, instrument.port);
    try {
        // The first instrument is the one that gets asked. The other three stay quiet until they
        // are told to stream.
        const [id, ...streaming] = await addInstruments(database, connections, parameters, 4);
        // The page answers one mean for each of the 20 rounds, and their median keeps a few
        // disturbed rounds from moving the figure.
        const ask = async () => median(await page.connection.client(instrumentBenchService).query(id!, ROUNDS));
        // The bare page asks as often as the other one does, and its time is divided down to a
        // single query, so that both numbers have the same unit.
        const askBare = async () => (await bare.time(ROUNDS * QUERIES_PER_ROUND)) / ROUNDS / QUERIES_PER_ROUND;
        // They take turns, so that both see the same machine.
        const [alone, plain] = (await measureByTurns([ask, askBare], { warmUp: 1, rounds: TURNS })) as [number, number];
        const askByFlow = () => page.connection.client(instrumentBenchService).queryByFlow(id!, ROUNDS);
        // A flow asks without a pause, so its rounds can't be told apart: here the page's count as one, too.
        const askAtOnce = async () => {
            const times = await page.connection.client(instrumentBenchService).query(id!, ROUNDS);
            return times.reduce((sum, time) => sum + time, 0) / times.length;
        };
        const [byFlow, byPage] = (await measureByTurns([askByFlow, askAtOnce], { warmUp: 1, rounds: TURNS })) as [number, number];
        // The streams start only now, because the figure beside them is divided by the quiet one
        // taken above.
        for (const other of streaming) await connections.get(other)!.send('STREAM');
        const besideStreams = await ask();
        // Streams that went on would take time from the block measurements that follow.
        for (const other of streaming) connections.get(other)!.disconnect();
        const { received, stored } = await measureBlocks(instrument.port, connections.get(id)!, activityLog);
        // The reconnects are counted while this list is made, after all the other figures are
        // known, so breaking the connection a thousand times can't disturb them.
        return [
            { label: 'a query from a page and back, against a bare page and two sockets', value: alone / plain, limit: 1.7, unit: 'times' },
            { label: 'a query from a page and back', value: alone * 1000, unit: 'µs' },
            { label: 'the same by a flow, against the page', value: byFlow / byPage, limit: 1.5, unit: 'times' },
            { label: 'a query from a page and back while three instruments stream', value: besideStreams / alone, limit: 2, unit: 'times' },
            { label: 'a block of 10 MB received, against a bare socket', value: received, limit: 2, unit: 'times' },
            { label: 'the same until it is stored and read from the history', value: stored, limit: 2, unit: 'times' },
            { label: `files left open by ${RECONNECTS} reconnects`, value: await countLeftOpen(connections.get(id)!), limit: 0, unit: 'files' }
        ];
    } finally {
        // What uses the database goes before the database itself: the pages, the connections, the
        // checkpoints and the workers. The folder goes last, since the database file and the built
        // page lie in it.
        bare.close();
        await page.close();
        connections.close();
        stopCheckpoints();
        await workers.close();
        database.close();
        await instrument.close();
        rmSync(folder, { recursive: true });
    }
}

async function addInstruments(database: ApplicationDatabase, connections: InstrumentConnections, lastConnection: ConnectionParameters, count: number) {
    // Nothing here calls connect. With autoConnect set the connections come up by themselves, and
    // the loop below only waits for them.
    const ids = Array.from({ length: count }, () => database.table(instrumentStore).create({ recordHistory: true, autoConnect: true, lastConnection }));
    for (const id of ids) await reachConnected(connections.get(id)!);
    return ids;
}

/**
 * Looks at the state once per turn of the event loop. Waiting with setImmediate lets socket events
 * run between two looks, which promises that resolve at once would not. It knows no time limit, so
 * it suits only a connection that is on its way.
 */
async function reachConnected(connection: Connection): Promise<void> {
    while (connection.status.state !== ConnectionState.CONNECTED) await new Promise(setImmediate);
}

/**
 * Bundles the bench page, serves it through the application's own server and opens it in a
 * browser. It answers only after the page has connected, so that the caller can use the connection
 * at once.
 */
async function openPage(folder: string, pages: Pages) {
    await build({
        entryPoints: { home: 'tests/bench/instrument-page.ts' },
        outdir: join(folder, 'pages'),
        bundle: true,
        format: 'esm',
        minify: true,
        loader: { '.wasm': 'binary' },
        plugins: [decodersOfImages],
        define: { 'process.env.NODE_ENV': '"production"' }
    });
    // The listener is in place before the browser opens the page, otherwise the page could connect
    // unnoticed and the wait below would not end.
    const connected = new Promise<PageConnection>(resolve => pages.onConnect(resolve));
    const server = await ApplicationServer.listen({ pages, pagesFolder: join(folder, 'pages'), withPort: true });
    const browser = openBrowser();
    await browser.open(server.createEntrance());
    return {
        browser,
        connection: await connected,
        close: async () => {
            await browser.close();
            await server.close();
        }
    };
}

/** A page that asks the instrument over two sockets, with nothing else between. */
async function openBarePage(browser: ReturnType<typeof openBrowser>, port: number) {
    const server = await openBareServer(page => {
        // With noDelay a short command leaves at once, instead of being held back until earlier
        // bytes are acknowledged.
        const instrument = connect({ port, host: '127.0.0.1', noDelay: true });
        // The content of the message isn't read: whatever the page sends stands for one query.
        page.on('message', () => instrument.write('MEAS?\n'));
        page.on('close', () => instrument.destroy());
        instrument.on('data', data => page.send(String(data)));
    });
    return { time: await openTimedPage(browser, server.address), close: server.close };
}

/** How much longer a block takes through the application. Both take turns here too. */
async function measureBlocks(port: number, connection: Connection, activityLog: ActivityLogWriter) {
    const socket = connect({ port, host: '127.0.0.1' });
    let length = 0;
    let complete = () => {};
    socket.on('data', bytes => {
        length += bytes.length;
        // A definite-length block of 10,000,000 bytes begins with #8 and eight digits, ten bytes
        // in all. So the count passes this bound with the first byte that follows the data.
        if (length > BLOCK_LENGTH + 10) complete();
    });
    const times = { bare: [] as number[], received: [] as number[], stored: [] as number[] };
    for (let round = 0; round < BLOCKS; round++) {
        let start = performance.now();
        // Without this the bytes of the last round would complete the new one as soon as its first
        // chunk came.
        length = 0;
        socket.write('BLOCK?\n');
        // No data event can run between the write and this line, as both belong to the same turn,
        // so the right callback is in place when the answer comes.
        await new Promise<void>(resolve => (complete = resolve));
        times.bare.push(performance.now() - start);
        start = performance.now();
        const { logEntry } = (await connection.send('BLOCK?', { isQuery: true })) as BlockAnswer;
        times.received.push(performance.now() - start);
        const stored = await activityLog.readData(activityLogStore.storeName, logEntry.id);
        // The clock still runs from the sending of the command, so this time includes that of
        // receiving.
        times.stored.push(performance.now() - start);
        // A short entry would make the reading look faster than it is, so it ends the bench
        // instead of giving a figure.
        if (stored?.length !== BLOCK_LENGTH) throw new Error('The history has not all bytes');
        // The next round begins when the bytes have moved into the database.
        await activityLog.finish();
    }
    socket.destroy();
    const bare = median(times.bare);
    return { received: median(times.received) / bare, stored: median(times.stored) / bare };
}

async function countLeftOpen(connection: Connection): Promise<number> {
    // Linux lists the open files of a process in this folder. On other platforms both counts are
    // 0, and so is the figure.
    const openFiles = () => (process.platform === 'linux' ? readdirSync('/proc/self/fd').length : 0);
    const reconnect = async () => {
        connection.disconnect();
        connection.connect();
        await reachConnected(connection);
    };
    // One reconnect comes before the first count, so that what is opened once and then kept
    // doesn't look like something left behind.
    await reconnect();
    const before = openFiles();
    for (let round = 0; round < RECONNECTS; round++) await reconnect();
    // Worker threads may have the database open for a moment.
    let left = Infinity;
    // Keeps the smallest of up to 20 looks, 50 ms apart, and stops once nothing is left over.
    // Differences of 3, 1 and 0 end the loop after the third look with 0.
    for (let attempt = 0; attempt < 20 && left > 0; attempt++) {
        await delay(50);
        left = Math.min(left, openFiles() - before);
    }
    // Fewer open files than before give a negative difference, which counts as none.
    return Math.max(left, 0);
}
