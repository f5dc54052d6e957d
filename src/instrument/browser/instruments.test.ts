/*
 * Runs the page's instrument objects against the main-process side within one test process: a
 * database in a temporary folder, the connections and a simulated instrument. `pages` joins the
 * two sides, as the module through which the page reaches the main process is replaced by one made
 * from it. The cases share a single instrument and depend on their order: the first needs it newly
 * added, the second connects it, and later ones count on the voltage, label and shortcut groups
 * left behind. The trash case removes it, so the last one starts with no instruments.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { useSteadyClock } from '../../base/common/testing/steady-clock.ts';
import { setDatabaseBackend } from '../../platform/common/database/database-backend.ts';
import { extensionsMirror } from '../../platform/common/extensions/extensions-service.ts';
import { transaction } from '../../platform/common/database/transaction.ts';
import { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../platform/node/database/main-backend.ts';
import { createMainProcessModule } from '../../platform/node/database/testing/main-process-module.ts';
import { Pages } from '../../platform/node/messages/pages.ts';
import { ContentHost } from '../../platform/node/server/content-host.ts';
import type { BlockAnswer } from '../common/connection-service.ts';
import { ConnectionState } from '../common/connection-state.ts';
import { type InstrumentExtensionDescriptor, ZARBO_INSTRUMENT_EXTENSION_ID } from '../common/extension/instrument-extension.ts';
import { instrumentStore } from '../common/instrument-store.ts';
import { loadInstrumentExtension } from '../node/extension/load-instrument-extension.ts';
import { serveInstrumentExtensions } from '../node/extension/serve-instrument-extensions.ts';
import { InstrumentConnections } from '../node/instrument-connections.ts';
import { instrumentWorkerServices } from '../node/instrument-worker-services.ts';
import { SimulatedInstrument } from '../node/simulator/simulated-instrument.ts';
import { MemoryActivityLog } from '../node/testing/memory-activity-log.ts';
import type { InstrumentObject } from './instrument-object.ts';

useSteadyClock();

const pages = new Pages();

const folder = join(import.meta.dirname, '../../../resources/extensions', ZARBO_INSTRUMENT_EXTENSION_ID);

let database: ApplicationDatabase;
let bench: SimulatedInstrument;
let connections: InstrumentConnections;
let log: MemoryActivityLog;
let zarbo: InstrumentExtensionDescriptor;
let instrument: InstrumentObject;
/**
 * Only the type is imported here. The module itself starts watching the store as soon as it is
 * loaded, so it has to wait for the backend and the mocks.
 */
let page: typeof import('./instruments.ts');

beforeAll(async () => {
    database = new ApplicationDatabase(join(mkdtempSync(join(tmpdir(), 'instruments-')), 'storage.db'), { stores: [instrumentStore] });
    const findService = (name: string) => instrumentWorkerServices.find(({ service }) => service.serviceName === name)!;
    // Worker services are found by name and run directly in this process, with nothing as their
    // second argument.
    setDatabaseBackend(createMainBackend(database, async (name, input) => findService(name).run(input, undefined!)));
    bench = await SimulatedInstrument.start();
    log = new MemoryActivityLog();
    connections = new InstrumentConnections({ pages, database, activityLog: log });
    serveInstrumentExtensions(pages, new ContentHost('content', 'application'), id => (id === ZARBO_INSTRUMENT_EXTENSION_ID ? folder : undefined));
    // `doMock` isn't hoisted and affects only later imports, so it can use `pages` but has to come
    // before the import of `instruments.ts`.
    vi.doMock('../../platform/browser/messages/main-process.ts', () => createMainProcessModule(pages));
    // `instruments.ts` imports this for its side effects alone, so an empty module will do and the
    // backend set above stays in use.
    vi.doMock('../../platform/browser/database/connect.ts', () => ({}));
    page = await import('./instruments.ts');
    zarbo = (await loadInstrumentExtension(folder))!;
    // Relies on the watch having put the object into the map by the time `createInstrument` gives
    // the id.
    instrument = page.instruments.get(await page.createInstrument(zarbo))!;
});

afterAll(async () => {
    connections.close();
    database.close();
    await bench.close();
});

it('knows an instrument by its extension as soon as this is installed', async () => {
    expect(instrument).toMatchObject({ name: 'Unknown instrument', isUnknownExtension: true, isZarbo: true });
    expect(instrument.connectionState).toEqual({ color: '#666', label: 'Newly added' });
    // Until this change the mirror lacks the extension, hence the placeholder name above. The page
    // hears of it a little later, so the next line polls.
    pages.mirror(extensionsMirror).change({ [zarbo.id]: zarbo });
    await vi.waitFor(() => expect(instrument.isUnknownExtension).toBe(false));
    expect(instrument).toMatchObject({ name: 'QEL Zarbo', selectedShortcutGroups: ['Default'] });
    expect(instrument.defaultConnectionParameters).toMatchObject({
        type: 'ethernet',
        ethernetParameters: { address: 'localhost', port: 5025 },
        serialParameters: { baudRate: 115200, parity: 'none' }
    });
    expect(instrument.commandsTree.nodes).toBeUndefined();
    await vi.waitFor(() => expect(instrument.commandsTree.nodes).not.toHaveLength(0));
    expect((await instrument.loadCommands()).find('meas:volt?')?.helpLink).toMatch(/^http:\/\/content\/[\w-]+\/measurement\.html#/);
    expect(log.rows[0]).toMatchObject({ oid: instrument.id, type: 'instrument/created' });
});

it('talks to the instrument', async () => {
    const { connection } = instrument;
    // `query` marks the line as a question, so `request` rejects on the page, before anything
    // reaches the service.
    await expect(connection.query('*IDN?')).rejects.toThrow('not connected');
    await connection.connect({ ...instrument.defaultConnectionParameters, ethernetParameters: { address: '127.0.0.1', port: bench.port } });
    await vi.waitFor(() => expect(connection.state).toBe(ConnectionState.CONNECTED));
    expect(instrument.connectionState.label).toBe('Connected');
    // This text is made from `lastConnection`, so it also shows that the parameters given to
    // `connect` were kept with the instrument.
    expect(connection.interfaceInfo).toBe(`Connected to 127.0.0.1:${bench.port}`);
    expect(instrument.idn).toBe('QEL,Simulated Bench,SIM0001,1.0');

    // Without tracing, `request` sends each line with `log: false`. That is why the log below has
    // none of the lines sent under this lock.
    await connection.acquire(false);
    await connection.command('VOLT 3');
    // `command` doesn't mark this as a question; the header's final "?" does, when `request`
    // describes the line.
    expect(await connection.command('VOLT?')).toBe(3);
    // Index 1 is the channel that `SOUR2` addresses. An infinite value travels as text, and
    // `parseScpiValue` has to turn it back into a number.
    bench.model.channels[1]!.voltage = -Infinity;
    expect(await connection.command('SOUR2:VOLT?')).toBe(-Infinity);
    const screen = (await connection.query('HCOP:SDUM:DATA?')) as BlockAnswer;
    // A PNG file starts with one non-ASCII byte, followed by these three letters.
    expect(screen.data.subarray(1, 4)).toEqual(new Uint8Array(Buffer.from('PNG')));
    connection.release();
    expect(log.messages('instrument/request')).toEqual(['*IDN?']);

    // `upload` reports through callbacks only. The lock is already released, so it goes out with a
    // null lock.
    await new Promise<void>((resolve, reject) => {
        const instructions = { ...instrument.defaultFileUploadInstructions!, sourceData: 'text', destinationFileName: 'a.txt' };
        connection.upload(instructions, resolve, reject);
    });
    expect(String(bench.model.files.get('/a.txt'))).toBe('text');
    expect(instrument.lastFileUploadInstructions).toMatchObject({ destinationFileName: 'a.txt' });
    expect(instrument.lastFileUploadInstructions).not.toHaveProperty('sourceData');
});

it('gives raw data to the newest reader', async () => {
    const { connection } = instrument;
    const read: [string, string | undefined][] = [];
    connection.onRead(data => read.push(['first', data]));
    // A new reader ends the previous one at once, so "first" gets its `undefined` before any data
    // arrives.
    connection.onRead(data => read.push(['second', data]));
    await connection.command('SIM:STR 1');
    // Two entries: the end of "first" and one chunk for "second". `offRead` then adds the third
    // synchronously.
    await vi.waitFor(() => expect(read).toHaveLength(2));
    connection.offRead();
    expect(read).toEqual([['first', undefined], ['second', expect.stringMatching(/^-?\d\.\d+\n$/)], ['second', undefined]]);
    expect(await connection.command('VOLT?')).toBe(3);
});

it('keeps what the user changes, and what was there when that fails', async () => {
    await instrument.setLabel('Left bench');
    await instrument.setCustomProperty('zarbo', { slots: 3 });
    expect(database.table(instrumentStore).findById(instrument.id)).toMatchObject({ label: 'Left bench', custom: { zarbo: { slots: 3 } } });
    expect(instrument.name).toBe('Left bench');
    // Fails a single update; later ones reach the real store again.
    vi.spyOn(instrumentStore, 'updateObject').mockRejectedValueOnce(new Error('disk full'));
    const saving = instrument.setLabel('Right bench');
    // Checked before `saving` is awaited: the new label shows immediately and is taken back only
    // when the update fails.
    expect(instrument.name).toBe('Right bench');
    await expect(saving).rejects.toThrow('disk full');
    expect(instrument.name).toBe('Left bench');
});

it('follows the names of shortcut groups, also when that is undone', async () => {
    await transaction('Add shortcut group to instrument', writer => {
        instrument.addShortcutGroupToInstrument('A', writer);
    });
    // The groups go from `['Default', 'A']` to `['A', 'B']`, so the new name doesn't simply take
    // the old one's place.
    await transaction('Rename group', writer => page.changeGroupNameInInstruments(writer, 'Default', 'B'));
    expect(instrument.selectedShortcutGroups).toEqual(['A', 'B']);
    await transaction('Delete group', writer => page.deleteGroupInInstruments(writer, 'A'));
    expect(instrument.selectedShortcutGroups).toEqual(['B']);
    // The two steps take back the deletion and then the renaming, but not the adding of "A", and
    // the earlier order returns too.
    database.undoManager.undo();
    database.undoManager.undo();
    expect(instrument.selectedShortcutGroups).toEqual(['Default', 'A']);
});

it('goes to the trash, comes back, and goes for good', async () => {
    await transaction('Delete instrument', writer => writer.delete(instrumentStore, { id: instrument.id }));
    expect(page.instruments.size).toBe(0);
    expect(connections.get(instrument.id)).toBeUndefined();
    await instrument.restore();
    // Looked up afresh, because an instrument gets into the map only as a new `InstrumentObject`;
    // `instrument` is still the one from before the deletion.
    expect(page.instruments.get(instrument.id)?.name).toBe('Left bench');
    await instrument.deletePermanently();
    expect(page.instruments.size).toBe(0);
    expect(database.table(instrumentStore).findById(instrument.id)).toBeUndefined();
    const rows = log.rows.map(({ type }) => type).filter(type => /created|deleted|restored/.test(type));
    // Deleting for good adds no further row of these types.
    expect(rows).toEqual(['instrument/created', 'instrument/deleted', 'instrument/restored']);
});

it('has its id before its name where another one is called the same', async () => {
    const add = async () => page.instruments.get(await page.createInstrument(zarbo))!;
    const first = await add();
    // The map holds just this instrument, so its name needs no id. Once the second has the same
    // name, both get theirs, not only the newer one.
    expect(page.getDistinctName(first)).toBe(first.name);
    const second = await add();
    expect([first, second].map(page.getDistinctName)).toEqual([first, second].map(({ id, name }) => `[${id}] ${name}`));
});
