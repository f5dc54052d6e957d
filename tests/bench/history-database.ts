/*
 * Supplies the benches with a large history in an SQLite file. `historyDatabase` fills a draft
 * with made-up traffic by `fill` and `rowAt`, renames it once it is complete, and afterwards
 * answers the kept file. `addLiveInstrument` changes the database it is given, so it belongs on a
 * copy and not on the kept file.
 */
import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { activityLogStore } from '../../src/history/common/activity-log-store.ts';
import { historySessionsStore } from '../../src/history/common/history-sessions-store.ts';
import { getDefaultConnectionParameters } from '../../src/instrument/common/extension/instrument-defaults.ts';
import { instrumentStore } from '../../src/instrument/common/instrument-store.ts';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';

export const STORES = [instrumentStore, historySessionsStore, activityLogStore];
export const ROWS = 1_000_000;
export const FIRST_DAY = new Date(2024, 0, 1).getTime();
export const DAYS = 3 * 365;
const DAY = 86_400_000;
const INSTRUMENTS = 8;

/** The path of a database with a million rows of three years, made on first use and kept. */
export function historyDatabase(): string {
    const folder = 'node_modules/.cache/brivon-bench';
    const path = join(folder, 'history-1.db');
    // An existing file is taken as it is, so changes to the rows made below show only once it is
    // deleted or gets another name.
    if (existsSync(path)) return path;
    console.log('  (making a history of 1,000,000 rows, once)');
    mkdirSync(folder, { recursive: true });
    const draft = `${path}.draft`;
    // A fill that was broken off leaves its draft behind, perhaps with the side files of SQLite.
    // Old side files beside a new database could spoil it.
    for (const suffix of ['', '-wal', '-shm']) rmSync(draft + suffix, { force: true });
    const database = new ApplicationDatabase(draft, { stores: STORES });
    // SQLite then does not wait for the disk, which makes the fill faster; if it is cut short,
    // only the draft is lost.
    database.connection.pragma('synchronous = OFF');
    for (let i = 1; i <= INSTRUMENTS; i++) database.table(instrumentStore).create({ uuid: `${i}`, label: `Bench ${i}`, recordHistory: true });
    fill(database);
    // Brings everything from the write-ahead log into the main file, as only that one is renamed.
    database.connection.pragma('wal_checkpoint(TRUNCATE)');
    database.close();
    renameSync(draft, path);
    return path;
}

/** Adds an instrument at a port of this computer. The application connects it when it starts. */
export function addLiveInstrument(path: string, port: number): string {
    const database = new ApplicationDatabase(path, { stores: STORES });
    const lastConnection = { ...getDefaultConnectionParameters({}), ethernetParameters: { address: '127.0.0.1', port } };
    const id = database.table(instrumentStore).create({ label: 'Live', recordHistory: true, autoConnect: true, lastConnection });
    database.close();
    return id;
}

/** Work on two days of three, each beginning with a connection and sprinkled with notes, files and charts. */
function fill(database: ApplicationDatabase): void {
    const insert = database.connection.prepare('INSERT INTO activityLog(date, oid, type, message, deleted) VALUES (?, ?, ?, ?, ?)');
    const workDays = Array.from({ length: DAYS }, (_, day) => day).filter(day => day % 3 !== 2);
    // Of 1095 days 730 are worked on, which makes 1370 rows a day. That would be 100 too many in
    // all, so the last day stops early at `ROWS`.
    const perDay = Math.ceil(ROWS / workDays.length);
    let random = 1;
    // A generator with a fixed start, so the rows are the same wherever they are made. The product
    // stays far below 2^53 and is therefore exact. One more call anywhere changes all rows after
    // it.
    const next = (limit: number) => (random = (random * 48_271) % 2_147_483_647) % limit;
    let count = 0;
    for (const day of workDays) {
        // One transaction for a whole day, since one for each row would be far slower.
        database.atomically(() => {
            for (let i = 0; i < perDay && count < ROWS; i++, count++) {
                // Spreads the rows evenly over eight hours from nine o'clock: row 685 of 1370
                // falls at 13:00. Dates never go down as the ids go up.
                const date = FIRST_DAY + day * DAY + 9 * 3_600_000 + Math.floor((i / perDay) * 8 * 3_600_000);
                const [type, message] = rowAt(i, count, next);
                // The instrument changes after 512 rows and comes round again after 4096. About
                // one row in 200 is marked as deleted.
                insert.run(date, 1 + ((count >> 9) % INSTRUMENTS), type, message, next(200) === 0 ? 1 : 0);
            }
        });
    }
}

/**
 * The order of the tests decides. On a day of 1370 rows, notes come at 499 and 999 and a file at
 * 699, in place of requests; otherwise odd rows are requests and even ones answers.
 */
function rowAt(i: number, count: number, next: (limit: number) => number): [type: string, message: string] {
    if (i === 0) return ['instrument/connected', '{"connectionParameters":{"type":"ethernet","ethernetParameters":{"address":"192.168.1.20","port":5025}}}'];
    if (i % 500 === 499) return ['activity-log/note', JSON.stringify({ ops: [{ insert: `Checked the ripple of board ${count}\n` }] })];
    if (i % 700 === 699)
        return ['instrument/file-download', '{"state":"success","fileType":{"ext":"png","mime":"image/png"},"dataLength":48213,"expectedDataLength":48213}'];
    if (i % 2) return ['instrument/request', ['MEAS:VOLT? CH1', 'MEAS:CURR? CH1', `VOLT ${next(40)}.${next(1000)}`, 'SYST:ERR?', '*IDN?'][next(5)]!];
    return ['instrument/answer', next(9) ? `${next(40)}.${next(100_000)}` : ['0,"No error"', 'QEL,Simulated Bench,SIM0001,1.0'][next(2)]!];
}
