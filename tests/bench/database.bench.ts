/*
 * Measures what the application database costs on top of plain better-sqlite3, as ratios of times.
 * Writing is compared first, once with the records created in this process and once by a page in a
 * real browser, and both times the clock stops only when the page has reported the rows as
 * arrived. Paging is compared afterwards and reads the rows that writing has left in both files,
 * so the order must stay.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { build } from 'esbuild';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { serveNotices } from '../../src/platform/node/database/page-notices.ts';
import { readPage } from '../../src/platform/node/database/read-page.ts';
import { serveStores } from '../../src/platform/node/database/serve-stores.ts';
import { Pages } from '../../src/platform/node/messages/pages.ts';
import { ApplicationServer } from '../../src/platform/node/server/application-server.ts';
import { CREATE_LOG, createRecords, arrivedEvent, fillEvent, logStore } from './log-store.ts';
import { openBrowser } from './plain-browser.ts';
import { measureByTurns, timeOf } from './times.ts';

/** Rounds that let both sides warm up, and rounds that count. */
const WARM_UP = 4;
const ROUNDS = 9;

/**
 * One list for the writes of both sides in this process, built outside the timed parts.
 */
const records = createRecords();

interface Figure {
    label: string;
    value: number;
    limit: number;
    unit: string;
}

export const name = 'Application database';

/** The database figures, each against better-sqlite3 alone on a file of its own. */
export async function run(): Promise<Figure[]> {
    const folder = mkdtempSync(join(tmpdir(), 'bench-'));
    const database = new ApplicationDatabase(join(folder, 'storage.db'), { stores: [logStore] });
    const alone = new Database(join(folder, 'alone.db'));
    alone.pragma('journal_mode = WAL');
    // Makes SQLite sync the log at each commit, so the bare side pays for durable writes too.
    alone.pragma('synchronous = FULL');
    alone.exec(CREATE_LOG);
    try {
        // Has to finish before the paging below, which needs filled tables.
        const [told, created] = await compareCreating(folder, database, alone);
        return [
            { label: '10,000 new records told to a watching page, to bare inserts', value: told, limit: 2, unit: 'times' },
            { label: 'the same when the page itself creates them', value: created, limit: 2, unit: 'times' },
            { label: 'pages of 100 records by key, to bare reads', value: await comparePaging(database, alone), limit: 2, unit: 'times' }
        ];
    } finally {
        // Both connections are closed before the folder with their files is removed.
        database.close();
        alone.close();
        rmSync(folder, { recursive: true });
    }
}

async function compareCreating(folder: string, database: ApplicationDatabase, alone: Database.Database): Promise<[told: number, created: number]> {
    const page = await openPage(folder, database);
    const insert = alone.prepare('INSERT INTO log(date, sid, oid, type, message, data, deleted, temporary) VALUES (?, ?, ?, ?, ?, ?, ?, ?)');
    // One transaction around the whole list. Without it each insert would be a commit of its own,
    // and the bare side would look far slower.
    const insertAll = alone.transaction(() => {
        for (const { date, oid, type, message } of records) insert.run(date.getTime(), null, oid, type, message, null, 0, 0);
    });
    const compareWith = (create: () => void) =>
        compare(
            async () => {
                // Listening starts before the records are created, or an early arrival could be
                // missed and the wait would not end.
                const arrived = page.nextArrival();
                create();
                await arrived;
            },
            async () => insertAll()
        );
    try {
        const told = await compareWith(() => void database.transaction('Fill', writer => writer.createAll(logStore, records)));
        // Here the page gets only a signal and creates its own records, so the way from the page
        // to the database is part of the time.
        return [told, await compareWith(page.fill)];
    } finally {
        await page.close();
    }
}

async function compare(own: () => Promise<unknown>, bare: () => Promise<unknown>): Promise<number> {
    // The two sides take turns, so that a slow phase of the computer does not fall on one of them
    // alone.
    const [ownTime, bareTime] = await measureByTurns([() => timeOf(own), () => timeOf(bare)], { warmUp: WARM_UP, rounds: ROUNDS });
    // 1.5 means half as long again as the bare way.
    return ownTime! / bareTime!;
}

/** A page in a real browser, connected as every page of the application is. */
async function openPage(folder: string, database: ApplicationDatabase) {
    const pagesFolder = join(folder, 'pages');
    await build({
        entryPoints: { home: 'tests/bench/database-page.ts' },
        outdir: pagesFolder,
        bundle: true,
        minify: true,
        format: 'esm',
        define: { 'process.env.NODE_ENV': '"production"' }
    });
    const pages = new Pages();
    // Notices and stores are served before the page opens, because it starts watching as soon as
    // its script runs.
    serveNotices(pages, database.notifications);
    serveStores(pages, database, async () => {});
    const nextArrival = () =>
        new Promise<void>(resolve => {
            // The listener removes itself, so one arrival settles one promise and the next round
            // starts with a fresh one.
            const stop = pages.on(arrivedEvent, () => {
                stop();
                resolve();
            });
        });
    // The page sends the same event once when its watch is ready, after it has begun to listen for
    // `fillEvent`. Waiting for that first arrival keeps the first fill from being lost and from
    // ending a timed round too soon.
    const isWatching = nextArrival();
    const server = await ApplicationServer.listen({ pages, pagesFolder, withPort: true });
    const browser = openBrowser();
    await browser.open(server.createEntrance());
    await isWatching;
    const close = async () => {
        await browser.close();
        await server.close();
    };
    return { nextArrival, fill: () => pages.emit(fillEvent, null), close };
}

const PAGE = 100;

/** Reads the newest 20,000 records in pages, backwards as the history does. */
async function comparePaging(database: ApplicationDatabase, alone: Database.Database): Promise<number> {
    // 200 pages of 100 make the 20,000 records.
    const pages = 200;
    // Compares date and id together. The same records go in repeatedly, so dates recur, and a
    // comparison by date alone would skip the remaining rows of a date at a page border.
    const select = alone.prepare(`SELECT id, date, sid, oid, type, message, deleted, temporary FROM log
        WHERE (date, id) < (?, ?) ORDER BY date DESC, id DESC LIMIT ${PAGE}`);
    return compare(
        async () => {
            // A start later than any date, so that the first page holds the newest records.
            let from: [number, string] = [Number.MAX_SAFE_INTEGER, '0'];
            for (let i = 0; i < pages; i++) {
                const rows = readPage(database.connection, logStore, { key: ['date'], from, direction: 'before', limit: PAGE });
                // The oldest row is taken from the front here, but from the end in the bare query,
                // which sorts downwards. Converting the whole page, though only one row is used,
                // makes that work part of the measured time.
                const [oldest] = rows.map(row => logStore.format.fromValues(row));
                from = [oldest!.date!.getTime(), oldest!.id];
            }
        },
        async () => {
            let from = [Number.MAX_SAFE_INTEGER, 0];
            for (let i = 0; i < pages; i++) {
                const { date, id } = select.all(...from).at(-1) as { date: number; id: number };
                from = [date, id];
            }
        }
    );
}
