/*
 * Runs the page's model against a simulated instrument and a simulated download host, with the
 * database and the connections in the same process. The database, the connections and the host
 * serve all tests; the instrument, its record and the `ZarboInstrument` are new for each. Tests
 * spoil one part of the simulation, start an action, and then compare the toasts in `told`, the
 * commands in `bench.messages` and the state of the model. The page modules have to be imported
 * after the mocks and the backend are in place, hence the dynamic imports.
 */
import { join } from 'node:path';
import { observable, runInAction, when } from 'mobx';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { useSteadyClock } from '../../base/common/testing/steady-clock.ts';
import type { BaseList } from '../../instrument-lists/browser/model/instrument-list.ts';
import { listsStore } from '../../instrument-lists/common/lists-store.ts';
import type { InstrumentObject } from '../../instrument/browser/instrument-object.ts';
import { ZARBO_INSTRUMENT_EXTENSION_ID } from '../../instrument/common/extension/instrument-extension.ts';
import { makeFirmwareFile } from '../../instrument/common/firmware-file.ts';
import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import { loadInstrumentExtension } from '../../instrument/node/extension/load-instrument-extension.ts';
import { serveInstrumentExtensions } from '../../instrument/node/extension/serve-instrument-extensions.ts';
import { InstrumentConnections } from '../../instrument/node/instrument-connections.ts';
import { instrumentWorkerServices } from '../../instrument/node/instrument-worker-services.ts';
import { SimulatedDownloads } from '../../instrument/node/simulator/downloads/simulated-downloads.ts';
import { CommandError } from '../../instrument/node/simulator/simulated-command.ts';
import { SimulatedInstrument } from '../../instrument/node/simulator/simulated-instrument.ts';
import { parametersOf } from '../../instrument/node/testing/connection-parameters.ts';
import { MemoryActivityLog } from '../../instrument/node/testing/memory-activity-log.ts';
import { setDatabaseBackend } from '../../platform/common/database/database-backend.ts';
import { extensionsMirror } from '../../platform/common/extensions/extensions-service.ts';
import { settingsMirror } from '../../platform/common/settings/settings-service.ts';
import { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../platform/node/database/main-backend.ts';
import { createMainProcessModule } from '../../platform/node/database/testing/main-process-module.ts';
import { Pages } from '../../platform/node/messages/pages.ts';
import { ContentHost } from '../../platform/node/server/content-host.ts';
import { serveDownloads } from '../node/serve-downloads.ts';
import type { ZarboInstrument } from './zarbo-instrument.ts';

useSteadyClock();
const EXTENSION = join(import.meta.dirname, '../../../resources/extensions', ZARBO_INSTRUMENT_EXTENSION_ID);

const pages = new Pages();
/**
 * `vi.mock` is moved above the imports, so its factory can only use a variable that is hoisted as
 * well.
 */
const told = vi.hoisted(() => [] as string[]);
vi.mock('../../ui/browser/toast/toast.tsx', () => ({
    // Gives an id for the later updates. The opening text of a toast isn't recorded.
    info: () => 1,
    success: (text: string) => told.push(text),
    error: (text: string) => told.push(text),
    // Updates without a text, or with an empty one, leave no entry.
    update: (_: unknown, { render }: { render?: string }) => render && told.push(render)
}));
// No test here picks a local file, so the dialog needs no function.
vi.mock('../../ui/browser/file-dialog/show-file-dialog.tsx', () => ({}));
// `doMock` isn't hoisted and can therefore use `pages`. It takes effect only for modules imported
// afterwards.
vi.doMock('../../platform/browser/messages/main-process.ts', () => createMainProcessModule(pages));
vi.doMock('../../platform/browser/database/connect.ts', () => ({}));
// A storage that knows no key and forgets what is written.
vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => {} });

let database: ApplicationDatabase;
let connections: InstrumentConnections;
let bench: SimulatedInstrument;
let offered: SimulatedDownloads;
let instrument: InstrumentObject;
/**
 * `typeof import` is a type only and loads nothing; the modules themselves arrive in `beforeAll`.
 */
let page: typeof import('./zarbo-instrument.ts') & typeof import('./upgrade-master-firmware.ts');
let instrumentLists: BaseList[];
let zarbo: ZarboInstrument;

// The order counts: first the database backend, the download host and the settings, then the page
// modules that use them.
beforeAll(async () => {
    database = new ApplicationDatabase(':memory:', { stores: [instrumentStore, listsStore] });
    const findService = (name: string) => instrumentWorkerServices.find(({ service }) => service.serviceName === name)!;
    // Services run directly in this process, found by their name.
    setDatabaseBackend(createMainBackend(database, async (name, input) => findService(name).run(input, undefined!)));
    serveInstrumentExtensions(pages, new ContentHost('content', 'application'), () => EXTENSION);
    offered = await SimulatedDownloads.start();
    serveDownloads(pages, () => offered.address);
    pages.mirror(settingsMirror).change({ zarboDownloads: offered.address });
    connections = new InstrumentConnections({ pages, database, activityLog: new MemoryActivityLog() });
    await import('../../history/browser/model/history-items.ts');
    // Both modules are merged into one object, so tests reach the class and the upgrade functions
    // through `page`.
    page = { ...(await import('./zarbo-instrument.ts')), ...(await import('./upgrade-master-firmware.ts')) };
    const extension = (await loadInstrumentExtension(EXTENSION))!;
    pages.mirror(extensionsMirror).change({ [extension.id]: extension });
});

beforeEach(async () => {
    bench = await SimulatedInstrument.start();
    const { instruments } = await import('../../instrument/browser/instruments.ts');
    const lastConnection = parametersOf({ ethernetParameters: { address: '127.0.0.1', port: bench.port } });
    const id = database.table(instrumentStore).create({ instrumentExtensionId: ZARBO_INSTRUMENT_EXTENSION_ID, lastConnection });
    // The new record reaches the page's `instruments` by way of messages, so it isn't there yet
    // when `create` returns.
    await when(() => instruments.has(id));
    instrument = instruments.get(id)!;
    const { watchLists } = await import('../../instrument-tab/browser/lists/watch-lists.ts');
    // With `deep: false` only the array is observed; the lists in it stay the objects they are.
    instrumentLists = observable([], { deep: false });
    // From here on `instrumentLists` follows the store. The cast allows for passing just the parts
    // that are needed.
    watchLists({ instrument, instrumentLists, undoManager: {} } as never);
    await instrument.connection.connect();
    await when(() => instrument.isConnected);
    await open();
});

afterEach(async () => {
    // Comes before the disconnection, so that the model is already terminated when the connection
    // ends.
    zarbo.terminate();
    if (instrument.isConnected) await instrument.connection.disconnect();
    await bench.close();
    // Empties the array in place, since the toast mock holds on to this very one.
    told.length = 0;
});

afterAll(async () => {
    connections.close();
    database.close();
    await offered.close();
});

/** As when the tab is opened, until all is known. */
async function open() {
    zarbo = new page.ZarboInstrument({ instrument, instrumentLists, history: undefined } as never);
    // A new `ZarboInstrument` starts reading by itself. Both the instrument and the online
    // information have to be through, or a test would start in the middle.
    await when(() => zarbo.timeOfLastRefresh !== undefined && !zarbo.busy && !zarbo.isLookingOnline);
    // Forgets the questions of the first reading, so that `commands()` shows only what the test
    // itself has caused.
    bench.messages.length = 0;
}

/**
 * Looks the row up on every call, so a test sees the present state and not a row from before a
 * refresh.
 */
const script = (name: string) => zarbo.scripts.find(script => script.name === name)!;
/**
 * A row may exist on one side only; the name then comes from that side.
 */
const list = (name: string) => zarbo.lists.find(list => (list.brivonList ?? list.listOnInstrument)!.name === name)!;
/**
 * Takes the place of a method of the simulator and lets the command fail with an error other than
 * -257, so `replaceFile` passes it on.
 */
const refuse = () => {
    throw new CommandError(-250, 'Mass storage error');
};
/** What changes something on the instrument, in short. */
const commands = () => bench.messages.filter(message => /^:?(MMEM:(MOVE|DEL)|MMEMory:DOWNload:FNAM|DEBUG|SYST:DEL)/.test(message)).map(message => message.replace(/;\*OPC\?$/, '').replace('MMEMory:DOWNload:FNAMe', 'upload'));
/** Puts something else in place of what is offered, for one test. */
const offer = (path: string, content: string | Uint8Array | undefined) => {
    const before = offered.files.get(path)!;
    // A deleted path is answered with 404.
    if (content === undefined) offered.files.delete(path);
    else offered.files.set(path, content);
    // The host is shared by all tests, so the file has to be put back even if the test fails.
    onTestFinished(() => void offered.files.set(path, before));
};

it('knows the instrument, and knows it at once the next time', async () => {
    expect(zarbo.mcu).toMatchObject({ firmwareVersion: '1.7.3', latestFirmwareVersion: '1.8.0' });
    // Slot 3 is empty and has no entry. The module in slot 5 tells no firmware version and has no
    // latest one either.
    expect(zarbo.modules!.map(({ record, latestVersion }) => [record.slotIndex, record.moduleType, record.firmwareVersion, latestVersion])).toEqual([
        [1, 'QP40', '1.2.0', '1.2.0'],
        [2, 'QP40', '1.1.4', '1.2.0'],
        [4, 'QM08', '0.9.1', '0.9.1'],
        [5, 'QS10', 'n/a', undefined]
    ]);
    // Without a connection the next `ZarboInstrument` can only show what is stored in
    // `instrument.custom`.
    await instrument.connection.disconnect();
    await when(() => !instrument.isConnected);
    const { timeOfLastRefresh, modules } = zarbo;
    zarbo.terminate();
    // As the database gives it back.
    runInAction(() => instrument.update({ custom: JSON.parse(JSON.stringify(instrument.custom)) }));
    zarbo = new page.ZarboInstrument({ instrument, instrumentLists, history: undefined } as never);
    // There is no wait before this line on purpose: the stored values have to be there right after
    // construction.
    expect(zarbo.timeOfLastRefresh).toEqual(timeOfLastRefresh);
    // Only the records are compared, as what the instrument told is stored there.
    expect(zarbo.modules).toMatchObject(modules!.map(({ record }) => ({ record })));
});

it('tells what was known when the connection ends in the middle', async () => {
    const { timeOfLastRefresh } = zarbo;
    // The connection ends at the first listing of files, after the modules have been read.
    vi.spyOn(bench.model.files, 'list').mockImplementation(() => {
        bench.dropConnections();
        return [];
    });
    await zarbo.refresh();
    // A lost connection isn't taken for a failure to read the scripts, and the time of the last
    // complete refresh stays.
    expect(zarbo).toMatchObject({ timeOfLastRefresh, busy: false, refreshInProgress: false, scriptsOnInstrumentFetchError: false });
    expect(zarbo.modules).toHaveLength(4);
});

it('lets the user ask something while an instrument of another kind leaves its first question unanswered', async () => {
    const { IpcConnection } = await import('../../instrument/browser/ipc-connection.ts');
    // Keeps the instrument occupied, so the first question of the refresh gets no answer for now.
    await instrument.connection.sendAtOnce('SYST:DEL 60000');
    const refreshed = zarbo.refresh();
    // The refresh has to be under way before the user's connection competes with it.
    await when(() => zarbo.refreshInProgress);
    const connection = new IpcConnection(instrument);
    // There is no `expect`: the test passes if this lock is granted and the refresh completes too.
    await connection.acquire(false);
    connection.release();
    await refreshed;
});

it('lets the user ask something before it has read everything', async () => {
    const { IpcConnection } = await import('../../instrument/browser/ipc-connection.ts');
    const connection = new IpcConnection(instrument);
    // Each listing of files puts the user in line for the instrument, so there is one entry for
    // the scripts and one for the lists.
    const turns: Promise<void>[] = [];
    // For its scripts, and for its lists, which are read last.
    vi.spyOn(bench.model.files, 'list').mockImplementation(() => (turns.push(connection.acquire(false)), []));
    const refreshed = zarbo.refresh();
    await vi.waitFor(() => expect(turns).toHaveLength(1));
    await turns[0];
    // While the user has the instrument the refresh waits and is neither ended nor failed.
    expect(zarbo.refreshInProgress).toBe(true);
    connection.release();
    // What was read is shown, though it is the user's turn again.
    await refreshed;
    // The second turn was asked for during the listing of the lists. It has to be released as
    // well, or the lock would outlast the test.
    await turns[1];
    connection.release();
    expect([zarbo.scriptsOnInstrumentFetchError, zarbo.listsOnInstrumentFetchError]).toEqual([false, false]);
});

describe('its own firmware', () => {
    const FILE = '/firmware/zarbo-1.8.0.srec';
    /** Not every host tells digests. */
    const offerUnchecked = (content: string | Uint8Array) => {
        // The replaced file no longer matches its digest. With the digests removed, the contents
        // themselves have to give it away.
        offer(FILE, content);
        for (const { assets } of zarbo.mcu.allReleases!) for (const asset of assets) delete asset.digest;
    };
    const upgrade = () => page.upgradeMasterFirmwareToVersion(zarbo, '1.8.0');

    it('is upgraded, and asked for after the restart', async () => {
        await upgrade();
        expect(told.at(-1)).toBe('QEL Zarbo runs firmware 1.8.0.');
        // The file arrives under its temporary name, is moved, and then the restart follows. The
        // question for the date of the file isn't among the commands that the filter lets through.
        expect(commands()).toEqual(['upload "/_o.s"', 'MMEM:MOVE "/_o.s", "/o.s"', ':SYST:DEL 1000; :SYST:RES']);
    });

    // Each row gives the end of the test's name, what spoils the file, and a part of the expected
    // message. The first two keep the digest; the last two drop it, and the very last cuts off the
    // final 15 bytes.
    it.each([
        ['is not there', () => offer(FILE, undefined), '404'],
        ['is another one than published', () => offer(FILE, makeFirmwareFile('Zarbo 1.8.0', new Uint8Array(9))), 'another digest'],
        ['is a web page', () => offerUnchecked('<!DOCTYPE html>'), 'gives a web page'],
        ['is not whole', () => offerUnchecked(makeFirmwareFile('Zarbo 1.8.0', new Uint8Array(99)).subarray(0, -15)), 'incomplete']
    ])('stays when the file %s', async (_, spoil, reason) => {
        // Has to run inside the test, because `offer` registers its clean-up with the running one.
        spoil();
        await upgrade();
        expect(told.at(-1)).toContain(reason);
        // The file is refused before the instrument hears of it.
        expect(commands()).toEqual([]);
        expect(zarbo.busy).toBe(false);
    });

    it('stays when the instrument can not take the file over', async () => {
        vi.spyOn(bench.model.files, 'move').mockImplementation(refuse);
        await upgrade();
        expect(told.at(-1)).toContain('Mass storage error');
        // The move is the last command: neither a deletion nor a restart follows a refusal with
        // -250.
        expect(commands().at(-1)).toContain('MMEM:MOVE');
    });

    it('is unknown when the connection ends in the middle', async () => {
        // Whether the move took place can't be known here, so the text about the connection
        // replaces the error.
        vi.spyOn(bench.model.files, 'move').mockImplementation(() => bench.dropConnections());
        await upgrade();
        expect(told.at(-1)).toBe('The connection has ended during the upgrade. Connect QEL Zarbo again to see which firmware runs.');
    });

    it('is told as it is when the instrument goes on with the old one', async () => {
        // The simulator ignores the restart and keeps its connection. The upgrade then has to
        // disconnect by itself, connect again and find 1.7.3.
        vi.spyOn(bench.model.system, 'restart').mockReturnValue();
        await upgrade();
        expect(told.at(-1)).toBe('QEL Zarbo did not take version 1.8.0 over: it runs 1.7.3.');
        expect(zarbo.mcu.firmwareVersion).toBe('1.7.3');
    });
});

it('shows the firmware that a module runs, not what was sent to it', async () => {
    const [, module] = zarbo.modules!;
    // Only the first attempt is refused; the second reaches the real method of the simulator.
    vi.spyOn(bench.model.system, 'installModuleFirmware').mockReturnValueOnce(false);
    await module!.updateModuleFirmware('1.2.0');
    expect(told.at(-1)).toContain('Execution error');
    // The modules are read from `zarbo` again, as the refresh may have put new ones in place.
    expect(zarbo.modules![1]!.record.firmwareVersion).toBe('1.1.4');
    await module!.updateModuleFirmware('1.2.0');
    expect(zarbo.modules![1]!.record.firmwareVersion).toBe('1.2.0');
});

describe('a script', () => {
    // An entry of the listing starts with the file name, up to the first comma.
    const filesOf = () => bench.model.files.list('/Scripts').map(entry => entry.split(',')[0]);
    const codeOf = () => bench.model.files.get('/Scripts/Component tester.py')!.toString();
    const choose = (version: string) => runInAction(() => zarbo.chosenVersions.set('Component tester', version));

    // Every test starts with version 1.0 installed and a leftover `.old` file beside it, both
    // known to the page.
    beforeEach(async () => {
        choose('1.0');
        await script('Component tester').install();
        bench.model.files.write('/Scripts/Component tester.old', Buffer.from(''));
        await zarbo.refresh();
        bench.messages.length = 0;
    });

    it.each(['one that replaces files', 'one that moves no file onto another'])('is updated, replaced by an older version, and uninstalled with all its files by %s', async kind => {
        const { files } = bench.model;
        // The original has to be bound before the spy replaces it; the mock calls it once the
        // target is free.
        const move = files.move.bind(files);
        if (kind.includes('no file')) {
            vi.spyOn(files, 'move').mockImplementation((from, to) => {
                // This error makes `replaceFile` delete the target and move again. With any other
                // number it would give up.
                if (files.get(to)) throw new CommandError(-257, 'File name error');
                move(from, to);
            });
        }
        expect(script('Component tester')).toMatchObject({ installedVersion: '1.0', canUpdate: true, canInstall: false });
        await script('Component tester').install();
        expect(script('Component tester')).toMatchObject({ installedVersion: '2.1', canUpdate: false, canReplace: false });
        // The leftover `.old` file is gone after the update, and no `.new` file remains.
        expect(filesOf()).toEqual(['Component tester.py', 'Component tester.res']);
        choose('2.0');
        // An older version is offered as a replacement, not as an update.
        expect(script('Component tester').canReplace).toBe(true);
        await script('Component tester').install();
        expect(codeOf()).toContain('2.0');
        await script('Component tester').uninstall();
        expect([filesOf(), script('Component tester').canInstall]).toEqual([[], true]);
    });

    it('leaves nothing of an installation during which the instrument went off', async () => {
        // The first two are parts of an unfinished installation. The other two only look alike:
        // their names don't end in `.py.new` or `.res.new`, so they belong to the user and have to
        // stay.
        for (const name of ['Other.py.new', 'Other.res.new', 'my.new', 'values.csv.new']) bench.model.files.write(`/Scripts/${name}`, Buffer.from(''));
        await zarbo.refresh();
        expect(filesOf().filter(name => name!.endsWith('.new'))).toEqual(['my.new', 'values.csv.new']);
    });

    // In the first case the second file of the script is missing on the host. In the second, one
    // write is swallowed and the next refused, so the installation breaks off halfway.
    it.each([
        ['can not be had', () => offer('/scripts/2.1/Component tester.res', undefined)],
        ['does not arrive as a whole', () => void vi.spyOn(bench.model.files, 'write').mockImplementationOnce(() => {}).mockImplementationOnce(refuse)]
    ])('stays when the new version %s', async (_, spoil) => {
        spoil();
        await script('Component tester').install();
        // One failure gives one toast, not one for each file.
        expect(told).toHaveLength(1);
        expect(codeOf()).toContain('1.0');
        // Even the `.old` file is still there: nothing is cleared away until the new version has
        // arrived.
        expect(filesOf()).toEqual(['Component tester.py', 'Component tester.res', 'Component tester.old']);
        expect(script('Component tester')).toMatchObject({ installedVersion: '1.0', canUpdate: true, busy: false });
    });
});

describe('lists', () => {
    // A table with columns of unequal length, dated 2020. Whatever `record` contains takes
    // precedence.
    const create = (record: object) => listsStore.createObject({ oid: instrument.id, description: '', modifiedAt: new Date(2020, 0), type: 'table', data: { dwell: [1], voltage: [2.5], current: [0.1, 0.2] }, ...record } as never);

    it('go to the instrument and come back, and both sides then have one date', async () => {
        await create({ name: 'a/b' });
        await when(() => zarbo.lists.length > 0);
        await list('a/b').upload();
        // The slash can't be part of a file name and becomes `_`. Dwell and voltage have one value
        // and current has two, so the second row writes `=` for the missing ones.
        expect(bench.model.files.get('/Lists/a_b.list')!.toString()).toBe('1,2.5,0.1\n=,=,0.2');
        await zarbo.refresh();
        await vi.waitFor(() => expect(list('a/b')).toMatchObject({ baseName: 'a_b', instrumentVersionNewer: false, brivonVersionNewer: false }));
        // Written straight into the simulator, so the page has no list of that name.
        bench.model.files.write('/Lists/soak.list', Buffer.from('5,1,1\n'));
        await zarbo.refresh();
        expect(list('soak').instrumentVersionNewer).toBe(true);
        await list('soak').download();
        // The download goes through the store, and `watchLists` brings it into the array a little
        // later.
        await when(() => instrumentLists.length === 2);
        expect(list('soak')).toMatchObject({ instrumentVersionNewer: false, brivonList: { data: { dwell: [5], voltage: [1], current: [1] } } });
    });

    it('have the name of their file as the instrument spells it', async () => {
        bench.model.files.write('/Lists/UP.LIST', Buffer.from('5,1,1\n'));
        await zarbo.refresh();
        await list('UP').download();
        await when(() => instrumentLists.length === 1);
        await list('UP').upload();
        // The pattern ignores case and would also find a second file `UP.list` beside `UP.LIST`.
        expect(bench.model.files.list('/Lists').filter(entry => /^up/i.test(entry))).toHaveLength(1);
    });

    it('never share a file', async () => {
        await create({ name: 'a/b' });
        // The names lead to `a_b` and `A_B`, which differ in case only and count as the same file.
        await create({ name: 'A_B' });
        await when(() => zarbo.lists.length === 2);
        await list('a/b').upload();
        expect(told.at(-1)).toContain('would be the same file');
        // The refusal comes before anything is sent.
        expect(commands()).toEqual([]);
    });

    it('take steps in place of curves, and nothing that is no list', async () => {
        const curve = [{ time: 0, value: 1 }];
        // An envelope describes voltage and current as curves over time, which the file of a list
        // can't hold.
        await create({ name: 'ramp', type: 'envelope', data: { duration: 1, numSamples: 4, voltage: curve, current: curve } });
        bench.model.files.write('/Lists/ramp.list', Buffer.from('no list'));
        await zarbo.refresh();
        await list('ramp').download();
        expect(told.at(-1)).toContain('this is no list');
        // A file that can't be read leaves the page's own list untouched.
        expect(instrumentLists[0]!.type).toBe('envelope');
        bench.model.files.write('/Lists/ramp.list', Buffer.from('1,2,3'));
        await list('ramp').download();
        // Now the download succeeds: the list keeps its place but becomes a table with the single
        // step 1, 2, 3.
        await when(() => instrumentLists[0]!.type === 'table');
        expect(instrumentLists[0]!.data).toEqual({ dwell: [1], voltage: [2], current: [3] });
    });
});
