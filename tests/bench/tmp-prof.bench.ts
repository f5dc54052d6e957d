/*
 * Compares filling the log through the application's database, until a page in a real browser has
 * reported the new rows, with inserting the same records directly through better-sqlite3. Each
 * round adds the same number of rows to both databases, so they grow alike. The page is bundled,
 * served and connected before the rounds begin, and a processor profile of it is recorded until it
 * is closed. Loading the module starts the run at once.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { build } from 'esbuild';
import { chromium } from 'playwright-core';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { serveNotices } from '../../src/platform/node/database/page-notices.ts';
import { Pages } from '../../src/platform/node/messages/pages.ts';
import { ApplicationServer } from '../../src/platform/node/server/application-server.ts';
import { arrivedEvent, CREATE_LOG, logStore } from './log-store.ts';

const ROWS = 10_000;
const ROUNDS = 9;

/**
 * Made once, outside the measured time, and used by both sides. The dates lie one millisecond
 * apart, and record 7 has the message "+3.3007E+00".
 */
const records = Array.from({ length: ROWS }, (_, i) => ({
    date: new Date(1.7e12 + i),
    oid: '12',
    type: 'instrument/answer',
    message: `+3.300${i}E+00`
}));

/**
 * Sorts a copy; of nine values it takes the one at index 4.
 */
const median = (values: number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1]!;

const measure = (work: () => void): number => {
    const start = performance.now();
    work();
    return performance.now() - start;
};

export async function run() {
    const folder = mkdtempSync(join(tmpdir(), 'bench-'));
    const database = new ApplicationDatabase(join(folder, 'storage.db'), { stores: [logStore] });
    const alone = new Database(join(folder, 'alone.db'));
    // In WAL mode with FULL, each commit is synced to the disk, which is part of the time of the
    // bare inserts.
    alone.pragma('journal_mode = WAL');
    alone.pragma('synchronous = FULL');
    alone.exec(CREATE_LOG);
    const page = await openPage(folder, database);
    try {
        const own: number[] = [];
        const bare: number[] = [];
        const insertAlone = insertInto(alone);
        for (let round = 0; round < ROUNDS; round++) {
            bare.push(measure(insertAlone));
            const start = performance.now();
            database.transaction('Fill', writer => {
                for (const record of records) writer.create(logStore, record);
            });
            // The transaction alone, printed below to tell writing apart from the wait for the
            // page.
            const w = performance.now() - start;
            // Rows add up over the rounds, so round 2 waits for 30,000.
            await page.hasRows(ROWS * (round + 1));
            own.push(performance.now() - start);
            console.log(bare.at(-1)!.toFixed(), w.toFixed(), own.at(-1)!.toFixed());
        }
        return [{ label: '10,000 records created and told to a watching page, against bare inserts', value: median(own) / median(bare), limit: 2, unit: 'times' }];
    } finally {
        await page.close();
        database.close();
        alone.close();
        rmSync(folder, { recursive: true });
    }
}

function insertInto(connection: Database.Database) {
    // Prepared once and used for all rows and rounds, so that parsing the statement is not
    // measured again.
    const insert = connection.prepare('INSERT INTO log(date, sid, oid, type, message, data, deleted, temporary) VALUES (?, ?, ?, ?, ?, ?, ?, ?)');
    // One transaction around all rows means one commit per call instead of 10,000.
    return connection.transaction(() => {
        for (const { date, oid, type, message } of records) insert.run(date.getTime(), null, oid, type, message, null, 0, 0);
    });
}

/** A page in a real browser, connected as every page of the application is. */
async function openPage(folder: string, database: ApplicationDatabase) {
    await build({ entryPoints: { home: 'tests/bench/database-page.ts' }, outdir: join(folder, 'pages'), bundle: true, format: 'esm', minify: false, define: { 'process.env.NODE_ENV': '"production"' } });
    const pages = new Pages();
    serveNotices(pages, database.notifications);
    // Below zero, so that hasRows(0) waits for the page's first report, even if that one says 0
    // rows.
    let rows = -1;
    let arrived = () => {};
    pages.on(arrivedEvent, (_, count) => {
        rows = count;
        arrived();
    });
    const server = await ApplicationServer.listen({ pages, pagesFolder: join(folder, 'pages'), withPort: true });
    const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--disable-quic', '--disable-background-networking', '--disable-component-update'] });
    const page = await browser.newPage();
    page.on('console', message => console.log(message.text()));
    await page.goto(server.createEntrance());
    const hasRows = async (count: number) => {
        // A report of fewer rows wakes the loop, which then waits anew. Only one waiter is kept at
        // a time, so calls must not overlap.
        while (rows < count) await new Promise<void>(resolve => (arrived = resolve));
    };
    await hasRows(0);
    const cdp = await page.context().newCDPSession(page);
    // Started only after the first report, so loading the page is not in the profile. The interval
    // is in microseconds.
    await cdp.send('Profiler.enable'); await cdp.send('Profiler.setSamplingInterval',{interval:200}); await cdp.send('Profiler.start');
    // The profile has to be fetched while the browser still runs. The target folder must exist
    // already, because writeFileSync does not create it.
    return { hasRows, close: async () => { const {profile}:any=await cdp.send('Profiler.stop'); (await import('node:fs')).writeFileSync('/tmp/dbwork/prof/p.cpuprofile',JSON.stringify(profile)); await browser.close(); await server.close(); } };
}
run().then(console.log);
