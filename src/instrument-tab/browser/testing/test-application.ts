/*
 * Starts what shortcuts need within the test's process: a database in a temporary folder, the
 * server, a simulated instrument and a real browser with the page. The order counts: the
 * instrument's record needs the port of the simulator, and the page needs that record, because it
 * waits until its first instrument is connected. Tests get handles on both ends, the page and the
 * connection behind it, and have to call `close` when they are done.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'esbuild';
import { chromium, type Page } from 'playwright-core';
import { activityLogStore } from '../../../history/common/activity-log-store.ts';
import { historySessionsStore } from '../../../history/common/history-sessions-store.ts';
import { serveHistory } from '../../../history/node/serve-history.ts';
import { instrumentStore } from '../../../instrument/common/instrument-store.ts';
import { InstrumentConnections } from '../../../instrument/node/instrument-connections.ts';
import { serveRunningScripts } from '../../../instrument/node/serve-running-scripts.ts';
import { SimulatedInstrument } from '../../../instrument/node/simulator/simulated-instrument.ts';
import { parametersOf } from '../../../instrument/node/testing/connection-parameters.ts';
import { setDatabaseBackend } from '../../../platform/common/database/database-backend.ts';
import { ApplicationDatabase } from '../../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../../platform/node/database/main-backend.ts';
import { serveNotices } from '../../../platform/node/database/page-notices.ts';
import { serveStores } from '../../../platform/node/database/serve-stores.ts';
import { Pages } from '../../../platform/node/messages/pages.ts';
import { serveScripts } from '../../../platform/node/scripts/serve-scripts.ts';
import { ApplicationServer } from '../../../platform/node/server/application-server.ts';
import { groupsStore } from '../../../shortcuts/common/groups-store.ts';
import { shortcutsStore } from '../../../shortcuts/common/shortcuts-store.ts';
import type { TestTab } from './shortcuts-page.tsx';

/** The parts of the application that shortcuts need, one connected instrument, and a page that lets tests use it. */
export async function startTestApplication() {
    // A folder of its own for each start keeps the database and the bundled page of one run away
    // from those of another.
    const folder = mkdtempSync(join(tmpdir(), 'shortcuts-'));
    const stores = [instrumentStore, activityLogStore, historySessionsStore, shortcutsStore, groupsStore];
    const database = new ApplicationDatabase(join(folder, 'storage.db'), { stores });
    // The promise never settles, so whatever asks for a worker here waits forever instead of
    // failing.
    const noWorkers = () => new Promise<never>(() => {});
    setDatabaseBackend(createMainBackend(database, noWorkers));

    const pages = new Pages();
    // The pages folder is still without the page at this point: `openPage` bundles it into there
    // before the browser asks for it.
    const server = await ApplicationServer.listen({ pages, pagesFolder: join(folder, 'pages'), withPort: true });
    serveNotices(pages, database.notifications);
    serveStores(pages, database, noWorkers);
    serveScripts(server.routes);
    const { activityLog } = serveHistory({ pages, routes: server.routes, database });
    const bench = await SimulatedInstrument.start();
    serveRunningScripts(pages);
    // Exists before the record is created below. By the time the page has opened, `get(id)!`
    // counts on a connection for that record.
    const connections = new InstrumentConnections({ pages, database, activityLog });
    const lastConnection = parametersOf({ ethernetParameters: { address: '127.0.0.1', port: bench.port } });
    const id = database.table(instrumentStore).create({ autoConnect: true, recordHistory: true, lastConnection });

    const [page, closePage] = await openPage(folder, server);
    return {
        database,
        bench,
        page,
        connection: connections.get(id)!,
        // Takes things down from the outside in: the browser before the server it talks to, the
        // connections before the simulator at their other end, the database after its users. The
        // folder goes last, as the database file lies in it.
        close: async () => {
            await closePage();
            connections.close();
            await server.close();
            await bench.close();
            database.close();
            rmSync(folder, { recursive: true });
        }
    };
}

/**
 * Answers the page together with a function that closes the whole browser, not just this page.
 */
async function openPage(folder: string, server: ApplicationServer): Promise<[Page, () => Promise<void>]> {
    // The entry name decides the file name, here `home.js`. esbuild splits code only for the `esm`
    // format, which the top-level `await` of the page needs as well.
    await build({
        entryPoints: { home: join(import.meta.dirname, 'shortcuts-page.tsx') },
        outdir: join(folder, 'pages'),
        bundle: true,
        splitting: true,
        format: 'esm',
        jsx: 'automatic',
        loader: { '.svg': 'file', '.png': 'file', '.woff2': 'file' }
    });
    // playwright-core brings no browser along, so the path must name an installed one; the
    // environment variable overrides the default.
    const browser = await chromium.launch({
        executablePath: process.env.BRIVON_BROWSER ?? '/usr/bin/chromium',
        args: ['--disable-quic', '--disable-background-networking', '--disable-component-update']
    });
    const page = await browser.newPage();
    await page.goto(server.createEntrance());
    // Evaluated inside the page. Until the page's module has finished there is no `tab`, and `?.`
    // turns that into a falsy answer, so the wait goes on instead of throwing.
    await page.waitForFunction(() => (globalThis as { tab?: TestTab }).tab?.instrument.isConnected);
    return [page, () => browser.close()];
}
