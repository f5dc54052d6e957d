/*
 * Drives the service by which pages reach instruments from end to end: a simulated instrument on a
 * local port, a database file in a fresh folder, and pages that call the service as clients. The
 * setup stores two instruments and waits until the first has connected by itself; the second has
 * no parameters yet and stays idle. Tests then act through a page or straight on the table, and
 * look for the effect in the connection's state, the simulator's messages, the stored row or the
 * mirror.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useSteadyClock } from '../../base/common/testing/steady-clock.ts';
import { setDatabaseBackend } from '../../platform/common/database/database-backend.ts';
import type { ServiceClient } from '../../platform/common/messages/contract.ts';
import { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../platform/node/database/main-backend.ts';
import { ConnectedPage } from '../../platform/node/database/testing/connected-page.ts';
import { Pages } from '../../platform/node/messages/pages.ts';
import { type BlockAnswer, connectionService, connectionsMirror } from '../common/connection-service.ts';
import { ConnectionState, type ConnectionStatus } from '../common/connection-state.ts';
import { instrumentStore } from '../common/instrument-store.ts';
import { InstrumentConnections } from './instrument-connections.ts';
import { SimulatedInstrument } from './simulator/simulated-instrument.ts';
import { parametersOf } from './testing/connection-parameters.ts';
import { MemoryActivityLog } from './testing/memory-activity-log.ts';

useSteadyClock();

let instrument: SimulatedInstrument;
let database: ApplicationDatabase;
let pages: Pages;
let log: MemoryActivityLog;
let connections: InstrumentConnections;
/**
 * The simulator gets a wrapper that reads this variable at every message, so a test can put in its
 * own function after the start.
 */
let onMessage = (_message: string) => {};

/**
 * Undefined means that there is no such instrument, which is something else than an idle one.
 */
const stateOf = (id: string) => connections.get(id)?.status.state;
/**
 * A function, because the port is known only once the simulator has started.
 */
const parameters = () => parametersOf({ ethernetParameters: { address: '127.0.0.1', port: instrument.port } });
const openPage = () => {
    const page = new ConnectedPage(pages);
    return { page, service: page.client(connectionService) as ServiceClient<typeof connectionService> };
};

beforeEach(async () => {
    instrument = await SimulatedInstrument.start({ onMessage: message => onMessage(message) });
    database = new ApplicationDatabase(join(mkdtempSync(join(tmpdir(), 'instruments-')), 'storage.db'), { stores: [instrumentStore] });
    setDatabaseBackend(createMainBackend(database, () => Promise.reject(new Error('no workers'))));
    const table = database.table(instrumentStore);
    // As an older file may have it.
    table.create({ uuid: 'a', idn: '', recordHistory: true, autoConnect: true, lastConnection: parameters() });
    // Without autoConnect and lastConnection this one stays idle until a test connects it.
    table.create({ uuid: 'b', recordHistory: true });
    pages = new Pages();
    log = new MemoryActivityLog();
    // Both rows are there already, so the watch has to report stored rows as well as new ones.
    connections = new InstrumentConnections({ pages, database, activityLog: log });
    await vi.waitFor(() => expect(stateOf('1')).toBe(ConnectionState.CONNECTED), { interval: 1 });
});

afterEach(async () => {
    // The connections go first, since they watch the database and hold links to the simulator.
    connections.close();
    database.close();
    setDatabaseBackend(undefined);
    await instrument.close();
});

it('connects instruments that ask for it, and others with parameters that it keeps', async () => {
    const { service } = openPage();
    expect(stateOf('2')).toBe(ConnectionState.IDLE);
    // The instrument is known here, so the refusal comes from its idle connection and not from a
    // failed lookup.
    await expect(service.acquire('2', true, null)).rejects.toThrow('not connected');
    await service.connect('2', parameters());
    await vi.waitFor(() => expect(stateOf('2')).toBe(ConnectionState.CONNECTED));
    // The parameters were stored before the link was opened, the idn when the instrument had been
    // identified.
    expect(database.table(instrumentStore).findById('2')).toMatchObject({ idn: 'QEL,Simulated Bench,SIM0001,1.0', lastConnection: parameters() });

    // Deleting the row is enough: the watch disconnects and forgets the instrument. The simulator
    // sees the link close a little later, so its count is waited for.
    database.table(instrumentStore).delete({ id: '2' });
    expect(stateOf('2')).toBeUndefined();
    await vi.waitFor(() => expect(instrument.connectionCount).toBe(1));
    await expect(service.send('2', null, 'VOLT 1', {})).rejects.toThrow('not connected');
});

it('leaves another instrument alone that has the address now, until the user connects it', async () => {
    const { service } = openPage();
    const instruments = database.table(instrumentStore);
    // Stores an idn as if that instrument had been here last. Without a choice the service gets
    // null and uses the stored parameters.
    const connect = async (idn: string, chosen = false) => {
        instruments.update({ id: '2', idn, lastConnection: parameters() });
        await service.connect('2', chosen ? parameters() : null);
        // Either outcome ends the wait; the states between them don't.
        await vi.waitFor(() => expect([ConnectionState.IDLE, ConnectionState.CONNECTED]).toContain(stateOf('2')));
        return { isConnected: stateOf('2') === ConnectionState.CONNECTED, error: connections.get('2')!.status.error };
    };
    // The simulator calls itself SIM0001, so a stored SIM0002 is another instrument. The refusal
    // must leave the stored idn as it was.
    expect(await connect('QEL,Simulated Bench,SIM0002,1.0')).toMatchObject({ isConnected: false, error: expect.stringContaining('Another instrument answers there') });
    expect(instruments.findById('2')?.idn).toBe('QEL,Simulated Bench,SIM0002,1.0');
    // Trying again without parameters changes nothing: the state is idle as soon as the call
    // returns.
    await service.connect('2', null);
    expect(stateOf('2')).toBe(ConnectionState.IDLE);
    // Parameters that come with the call count as the user's choice, so the stored idn no longer
    // stands in the way.
    expect(await connect('QEL,Simulated Bench,SIM0002,1.0', true)).toEqual({ isConnected: true, error: null });
    await service.disconnect('2');
    await vi.waitFor(() => expect(stateOf('2')).toBe(ConnectionState.IDLE));
    // The last field of an identification is the firmware's version. 0.9 instead of 1.0 with the
    // same serial number is still the same instrument.
    expect(await connect('QEL,Simulated Bench,SIM0001,0.9')).toEqual({ isConnected: true, error: null });
});

it('tells pages of the present connection while the one from before a deletion still ends', async () => {
    const { page, service } = openPage();
    await service.disconnect('1');
    await vi.waitFor(() => expect(stateOf('1')).toBe(ConnectionState.IDLE));
    await service.connect('1', { ...parameters(), delay: 300 });
    await vi.waitFor(() => expect(stateOf('1')).toBe(ConnectionState.CONNECTED));
    // Not awaited, so that the deletion comes while the command is under way. The connection that
    // is ending still has to deliver it.
    void connections.get('1')!.give({ command: 'OUTP OFF', lock: { owner: page, traced: true, askedAt: performance.now() } });
    database.transaction('Delete', () => database.table(instrumentStore).delete({ id: '1' }));
    // The row comes back under the same id and gets a new connection, which connects by itself
    // with the stored parameters.
    void database.undoManager.undo();
    await vi.waitFor(() => expect([instrument.connectionCount, instrument.messages.includes('OUTP OFF'), stateOf('1')]).toEqual([1, true, ConnectionState.CONNECTED]));
    // The mirror is what counts here: the last status of the former connection must not replace
    // that of the new one.
    const told = pages.mirrors.snapshot().states[connectionsMirror.mirror] as Record<string, ConnectionStatus>;
    expect(told['1']!.state).toBe(ConnectionState.CONNECTED);
});

it('does not connect an instrument that is deleted while its parameters wait to be stored', async () => {
    let letWrite = () => {};
    // Holds the database as a worker would. Until letWrite is called, the parameters can't be
    // stored and connect waits.
    void database.writeInWorker(() => new Promise<void>(resolve => (letWrite = resolve)));
    const connected = openPage().service.connect('2', parameters()).catch((error: Error) => error.message);
    // Lets the call get as far as that wait before the row is deleted.
    await new Promise(setImmediate);
    database.table(instrumentStore).delete({ id: '2' });
    letWrite();
    expect(await connected).toBe('not connected');
    expect(instrument.connectionCount).toBe(1);
});

it('lets one page talk at a time, and frees the instrument when that page goes', async () => {
    const [first, second] = [openPage(), openPage()];
    const lock = await first.service.acquire('1', true, null);
    await first.service.send('1', lock, 'VOLT 5', {});
    // The simulator answers with the text 5.000, which arrives as a number.
    expect(await first.service.send('1', lock, 'VOLT?', { isQuery: true })).toBe(5);
    // The number of a lock is of no use to a page that doesn't own it. Releasing it from there
    // does nothing either, as the next request of the first page shows.
    await expect(second.service.send('1', lock, 'VOLT 9', {})).rejects.toThrow('not connected');
    await second.service.release(lock);

    const slow = first.service.send('1', lock, 'SIM:SLOW? 100', { isQuery: true }).catch((error: Error) => error.message);
    const waiting = second.service.send('1', null, 'VOLT?', { isQuery: true });
    // The page must go in the middle of its question, so this waits until the simulator has
    // received it.
    await new Promise<void>(resolve => (onMessage = message => message === 'SIM:SLOW? 100' && resolve()));
    first.page.close();
    expect(await slow).toBe('The connection has ended');
    // The waiting request gets the lock that was freed, and its own answer rather than the one to
    // the slow question.
    expect(await waiting).toBe(5);
});

it('lets urgent commands pass, and questions be given up', async () => {
    const [first, second] = [openPage(), openPage()];
    const lock = await first.service.acquire('1', true, null);
    const asked = first.service.send('1', lock, 'SIM:SIL?', { isQuery: true }).catch((error: Error) => error.message);
    // The first page holds the lock and waits for an answer that doesn't come; give gets past
    // both.
    await second.service.give('1', 'OUTP OFF', {});
    await vi.waitFor(() => expect(instrument.messages.slice(-2)).toEqual(['SIM:SIL?', 'OUTP OFF']));
    // A page can't give up another one's question, so this call has no effect and the next one
    // ends it.
    await second.service.giveUp('1', lock);
    await first.service.giveUp('1', lock);
    expect(await asked).toBe('Given up');
    // Giving up ends the question but not the lock, which still serves.
    expect(await first.service.send('1', lock, 'VOLT?', { isQuery: true })).toBe(0);
    // Without a lock of its own, a page gives up what it has in line.
    const waiting = second.service.send('1', null, 'VOLT 1', {}).catch((error: Error) => error.message);
    await second.service.giveUp('1', null);
    expect(await waiting).toBe('Given up');
    await first.service.release(lock);
    // Here the lock is free, so the question isn't held up by another page; null reaches it all
    // the same.
    const silent = second.service.send('1', null, 'SIM:SIL?', { isQuery: true }).catch((error: Error) => error.message);
    await second.service.giveUp('1', null);
    expect(await silent).toBe('Given up');
});

it('keeps the parameters by which an instrument is connected', async () => {
    // Differs in the timeout alone. The refusal has to come before anything is stored.
    const other = { ...parameters(), timeout: 1 };
    await expect(openPage().service.connect('1', other)).rejects.toThrow('connected already');
    expect(database.table(instrumentStore).findById('1')).toMatchObject({ lastConnection: parameters() });
});

it('answers with whole blocks', async () => {
    const { service } = openPage();
    const answer = (await service.send('1', null, 'SIM:BLOC? 100000', { isQuery: true })) as BlockAnswer;
    expect(answer.data.length).toBe(100_000);
    // The log keeps the whole block too, not a shortened one.
    expect(log.rows.find(({ id }) => id === answer.logEntry.id)?.data).toEqual(Buffer.from(answer.data));
});

it('passes on all that comes to the page that reads', async () => {
    const [first, second] = [openPage(), openPage()];
    const received: string[] = [];
    const stream = first.page.openStream();
    const read = async () => {
        for await (const chunk of stream) received.push(Buffer.from(chunk).toString('latin1'));
    };
    const ended = read();
    await first.service.startReading('1', stream.id);
    await second.service.stopReading('1');
    // Sent without isQuery, so nobody waits for the answer and the reading page gets it raw: # and
    // 1 say that one digit follows, 3 is the length, then come three bytes and the line's end.
    await second.service.send('1', null, 'SIM:BLOC? 3', {});
    await vi.waitFor(() => expect(received).toEqual(['#13\0\x01\x02\n']));
    await first.service.stopReading('1');
    await ended;
    // Once reading has stopped, answers go to those who ask again.
    expect(await second.service.send('1', null, 'VOLT?', { isQuery: true })).toBe(0);
});

it('drops what an old database had removed from its list of instruments', () => {
    // The old list names object 2 alone, so instrument 1, with the uuid a, counts as removed.
    database.connection.exec('CREATE TABLE "workbench/objects"(id INTEGER PRIMARY KEY, oid INTEGER); INSERT INTO "workbench/objects"(oid) VALUES (2)');
    const reopened = new ApplicationDatabase(database.path, { stores: [instrumentStore] });
    const read = (sql: string) => reopened.connection.prepare(sql).pluck().all();
    expect(read('SELECT uuid FROM instrument')).toEqual(['b']);
    // The old table is gone as well, so it can't remove anything at a later start.
    expect(read(`SELECT name FROM sqlite_master WHERE name LIKE 'workbench%'`)).toEqual([]);
    reopened.close();
});
