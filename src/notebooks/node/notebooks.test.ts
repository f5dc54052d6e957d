/*
 * Tests notebooks from the page's call down to the rows and files, with real databases in a
 * temporary folder. `start` builds an application whose worker services run in this process,
 * `fill` gives it a small history, and `contentOf` turns the items of notebooks into lines of text
 * that can be compared. The tests copy, export and import, and then make things fail at chosen
 * points to see that nothing is left behind. Each `start` makes its database the one that stores
 * and services use, so after a second one the calls go there.
 */
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { strToU8, unzipSync, zipSync } from 'fflate';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { activityLogStore } from '../../history/common/activity-log-store.ts';
import { historyWorkerServices } from '../../history/node/history-worker-services.ts';
import { setDatabaseBackend } from '../../platform/common/database/database-backend.ts';
import { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../platform/node/database/main-backend.ts';
import { ConnectedPage } from '../../platform/node/database/testing/connected-page.ts';
import { databaseServices } from '../../platform/node/workers/database-services.ts';
import { Pages } from '../../platform/node/messages/pages.ts';
import '../../instrument/common/instrument-store.ts';
import { itemsStore, notebooksStore } from '../common/notebook-stores.ts';
import { notebooksService, readNotebookName } from '../common/notebooks-service.ts';
import { notebookWorkerServices } from './notebook-worker-services.ts';
import { purges } from '../../history/node/purge-history.ts';
import { serveNotebooks } from './serve-notebooks.ts';

/**
 * Takes the place of the worker: `start` finds a service here by its name.
 */
const SERVICES = [...databaseServices, ...historyWorkerServices, ...notebookWorkerServices];

let folder: string;
/**
 * What `start` has opened. A test may start twice, and everything must be closed before the folder
 * is deleted.
 */
const closing: (() => void)[] = [];
const inFolder = (name: string) => join(folder, name);

beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'notebooks-'))));

afterEach(() => {
    setDatabaseBackend(undefined);
    // `splice(0)` also empties the list, so the next test doesn't close these again.
    for (const close of closing.splice(0)) close();
    rmSync(folder, { recursive: true });
});

/** Starts the application with a database of this name, and answers what a page can do there. */
function start(name = 'bench.db', fail: (service: string) => void = () => {}) {
    const database = new ApplicationDatabase(inFolder(name));
    // Services get a connection for reading and one for writing, separate from the application's
    // own, so what they write has to be committed before others see it.
    const reader = new Database(database.path, { readonly: true });
    const writer = new Database(database.path);
    const runService = async (service: string, input: unknown) => {
        // Called with the name before the service runs. If it throws, the service has failed
        // without having done anything.
        fail(service);
        return SERVICES.find(entry => entry.service.serviceName === service)!.run(input, { databasePath: database.path, database: reader, writer });
    };
    setDatabaseBackend(createMainBackend(database, runService));
    database.notifications.registerSource(purges);
    const pages = new Pages();
    // Nothing is ever on its way into this history, and `meter` is the only extension with a name.
    serveNotebooks({ pages, database, activityLog: { whenStored: async () => {} }, findExtensionName: id => ({ meter: 'Bench meter' })[id] });
    const page = new ConnectedPage(pages);
    closing.push(() => (page.close(), reader.close(), writer.close(), database.close()));
    const notebooks = page.client(notebooksService);
    return {
        database,
        notebooks,
        add: (ids: string[], target: { id: string } | { name: string } = { name: 'Series' }, storeName = activityLogStore.storeName) =>
            notebooks.addItems(1, { storeName, ids }, target),
        write: (file: string, ids: string[], storeName = activityLogStore.storeName) => notebooks.exportItems(1, { storeName, ids }, inFolder(file)),
        // The name is read first, as the import needs it. A file can thus be refused by either of
        // the two calls.
        read: async (file: string) => notebooks.importNotebook(1, inFolder(file), await readNotebookName(inFolder(file)))
    };
}

/** Two instruments; a chart shows a waveform of each. The bytes of the second are text, as they were once. */
function fill({ connection }: ApplicationDatabase): void {
    // Covers the special cases: 11 is marked as deleted and has text for bytes, 12 also links to
    // 99, which doesn't exist, 14 was still in transfer and belongs to instrument 8, which doesn't
    // exist either. Instrument 7 has neither label nor idn, so its name comes from the extension.
    connection.exec(`
        INSERT INTO instrument(id, uuid, instrumentExtensionId, label, idn) VALUES (3, 'a', 'scope', 'Scope', 'ACME'), (7, 'b', 'meter', '', NULL);
        INSERT INTO activityLog(id, date, oid, type, message, data, deleted) VALUES
            (10, 1000, 3, 'instrument/file-download', '{"state":"success"}', x'00ff', 0),
            (11, 2000, 7, 'instrument/file-download', '{"state":"success"}', 'aé', 1),
            (12, 3000, 3, 'instrument/chart', '{"waveformLinks":[{"id":"11","color":"red"},{"id":"10"},{"id":"99"}]}', NULL, 0),
            (13, 4000, 7, 'instrument/request', '*IDN?', NULL, 0),
            (14, 5000, 8, 'instrument/file-download', '{"state":"progress","dataLength":5}', NULL, 0)`);
}

/** The items of all notebooks; the links of charts as the bytes of what they lead to. */
function contentOf({ connection }: ApplicationDatabase): string[] {
    // LEFT JOIN keeps items whose notebook or source isn't there, so that leftovers would show up
    // in the comparison.
    const rows = connection
        .prepare(
            `SELECT notebooks.name AS notebook, date, instrumentName AS source, type, message, hex(data) AS bytes, typeof(data) AS kind, items.deleted
             FROM "notebook/items" AS items LEFT JOIN "notebook/notebooks" AS notebooks ON notebooks.id = items.oid
             LEFT JOIN "notebook/sources" AS sources ON sources.id = sid ORDER BY items.id`
        )
        .all() as Record<string, any>[];
    // Looks among the items of notebooks only. A link that still had its id from the history would
    // lead to nothing or to a wrong item.
    const bytesOf = (id: string) => connection.prepare('SELECT hex(CAST(data AS BLOB)) FROM "notebook/items" WHERE id = ?').pluck().get(id);
    return rows.map(({ notebook, date, source, type, message, bytes, deleted }) => {
        // Joins the bytes behind the links, such as `61C3A9+00FF` for links to the copies of 11
        // and 10. A link to 99 that had stayed would add another `+` at the end.
        const shown = type === 'instrument/chart' ? JSON.parse(message).waveformLinks.map(({ id }: { id: string }) => bytesOf(id)).join('+') : message;
        // `slice(11)` cuts off `instrument/`. Null becomes an empty text in `join`, as with an
        // item without a source.
        return [notebook, date, source, type.slice(11), shown, bytes, deleted].join(' | ');
    });
}

/**
 * What choosing chart 12 alone gives: first its waveforms in the order of its links, 11 and then
 * 10, and then the chart. The last column is 0 for 11 too, though the history has it as deleted.
 */
const SERIES = [
    'Series | 2000 | Bench meter | file-download | {"state":"success"} | 61C3A9 | 0',
    'Series | 1000 | Scope | file-download | {"state":"success"} | 00FF | 0',
    'Series | 3000 | Scope | chart | 61C3A9+00FF |  | 0'
];

/**
 * Counts notebooks, items and copies that are under way, in this order. The last must be 0 once a
 * copy has ended, well or badly.
 */
const rowCount = ({ database }: ReturnType<typeof start>) =>
    ['notebook/notebooks', 'notebook/items', 'notebookCopies'].map(table => database.connection.prepare(`SELECT count(*) FROM "${table}"`).pluck().get());

test('a chart goes into a notebook with its waveforms, and each item with the name of its instrument', async () => {
    const bench = start();
    fill(bench.database);
    // Item 98 doesn't exist and is passed over without an error.
    const id = await bench.add(['12', '13', '14', '98']);
    expect(contentOf(bench.database)).toEqual([
        ...SERIES,
        'Series | 4000 | Bench meter | request | *IDN? |  | 0',
        'Series | 5000 |  | file-download | {"state":"error","error":"The file was not complete when it was copied"} |  | 0'
    ]);
    // Four ids were given, but five items are there: 98 falls away, and waveforms 11 and 10 come
    // with the chart.
    expect(rowCount(bench)).toEqual([1, 5, 0]);

    // A copy in the same notebook has the same sources; a waveform that was chosen itself is there once.
    const [waveform, , chart] = bench.database.connection.prepare('SELECT CAST(id AS TEXT) FROM "notebook/items" ORDER BY id').pluck().all() as string[];
    // The waveform is both chosen and linked by the chart. Three items are added, not four.
    await bench.add([waveform!, chart!], { id }, itemsStore.storeName);
    expect(contentOf(bench.database).slice(5)).toEqual(SERIES);
    // Still two rows, Scope and Bench meter, after both copies; the item of the unknown instrument
    // has none.
    expect(bench.database.connection.prepare('SELECT count(*) FROM "notebook/sources"').pluck().get()).toBe(2);
});

// Each copy reserves its range of ids at the beginning. However their steps take turns, ordering
// by id gives each notebook its own order.
test('two copies at the same time are both complete', async () => {
    const bench = start();
    fill(bench.database);
    await Promise.all([bench.add(['12']), bench.add(['13', '12'], { name: 'Other' })]);
    const content = contentOf(bench.database);
    expect(content.filter(item => item.startsWith('Series'))).toEqual(SERIES);
    // The waveforms of chart 12 come before everything that was chosen, and then 13 and 12 in the
    // order of choosing.
    expect(content.filter(item => item.startsWith('Other')).map(item => item.split(' | ')[3])).toEqual(['file-download', 'file-download', 'request', 'chart']);
});

test('a file brings a notebook to another database', async () => {
    const bench = start();
    fill(bench.database);
    // The extension is in capitals on purpose: the name `Series` has to come out without it all
    // the same.
    await bench.write('Series.QEL-notebook', ['12', '10']);
    const files = unzipSync(readFileSync(inFolder('Series.QEL-notebook')));
    // The chart has no bytes and so no file of its own. Item 10 is there once, though it was
    // chosen and is linked too.
    expect(Object.keys(files)).toEqual(['notebook.json', '11.data', '10.data']);
    const text = Buffer.from(files['notebook.json']!).toString();
    const content = JSON.parse(text);
    // The description is indented by two spaces, so that people can read it.
    expect(text).toBe(JSON.stringify(content, null, 2));
    // Dates are ISO texts: 2000 milliseconds become two seconds after the start of 1970. Sources
    // are keyed by the ids of the instruments in the exporting database.
    expect(content).toMatchObject({
        name: 'Series',
        sources: { 3: { instrumentName: 'Scope', instrumentExtensionId: 'scope' }, 7: { instrumentName: 'Bench meter', instrumentExtensionId: 'meter' } },
        items: [{ id: '11', date: '1970-01-01T00:00:02.000Z', source: '7' }, { id: '10' }, { id: '12', source: '3' }]
    });

    // This database has no instruments, so the names that are expected below can only come from
    // the file.
    const other = start('other.db');
    await other.read('Series.QEL-notebook');
    // The text has become the bytes that it stood for.
    const there = SERIES.map(item => item.replaceAll('61C3A9', '61E9'));
    // In UTF-8, `é` is C3 A9; as a single byte for the character it is E9.
    expect(contentOf(other.database)).toEqual(there);
    const ids = other.database.connection.prepare('SELECT CAST(id AS TEXT) FROM "notebook/items" ORDER BY id').pluck().all() as string[];
    // The third item is the chart. Exporting it from a notebook has to bring its waveforms along,
    // as from the history.
    await other.write('again.qel-notebook', [ids[2]!], itemsStore.storeName);
    await other.read('again.qel-notebook');
    // The notebook is named after the second file; everything else is as in the first.
    expect(contentOf(other.database).slice(3)).toEqual(there.map(item => item.replace('Series', 'again')));
    // Neither writing nor importing may leave a temporary file.
    expect(readdirSync(folder).filter(name => name.endsWith('.tmp'))).toEqual([]);
});

const item = { id: '1', date: '2024-05-31T10:00:00.000Z', type: 'activity-log/note', message: 'A' };
/**
 * Level 0 stores the bytes without compressing them, so a test can change a byte of `1.data` and
 * damage nothing else.
 */
const archive = (content: unknown, files: Record<string, Uint8Array> = {}) => zipSync({ 'notebook.json': strToU8(JSON.stringify(content)), ...files }, { level: 0 });
/**
 * The 5000 bytes of `1.data` make up most of the archive. The byte 2000 before the end is
 * therefore one of them, and turning it over leaves all lengths as they were.
 */
const good = archive({ name: 'N', sources: {}, items: [item] }, { '1.data': new Uint8Array(5000) });

/** An archive whose last file would unpack to so many bytes. */
function claiming(length: number): Uint8Array {
    // The archive itself stays small; only the length that it claims is changed.
    const bytes = Buffer.from(zipSync({ 'notebook.json': strToU8('{"name":"N","sources":{},"items":[]}'), '1.data': new Uint8Array(5000) }));
    // `PK\x01\x02` begins an entry of the zip directory, and the last one belongs to `1.data`. The
    // unpacked size stands 24 bytes into the entry, in four bytes with the lowest first. With 2e9
    // this reads as 2e9 / 2^30, about 1.9 GB.
    bytes.writeUInt32LE(length, bytes.lastIndexOf('PK\x01\x02') + 24);
    return bytes;
}

// Each row has what is wrong, the bytes of the file and a part of the message. Cutting 40 bytes
// takes away the end record of the archive, which has at least 22.
test.each<[string, Uint8Array, string]>([
    ['an empty file', new Uint8Array(), 'no zip archive'],
    ['a cut file', good.subarray(0, -40), 'no zip archive'],
    ['a file with damaged bytes', good.with(good.length - 2000, good.at(-2000)! ^ 255), '"1.data" of the archive is damaged'],
    ['a small file that would fill the disk', claiming(2e9), '"1.data" in it has 1.9 GB'],
    ['another archive', zipSync({ 'package.json': strToU8('{}') }), 'it has no "notebook.json"'],
    ['a damaged text', zipSync({ 'notebook.json': strToU8('{"name":') }), '"notebook.json" is damaged'],
    ['items of another form', archive({ name: 'N', sources: {}, items: [{ ...item, message: 5 }] }), 'items.0.message'],
    ['an impossible date', archive({ name: 'N', sources: {}, items: [{ ...item, date: 'soon' }] }), 'items.0.date: This is no date']
])('%s is refused and leaves nothing', async (_, bytes, reason) => {
    const bench = start();
    writeFileSync(inFolder('x.qel-notebook'), bytes);
    // Listed after the start, so that the files of the database and the refused one are in it
    // already.
    const before = readdirSync(folder);
    await expect(bench.read('x.qel-notebook')).rejects.toThrow(`"x.qel-notebook" can't be opened as a notebook: `);
    // Tried a second time for the reason, which also shows that the first failure doesn't stand in
    // the way of another try.
    await expect(bench.read('x.qel-notebook')).rejects.toThrow(reason);
    expect(rowCount(bench)).toEqual([0, 0, 0]);
    expect(readdirSync(folder)).toEqual(before);
});

test('what fails leaves neither items nor a new notebook, and an old file as it was', async () => {
    let left = Infinity;
    const bench = start('bench.db', service => {
        // The name is tested first, so only copying and writing use up `left`. With 1, the first
        // such call succeeds and the second fails.
        if (/copy-items|write-file/.test(service) && left-- <= 0) throw new Error('The disk is full');
    });
    fill(bench.database);
    // A million bytes are more than one step of copying takes, so item 20 gets a step of its own
    // after 13.
    bench.database.connection.exec("INSERT INTO activityLog(id, date, oid, type, message, data) VALUES (20, 1, 3, 'instrument/answer', '', zeroblob(1000000))");
    const id = await bench.add(['13']);
    for (const target of [{ id }, { name: 'Other' }]) {
        // Item 13 is already copied when the step with 20 fails, so there is something to take
        // back.
        left = 1;
        await expect(bench.add(['13', '20'], target)).rejects.toThrow('The disk is full');
        // Only the notebook from before with its one item is left, whether the target was that
        // notebook or a new one.
        expect(rowCount(bench)).toEqual([1, 1, 0]);
    }
    writeFileSync(inFolder('old.qel-notebook'), 'old');
    // A `Date` ends at 8.64e15 milliseconds, so this one can't be written as an ISO text and the
    // export fails.
    bench.database.connection.exec('UPDATE activityLog SET date = 9e15 WHERE id = 20');
    // From here on the simulated full disk is out of play.
    left = Infinity;
    await expect(bench.write('old.qel-notebook', ['13', '20'])).rejects.toThrow();
    expect(readFileSync(inFolder('old.qel-notebook'), 'utf8')).toBe('old');
    expect(readdirSync(folder).filter(name => name.endsWith('.tmp'))).toEqual([]);
});

test('what the application was copying when it was killed is removed at the next start', async () => {
    const bench = start();
    fill(bench.database);
    const id = await bench.add(['13']);
    // The state after a crash: a range that is still noted, and two items in it. One lies in a
    // notebook that exists, the other in number 70, which was never completed.
    bench.database.connection.exec(`
        INSERT INTO notebookCopies(first, last) VALUES (50, 60);
        INSERT INTO "notebook/items"(id, date, oid, type, message, deleted) VALUES (50, 1, ${id}, 'instrument/answer', '', 0), (51, 1, 70, 'instrument/answer', '', 0);`);
    const next = start();
    // The removal goes on after the start has returned, hence the polling. The item that was
    // copied properly lies outside the range and stays.
    await expect.poll(() => rowCount(next)).toEqual([1, 1, 0]);
});

test('a notebook that is removed for good takes its items with it', async () => {
    const bench = start();
    fill(bench.database);
    const first = await bench.add(['13']);
    await bench.add(['12'], { name: 'Other' });
    await notebooksStore.deleteObject({ id: first }, { deletePermanently: true });
    // The items go some time after their notebook. Until then the first one shows an empty name
    // here; at the end the chart and its two waveforms in the other notebook remain.
    await expect.poll(() => contentOf(bench.database).map(text => text.split(' ')[0])).toEqual(['Other', 'Other', 'Other']);
    expect(existsSync(bench.database.path)).toBe(true);
});
