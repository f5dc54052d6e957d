/*
 * Runs the history search against a database file, once without and once with its index, and
 * expects the same hits. Each test gets its own folder with a writing connection and a read-only
 * one, on which searches and indexing run. The index is brought up to date only when a test calls
 * `index`, so tests decide how far it lags behind. `search` joins the steps of a search, and
 * `byReadingAll` gives the plain SQL answer to compare with.
 */
import { copyFileSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { activityLogStore } from '../common/activity-log-store.ts';
import type { HistoryConditions } from '../common/history-conditions.ts';
import { historySessionsStore } from '../common/history-sessions-store.ts';
import { searchStep } from './search-history.ts';
import { continueIndex, dropLaterIndex, findCandidates } from './search-index.ts';

const STORES = [instrumentStore, historySessionsStore, activityLogStore];
const EVERYTHING: HistoryConditions = { storeName: 'activityLog', oids: [], sid: null, deleted: false, types: null, mediaNoteTypes: [], forChart: false };

let folder: string;
let path: string;
let database: ApplicationDatabase;
let reader: Database.Database;

const open = () => {
    database = new ApplicationDatabase(path, { stores: STORES });
    reader = new Database(path, { readonly: true });
};
const close = () => {
    reader.close();
    database.close();
};

beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'search-'));
    path = join(folder, 'storage.db');
    open();
});

afterEach(() => {
    close();
    rmSync(folder, { recursive: true });
});

const table = () => database.table(activityLogStore);
const write = (message: string, date = 0) => table().create({ oid: '1', type: 'instrument/answer', message, date: new Date(date) });
/**
 * Goes on for about the given milliseconds; a large backlog can need several calls until
 * `isComplete`.
 */
const index = (time = 1000) => continueIndex(path, reader, time);

/** All hits, read in steps of three. */
function search(text: string, conditions: Partial<HistoryConditions> = {}): string[] {
    const ids: string[] = [];
    let from: string | null = null;
    do {
        // A step that fills its limit answers a `next` even if nothing follows, so the last step
        // may bring no rows. With exactly three hits there are two steps.
        const step = searchStep(reader, path, { conditions: { ...EVERYTHING, ...conditions }, text, from, limit: 3 });
        ids.push(...step.rows.map(([id]) => id));
        from = step.next;
    } while (from !== null);
    return ids;
}

/**
 * Compares the message itself, so it serves for the plain answers that `write` creates, not for
 * notes kept as JSON. "%" and "_" in the text act as wildcards here as they do in the search.
 */
const byReadingAll = (text: string): unknown[] =>
    database.connection
        .prepare('SELECT CAST(id AS TEXT) FROM activityLog WHERE deleted = 0 AND message LIKE ? ORDER BY date, id')
        .pluck()
        .all(`%${text}%`);

test('finds the same with an index of any age as without', () => {
    let seed = 7;
    // The fixed seed gives the same sequence in every run, so a failing round can be repeated.
    const random = (limit: number) => (seed = (seed * 48_271) % 2_147_483_647) % limit;
    const words = ['VOLT', 'volt?', 'Ripple', 'äöü', 'ÄÖÜ', '100%', 'a_b', '"x"', 'No error', '日本語です', ' '];
    // Words joined without a space make new character sequences across their borders.
    const someText = () => Array.from({ length: 1 + random(4) }, () => words[random(words.length)]).join(random(2) ? ' ' : '');
    const someId = () => {
        const ids = database.connection.prepare('SELECT id FROM activityLog').pluck().all();
        return String(ids[random(ids.length || 1)] ?? 1);
    };
    const changes = [
        () => write(someText(), random(5)),
        () => write(someText(), random(5)),
        () => table().update({ id: someId(), message: someText() }),
        () => table().delete({ id: someId() }),
        // The newest id is given again.
        () => table().delete({ id: String(database.connection.prepare('SELECT max(id) FROM activityLog').pluck().get() ?? 1) }),
        () => database.transaction('Delete', writer => writer.delete(activityLogStore, { id: someId() })),
        () => random(3) === 0 && database.connection.prepare('DELETE FROM activityLogChanges WHERE number <= ?').run(index().change)
    ];
    for (let round = 0; round < 60; round++) {
        for (let i = 0; i < 10; i++) changes[random(changes.length)]!();
        // Some of these have no three characters in a row between wildcards, such as "öü" or
        // "a%t". The index can't narrow them, and all rows are read.
        for (const text of [...words, 'olt', 'pple VO', 'öü', 'a%t', 'n_ e', '本語で'])
            expect(search(text), `"${text}" in round ${round}`).toEqual(byReadingAll(text));
    }
    // An unusable index gives undefined and the search quietly reads everything, so equal hits
    // alone wouldn't show that the index was used.
    expect(findCandidates(path, reader, 'Ripple')).toBeDefined();
});

test('notes are searched by their words, wherever they stand, and recordings not at all', () => {
    const create = (type: string, message: unknown) => table().create({ oid: '1', type, message: JSON.stringify(message), date: new Date(0) });
    // "new capacitor" runs across two inserts, so it is found only if their texts are joined
    // first.
    const ops = [{ insert: 'Ripple of the ' }, { insert: 'new', attributes: { bold: true } }, { insert: ' capacitor, "as found"\n' }, { insert: { image: 'data:image/png;base64,fuseDMMquux' } }];
    const note = create('activity-log/note', ops);
    const file = create('instrument/file-download', { state: 'success', note: JSON.stringify(ops), mediaNote: { mimeType: 'audio/webm', data: 'fuseDMMquux' } });
    const ofFile = create('instrument/file-download', { state: 'success', sourceFilePath: 'new capacitor.csv' });
    // In the first pass there is no index file yet, in the second it holds all rows.
    for (const prepare of [() => {}, index]) {
        prepare();
        expect(search('new capacitor')).toEqual([note, file, ofFile]);
        expect(search('capacitor, "as found"')).toEqual([note, file]);
        expect(search('success')).toEqual([file, ofFile]);
        // "insert" is a key of the JSON, and the others occur only within the picture and the
        // recording.
        for (const text of ['insert', 'fuse', 'quux', 'DMM']) expect(search(text)).toEqual([]);
    }
});

test('holds to the conditions, with and without the index', () => {
    // Passing `write` itself to `map` would hand it the array index as the date.
    const ids = ['one', 'one', 'one'].map(text => write(text));
    const other = table().create({ oid: '2', type: 'activity-log/note', message: 'one', date: new Date(0) });
    // A row without an oid is among none of the hits below, not even when no oids are asked for.
    table().create({ type: 'activity-log/note', message: 'one', date: new Date(0) });
    database.transaction('Delete', writer => writer.delete(activityLogStore, { id: ids[0]! }));
    for (const prepare of [() => {}, index]) {
        prepare();
        expect(search('one')).toEqual([ids[1], ids[2], other]);
        expect(search('one', { oids: ['2'] })).toEqual([other]);
        expect(search('one', { types: ['activity-log/note'] })).toEqual([other]);
        expect(search('one', { deleted: true })).toEqual([ids[0]]);
    }
});

test('notes with pictures come a few at a time', () => {
    const ids = Array.from({ length: 5 }, () => write(`picture ${'x'.repeat(700_000)}`));
    for (const prepare of [() => {}, index]) {
        prepare();
        const request = { conditions: EVERYTHING, text: 'picture', limit: 500 };
        const first = searchStep(reader, path, { ...request, from: null });
        const second = searchStep(reader, path, { ...request, from: first.next });
        // The limit of 500 is never reached; length ends the step. The first row isn't counted,
        // the second brings 700,008 characters and the third 1,400,016, which is too much, but
        // that row is still answered. Two remain for the second step.
        expect([first, second].map(({ rows }) => rows.map(([id]) => id))).toEqual([ids.slice(0, 3), ids.slice(3)]);
    }
});

test('the index gives back the room of what was removed', () => {
    let seed = 7;
    // Characters drawn from 5000 seldom repeat in threes, so the index grows large enough to be
    // worth shrinking.
    const randomText = () => String.fromCharCode(...Array.from({ length: 200 }, () => 0x4e00 + ((seed = (seed * 48_271) % 2_147_483_647) % 5000)));
    const ids = database.atomically(() => Array.from({ length: 6000 }, () => write(randomText())));
    // Batches hold 1000 rows and only one that isn't full counts as complete, so 6000 rows take at
    // least seven.
    while (!index().isComplete);
    const before = statSync(`${path}-search`).size;
    database.atomically(() => ids.forEach(id => table().delete({ id })));
    while (!index().isComplete);
    expect(statSync(`${path}-search`).size).toBeLessThan(before / 4);
});

test('an index that is damaged or of another state of the database is made anew', () => {
    const kept = write('kept');
    // Moves everything from the write-ahead log into the main file, the only one that is copied.
    database.connection.pragma('wal_checkpoint(TRUNCATE)');
    copyFileSync(path, join(folder, 'backup.db'));
    write('lost');
    table().update({ id: kept, message: 'lost' });
    index();
    close();
    // Leftovers of the replaced database must not be applied to the backup.
    for (const suffix of ['-wal', '-shm']) rmSync(path + suffix, { force: true });
    copyFileSync(join(folder, 'backup.db'), path);
    open();
    // Must come before the writes below. They repeat the steps made since the backup, so
    // afterwards the old index would pass for a current one and know the wrong texts.
    dropLaterIndex(path, database.connection);
    // As many changes as the backup lacks.
    const found = write('found');
    table().update({ id: kept, message: 'kept, too' });
    for (const prepare of [() => {}, index]) {
        prepare();
        expect([search('found'), search('kept, too'), search('lost')]).toEqual([[found], [kept], []]);
    }
    // Exactly one candidate shows that the index is in use and up to date; rows it lagged behind
    // with would be named as well.
    expect(findCandidates(path, reader, 'found')).toEqual([Number(found)]);

    for (const suffix of ['-wal', '-shm']) rmSync(`${path}-search${suffix}`, { force: true });
    writeFileSync(`${path}-search`, 'no database');
    const complaint = vi.spyOn(console, 'error').mockImplementation(() => {});
    // The broken file is reported, then the search reads the rows themselves.
    expect(search('kept')).toEqual([kept]);
    expect(complaint).toHaveBeenCalled();
    complaint.mockRestore();
    // `continueIndex` removes a file that SQLite rejects and starts again within the same call.
    expect(index().isComplete).toBe(true);
    expect(findCandidates(path, reader, 'kept')).toEqual([Number(kept)]);
});
