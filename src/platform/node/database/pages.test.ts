/*
 * Lets a connected page work on a real database file and checks what it can write, read, watch and
 * undo. Calls go from the store objects through the page's backend to the services registered on
 * `pages`, and from there to the database. Changes come back another way, as notices from the
 * database's hub that are gathered for each page and sent after the answers. A collection may
 * therefore lag behind a finished write, and the tests wait with `settled` or `vi.waitFor` before
 * they count its rows.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setDatabaseBackend } from '../../common/database/database-backend.ts';
import { createStoreObjectsCollection } from '../../common/database/objects-collection.ts';
import { listRowsOf, moveStoredRows } from '../../common/database/databases.ts';
import { types } from '../../common/database/property-types.ts';
import { createStore } from '../../common/database/store.ts';
import { noticesService, storesService } from '../../common/database/stores-service.ts';
import { redo, transaction, undo } from '../../common/database/transaction.ts';
import { defineMirror } from '../../common/messages/contract.ts';
import { Pages } from '../messages/pages.ts';
import { databaseServices } from '../workers/database-services.ts';
import type { ServiceContext } from '../workers/worker-services.ts';
import { ApplicationDatabase } from './application-database.ts';
import { serveNotices } from './page-notices.ts';
import { serveStores } from './serve-stores.ts';
import { ConnectedPage } from './testing/connected-page.ts';

const shelfStore = createStore({
    storeName: 'shelves',
    versions: ['CREATE TABLE shelves(id INTEGER PRIMARY KEY, name TEXT, builtAt INTEGER, photo BLOB, deleted INT NOT NULL)'],
    properties: { id: types.id, name: types.string, builtAt: types.date, photo: types.lazy(types.any), deleted: types.boolean }
});

const bookStore = createStore({
    storeName: 'books',
    versions: ['CREATE TABLE books(id INTEGER PRIMARY KEY, oid INTEGER, place TEXT, deleted INT NOT NULL)'],
    properties: { id: types.id, oid: types.foreign, place: types.string, deleted: types.boolean },
    belongsTo: { owner: shelfStore, rows: 'oid = ?' }
});

const runService = async (name: string, input: unknown) => {
    if (name === moveStoredRows.serviceName) return moveInWorker(input);
    return name === listRowsOf.serviceName ? [] : `ran ${name}`;
};

/** As a worker does it, through a connection of its own. */
function moveInWorker(input: unknown) {
    // A second connection to the same file. This needs a database on disk: a second connection to
    // one in memory would find a different, empty database.
    const writer = new Database(database.path);
    try {
        return databaseServices.find(({ service }) => service === moveStoredRows)!.run(input, { writer } as ServiceContext);
    } finally {
        writer.close();
    }
}

let folder: string;
let database: ApplicationDatabase;
let pages: Pages;
let page: ConnectedPage;

beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'pages-'));
    database = new ApplicationDatabase(join(folder, 'storage.db'));
    pages = new Pages();
    serveNotices(pages, database.notifications);
    serveStores(pages, database, runService);
    page = new ConnectedPage(pages);
    setDatabaseBackend(page.database);
});

afterEach(() => {
    // The page goes first: closing it ends its watchers, and that still calls the hub of the open
    // database. The file can be removed once the database is closed, too.
    page.close();
    setDatabaseBackend(undefined);
    database.close();
    rmSync(folder, { recursive: true });
});

/** Whatever the main process has announced until now has arrived: notices stay in order. */
const settled = () =>
    new Promise<void>(async resolve => {
        // Each call makes a source of its own, with a random id, so that earlier calls can't
        // answer for it. Its message joins the same outbox as the notices before it, and the
        // outbox keeps their order. When the message arrives, whatever was queued earlier has
        // arrived as well.
        const last = { id: `last ${Math.random()}` };
        database.notifications.registerSource(last);
        await page.notifications.watch(last.id, null, () => resolve()).ready;
        database.notifications.sendMessage(last, null);
    });

test('a page writes, reads and watches through the store object', async () => {
    const date = new Date(1_700_000_000_000);
    const early = await shelfStore.createObject({ name: 'early', builtAt: date, photo: new Uint8Array([1, 2]) });
    const shelves = createStoreObjectsCollection();
    await shelfStore.watch(shelves).ready;
    // `photo` is lazy, so the rows come without it; its bytes are looked up in the table itself.
    expect(shelves.objects.get(early)).toEqual({ id: early, name: 'early', builtAt: date, deleted: false });
    expect(database.connection.prepare('SELECT photo FROM shelves').pluck().get()).toEqual(Buffer.from([1, 2]));

    const late = await shelfStore.createObject({ name: 'late' });
    await shelfStore.updateObject({ id: early, name: 'renamed' });
    expect(await shelfStore.findById(early)).toMatchObject({ name: 'renamed', builtAt: date });
    expect(await shelfStore.findById('99')).toBeUndefined();
    await settled();
    expect([...shelves.objects.values()].map(({ name }) => name)).toEqual(['renamed', 'late']);
    await shelfStore.deleteObject({ id: late });
    await settled();
    expect(shelves.objects.size).toBe(1);
});

test('the operations of a transaction may use each other\'s new ids', async () => {
    const { shelf, books } = await transaction('Add shelf', writer => {
        const shelf = writer.create(shelfStore, { name: 'A' });
        // The new id is used as a value and also inside a text. The checks below build the same
        // text from the id that the transaction returned, so both places have to agree with the
        // stored row.
        const books = [1, 2].map(() => writer.create(bookStore, { oid: shelf, place: `on ${shelf}` }));
        writer.update(shelfStore, { id: shelf, name: `has ${books[1]}` });
        return { shelf, books };
    });
    expect(await bookStore.findByOid(shelf)).toMatchObject({ id: books[0], oid: shelf, place: `on ${shelf}` });
    expect(await shelfStore.findById(shelf)).toMatchObject({ name: `has ${books[1]}` });

    await undo();
    expect((await shelfStore.findById(shelf))?.deleted).toBe(true);
    await redo();
    expect((await bookStore.findById(books[1]!))?.deleted).toBe(false);
});

test('a transaction that fails writes nothing and says why', async () => {
    const failing = transaction('Add shelf', writer => {
        writer.create(shelfStore, { name: 'A' });
        // There is no record 99. The creation listed before it has to vanish too; in the empty
        // table it would have had the id 1.
        writer.update(shelfStore, { id: '99', name: 'B' });
    });
    await expect(failing).rejects.toThrow('"shelves" has no record 99 any more');
    expect(await shelfStore.findById('1')).toBeUndefined();
});

test('live rows and the trash are two collections of one table', async () => {
    const afterDelete = vi.fn();
    const live = createStoreObjectsCollection({ create: row => Object.assign(Object.create({ afterDelete }), row) });
    const trash = createStoreObjectsCollection({ skipHooks: true });
    await Promise.all([shelfStore.watch(live).ready, shelfStore.watch(trash, { deletedOption: 'only' }).ready]);
    const sizes = async () => (await settled(), [live.objects.size, trash.objects.size]);

    const id = await shelfStore.createObject({ name: 'A' });
    expect(await sizes()).toEqual([1, 0]);
    await transaction('Delete', writer => writer.delete(shelfStore, { id }));
    expect(await sizes()).toEqual([0, 1]);
    expect(afterDelete).toHaveBeenCalledTimes(1);
    await undo();
    expect(await sizes()).toEqual([1, 0]);
    await redo();
    // Deleted for good from the trash, where `redo` has just put it, so neither collection may
    // keep it.
    await shelfStore.deleteObject({ id }, { deletePermanently: true });
    expect(await sizes()).toEqual([0, 0]);
});

test('many rows go to the trash, and come back, as one step of undo, or not at all', async () => {
    // Written directly in the main process and not by a transaction of the page, so these rows are
    // no step of undo. The check of `canUndo` below relies on that.
    const ids = database.table(bookStore).createAll(Array.from({ length: 2000 }, (_, i) => ({ place: `${i}` })));
    const live = createStoreObjectsCollection();
    const trash = createStoreObjectsCollection();
    await Promise.all([bookStore.watch(live).ready, bookStore.watch(trash, { deletedOption: 'only' }).ready]);
    const expectSizes = (...sizes: number[]) => vi.waitFor(() => expect([live.objects.size, trash.objects.size]).toEqual(sizes));
    const deleteAll = () => transaction('Delete', writer => writer.deleteAll(bookStore, ids));

    // The table was empty, so the ids run from 1 to 2000 and the trigger stops the change at a row
    // among them. The error has to take back the updates of other rows as well, and leave no step
    // to undo.
    database.connection.exec("CREATE TRIGGER full BEFORE UPDATE ON books WHEN old.id = 1500 BEGIN SELECT RAISE(ABORT, 'full'); END");
    await expect(deleteAll()).rejects.toThrow('full');
    expect(database.undoManager.canUndo).toBe(false);
    database.connection.exec('DROP TRIGGER full');
    await expectSizes(2000, 0);

    // This row is a step of its own. Undoing the big deletion gives 1999 live rows and 1 in the
    // trash; undoing this one as well gives 2000 and 0.
    await transaction('Delete one', writer => writer.delete(bookStore, { id: ids[7]! }));
    await deleteAll();
    await expectSizes(0, 2000);
    await undo();
    // The one that had been deleted before stays.
    await expectSizes(1999, 1);
    await redo();
    // Undone while the page still hears of it.
    await undo();
    await undo();
    await expectSizes(2000, 0);
    await redo();
    await redo();
    await transaction('Restore', writer => writer.undeleteAll(bookStore, ids));
    await expectSizes(2000, 0);
});

test('many rows reach a watching page in few messages, after the answer', async () => {
    const shelves = createStoreObjectsCollection();
    await shelfStore.watch(shelves).ready;
    const before = page.received;
    await transaction('Fill', writer => {
        for (let i = 0; i < 10_000; i++) writer.create(shelfStore, { name: `${i}` });
    });
    // The answer is here, but the notices still wait in the outbox for a later turn of the loop.
    expect(shelves.objects.size).toBe(0);
    await settled();
    expect(shelves.objects.size).toBe(10_000);
    // The outbox sends its notices as one list, not row by row. The limit isn't one, because
    // `settled` causes messages of its own.
    expect(page.received - before).toBeLessThan(5);
});

test('watchers end with unwatch, and with the socket of their page', async () => {
    const shelves = createStoreObjectsCollection();
    const { ready, unwatch } = shelfStore.watch(shelves);
    await ready;
    unwatch();
    await shelfStore.createObject({ name: 'A' });
    await settled();
    expect(shelves.objects.size).toBe(0);
    expect(database.notifications.isWatched('shelves')).toBe(false);

    await shelfStore.watch(shelves).ready;
    expect(database.notifications.isWatched('shelves')).toBe(true);
    // Closing runs the clean-up that the page owns, which unwatches its targets at once.
    // `afterEach` closes the page again, so a second close must do no harm.
    page.close();
    expect(database.notifications.isWatched('shelves')).toBe(false);
});

test('a page watches what is no table', async () => {
    // With `target` the present state goes to the new watcher alone. The service flushes the
    // outbox before it answers, so "idle" has arrived when `ready` resolves.
    const source = { id: 'instrument/1/connection', onNewTarget: (target: number) => database.notifications.sendMessage(source, 'idle', target) };
    database.notifications.registerSource(source);
    const told: unknown[] = [];
    await page.notifications.watch(source.id, null, messages => told.push(...messages)).ready;
    expect(told).toEqual(['idle']);
    database.notifications.sendMessage(source, 'connected');
    await settled();
    expect(told).toEqual(['idle', 'connected']);
});

test('for a page that stands still little is kept, and it knows how things are when it goes on', async () => {
    const state = pages.mirror(defineMirror('state', { count: 0 }));
    const source = { id: 'flood' };
    database.notifications.registerSource(source);
    const told: string[] = [];
    // Texts are noted by their length, which keeps the huge one out of the comparison. A message
    // "lost" that got through would show up as "4 letters".
    await page.notifications.watch<string>(source.id, null, messages => told.push(...messages.map(({ length }) => `${length} letters`)), () => told.push('reads anew')).ready;
    const goOn = page.standStill();
    // The page isn't behind yet when this is sent, so it still goes out. Unread, it holds up the
    // connection, and what follows finds the page behind.
    database.notifications.sendMessage(source, 'a'.repeat(10_000_000));
    await vi.waitFor(() => expect(page.unread).toHaveLength(1));
    for (let count = 1; count <= 100; count++) {
        // The first of these marks the watcher as left out, and the others are dropped without
        // being stored. Later the watcher gets a single notice without a message, which makes it
        // read anew.
        database.notifications.sendMessage(source, 'lost');
        state.change({ count });
    }
    await new Promise(setImmediate);
    expect(page.unread).toHaveLength(1);
    goOn();
    database.notifications.sendMessage(source, 'new');
    await settled();
    expect(told).toEqual(['10000000 letters', 'reads anew', '3 letters']);
    expect(page.mirrors['state']).toEqual({ count: 100 });
});

// These requests go through the page's clients directly, past the store objects, and `as never`
// gets wrong shapes past the type checker, so that the checks at run time have to answer.
test.each([
    ['an unknown table', () => page.client(storesService).write(null, 'm', [['create', 'sqlite_master', [null]]]), 'has no table'],
    ['an unknown column', () => page.client(storesService).write(null, 'm', [['update', 'shelves', { id: '1', columns: { 'name" = 1 --': 1 } }]]), 'has no column'],
    ['a malformed write', () => page.client(storesService).write(null, 'm', [['drop', 'shelves', {}]] as never), 'a list of writes is expected'],
    ['a malformed watch', () => page.client(noticesService).watch('1' as never, 'shelves', {}, false), 'called wrongly']
])('refuses %s', async (_, ask, message) => {
    // `ask` is called only here, since `page` doesn't exist yet when the table of cases is built.
    await expect(ask()).rejects.toThrow(message);
});
