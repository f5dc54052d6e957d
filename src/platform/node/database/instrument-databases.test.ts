/*
 * Runs `startDatabase` against real files in a temporary folder that each test gets anew. The
 * variable `entries` stands in for the settings file: `startDatabase` reads it through
 * `getDbPaths` and replaces it through `setDbPaths`. It outlives `stop`, so `stop` followed by
 * `start` acts as a restart of the application with the list it had kept. `running` and `pages`
 * belong to the latest `start`, so a test that restarts must read them again instead of using what
 * it took out before.
 */
import { closeSync, copyFileSync, existsSync, mkdtempSync, openSync, renameSync, rmSync, symlinkSync, writeFileSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { setDatabaseBackend } from '../../common/database/database-backend.ts';
import { type DatabaseInfo, databasesMirror, isCompactDatabaseAdvisable } from '../../common/database/databases.ts';
import { types } from '../../common/database/property-types.ts';
import { createStore } from '../../common/database/store.ts';
import { Notices } from '../messages/notices.ts';
import { Pages } from '../messages/pages.ts';
import type { DatabaseEntry } from '../settings/settings-file.ts';
import { buildWorkerProgram } from '../workers/testing/worker-program.ts';
import { lookForDamage } from './look-for-damage.ts';
import { type RunningDatabase, startDatabase } from '../start-database.ts';

/**
 * The tests look for this table in new files and count its ids from 1, so it has to be declared
 * before the first `start`.
 */
const sheetStore = createStore({
    storeName: 'sheets',
    versions: [
        `CREATE TABLE IF NOT EXISTS versions(tableName TEXT PRIMARY KEY, version INT NOT NULL);
         CREATE TABLE sheets(id INTEGER PRIMARY KEY, text TEXT);
         INSERT INTO versions VALUES ('sheets', 1);`
    ],
    properties: { id: types.id, text: types.string }
});

let workerProgram: URL;
let checkProgram: URL;
let folder: string;
let entries: DatabaseEntry[];
let running: RunningDatabase;
let pages: Pages;
/**
 * Reads `folder` at each call, so it follows the new folder of every test.
 */
const inFolder = (name: string) => join(folder, name);

// Building is done once for all tests; both results are files, which `afterAll` deletes.
beforeAll(() => {
    workerProgram = buildWorkerProgram(join(import.meta.dirname, '../../../main/node/worker.ts'));
    checkProgram = buildWorkerProgram(join(import.meta.dirname, 'check-database.ts'));
});

afterAll(() => [workerProgram, checkProgram].forEach(program => rmSync(program)));

beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'databases-'));
    // No file exists under this name yet; `start` creates it.
    entries = [{ filePath: inFolder('first.db'), isActive: true, timeOfLastDatabaseCompactOperation: 1 }];
    start();
});

afterEach(async () => {
    // The database has to be closed before its folder goes, because Windows refuses to delete open
    // files.
    await stop();
    rmSync(folder, { recursive: true });
});

function start() {
    pages = new Pages();
    // `activeDbPath` is worked out once per start, while `getDbPaths` looks at `entries` whenever
    // it is called. So a newly chosen database is opened only after a restart.
    const settings = {
        activeDbPath: entries.find(({ isActive }) => isActive)?.filePath ?? '',
        getDbPaths: () => entries,
        setDbPaths: (list: DatabaseEntry[]) => (entries = list)
    };
    running = startDatabase({ settings, userDataFolder: folder, pages, notices: new Notices(pages), workerProgram, checkProgram });
}

async function stop() {
    await running.close();
    // The backend is set outside `running` and would outlive it.
    setDatabaseBackend(undefined);
}

/**
 * Cuts off the folder and the separator and marks the active entry, so an active `first.db` in the
 * folder becomes "*first.db".
 */
const list = () => running.databases.databases.map(({ filePath, isActive }) => `${isActive ? '*' : ''}${filePath.slice(folder.length + 1)}`);

test('windows change the list one by one, and it is kept in the settings', async () => {
    const { databases } = running;
    // The file need not exist to be listed.
    await databases.addDatabase(inFolder('second.db'), false);
    expect(list()).toEqual(['*first.db', 'second.db']);
    // "No" to making a listed file active changes nothing.
    await databases.addDatabase(inFolder('first.db'), false);
    expect(list()).toEqual(['*first.db', 'second.db']);
    await databases.addDatabase(inFolder('second.db'), true);
    expect(list()).toEqual(['first.db', '*second.db']);
    databases.removeDatabase(inFolder('first.db'));
    // `toEqual` would fail on a description or a size here: the settings get the three plain
    // fields only.
    expect(entries).toEqual([{ filePath: inFolder('second.db'), isActive: true, timeOfLastDatabaseCompactOperation: expect.any(Number) }]);
    // `activeDatabasePath` names the file that is open now, even after it has left the list, while
    // `isActive` tells what the next start opens.
    expect(pages.mirrors.snapshot().states[databasesMirror.mirror]).toMatchObject({
        activeDatabasePath: inFolder('first.db'),
        databases: [{ filePath: inFolder('second.db') }]
    });

    await stop();
    start();
    expect(running.database.path).toBe(inFolder('second.db'));
});

test('the usual database is listed without a word in the settings, so that there is a way back to it', async () => {
    await stop();
    entries = [];
    start();
    expect(list()).toEqual(['*storage.db']);
    // The size is 0 until the examination that the constructor began has answered.
    await expect.poll(() => running.databases.databases[0]!.databaseSize).toBeGreaterThan(0);
    // That answer changed the size only, which is no part of what the settings keep, so nothing
    // was written to them.
    expect(entries).toEqual([]);
    await running.databases.addDatabase(inFolder('second.db'), true);
    await stop();
    start();
    expect(running.database.path).toBe(inFolder('second.db'));
    expect(list()).toEqual(['storage.db', '*second.db']);

    await stop();
    // With no active entry the usual database is opened again, and being the open one it is marked
    // active in place of none.
    entries = entries.map(entry => ({ ...entry, isActive: false }));
    start();
    expect(list()).toEqual(['*storage.db', 'second.db']);
});

test('what is no database is told when it is chosen', async () => {
    const { databases } = running;
    // The first 16 bytes, "Buy new fuses fo", differ from the start of a database file. The empty
    // file has no bytes to compare and passes.
    writeFileSync(inFolder('notes.db'), 'Buy new fuses for the bench supply');
    writeFileSync(inFolder('empty.db'), '');
    await expect(databases.checkDatabase(inFolder('notes.db'))).rejects.toThrow('is not a database');
    for (const name of ['first.db', 'empty.db']) await databases.checkDatabase(inFolder(name));
});

test('a new database has every table, and never takes the place of a known one', async () => {
    // This file exists but is not in the list, so it may be replaced.
    writeFileSync(inFolder('new.db'), 'the user agreed to replace this');
    await running.databases.createDatabase(inFolder('new.db'));
    const connection = new Database(inFolder('new.db'));
    expect(connection.prepare('SELECT version FROM versions WHERE tableName = ?').pluck().get('sheets')).toBe(1);
    connection.close();
    await expect(running.databases.createDatabase(inFolder('first.db'))).rejects.toThrow('is one of your databases');
    // A junction needs no special rights on Windows; other platforms ignore the type. Through it
    // the same file gets a second path, which only following the links can uncover.
    symlinkSync(inFolder('.'), inFolder('link'), 'junction');
    await expect(running.databases.createDatabase(inFolder('link/first.db'))).rejects.toThrow('is one of your databases');
    await expect(running.databases.createDatabase(inFolder('none/new.db'))).rejects.toThrow('its folder does not exist');
});

test('a new database takes over nothing of the file that it replaces, even when that was never closed', async () => {
    const old = new Database(inFolder('old.db'));
    old.pragma('journal_mode = WAL');
    old.exec('CREATE TABLE leftovers(id INTEGER)');
    // Copied while `old` is open, since closing it would fold the log into the file and delete the
    // log. The copies look like a database whose program has crashed, with the table standing in
    // the log.
    for (const ending of ['', '-wal']) copyFileSync(inFolder(`old.db${ending}`), inFolder(`new.db${ending}`));
    old.close();
    await running.databases.createDatabase(inFolder('new.db'));
    // If the old log still lay beside the new file, SQLite would apply it on opening and bring
    // `leftovers` back.
    const connection = new Database(inFolder('new.db'));
    const tables = connection.prepare('SELECT name FROM sqlite_master').pluck().all();
    connection.close();
    expect(tables).toContain('sheets');
    expect(tables).not.toContain('leftovers');
});

test('a description is kept in the file itself', async () => {
    await running.databases.createDatabase(inFolder('other.db'));
    await running.databases.addDatabase(inFolder('other.db'), false);
    // The two files take different ways: `first.db` is open and is written through its own
    // connection, `other.db` through `writeDescription`.
    for (const name of ['first.db', 'other.db']) await running.databases.storeDescription(inFolder(name), `About ${name}`);
    await stop();
    start();
    // The settings hold no descriptions, so after a restart these can only come from the files.
    await expect.poll(() => running.databases.databases.map(({ description }) => description)).toEqual(['About first.db', 'About other.db']);
    // Needs no polling, because size and description arrive in the same answer.
    expect(running.databases.databases[1]!.databaseSize).toBeGreaterThan(0);
});

test('what is written soon stands in the file itself', async () => {
    running.database.table(sheetStore).create({ text: 'moved' });
    await expect.poll(() => {
        // Copies the main file without its log, so the row shows up only once it has been carried
        // over from there. Until then the query may find no table or a half-copied file;
        // `undefined` makes the poll try again.
        copyFileSync(inFolder('first.db'), inFolder('copy.db'));
        const copy = new Database(inFolder('copy.db'));
        try {
            return copy.prepare('SELECT text FROM sheets').pluck().all();
        } catch {
            return undefined;
        } finally {
            copy.close();
        }
    }).toEqual(['moved']);
});

test('a database that has grown is measured anew', async () => {
    const { database, databases } = running;
    const sizeOfFirst = () => databases.databases[0]!.databaseSize;
    // Waits for the first examination; otherwise the size at the start would be 0 and the
    // comparison below would prove little.
    await expect.poll(sizeOfFirst).toBeGreaterThan(0);
    const sizeAtStart = sizeOfFirst();
    database.table(sheetStore).create({ text: 'x'.repeat(1_000_000) });
    // Each attempt measures again, as nothing else in this test asks for a new size.
    await expect.poll(() => databases.measureDatabase(inFolder('first.db')).then(sizeOfFirst)).toBeGreaterThan(sizeAtStart + 1_000_000);
});

test('compaction gives space back while writes of pages wait', async () => {
    const { database, databases } = running;
    database.table(sheetStore).createAll(Array.from({ length: 20_000 }, (_, i) => ({ text: `${i} `.repeat(20) })));
    // Deleting rows leaves their pages in the file as free space, which the compaction then gives
    // back.
    database.connection.exec('DELETE FROM sheets WHERE id > 100');
    // Not awaited: the hold on writes begins within this call, so the two writes below meet a
    // database that is already held.
    const compaction = databases.compactDatabase(inFolder('first.db'));
    const written = database.whenWritable(() => database.table(sheetStore).create({ text: 'waited' }));
    expect(written).toBeInstanceOf(Promise);
    const described = databases.storeDescription(inFolder('first.db'), 'waited too');
    const { sizeBefore, sizeAfter } = await compaction;
    expect(sizeAfter).toBeLessThan(sizeBefore / 5);
    // Rows 1 to 100 are left, so the next one gets 101.
    expect(await written).toBe('101');
    await described;
    expect(databases.databases[0]!.description).toBe('waited too');
    expect(await database.whenWritable(() => 'soon')).toBe('soon');
    // The entry began with a time of 1, long past the 30 days; the compaction has set it to now.
    expect(isCompactDatabaseAdvisable(databases.databases[0]!)).toBe(false);
});

test('what waits for a compaction is written even when the application ends meanwhile', async () => {
    // These calls keep the workers busy, so that the compaction is likely still in the queue when
    // the application stops. Closing may reject them, which does not matter here.
    for (let i = 0; i < 10; i++) running.workers.run('db-services/examine', []).catch(() => {});
    // The handler is attached at once, because closing may reject this promise before anything
    // awaits it.
    const compaction = running.databases.compactDatabase(inFolder('first.db')).catch(() => {});
    const written = running.database.whenWritable(() => running.database.table(sheetStore).create({ text: 'last words' }));
    await stop();
    expect(await written).toBe('1');
    await compaction;
    // Only a new connection shows that the row reached the file and not just the promise.
    start();
    expect(running.database.table(sheetStore).findById('1')?.text).toBe('last words');
});

test('writes wait while another program has locked the file, and fail after a while', async () => {
    const { database } = running;
    const other = new Database(database.path);
    // Being async, it gives a promise whether `whenWritable` answers at once or later, and turns
    // anything thrown into a rejection.
    const write = async (text: string) => database.whenWritable(() => database.table(sheetStore).create({ text }));
    // Takes the write lock of the file right away, without writing anything.
    other.exec('BEGIN IMMEDIATE');
    const refused = write('refused');
    // The main process stands still for none of this.
    expect(database.isHeld).toBe(true);
    await expect(refused).rejects.toThrow('another program is using the file; close that program and try again');
    await expect(write('refused at once')).rejects.toThrow('another program');
    const written = write('written');
    other.exec('ROLLBACK');
    other.close();
    // The id is 1, so neither refused write has left a row behind.
    expect(await written).toBe('1');
});

/**
 * Flattens the notices in the mirror's state into one list, without their keys.
 */
const told = () => Object.values(pages.mirrors.snapshot().states['notices']!).flatMap(Object.values);

test('the user hears that the database has gone away while it is in use, until it is back', async () => {
    const toldOfLoss = () => told().filter(({ kind }) => kind === 'error');
    // Two kinds of loss: nothing stands under the name, or a different file does. In the second
    // round the rename back overwrites that other file.
    for (const takeItsPlace of [() => {}, () => writeFileSync(inFolder('first.db'), 'an older copy')]) {
        renameSync(inFolder('first.db'), inFolder('moved.db'));
        takeItsPlace();
        await vi.waitFor(() => expect(toldOfLoss()).toEqual([{ kind: 'error', text: expect.stringContaining('was moved, deleted or replaced') }]));
        renameSync(inFolder('moved.db'), inFolder('first.db'));
        await vi.waitFor(() => expect(toldOfLoss()).toEqual([]));
    }
});

test('a damaged database is told once, whoever comes upon it', async () => {
    // The texts come to about 444,500 characters, well over 100 pages of 4096 bytes, so the pages
    // spoilt below hold real rows.
    running.database.table(sheetStore).createAll(Array.from({ length: 2000 }, (_, i) => ({ text: `${i} `.repeat(50) })));
    // Closed first, so that no open connection or log stands between the test and the bytes of the
    // file.
    await stop();
    const file = openSync(inFolder('first.db'), 'r+');
    // Overwrites the bytes from 81,920 up to 163,840. The start of the file stays whole, so it
    // still opens and nothing is told until the rows are read.
    for (let page = 20; page < 40; page++) writeSync(file, Buffer.alloc(4096, 'x'), 0, 4096, page * 4096);
    closeSync(file);
    start();
    expect(told()).toEqual([]);
    // Summing the lengths makes SQLite read every row, and thus the spoilt pages.
    const read = () => running.database.attempt(() => running.database.connection.prepare('SELECT sum(length(text)) FROM sheets').get());
    expect(read).toThrow('the file is damaged');
    const notice = { kind: 'error', text: expect.stringContaining(`"${inFolder('first.db')}" is damaged`) };
    expect(told()).toEqual([notice]);
    // The promise resolves only when the check ends with the status for damage; with any other the
    // test would time out.
    expect(await new Promise<boolean>(resolve => lookForDamage(checkProgram, inFolder('first.db'), () => resolve(true)))).toBe(true);
});

test('compaction is advised after 30 days', () => {
    // 30 × 24 × 3600 × 1000 milliseconds. Exactly that age is not enough, one millisecond more is.
    const period = 2_592_000_000;
    const compactedAt = (time: number) => ({ timeOfLastDatabaseCompactOperation: time }) as DatabaseInfo;
    expect([period, period + 1].map(age => isCompactDatabaseAdvisable(compactedAt(0), age))).toEqual([false, true]);
});

test('a worker runs only listed services, checks their input and survives their failures', async () => {
    // `run` is taken off its object, so it must work without `this`.
    const { run } = running.workers;
    await expect(run('node:fs', null)).rejects.toThrow('There is no service "node:fs"');
    await expect(run('db-services/vacuum', 5)).rejects.toThrow('was called wrongly');
    await expect(run('db-services/vacuum', inFolder('missing.db'))).rejects.toThrow("can't be opened");
    // Opening a missing file for compaction must fail and not create an empty one.
    expect(existsSync(inFolder('missing.db'))).toBe(false);
    // After three failed calls, five at once are still answered.
    await expect(Promise.all([1, 2, 3, 4, 5].map(() => run('db-services/examine', [])))).resolves.toEqual([[], [], [], [], []]);
});
