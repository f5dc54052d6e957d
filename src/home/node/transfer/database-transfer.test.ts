/*
 * Tests the transfer from end to end on real SQLite files in a temporary folder. Before each test
 * a bench database is filled with two instruments; exports write files from it, and imports take
 * such files into a database that open() has made the current one. Results are compared mostly by
 * names, because an import can give rows new ids. Connections that stay open put their closing
 * into a shared list, which is worked off before the folder is deleted.
 */
import { existsSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type PurgeNotice, purgedBy, PURGES } from '../../../history/common/history-service.ts';
import { purges } from '../../../history/node/purge-history.ts';
import { instrumentStore } from '../../../instrument/common/instrument-store.ts';
import { setDatabaseBackend } from '../../../platform/common/database/database-backend.ts';
import type { PropertyType } from '../../../platform/common/database/property-types.ts';
import { allStores } from '../../../platform/common/database/store.ts';
import '../../../notebooks/common/notebook-stores.ts';
import { ApplicationDatabase, openConnection } from '../../../platform/node/database/application-database.ts';
import { initInstrumentDatabase } from '../../../platform/node/database/instrument-databases.ts';
import { checkTables } from '../../../platform/node/database/foreign-files.ts';
import { createMainBackend } from '../../../platform/node/database/main-backend.ts';
import { describeFile, type ExportOptions, letWait, listStarting } from '../../common/database-transfer.ts';
import { exportDatabase, importDatabase } from './serve-database-transfer.ts';
import { transferServices } from './transfer-services.ts';

const DAY = 24 * 60 * 60 * 1000;

/**
 * The base for the options of each test. With all three ages at 0 an archive takes what is older
 * than today's midnight UTC.
 */
const OPTIONS: ExportOptions = {
    mode: 'instruments',
    selectedInstruments: [],
    selectedSessions: [],
    selectedShortcuts: [],
    historyOdlerThenYears: 0,
    historyOdlerThenMonths: 0,
    historyOdlerThenDays: 0,
    removeHistoryAfterExport: false,
    description: 'From the bench'
};

let folder: string;
let database: ApplicationDatabase;
const closing: (() => void)[] = [];
/**
 * Room for two 64-bit floats of 8 bytes; the first is read below as the share that is done.
 */
const newProgress = () => new SharedArrayBuffer(16);
const inFolder = (name: string) => join(folder, name);

beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'transfer-'));
    vi.stubEnv('BRIVON_USER_DATA', folder);
    database = open('bench.db');
    fillBench(database);
});

afterEach(() => {
    setDatabaseBackend(undefined);
    // Connections must close before the folder goes, since some systems refuse to delete a file in
    // use. splice(0) empties the list as it hands it over, so the next test doesn't close these
    // again.
    for (const close of closing.splice(0)) close();
    rmSync(folder, { recursive: true });
    vi.unstubAllEnvs();
});

/** Opens a file as the application database. */
function open(name: string): ApplicationDatabase {
    const opened = new ApplicationDatabase(inFolder(name));
    // A second connection to the same file, in the place of a worker's: the services run on it,
    // but in this process.
    const worker = openConnection(opened.path);
    closing.push(() => (worker.close(), opened.close()));
    const context = { databasePath: opened.path, database: worker, writer: worker };
    setDatabaseBackend(
        createMainBackend(opened, async (name, input) => transferServices.find(({ service }) => service.serviceName === name)!.run(input, context))
    );
    return opened;
}

/** Two instruments, each with a session and a shortcut; the first has a chart of a waveform. */
function fillBench({ connection }: ApplicationDatabase): void {
    // Ten days back falls into an archive of nine days, the present doesn't. The rows differ in
    // more than age: 11 is a chart that shows 10, 13 is deleted, and 14 has no session.
    const [now, old] = [Date.now(), Date.now() - 10 * DAY];
    connection.exec(`
        INSERT INTO instrument(id, uuid, label) VALUES (3, 'meter', 'Meter'), (7, 'source', 'Source');
        INSERT INTO "history/sessions"(id, uuid, name, folder, isActive, deleted) VALUES (2, 'spring', 'Spring', '', 1, 0), (5, 'autumn', 'Autumn', '', 0, 0);
        INSERT INTO "instrument/lists"(id, oid, name, type, data) VALUES (1, 3, 'Ramp', 'table', '{}'), (2, 7, 'Steps', 'table', '{}');
        INSERT INTO "shortcuts/groups"(name) VALUES ('Mine');
        INSERT INTO "shortcuts/shortcuts"(id, name, action, groupName) VALUES
            (1, 'Of the meter', '{}', '__instrument__3'), (2, 'Of the source', '{}', '__instrument__7'), (4, 'Own', '{}', 'Mine');
        INSERT INTO activityLog(id, date, sid, oid, type, message, data, deleted) VALUES
            (10, ${old}, 2, 3, 'instrument/file-download', 'wave', x'0102', 0),
            (11, ${now}, 2, 3, 'instrument/chart', '{"waveformLinks":[{"id":"10"}]}', NULL, 0),
            (12, ${old}, 5, 7, 'instrument/request', '*IDN?', NULL, 0),
            (13, ${old}, 5, 7, 'instrument/request', 'thrown away', NULL, 1),
            (14, ${now}, NULL, 7, 'instrument/request', 'VOLT 1', NULL, 0);`);
}

/**
 * A test can replace createDatabase to step in between the filling of the file and what the export
 * does after it.
 */
const exportAs = (name: string, options: Partial<ExportOptions>, createDatabase = initInstrumentDatabase) =>
    exportDatabase({ database, databases: { createDatabase } }, inFolder(name), { ...OPTIONS, ...options }, newProgress());

/** What a database holds, with the names of owners in place of their ids. */
function contentOf(connection: Database.Database) {
    const read = (sql: string) => connection.prepare(sql).pluck().all();
    return {
        instruments: read('SELECT label FROM instrument ORDER BY label'),
        lists: read('SELECT name || \' / \' || (SELECT label FROM instrument WHERE id = "instrument/lists".oid) FROM "instrument/lists" ORDER BY name'),
        sessions: read('SELECT name FROM "history/sessions" ORDER BY name'),
        shortcuts: read(`SELECT name || ' / ' || coalesce((SELECT label FROM instrument WHERE groupName = '__instrument__' || id), groupName)
            FROM "shortcuts/shortcuts" ORDER BY 1`),
        history: read(`SELECT coalesce((SELECT label FROM instrument WHERE id = activityLog.oid), '-') || ' / ' ||
            coalesce((SELECT name FROM "history/sessions" WHERE id = sid), '-') || ' / ' || type FROM activityLog ORDER BY id`)
    };
}

function readFile(name: string) {
    const file = new Database(inFolder(name), { readonly: true });
    try {
        return contentOf(file);
    } finally {
        file.close();
    }
}

/**
 * In the order of ids: rows 10 and 11 for the meter, rows 10 and 12 as the old ones. Row 13 is as
 * old but deleted, so it isn't exported.
 */
const METER = ['Meter / Spring / instrument/file-download', 'Meter / Spring / instrument/chart'];
const OLD = ['Meter / Spring / instrument/file-download', 'Source / Autumn / instrument/request'];

// toMatchObject checks just the keys that a case names. Shortcuts exported alone show the group
// __instrument__3 in place of a label, because their file has no instrument 3. An age of 10,000
// years lies before SQLite's calendar, so the limit becomes -Infinity and no row is older.
test.each<[string, Partial<ExportOptions>, object]>([
    ['instruments with their history', { selectedInstruments: ['3'] }, { instruments: ['Meter'], lists: ['Ramp / Meter'], sessions: ['Spring'], shortcuts: ['Of the meter / Meter'], history: METER }],
    ['sessions with their instruments', { mode: 'sessions', selectedSessions: ['5'] }, { instruments: ['Source'], sessions: ['Autumn'], shortcuts: ['Of the source / Source'], history: [OLD[1]] }],
    ['shortcuts alone', { mode: 'shortcuts', selectedShortcuts: ['4', '1'] }, { instruments: [], sessions: [], shortcuts: ['Of the meter / __instrument__3', 'Own / Mine'], history: [] }],
    ['old history', { mode: 'archive', historyOdlerThenDays: 9 }, { instruments: ['Meter', 'Source'], sessions: ['Autumn', 'Spring'], history: OLD }],
    ['nothing as old as that', { mode: 'archive', historyOdlerThenYears: 10_000 }, { instruments: [], history: [] }]
])('exports %s', async (_, options, content) => {
    await exportAs('out.db', options);
    expect(readFile('out.db')).toMatchObject(content);
    expect(await describeFile(inFolder('out.db'))).toBe('From the bench');
});

test('what an archive has as it is now leaves the history, but for what is still needed there', async () => {
    const { connection, notifications } = database;
    const old = Date.now() - 10 * DAY;
    // Rows 20, 21 and 25 are changed after they have been copied, 22 is still under way, and 23 is
    // shown by chart 24, which is itself old enough to go.
    connection.exec(`
        INSERT INTO activityLog(id, date, oid, type, message, data, deleted) VALUES
            (20, ${old}, 3, 'activity-log/note', 'first', NULL, 0),
            (21, ${old}, 3, 'instrument/file-download', '{"state":"success"}', x'01', 0),
            (22, ${old}, 3, 'instrument/file-download', '{"state":"progress"}', NULL, 0),
            (23, ${old}, 3, 'instrument/file-download', 'shown by an old chart alone', x'03', 0),
            (24, ${old}, 3, 'instrument/chart', '{"waveformLinks":[{"id":"23"}]}', NULL, 0),
            (25, ${old}, 3, 'instrument/request', '*RST', NULL, 0)`);
    const told: PurgeNotice[] = [];
    notifications.registerSource(purges);
    notifications.watch(PURGES, null, notice => told.push(notice as PurgeNotice));

    // Once initInstrumentDatabase is done the file is filled, and nothing has been removed yet.
    // The changes made then set rows apart from their copies: 20 in its text, 21 in its bytes, 25
    // in its deleted mark.
    await exportAs('archive.db', { mode: 'archive', historyOdlerThenDays: 9, removeHistoryAfterExport: true }, async (path, fill) => {
        await initInstrumentDatabase(path, fill);
        connection.exec("UPDATE activityLog SET message = 'second' WHERE id = 20; UPDATE activityLog SET data = x'02' WHERE id = 21; UPDATE activityLog SET deleted = 1 WHERE id = 25");
    });
    // Gone are 12, 23 and 24. Row 10 is old and unchanged but stays for chart 11, which is too new
    // for the archive; 13 was deleted and so never copied.
    expect(connection.prepare('SELECT id FROM activityLog ORDER BY id').pluck().all()).toEqual([10, 11, 13, 14, 20, 21, 22, 25]);
    const wasPurged = purgedBy(told[0]!);
    // All four are asked about with the same owner and date, so the notice has to tell them apart
    // by id: 12 has left, the others are still there.
    expect([10, 12, 20, 21].filter(id => wasPurged({ id: String(id), oid: '3', deleted: false, date: new Date(old) }))).toEqual([12]);
});

test('an archive that fails takes nothing from the history', async () => {
    // `fill` gets the path of a file that isn't there, so the export fails. The error still has to
    // name out.db, the file that was asked for.
    const failing = exportAs('out.db', { mode: 'archive', removeHistoryAfterExport: true }, async (_, fill) => void (await fill!(inFolder('missing.db'))));
    await expect(failing).rejects.toThrow(/out\.db/);
    expect(database.connection.prepare('SELECT count(*) FROM activityLog').pluck().get()).toBe(5);
});

test('an imported file joins what is there', async () => {
    await exportAs('meter.db', { selectedInstruments: ['3'] });
    await exportAs('shortcuts.db', { mode: 'shortcuts', selectedShortcuts: ['1', '4'] });
    // From here on this is the application database. Its instrument 3 and history row 10 share
    // their ids with different things in the file, while its session has the uuid of the file's
    // session under another id and name.
    const other = open('other.db');
    other.connection.exec(`
        INSERT INTO instrument(id, uuid, label) VALUES (3, 'load', 'Load');
        INSERT INTO "history/sessions"(id, uuid, name, folder, isActive, deleted) VALUES (9, 'spring', 'Spring here', '', 0, 0);
        INSERT INTO activityLog(id, date, oid, type, message) VALUES (10, 1, 3, 'instrument/request', '*RST')`);
    const progress = newProgress();
    await importDatabase(other, inFolder('meter.db'), progress);
    await importDatabase(other, inFolder('shortcuts.db'), newProgress());

    expect(new Float64Array(progress)[0]).toBe(1);
    // The session is recognised by its uuid and keeps the name it has here. "Of the meter" arrives
    // twice: from meter.db with its instrument, and from shortcuts.db, which has no instrument for
    // it, into the group Imported.
    expect(contentOf(other.connection)).toEqual({
        instruments: ['Load', 'Meter'],
        lists: ['Ramp / Meter'],
        sessions: ['Spring here'],
        shortcuts: ['Of the meter / Imported', 'Of the meter / Meter', 'Own / Mine'],
        history: ['Load / - / instrument/request', ...METER.map(text => text.replace('Spring', 'Spring here'))]
    });
    expect(other.connection.prepare('SELECT name FROM "shortcuts/groups" ORDER BY name').pluck().all()).toEqual(['Default', 'Imported', 'Mine']);
    // The link said 10 in the file, an id that the Load's row has here. It must now name the
    // waveform's new id, which the bytes 0102 prove.
    const chart = other.connection.prepare("SELECT message FROM activityLog WHERE type = 'instrument/chart'").pluck().get() as string;
    const [link] = JSON.parse(chart).waveformLinks;
    expect(other.connection.prepare('SELECT hex(data) FROM activityLog WHERE id = ?').pluck().get(link.id)).toBe('0102');

    await expect(importDatabase(other, inFolder('meter.db'), newProgress())).rejects.toMatchObject({ code: 'known-instrument' });
    expect(contentOf(other.connection).history).toHaveLength(3);
});

test('an imported instrument has a number that none has had, and can be told from all others', async () => {
    // Without a uuid in the file the import has to make one, which the pattern below checks.
    database.connection.exec("UPDATE instrument SET uuid = NULL WHERE id = 7");
    await exportAs('both.db', { selectedInstruments: ['3', '7'] });
    const other = open('other.db');
    const instruments = other.table(instrumentStore);
    for (const label of ['Load', 'Fan']) instruments.create({ uuid: label, label });
    // Fan is gone from the table, yet its number still counts as used: the file's ids 3 and 7
    // become 5 and 9, both moved up by 2, though just one instrument is left.
    other.connection.exec("DELETE FROM instrument WHERE label = 'Fan'");
    await importDatabase(other, inFolder('both.db'), newProgress());
    const [, meter, source] = other.connection.prepare('SELECT id, uuid FROM instrument ORDER BY id').raw().all() as [number, string][];
    expect([meter, source]).toEqual([[5, 'meter'], [9, expect.stringMatching(/^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/)]]);
    // Deleted this way, the instrument is in the trash and still counts as known, so the same file
    // is refused again.
    other.transaction('Delete', writer => writer.delete(instrumentStore, { id: '5' }));
    await expect(importDatabase(other, inFolder('both.db'), newProgress())).rejects.toThrow('It is in the trash');
});

test('a file whose numbers leave none for later rows is refused, and changes nothing', async () => {
    await exportAs('meter.db', { selectedInstruments: ['3'] });
    const file = new Database(inFolder('meter.db'));
    // The largest number that a 64-bit rowid can have, so no later row could get a higher one.
    file.exec('UPDATE activityLog SET id = 9223372036854775807 WHERE id = (SELECT max(id) FROM activityLog)');
    file.close();
    const other = open('other.db');
    await expect(importDatabase(other, inFolder('meter.db'), newProgress())).rejects.toThrow('"activityLog" in it has rows with numbers');
    expect(contentOf(other.connection).instruments).toEqual([]);
});

test('what an older version has written is brought up to date in a copy', async () => {
    const old = new Database(inFolder('old.db'));
    // Sessions without a uuid column, marked as version 1, and none of the other tables: the
    // import has to cope with both.
    old.exec(`
        CREATE TABLE versions(tableName TEXT PRIMARY KEY, version INT NOT NULL);
        CREATE TABLE "history/sessions"(id INTEGER PRIMARY KEY NOT NULL UNIQUE, name TEXT NOT NULL, folder TEXT NOT NULL, isActive BOOLEAN NOT NULL, deleted BOOLEAN NOT NULL);
        INSERT INTO "history/sessions" VALUES (1, 'Winter', '', 1, 0);
        INSERT INTO versions VALUES ('history/sessions', 1);`);
    old.close();
    await importDatabase(database, inFolder('old.db'), newProgress());
    // Winter was active in its file but arrives inactive, so Spring stays the one active session.
    expect(database.connection.prepare('SELECT name, isActive FROM "history/sessions" ORDER BY id').raw().all()).toEqual([['Spring', 1], ['Autumn', 0], ['Winter', 0]]);
    // The file still has its two tables alone, so the upgrade went to a copy, and the next check
    // finds no .tmp file left of it.
    expect(readFileTables('old.db')).toEqual(['history/sessions', 'versions']);
    expect(readdirSync(folder).filter(name => name.endsWith('.tmp'))).toEqual([]);
});

const readFileTables = (name: string) => {
    const file = new Database(inFolder(name), { readonly: true });
    closing.push(() => file.close());
    return file.prepare("SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name").pluck().all();
};

test('a file that holds nothing of ours is named, and changes nothing', async () => {
    writeFileSync(inFolder('letter.db'), 'Dear reader, this is a letter and no database at all.'.repeat(30));
    await expect(importDatabase(database, inFolder('letter.db'), newProgress())).rejects.toThrow(/letter\.db.*not a database/);
    const foreign = new Database(inFolder('foreign.db'));
    foreign.exec('CREATE TABLE songs(title TEXT)');
    foreign.close();
    await expect(importDatabase(database, inFolder('foreign.db'), newProgress())).rejects.toThrow(/foreign\.db.*another program/);
    await expect(importDatabase(database, inFolder('missing.db'), newProgress())).rejects.toThrow(/missing\.db/);
    await expect(importDatabase(database, database.path, newProgress())).rejects.toThrow('is the database that is open');
    expect(await describeFile(inFolder('letter.db'))).toBeNull();
    // SQLite can create a missing file on opening it, so this makes sure that the failed import
    // left none behind.
    expect(existsSync(inFolder('missing.db'))).toBe(false);
});

test('nothing in a file can stand for a table of the application', () => {
    // Read from the live database, so a table added later is tested without a change here.
    const tables = database.connection.prepare("SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite_%'").pluck().all() as string[];
    const isRefused = (name: string) => {
        const file = new Database(':memory:').exec(`CREATE VIEW "${name}" AS SELECT 1`);
        closing.push(() => file.close());
        try {
            checkTables(file, allStores.map(({ storeName }) => storeName));
            return false;
        } catch {
            return true;
        }
    };
    expect(tables.filter(name => !isRefused(name))).toEqual([]);
});

test('lists can show every name in a file, however long it is', () => {
    const properties = allStores.flatMap(({ storeName, declaration }) => Object.entries<PropertyType>(declaration.properties).map(([name, type]) => ({ name: `${storeName}.${name}`, type })));
    const names = properties.filter(({ name }) => /(name|label)$/i.test(name));
    // Guards the next check, which would pass on an empty list if the pattern matched nothing.
    expect(names.length).toBeGreaterThan(5);
    // A type without fromDB fails, too: the chain gives undefined, `undefined < 10_000` is false,
    // and the negation keeps the name in the list.
    expect(names.filter(({ type }) => !(type.fromDB?.('x'.repeat(1_000_000)).length < 10_000))).toEqual([]);
});

test('nothing of a file connects or runs before its user has agreed, whether the file is imported or used', async () => {
    const connection = JSON.stringify({ type: 'ethernet', ethernetParameters: { address: '192.0.2.1', port: 80 } });
    database.connection.prepare('UPDATE instrument SET autoConnect = 1, lastConnection = ?').run(connection);
    database.connection.exec("UPDATE instrument SET lastConnection = '{}' WHERE id = 7");
    // For a reader of JSON the last one counts, and for SQLite the first.
    database.connection.exec(`
        UPDATE "shortcuts/shortcuts" SET action = '{"type":"commands","type":"javascript","data":"steal()"}' WHERE id = 1;
        UPDATE "shortcuts/shortcuts" SET action = '{"type":"scpi-commands","data":"*RST"}', keybinding = 'enter' WHERE id = 2;`);
    await exportAs('foreign.db', { selectedInstruments: ['3', '7'] });
    const path = inFolder('foreign.db');
    // The source connects by itself as well but has no place to connect to, so only the meter is
    // named. Its shortcut holds plain commands and is listed for its key, the meter's for the
    // script in it.
    const starting = { connections: ['Meter (192.0.2.1:80)'], shortcuts: ['Of the meter', 'Of the source'] };
    expect(await listStarting(path)).toEqual(starting);

    const sources = 'SELECT DISTINCT source FROM "shortcuts/shortcuts"';
    const own = open('own.db');
    await importDatabase(own, path, newProgress());
    // Exported under the same user data folder, the shortcuts count as the user's own and get no
    // source. With another folder, as stubbed next, they are marked with the path of the file.
    expect(own.connection.prepare(sources).pluck().all()).toEqual([null]);
    vi.stubEnv('BRIVON_USER_DATA', inFolder('of somebody else'));
    const bench = open('other.db');
    await importDatabase(bench, path, newProgress());
    // The first by label is the meter: it no longer connects by itself, but where it connected to
    // is kept.
    const read = 'SELECT autoConnect, lastConnection FROM instrument ORDER BY label LIMIT 1';
    expect(bench.connection.prepare(read).raw().get()).toEqual([0, connection]);

    expect(bench.connection.prepare(sources).pluck().all()).toEqual([path]);

    // This changes the file itself, so it starts nothing even when it is opened as the application
    // database and not imported.
    await letWait(path);
    expect(await listStarting(path)).toEqual({ connections: [], shortcuts: [] });
    const used = open('foreign.db');
    expect(used.connection.prepare(sources).pluck().all()).toEqual([path]);
});
