/*
 * Runs an `ActivityLogWriter` against a real SQLite file in a temporary folder, made anew for each
 * test, and checks the table itself with `count` besides what the writer returns. Bytes on their
 * way are tested with `holdWorker`, which stops the storing job until the test releases it, so
 * that the state in between can be looked at. Failures are brought about by a second connection
 * that holds the write lock, or by a limit on the number of pages. A second `ActivityLogWriter` on
 * the same database plays the next start of the application.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import type { IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest';
import { delay } from '../../base/common/delay.ts';
import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import { setDatabaseBackend } from '../../platform/common/database/database-backend.ts';
import type { StoreChange } from '../../platform/common/database/store-messages.ts';
import { ApplicationDatabase, openConnection } from '../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../platform/node/database/main-backend.ts';
import { Pages } from '../../platform/node/messages/pages.ts';
import { HttpRoutes } from '../../platform/node/server/routes.ts';
import { activityLogStore } from '../common/activity-log-store.ts';
import { storeHistoryData } from '../common/history-queries.ts';
import { messageFieldsAddress } from '../common/history-service.ts';
import { historySessionsStore } from '../common/history-sessions-store.ts';
import { ActivityLogWriter } from './activity-log-writer.ts';
import { serveHistory } from './serve-history.ts';
import { killWhileStoring } from './testing/kill-while-storing.ts';
import { runHistoryService } from './testing/run-history-service.ts';

let folder: string;
let database: ApplicationDatabase;
let log: ActivityLogWriter;
/** Two instruments whose history isn't recorded, and one whose history is. */
let quiet: string[];
let recorded: string;

beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'activity-log-'));
    database = new ApplicationDatabase(join(folder, 'storage.db'), { stores: [instrumentStore, historySessionsStore, activityLogStore] });
    log = new ActivityLogWriter(database);
    // The instruments must exist before a test logs, because whether a row is temporary depends on
    // `recordHistory` of the instrument that its `oid` names.
    quiet = [1, 2].map(() => database.table(instrumentStore).create({ recordHistory: false }));
    recorded = database.table(instrumentStore).create({ recordHistory: true });
});

afterEach(() => {
    // The file has to be closed first, since Windows doesn't remove a file that is open.
    database.close();
    rmSync(folder, { recursive: true });
});

/**
 * The condition goes into the SQL as it is. The default `1` is true for every row, so rows that
 * are only marked as deleted count too.
 */
const count = (where = '1') => database.connection.prepare(`SELECT count(*) FROM activityLog WHERE ${where}`).pluck().get();

test('fills in what the writer leaves out, and keeps what he gives', () => {
    const before = Date.now();
    const plain = log.logGet(log.log({ oid: recorded, type: 'instrument/connected' }))!;
    expect(plain).toMatchObject({ oid: recorded, sid: null, message: '', deleted: false, temporary: false });
    expect(plain.date!.getTime()).toBeGreaterThanOrEqual(before);

    // From here on a session is active, and the next row gets its id without naming it.
    // `temporary` follows the instrument unless the writer gives it; an instrument that doesn't
    // exist, such as 99, makes no row temporary.
    const sid = database.table(historySessionsStore).create({ name: 'Tests', folder: '', isActive: true });
    const date = new Date(1_700_000_000_000);
    expect(log.logGet(log.log({ oid: quiet[0], type: 'activity-log/note', message: 'A', date }))).toMatchObject({ sid, date, message: 'A', temporary: true });
    expect(log.logGet(log.log({ oid: quiet[0], type: 'instrument/plotter', temporary: false }))!.temporary).toBe(false);
    expect(log.logGet(log.log({ oid: '99', type: 'instrument/answer' }))!.temporary).toBe(false);
});

test('of what is not recorded only the newest 50 rows stay, of all instruments together', () => {
    const removed: unknown[] = [];
    database.notifications.watch<StoreChange>('activityLog', { skipInitialQuery: true }, ({ op, object, options }) => {
        if (op === 'delete') removed.push({ ...object, ...options });
    });
    const date = new Date();
    // All 60 rows share one date, so the date can't decide which are the oldest. Rows 0 to 9 have
    // to go and 10 to 59 stay, which is why ids 9 and 10 are looked at below. The rows alternate
    // between two instruments: a limit for each would keep all of them, 30 and 30.
    const ids = Array.from({ length: 60 }, (_, i) => log.log({ oid: quiet[i % 2], type: 'instrument/request', message: `${i}`, date }));
    log.log({ oid: recorded, type: 'instrument/request' });
    expect([count('temporary = 1'), count('temporary = 0')]).toEqual([50, 1]);
    expect(log.logGet(ids[9]!)).toBeUndefined();
    expect(log.logGet(ids[10]!)).toBeDefined();
    expect(removed).toHaveLength(10);
    expect(removed[0]).toMatchObject({ id: ids[0], oid: quiet[0], deletePermanently: true });
});

test('of what is not recorded the newest rows stay also after the clock was set back', () => {
    const write = (date: Date) => log.log({ oid: quiet[0], type: 'instrument/request', date });
    for (let i = 0; i < 60; i++) write(new Date());
    // The limit is already reached here. If the date decided, this row, an hour older than the
    // others, would be the first to go, although it was written last.
    expect(log.logGet(write(new Date(Date.now() - 3_600_000)))).toBeDefined();
});

/** Lets the worker's services run here; those that store bytes wait for the answered function. */
function holdWorker(): () => void {
    // The jobs run in this process but on a connection of their own, so what they write reaches
    // the test only through the file.
    const worker = openConnection(database.path);
    const held: (() => void)[] = [];
    const runService = async (name: string, input: unknown) => {
        if (name === 'history/store-data') await new Promise<void>(resolve => held.push(resolve));
        return runHistoryService(name, input, { databasePath: database.path, database: worker, writer: worker });
    };
    setDatabaseBackend(createMainBackend(database, runService));
    onTestFinished(() => {
        worker.close();
        setDatabaseBackend(undefined);
    });
    // `splice(0)` empties the list while releasing it, so a job that arrives later is held again
    // and needs another call. A call before the job has arrived releases nothing and leaves it
    // waiting, which is why the tests let `setImmediate` pass first.
    return () => held.splice(0).forEach(release => release());
}

test('many bytes are written by a worker, and what comes meanwhile waits', async () => {
    const work = holdWorker();
    const file = log.log({ oid: recorded, type: 'instrument/file-download', message: '{"state":"progress"}' });
    const told: unknown[] = [];
    database.notifications.watch<StoreChange>('activityLog', { skipInitialQuery: true }, ({ op, object }) => told.push([op, Object.keys(object)]));

    const stored = log.openBlock(3).store(file, { oid: recorded, message: '{"state":"success"}', data: new Uint8Array([1, 2, 3]) });
    expect(await log.readData('activityLog', file)).toEqual(new Uint8Array([1, 2, 3]));
    await new Promise(setImmediate);
    const later = log.logAll([{ oid: recorded, type: 'instrument/answer', message: '1' }]);
    // Only the row of the file is in the table, still without its bytes. The read above was
    // therefore not answered from the table, and the row given to `logAll` waits behind the held
    // job.
    expect(count()).toBe(1);
    expect(count('data IS NULL')).toBe(1);
    work();
    await Promise.all([stored, later]);
    expect(count()).toBe(2);
    expect(database.connection.prepare('SELECT message, hex(data) AS data FROM activityLog WHERE id = ?').get(file)).toEqual({
        message: '{"state":"success"}',
        data: '010203'
    });
    expect(told).toContainEqual(['update', ['id', 'oid', 'message', 'data']]);
    expect(await log.readData('activityLog', file)).toEqual(Buffer.from([1, 2, 3]));
});

test('a new row with many bytes is there at once and complete, while a worker still writes them', async () => {
    const work = holdWorker();
    const told: unknown[] = [];
    database.notifications.watch<StoreChange>('activityLog', { skipInitialQuery: true }, ({ op }) => told.push(op));
    const data = new Uint8Array([1, 2, 3]);
    const id = await log.logLarge({ oid: recorded, type: 'activity-log/media', message: '{}', data }, { transaction: 'Add video' });
    // The id is handed out while the job is still held, and the bytes can be read although their
    // column is NULL.
    expect([await log.readData('activityLog', id), count('data IS NULL')]).toEqual([data, 1]);
    database.undoManager.undo();
    await new Promise(setImmediate);
    work();
    await log.finish();
    // Undo only marks the row as deleted, and the bytes are still written into it, so they are
    // there for a redo. Their arrival is not told as an `update` of its own.
    expect([count('data IS NOT NULL AND deleted = 1'), told]).toEqual([1, ['create', 'delete']]);
});

test('an attached file is read by a worker; one that can\'t be read leaves no row', async () => {
    const work = holdWorker();
    const filePath = join(folder, 'photo.jpg');
    writeFileSync(filePath, 'bytes');
    // Only the place of the bytes is handed over, not the bytes. The file has 5 of them, so a
    // length of 5 fits and one of 500 reaches past its end.
    const attach = (length: number) => {
        const message = JSON.stringify({ sourceFilePath: filePath, state: 'success' });
        return log.logLarge({ oid: recorded, type: 'instrument/file-attachment', message, data: { filePath, position: 0, length } }, { undoable: false });
    };
    const attached = attach(5);
    // The message was given with the state "success", but the table says "init" until the bytes
    // are in.
    expect(count("message ->> 'state' = 'init'")).toBe(1);
    await new Promise(setImmediate);
    work();
    expect(Buffer.from((await log.readData('activityLog', await attached))!).toString()).toBe('bytes');
    expect(JSON.parse(log.logGet(await attached)!.message!).state).toBe('success');
    const tooLong = attach(500);
    await new Promise(setImmediate);
    work();
    await expect(tooLong).rejects.toThrow('shorter than it was');
    expect(count()).toBe(1);
});

test('bytes on their way never reach a row that was given the id of a deleted one', async () => {
    const work = holdWorker();
    const file = log.log({ oid: recorded, type: 'instrument/file-download', message: '{}', date: new Date(1) });
    const told: unknown[] = [];
    const stored = log.openBlock(3).store(file, { oid: recorded, message: '{"state":"success"}', data: new Uint8Array([1]) });
    await log.readData('activityLog', file);
    // This removes the row for good, unlike undo; otherwise its id could not be used again below.
    log.logDelete({ id: file });
    expect(await log.readData('activityLog', file)).toBeNull();
    // Only another program, or the next start, gives the same id again.
    expect(log.log({ oid: recorded, type: 'activity-log/note' })).not.toBe(file);
    // The row takes over the id of the deleted file but has another type and another date, 2
    // instead of 1. It is inserted past the writer, which therefore hears nothing of it.
    database.connection.exec(`INSERT INTO activityLog(id, date, type, message) VALUES (${file}, 2, 'activity-log/note', '{}')`);
    database.notifications.watch<StoreChange>('activityLog', { skipInitialQuery: true }, change => told.push(change));
    expect(await log.readData('activityLog', file)).toBeNull();
    // As after a crash: the next start finds the bytes too.
    new ActivityLogWriter(database);
    await new Promise(setImmediate);
    work();
    // The store has to settle without an error although its row is gone. The row that now has the
    // id keeps its message, gets no bytes, and no watcher is told of a change.
    await stored;
    expect(log.logGet(file)!.message).toBe('{}');
    expect(count('data IS NOT NULL')).toBe(0);
    expect(told).toEqual([]);
});

test('a note that is added while bytes are on their way stays', async () => {
    const work = holdWorker();
    const routes = new HttpRoutes();
    const { activityLog, close } = serveHistory({ pages: new Pages(), routes, database });
    onTestFinished(close);
    // This is the writer that `serveHistory` made, not `log`: the route and the bytes on their way
    // have to meet in the same one.
    const file = activityLog.log({ oid: recorded, type: 'instrument/file-download', message: '{"state":"progress"}' });
    const stored = activityLog.openBlock(1).store(file, { oid: recorded, message: '{"state":"success"}', data: new Uint8Array([1]) });
    const body = Readable.from([Buffer.from(JSON.stringify({ label: 'Add note', fields: { note: 'A' } }))]) as IncomingMessage;
    const noted = routes.answer('POST', new URL(messageFieldsAddress('activityLog', file), 'http://localhost'), body);
    await activityLog.readData('activityLog', file);
    // Gives the request time to read its body and get as far as it can before the bytes are
    // released. Both sides change the same message, so the one that writes last must not put back
    // what it knew before.
    await delay(20);
    work();
    await Promise.all([stored, noted]);
    expect(activityLog.logGet(file)!.message).toBe('{"state":"success","note":"A"}');
});

test('instruments wait when too much has to wait for a worker, but not when nothing can be written', async () => {
    const work = holdWorker();
    // No row has the id 0, so this job changes nothing and only keeps the worker busy.
    const held = database.writeInWorker(() => storeHistoryData({ storeName: 'activityLog', id: '0', date: 0, message: '', data: new Uint8Array() }));
    // Being `async`, this gives a promise even if `logAll` should throw or return at once.
    const answer = async (message: string) => log.logAll([{ oid: recorded, type: 'instrument/answer', message }]);
    const written = [answer('a'.repeat(10_000_000))];
    // One waiting answer of 10 million characters still leaves room and two don't, so the limit
    // lies between these amounts.
    expect(log.whenRoom()).toBeUndefined();
    written.push(answer('b'.repeat(10_000_000)));
    const room = log.whenRoom();
    expect(room).toBeDefined();
    work();
    await Promise.all([room, held, ...written]);
    expect([count(), log.whenRoom()]).toEqual([2, undefined]);

    const other = new Database(database.path);
    other.exec('BEGIN IMMEDIATE');
    // As much text as before, but now the lock makes writing fail. `whenRoom` must not keep the
    // instruments waiting for that, or they would stand still for as long as the other program
    // holds the file.
    const refused = answer('c'.repeat(20_000_000));
    await Promise.all([log.whenRoom(), expect(refused).rejects.toThrow('another program is using the file')]);
    expect(log.whenRoom()).toBeUndefined();
    other.close();
});

test('what another program keeps from being written is written when that lets go of the file', async () => {
    const other = new Database(database.path);
    other.exec('BEGIN IMMEDIATE');
    const entry = (message: string) => ({ oid: recorded, type: 'instrument/request', message });
    await expect(log.logAll([entry('A?')])).rejects.toThrow('another program is using the file');
    // `log` doesn't throw while the file is locked, and the row that `logAll` has just refused is
    // kept as well. Both are counted at the end, though nothing logs them a second time.
    log.log(entry('B?'));
    const recovered = log.whenRecovered();
    other.exec('ROLLBACK');
    other.close();
    await recovered;
    expect([count(), log.whenRecovered()]).toEqual([2, undefined]);
});

test('what a full disk keeps from being written is written when there is room again', async () => {
    const { connection } = database;
    const answer = (letter: string) => log.logAll([{ oid: recorded, type: 'instrument/answer', message: letter.repeat(3000) }]);
    // The file may not grow beyond the pages that it has now. Rows of 3000 characters soon use up
    // the free space in them, so one of the six letters fails and ends the loop.
    connection.pragma(`max_page_count = ${connection.pragma('page_count', { simple: true })}`);
    await expect(async () => {
        for (const letter of 'ABCDEF') await answer(letter);
    }).rejects.toThrow('the disk is full');
    await expect(async () => answer('Z')).rejects.toThrow('the disk is full');
    const before = count() as number;
    const recovered = log.whenRecovered();
    connection.pragma('max_page_count = 1000000');
    await recovered;
    expect(count("message LIKE 'Z%'")).toBe(1);
    // The two additional rows are the letter at which the loop failed and Z. The writer tries them
    // again by itself once the limit is raised.
    expect(count()).toBe(before + 2);
});

test('a row can be opened, changed and read while a worker is writing', async () => {
    const work = holdWorker();
    const standing = log.log({ oid: recorded, type: 'instrument/file-download', message: '{"state":"progress"}' });
    // Occupies the worker without touching a row, so that the two files below are logged while a
    // job is running.
    const held = database.writeInWorker(() => storeHistoryData({ storeName: 'activityLog', id: '0', date: 0, message: '', data: new Uint8Array() }));
    const file = log.log({ oid: recorded, type: 'instrument/file-download', message: '{"state":"init"}' });
    const large = log.log({ oid: recorded, type: 'instrument/file-download', message: '{"state":"init"}' });
    const stored = log.openBlock(2).store(large, { oid: recorded, message: 'large', data: new Uint8Array([1, 2]) });
    expect(log.update(file, { oid: recorded, message: 'small', data: new Uint8Array([3]) })).toBe(true);
    expect(log.update(standing, { oid: recorded, message: 'standing' })).toBe(true);
    const read = Promise.all([file, large].map(id => log.readData('activityLog', id)));
    // Only `standing`, which was logged before the job began, is in the table. The other two
    // already have ids and accept updates and reads, though their rows aren't there yet.
    expect(count()).toBe(1);
    work();
    await held;
    expect((await read).map(data => [...data!])).toEqual([[3], [1, 2]]);
    // The first release ended only the job in `held`. The bytes of `large` are a job of their own,
    // which has to arrive before it can be released.
    await new Promise(setImmediate);
    work();
    await stored;
    expect([standing, file, large].map(id => log.logGet(id)!.message)).toEqual(['standing', 'small', 'large']);
});

// Nothing is asserted here, so a loss has to show as a rejection of `killWhileStoring`. The long
// timeout leaves time for repeated runs.
test('a killed process loses no bytes that could be read', { timeout: 60_000 }, async () => {
    // Whether a block is in the spool alone when the process is killed is luck.
    while ((await killWhileStoring(8)) === 0);
});

test('what was on its way when the application ended has ended too', () => {
    const error = 'Brivon ended before the file was complete';
    // A transfer that was going on, or has no state, becomes an error, keeps its note and loses
    // its lengths, while one that had already ended in a timeout stays as it is. A live plotter
    // counts as complete. A plotter without a state goes if it has no bytes, and stays unchanged
    // if it has some.
    const rows: [type: string, before: object, after: object | undefined, data?: Uint8Array][] = [
        ['file-download', { state: 'progress', note: 'A', dataLength: 5, expectedDataLength: 9 }, { state: 'error', note: 'A', error }],
        ['file-upload', {}, { state: 'error', error }],
        ['file-upload', { state: 'timeout' }, { state: 'timeout' }],
        ['plotter', { state: 'live', dataLength: 8 }, { state: 'success', dataLength: 8 }],
        ['plotter', {}, undefined],
        ['plotter', { note: 'recorded long ago' }, { note: 'recorded long ago' }, new Uint8Array([1])]
    ];
    const ids = rows.map(([type, message, , data]) => log.log({ type: `instrument/${type}`, message: JSON.stringify(message), ...(data && { data }) }));
    // Creating the writer is enough to bring the leftover rows to an end; no further call is
    // needed.
    new ActivityLogWriter(database);
    const messages = ids.map(id => log.logGet(id)?.message);
    expect(messages.map(message => message && JSON.parse(message))).toEqual(rows.map(([, , after]) => after));
});

test('a labelled row is one step of undo', () => {
    // The label alone puts the row on the undo stack: the instruments that `beforeEach` created
    // without one are not on it.
    const id = log.log({ oid: recorded, type: 'activity-log/note' }, { transaction: 'Add note' });
    expect(database.undoManager.undoStack.map(({ label }) => label)).toEqual(['Add note']);
    database.undoManager.undo();
    expect(log.logGet(id)!.deleted).toBe(true);
    database.undoManager.redo();
    expect(log.logGet(id)!.deleted).toBe(false);
});

test('a connection can go on writing into a row as long as it is there', () => {
    const answer = log.log({ oid: recorded, type: 'instrument/answer', message: '1' });
    // An update brings the whole message, not the part that was added, so "12" replaces "1".
    expect(log.update(answer, { oid: recorded, message: '12' })).toBe(true);
    const failure = log.log({ oid: recorded, type: 'instrument/connect-failed', message: '{}' });
    const file = log.log({ oid: recorded, type: 'instrument/file-download', message: '{}' });
    // These rows are only marked as deleted, and their messages can still be read. The result of
    // `update` tells the caller whether to go on with the row or to log a new one.
    database.transaction('Delete history items', writer => [answer, failure, file].forEach(id => writer.delete(activityLogStore, { id })));
    // What comes after a deleted answer is shown, in a row of its own; a deleted file is completed, so that it can be restored.
    expect(log.update(answer, { oid: recorded, message: '123' })).toBe(false);
    expect(log.update(failure, { oid: recorded, message: '{"count":2}' })).toBe(false);
    expect(log.update(file, { oid: recorded, message: '{"state":"success"}' })).toBe(true);
    expect(log.logGet(answer)!.message).toBe('12');
    expect(log.update('99', { oid: recorded, message: '' })).toBe(false);

    // Who begins a session finds there what happens from now on.
    const earlier = log.log({ oid: recorded, type: 'instrument/connect-failed' });
    // `earlier` was logged without a session and `later` gets the id of this one. An update of
    // `earlier` is refused from now on, so the caller's next failure lands in a new row within the
    // session.
    database.table(historySessionsStore).create({ name: 'Tests', folder: '', isActive: true });
    const later = log.log({ oid: recorded, type: 'instrument/connect-failed' });
    expect([earlier, later].map(id => log.update(id, { oid: recorded, message: '{"count":2}' }))).toEqual([false, true]);
});
