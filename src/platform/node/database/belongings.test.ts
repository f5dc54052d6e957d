/*
 * Runs the removal of owned rows against a real database file in a temporary folder, with two
 * small stores in which books belong to shelves. `start` opens that file and sets a backend whose
 * worker is simulated: it either finds the books or never answers, as `hasWorker` says. Closing
 * and calling `start` again stands for a restart of the application, so what a test sees
 * afterwards can only come from the file.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { setDatabaseBackend } from '../../common/database/database-backend.ts';
import { types } from '../../common/database/property-types.ts';
import { createStore } from '../../common/database/store.ts';
import { dropCopiesWith } from '../files/drop-copies.ts';
import { ApplicationDatabase } from './application-database.ts';
import { findRowsOf } from './belongings.ts';
import { createMainBackend } from './main-backend.ts';

const VERSIONS = 'CREATE TABLE IF NOT EXISTS versions(tableName TEXT PRIMARY KEY, version INT NOT NULL)';

const shelfStore = createStore({
    storeName: 'shelves',
    versions: [`${VERSIONS}; CREATE TABLE shelves(id INTEGER PRIMARY KEY, deleted INT NOT NULL); INSERT INTO versions VALUES ('shelves', 1)`],
    properties: { id: types.id, deleted: types.boolean },
    keepsIds: true
});

/**
 * `findRowsOf` puts `rows` behind WHERE and binds the shelf's id to it, so books in the trash are
 * found too.
 */
const bookStore = createStore({
    storeName: 'books',
    versions: [`CREATE TABLE books(id INTEGER PRIMARY KEY, oid INTEGER, deleted INT NOT NULL); INSERT INTO versions VALUES ('books', 1)`],
    properties: { id: types.id, oid: types.foreign, deleted: types.boolean },
    belongsTo: { owner: shelfStore, rows: 'oid = ?' }
});

let folder: string;
let database: ApplicationDatabase;
/** Rows can be found only while a worker is there. */
let hasWorker: boolean;

function start(): void {
    database = new ApplicationDatabase(join(folder, 'storage.db'));
    // The answer is fixed to owner '1', the id of the first shelf in a new file. `hasWorker` is
    // read at each call, so a test can switch it while the database is open.
    setDatabaseBackend(createMainBackend(database, async () => (hasWorker ? findRowsOf(database.connection, bookStore, '1') : new Promise(() => {}))));
}

beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'belongings-'));
    hasWorker = true;
    start();
});

afterEach(() => {
    setDatabaseBackend(undefined);
    database.close();
    rmSync(folder, { recursive: true });
});

const count = (table: string) => database.connection.prepare(`SELECT count(*) FROM ${table}`).pluck().get();

test('what belongs to a row goes before it, at the next start where the end came first, and its id is never given again', async () => {
    const shelf = database.table(shelfStore).create({});
    for (let i = 0; i < 3; i++) database.table(bookStore).create({ oid: shelf, deleted: i === 0 });
    // From here the search for books never ends, so the removal stops before it has deleted
    // anything. The shelf stays in its table as `LEAVING`, which `findById` no longer shows and
    // undeleting doesn't bring back.
    hasWorker = false;
    await shelfStore.deleteObject({ id: shelf }, { deletePermanently: true });
    const isGone = () => database.table(shelfStore).findById(shelf) === undefined;
    expect([isGone(), count('books')]).toEqual([true, 3]);
    await shelfStore.undeleteObject({ id: shelf });
    expect(isGone()).toBe(true);

    database.close();
    hasWorker = true;
    start();
    // Three rows are below `MOST_TOLD`, so each deleted book is announced by its own id and each
    // copy can be dropped.
    const copies = new Set(['1', '2', '3']);
    dropCopiesWith(bookStore, id => [id], async id => void copies.delete(id));
    database.belongings.resume();
    await expect.poll(() => [count('books'), count('shelves')]).toEqual([0, 0]);
    await expect.poll(() => copies.size).toBe(0);
    database.close();
    start();
    // Both tables are empty by now, yet the next id is 2 and not 1.
    expect(database.table(shelfStore).create({})).toBe('2');
});

test('rows that an older version has left without an owner get none', () => {
    database.table(bookStore).create({ oid: '7' });
    // A new shelf with the id 7 would take over the book that is left, so numbering goes on after
    // the highest `oid`.
    expect(database.table(shelfStore).create({})).toBe('8');
});
