/*
 * Opens real database files in a temporary folder, made anew for each test, and checks which file
 * is used, what the user is told and what is left on the disk. A test prepares the folder, opens
 * through `openApplicationDatabase` and compares path, message and contents. Databases opened this
 * way put their closers into `release`, which is emptied after each test before the folder is
 * removed, and within a test where the next opening plays another start of the application.
 */
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, symlinkSync, truncateSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { types } from '../../common/database/property-types.ts';
import { createStore } from '../../common/database/store.ts';
import { openApplicationDatabase } from './open-database.ts';

let folder: string;
const inFolder = (name: string) => join(folder, name);
const release: (() => void)[] = [];

beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'open-'));
    vi.spyOn(console, 'error').mockReturnValue();
});

afterEach(() => {
    // `splice(0)` takes the closers out of the list, so one that already ran within a test isn't
    // run a second time here.
    release.splice(0).forEach(end => end());
    rmSync(folder, { recursive: true });
});

/**
 * An empty `chosen` counts as no choice, so only the names in the user-data folder are tried.
 */
function open(chosen = '') {
    const opened = openApplicationDatabase(chosen, folder, { stores: [] });
    release.push(() => opened.database.close());
    return opened;
}

test('without a choice the database is "storage.db" in the user-data folder, for the user alone', () => {
    const { database, problem } = open();
    // No view state lies in the folder, so the missing file counts as a first start and not as a
    // loss: `problem` stays undefined.
    expect([database.path, problem]).toEqual([inFolder('storage.db'), undefined]);
    expect(statSync(database.path).mode & 0o777).toBe(0o600);
});

test.each([
    ['A chosen', 'mine.db', 'mine.db'],
    ['The usual', '', 'storage.db']
])('%s file that does not exist any more or is empty is made, and the user is told: it may have been moved', (_, chosen, name) => {
    const path = chosen && inFolder(chosen);
    // For the usual file the view state is the only sign of an earlier run; a chosen path counts
    // as used without it.
    writeFileSync(inFolder('view-state.json'), '{}');
    const { database, problem } = open(path);
    expect(database.path).toBe(inFolder(name));
    expect(problem).toContain('was not there');
    expect(open(path).problem).toBeUndefined();
    // Closed before the cut, so that no connection still holds the file. At zero bytes it exists,
    // which gives another message than a missing one.
    release.splice(0).forEach(end => end());
    truncateSync(inFolder(name));
    expect(open(path).problem).toContain('had nothing in it');
});

test.each([
    ['is damaged', () => writeFileSync(inFolder('mine.db'), 'no database at all, but something of the user'), 'is not a database, or it is damaged'],
    ['is a folder', () => mkdirSync(inFolder('mine.db')), 'it is a folder'],
    ['is a device', () => symlinkSync('/dev/zero', inFolder('mine.db')), 'it is no file'],
    ['is locked', () => {
        // The table gives the file some content, and the open exclusive transaction keeps the lock
        // until `release` closes this connection after the test.
        const other = new Database(inFolder('mine.db'));
        other.exec('CREATE TABLE a(b); BEGIN EXCLUSIVE');
        release.push(() => other.close());
    }, 'another program is using the file']
])('a chosen file that %s is passed over, kept, and the user is told', (_, prepare, reason) => {
    prepare();
    // Only a regular file is read. `statSync` follows the link, so the device gives false here;
    // reading `/dev/zero` would never end.
    const before = statSync(inFolder('mine.db')).isFile() && readFileSync(inFolder('mine.db'));
    const { database, problem } = open(inFolder('mine.db'));
    expect(database.path).toBe(inFolder('storage.db'));
    expect(problem).toContain(`The database "${inFolder('mine.db')}" can't be used: `);
    expect(problem).toContain(reason);
    expect(problem).toContain('storage.db" is used instead');
    if (before) expect(readFileSync(inFolder('mine.db')).equals(before)).toBe(true);
});

test('a chosen file in a folder that is gone is passed over', () => {
    expect(open(inFolder('gone/mine.db')).problem).toContain('its folder does not exist');
    expect(existsSync(inFolder('gone'))).toBe(false);
});

test('a damaged "storage.db" stays, too, and another file takes its place', () => {
    writeFileSync(inFolder('storage.db'), 'damaged, but it may be rescued some day');
    const { database, problem } = open();
    expect(database.path).toBe(inFolder('storage-2.db'));
    expect(problem).toContain('damaged');
    expect(readFileSync(inFolder('storage.db'), 'utf8')).toContain('rescued');
});

test('when no file can be written the application starts all the same', () => {
    // The user-data folder itself is missing, so all four usual names fail and a database in
    // memory is what remains.
    const { database, problem } = openApplicationDatabase('', inFolder('missing'), { stores: [] });
    release.push(() => database.close());
    expect(problem).toContain('nothing that you record is kept');
});

test('a file that could not become a database is not left behind', () => {
    let attempts = 0;
    const refuse = () => {
        if (++attempts <= 5) throw new Error('The disk is full');
    };
    const store = createStore({ storeName: 'notes', versions: [refuse], properties: { id: types.id } });
    const { database, problem } = openApplicationDatabase(inFolder('mine.db'), folder, { stores: [store] });
    release.push(() => database.close());
    expect(problem).toContain('nothing that you record is kept');
    expect(readdirSync(folder)).toEqual([]);
});

test('a file that lacks what the start needs is passed over, and so is one that only its readers find useless', () => {
    const store = createStore({ storeName: 'texts', versions: ["CREATE TABLE texts(id INTEGER PRIMARY KEY, text TEXT); CREATE TABLE versions(tableName, version); INSERT INTO versions VALUES ('texts', 1)"], properties: { id: types.id, text: types.string } });
    const openTexts = (useless?: Map<string, unknown>) => {
        const opened = openApplicationDatabase('', folder, { stores: [store] }, useless);
        release.push(() => opened.database.close());
        return opened;
    };
    const { connection } = openTexts().database;
    // About 100,000 characters, so that the table fills many pages of the file and the last page
    // holds rows.
    for (let i = 0; i < 100; i++) connection.prepare('INSERT INTO texts(text) VALUES (?)').run('x'.repeat(1000));
    release.splice(0).forEach(end => end());
    // A path in the map is refused before the file is touched, so `storage.db` keeps its rows for
    // the next step.
    expect(openTexts(new Map([[inFolder('storage.db'), new Error('a reader fails')]])).problem).toMatch(/storage.db" can't be used: a reader fails.*storage-2.db" is used instead/);
    const content = readFileSync(inFolder('storage.db'));
    // The last rows stand in the last page.
    writeFileSync(inFolder('storage.db'), content.fill(0, content.length - 4096));
    expect(openTexts().problem).toContain('the file is damaged');
    rmSync(inFolder('storage.db'));
    const other = new Database(inFolder('storage.db'));
    other.exec("CREATE TABLE texts(id INTEGER PRIMARY KEY); CREATE TABLE versions(tableName, version); INSERT INTO versions VALUES ('texts', 9)");
    other.close();
    // The match starts at the quotation mark: the message of a `CodedError` is taken as a whole
    // sentence, without "The database" before it.
    expect(openTexts().problem).toMatch(/^"\S+storage.db" can't be used: "texts" in it has no "text"/);
});
