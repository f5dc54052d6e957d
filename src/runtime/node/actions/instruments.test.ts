/*
 * Checks how flows find, connect, ask and read instruments, with a simulated one that listens on a
 * local port. Setup builds the whole path first: an in-memory database with one instrument in it,
 * the connections of the main process, and the browser modules that talk to them through mocked
 * messages. The tests share this one instrument, its list of received messages and the mocks for
 * choosing and for the history. So a run that leaves a question or stream open would disturb the
 * next, and several tests check just that.
 */
import { join } from 'node:path';
import { observable, runInAction } from 'mobx';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import { useSteadyClock } from '../../../base/common/testing/steady-clock.ts';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { constructorParamsOf, objectVariableTypes } from '../../../flow/common/types/object-variable-types.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import { instrumentStore } from '../../../instrument/common/instrument-store.ts';
import { InstrumentConnections } from '../../../instrument/node/instrument-connections.ts';
import { SimulatedInstrument } from '../../../instrument/node/simulator/simulated-instrument.ts';
import { parametersOf } from '../../../instrument/node/testing/connection-parameters.ts';
import { MemoryActivityLog } from '../../../instrument/node/testing/memory-activity-log.ts';
import { setDatabaseBackend } from '../../../platform/common/database/database-backend.ts';
import { getBooleanValue } from '../../../pages/common/drawing/property-values.ts';
import { ApplicationDatabase } from '../../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../../platform/node/database/main-backend.ts';
import { createMainProcessModule } from '../../../platform/node/database/testing/main-process-module.ts';
import { Pages } from '../../../platform/node/messages/pages.ts';
import { ButtonDashboardWidget } from '../../../widgets/common/dashboard/button.ts';
import { RuntimeSettings } from '../../common/settings/runtime-settings.ts';
import { RunningFlowContext } from '../../common/running-flow-context.ts';
import { WasmRuntime } from '../../common/simulator/wasm-runtime.ts';
import { runExample } from '../testing/run-example.ts';
import { openOutsidePage, runOutside, show } from '../testing/run-outside.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

useSteadyClock();

const pages = new Pages();
const database = new ApplicationDatabase(':memory:', { stores: [instrumentStore] });
// Work meant for database workers is rejected, so everything here has to get by without them.
setDatabaseBackend(createMainBackend(database, () => Promise.reject(new Error('no workers'))));
// These mocks apply only to modules imported afterwards, and they are not moved to the top as
// "vi.mock" would be. That is why the browser modules are loaded below with "await import" and not
// with the imports above.
vi.doMock('../../../platform/browser/messages/main-process.ts', () => createMainProcessModule(pages));
vi.doMock('../../../platform/browser/database/connect.ts', () => ({}));

const bench = await SimulatedInstrument.start();
const activityLog = new MemoryActivityLog();
const connections = new InstrumentConnections({ pages, database, activityLog });
const lastConnection = parametersOf({ ethernetParameters: { address: '127.0.0.1', port: bench.port } });
/**
 * The stored connection points to the port of the simulator, which therefore has to be running
 * already. The id returned here is the one that all tests use.
 */
const id = database.table(instrumentStore).create({ uuid: 'bench', recordHistory: true, lastConnection });
const { findInstrumentByUuid, instruments, instrumentsReady } = await import('../../../instrument/browser/instruments.ts');
const { IpcConnection } = await import('../../../instrument/browser/ipc-connection.ts');
const { connectInstrument, provideFlowInstruments, sendToInstrument, switchOn } = await import('../../../actions/common/instruments/instrument-value.ts');
// Before this, the list of instruments may still be empty and looking one up by its id would find
// nothing.
await instrumentsReady;
openOutsidePage({}, pages);
/**
 * Whoever is asked to choose picks the simulated instrument. The options are recorded, to show
 * which one was offered as selected.
 */
const choose = vi.fn(async (_options?: { instrumentId?: string | undefined }) => instruments.get(id));
const addToHistory = vi.fn(async (_id: string, _row: { type: string; message: string; data?: Uint8Array }) => '77');
const forgetAnswer = vi.fn(async () => {});
provideFlowInstruments({
    find: wanted => instruments.get(wanted),
    findByUuid: findInstrumentByUuid,
    ready: instrumentsReady,
    choose,
    openTalk: () => new IpcConnection(instruments.get(id)!),
    forgetAnswer,
    addToHistory
});

// The connections go before the instrument and the database that they use.
afterAll(async () => {
    connections.close();
    await bench.close();
    database.close();
});

test('the example shows what the chosen instrument answers', async () => {
    const { texts } = await runExample('instruments', { target: 12.5 });
    await vi.waitFor(() => expect(texts).toEqual(['QEL,Simulated Bench,SIM0001,1.0', 'Voltage: 12.5 V']));
});

const dashboard = (name: string) => join(import.meta.dirname, `../../../../resources/projects/examples/Dashboards/${name}/${name}.qel-project`);

/** As soon as that can be done. */
async function press(runtime: WasmRuntime, label: string): Promise<void> {
    // The page has to be selected already, so a run must have started before a button can be
    // pressed.
    const page = runtime.selectedPage!;
    const context = new RunningFlowContext(runtime, { containerId: '', flow: page, frontFace: true });
    // The label of a button is an expression, so it is compared in its quoted form.
    const button = page.components.find(component => component instanceof ButtonDashboardWidget && component.data === JSON.stringify(label)) as ButtonDashboardWidget;
    // A button that depends on a connected instrument is disabled at first. Pressing it too early
    // would test something that no user can do.
    await vi.waitFor(() => expect(getBooleanValue(context, button, 'enabled', true)).toBe(true));
    // The handler takes an event, of which it uses only "stopPropagation" here.
    button.onClick(context)!({ stopPropagation() {} });
}

test('the power supply dashboard takes over the settings of the chosen instrument, and sends what is changed from then on', async () => {
    const [first] = bench.model.channels;
    // Set in the simulator itself before the dashboard knows the instrument, so these values can
    // reach the dashboard only by being read.
    Object.assign(first!, { voltage: 3, current: 0.5, output: true });
    const { texts, runtime } = await runExample(dashboard('Power supply'));
    await vi.waitFor(() => expect(texts.join()).toContain('Simulated'));
    // Sets the variable directly, which has the same effect as choosing the instrument while the
    // dashboard runs.
    runtime.setObjectVariableValue('supply', instruments.get(id));
    await vi.waitFor(() => expect(texts).toContain('QEL,Simulated Bench,SIM0001,1.0'));
    // More than two measurements mean that the dashboard has been polling for a while. If it sent
    // its own initial settings, they would have arrived by then, and the next check would see
    // them.
    await vi.waitFor(() => expect(bench.messages.filter(message => message.startsWith('MEAS:CURR?')).length).toBeGreaterThan(2));
    expect(first).toMatchObject({ voltage: 3, current: 0.5, output: true });
    await press(runtime, 'All outputs off');
    // Only the output may change: the button must not send voltage and current along with it.
    await vi.waitFor(() => expect(first).toMatchObject({ voltage: 3, current: 0.5, output: false }));
});

test('the data logger reads the chosen instrument', async () => {
    Object.assign(bench.model.channels[1]!, { voltage: 20, current: 1, output: true });
    const { texts, runtime } = await runExample(dashboard('Data logger'));
    runtime.setObjectVariableValue('meter', instruments.get(id));
    await vi.waitFor(() => expect(texts).toContain('4.00'));
});

test('the test sequence sets and measures the chosen instrument, and leaves its outputs off', async () => {
    const { texts, runtime } = await runExample(dashboard('Test sequence'), { pause: 20 });
    // This text is there before any instrument is set. That the sequence really ran is therefore
    // read from the messages to the simulator.
    await vi.waitFor(() => expect(texts).toContain('1 failed'));
    runtime.setObjectVariableValue('supply', instruments.get(id));
    await press(runtime, 'Start');
    await vi.waitFor(() => expect(bench.messages.join()).toContain('SOUR2:VOLT 40'));
    // Waiting for the step with 40 V first makes sure that the sequence is under way. The last two
    // messages then show that both outputs are switched off, even though a step failed.
    await vi.waitFor(() => expect(bench.messages.slice(-2)).toEqual(['OUTP1 0', 'OUTP2 0']));
    await vi.waitFor(() => expect(texts).toContain('1 failed'));
});

const get = { type: 'GetInstrument', instrumentId: JSON.stringify(id) };
/**
 * The input has the same name as the expression in "instrument", so a line to that input is all
 * that a step needs to get its instrument.
 */
const takesInstrument = { instrument: 'instrument', customInputs: [{ name: 'instrument', type: 'object:Instrument' }] };
const failed = { type: 'Log', value: 'text', customInputs: [{ name: 'text', type: 'string' }] };

test('a flow connects an instrument, sets it and asks it, with the answers before in later commands', async () => {
    // Commands are separated by semicolons and line ends, and braces are calculated just before
    // sending. The first {voltage / 7} uses the initial 7 and sets 1. Then the answer 3.5 goes
    // into the variable, and the same expression gives 0.5, which the last question reads back.
    const scpi = {
        type: 'SCPI',
        ...takesInstrument,
        scpi: 'VOLT {2 + 1.5}; CURR 0.5\nv = VOLT?\nCURR {voltage / 7}\nvoltage = VOLT?\nCURR {voltage / 7}\nc = CURR?',
        customOutputs: ['v', 'c'].map(name => ({ name, type: 'any' }))
    };
    const { logs, ...run } = runOutside(
        { start: 'Start', get, scpi, v: show, c: show, done: { type: 'Log', value: '"done"' } },
        ['start -> get', 'get.instrument -> scpi.instrument', 'get -> scpi', 'scpi.v -> v.value', 'scpi.c -> c.value', 'scpi -> done'],
        { globalVariables: [{ name: 'voltage', type: 'double', defaultValue: '7' }] }
    );
    await vi.waitFor(() => expect(run.error ?? logs).toEqual(['3.5', '0.5', 'done']));
    // The semicolon has split the first line into two messages, and the sum arrives calculated.
    expect(run.scpi.slice(0, 4)).toEqual(['VOLT 3.5', 'CURR 0.5', 'VOLT?', 'Answer: 3.5']);
    // The instrument is set to record its history, yet commands and answers of a flow do not
    // appear there.
    expect(activityLog.rows.map(({ message }) => message).join()).not.toMatch(/VOLT|3\.5/);
});

test('a page that goes at this moment still says all that it says at its end: nothing waits for an answer', async () => {
    const off = { type: 'SCPI', instrument: 'supply', scpi: 'OUTP 0\nVOLT 0' };
    const last = { type: 'SCPI', instrument: 'supply', scpi: 'CURR 0' };
    // The instrument is kept in a global variable, because the steps that run at the closing of
    // the page have no line from the step that found it.
    const keep = { ...setVariable('supply = instrument'), customInputs: takesInstrument.customInputs };
    const flow = describeFlow({ start: 'Start', get, keep, close: { type: 'OnEvent', event: 'page_close' }, off, last }, ['start -> get', 'get.instrument -> keep.instrument', 'get -> keep', 'close -> off', 'off -> last']);
    const project = openProject({ globalVariables: [{ name: 'supply', type: 'object:Instrument', defaultValue: 'null' }], userPages: [{ name: 'Main', ...flow }] });
    const runtime = new WasmRuntime(getProjectStore(project));
    onTestFinished(() => runtime.stopRuntime(false));
    void runtime.startRuntime(false);
    // The farewell needs the instrument in the variable. Said earlier, it would have nobody to go
    // to.
    await vi.waitFor(() => expect(runtime.dataContext.get('supply')).toBe(instruments.get(id)));
    // From now on a command sent the usual way is neither delivered nor ever answered. What still
    // reaches the simulator has been sent without waiting for a reply.
    const send = vi.spyOn(IpcConnection.prototype, 'command').mockReturnValue(new Promise(() => {}));
    onTestFinished(() => send.mockRestore());
    runtime.sayFarewellAtOnce();
    // The order holds across both steps: the second one follows the first although no answer has
    // come.
    await vi.waitFor(() => expect(bench.messages.slice(-3)).toEqual(['OUTP 0', 'VOLT 0', 'CURR 0']));
});

test('who chooses an instrument again that he has just switched off gets it, though something was still trying to connect it', async () => {
    // The mock is kept out of what MobX observes, so that it stays a plain mock whose calls can be
    // counted and whose behavior can be changed.
    const connection = observable({ isConnected: false, isIdle: true, isSwitchedOff: false, connect: vi.fn(async () => {}) }, { connect: false });
    const instrument = { id: '8', connection } as unknown as Parameters<typeof switchOn>[0];
    // Not awaited yet: this attempt has to be still pending while the instrument is switched off
    // and on again.
    const attempt = connectInstrument(instrument);
    await vi.waitFor(() => expect(connection.connect).toHaveBeenCalled());
    // Changes go through an action, so that whoever waits for the connection sees them at once.
    runInAction(() => (connection.isSwitchedOff = true));
    // The first call of "connect" returned without a connection. From here on it succeeds and also
    // clears the mark of being switched off.
    connection.connect.mockImplementation(async () => runInAction(() => void Object.assign(connection, { isConnected: true, isSwitchedOff: false })));
    switchOn(instrument);
    // The old attempt must end well too. If switching off had ended it for good, this would throw
    // or wait until the test times out.
    await attempt;
    expect(connection.isConnected).toBe(true);
});

test('errors of the instrument and unknown instruments come out as errors', async () => {
    // The simulator stays silent on this question, so the short timeout brings the error soon.
    const scpi = { type: 'SCPI', ...takesInstrument, scpi: 'SIM:SIL?', timeout: '100', catchError: true };
    const fail = (text: string) =>
        runOutside({ start: 'Start', get, scpi: { ...scpi, scpi: text }, failed }, ['start -> get', 'get.instrument -> scpi.instrument', 'get -> scpi', 'scpi.@error -> failed.text']);
    // The second text fails for another reason: it contains a character that can not be sent, and
    // the message names the first such character.
    for (const [text, reason] of [['SIM:SIL?', 'SIM:SIL?'], ['DISP:TEXT {"上海"}', 'the character "上"']] as const) {
        const { logs } = fail(text);
        await vi.waitFor(() => expect(logs.join()).toContain(reason));
    }
    // A value can be made for an instrument that does not exist here. The error comes only when
    // something is sent to it.
    const gone = objectVariableTypes.get('Instrument')!.createValue({ id: '99', uuid: 'gone' }, true);
    await expect(sendToInstrument({ context: {} } as never, gone, 'VOLT?', { isQuery: true })).rejects.toThrow('Instrument with ID [99] is not found');
    const missing = runOutside({ start: 'Start', get: { ...get, instrumentId: '"99"', catchError: true }, failed }, ['start -> get', 'get.@error -> failed.text']);
    await vi.waitFor(() => expect(missing.logs).toEqual(['Instrument not found']));
});

// The uuid decides and the number does not, because a number may belong to another instrument in
// another database. With the uuid "bench" and the number 99 the right one is found; the right
// number with a foreign uuid finds none.
test.each([
    ['found, whatever its number is in this database', { id: '99', uuid: 'bench' }, 'bench'],
    ['not mistaken for the one that has its number now', { id, uuid: 'other' }, undefined],
    ['chosen anew where its number alone was kept', { id }, undefined]
])('the instrument that was chosen is %s', (_, chosen, uuid) => {
    const type = objectVariableTypes.get('Instrument')!;
    const value = type.createValue(chosen, false);
    expect((type.getValue!(value) as { uuid?: string } | null)?.uuid).toBe(uuid);
    // What is stored again has the current number, so 99 is replaced. An instrument that is not
    // found keeps its old parameters and can be found later; a number without a uuid is dropped.
    expect(constructorParamsOf(type, value)).toEqual(uuid ? { id, uuid } : 'uuid' in chosen ? chosen : undefined);
});

// The third column lists what was offered as selected each time the user was asked: [undefined] is
// one question without a selection, and an empty list means that there was none.
test.each([
    ['is gone is asked for another one, and keeps that', { id, uuid: 'other' }, [undefined], {}],
    ['was kept by its number alone is asked, and finds it selected', { id }, [id], {}],
    ['was kept by its number alone is asked, also where a flow can set it', { id }, [id], { set: setVariable('supply = null') }],
    ['is there is not asked', { id, uuid: 'bench' }, [], {}]
])('who runs a dashboard whose instrument %s', async (_, chosen, asked, components) => {
    // The mock is shared with the other tests, so earlier questions must not count.
    choose.mockClear();
    const flow = describeFlow({ start: 'Start', ...components }, []);
    const store = getProjectStore(openProject({ globalVariables: [{ name: 'supply', type: 'object:Instrument', defaultValue: 'null', persistent: true }], userPages: [{ name: 'Main', ...flow }] }));
    const settings = (store.runtimeSettings = new RuntimeSettings(store));
    const variable = store.project!.allGlobalVariables[0] as Variable;
    // Stored before the run starts, as if it came from an earlier run. The runtime reads it while
    // starting.
    settings.setVariableValue(variable, chosen);
    const runtime = new WasmRuntime(store);
    onTestFinished(() => runtime.stopRuntime(false));
    // Awaited here, unlike in the tests above: the start includes asking the user, so the variable
    // is filled when it returns.
    await runtime.startRuntime(false);
    expect(runtime.dataContext.get('supply')).toBe(instruments.get(id));
    expect(choose.mock.calls.map(([options]) => options?.instrumentId)).toEqual(asked);
    // The choice is also stored, so that the next run does not have to ask.
    expect(settings.getVariableValue(variable)).toBe(instruments.get(id));
});

test.each(['Instrument', 'MQTTConnection', 'SerialConnection'])('what is stored for a variable of another type makes no %s: the user is asked again', name => {
    // The parameters carry neither a number nor settings of a connection. With no value made from
    // them, the variable counts as empty.
    expect(objectVariableTypes.get(name)!.createValue({ storedFor: 'another type' }, true)).toBeUndefined();
});

test('texts of instruments may be UTF-8', async () => {
    // Answers arrive with one character per byte, so the two bytes of "ü" come as "Ã¼". Only this
    // one query is replaced; later ones reach the simulator again.
    vi.spyOn(IpcConnection.prototype, 'query').mockResolvedValueOnce(Buffer.from('Grüße 5 µV').toString('latin1'));
    expect(await sendToInstrument({ context: {} } as never, instruments.get(id), 'TEXT?', { isQuery: true })).toBe('Grüße 5 µV');
});

test('a flow reads what an instrument sends until it closes the stream', async () => {
    // Reading starts before the command that makes the instrument send, which the line from "read"
    // to "write" ensures. The other way round the first data could arrive with no stream to take
    // it.
    const { logs, engine } = runOutside(
        {
            start: 'Start',
            get,
            read: { type: 'InstrumentRead', ...takesInstrument },
            collect: { type: 'CollectStream', stream: 'stream', customInputs: [{ name: 'stream', type: 'stream' }] },
            write: { type: 'InstrumentWrite', ...takesInstrument, data: '"SIM:STR 3,100"' },
            text: show
        },
        ['start -> get', 'get.instrument -> read.instrument', 'get.instrument -> write.instrument', 'get -> read', 'read.data -> collect.stream', 'collect.data -> text.value', 'read -> write']
    );
    // Four parts after splitting mean three line ends, so all three lines have come through the
    // stream.
    await vi.waitFor(() => expect(logs.join('').split('\n')).toHaveLength(4));
    // From then on the instrument answers to others again.
    engine.stop();
    // A question in a new run shows that the stream no longer holds the instrument. Its answer is
    // a block of data and not a line of text.
    const next = runOutside({ start: 'Start', get, scpi: { type: 'SCPI', ...takesInstrument, scpi: 'block = SIM:BLOC? 5', customOutputs: [{ name: 'block', type: 'any' }] }, block: show }, [
        'start -> get',
        'get.instrument -> scpi.instrument',
        'get -> scpi',
        'scpi.block -> block.value'
    ]);
    await vi.waitFor(() => expect(next.logs).toHaveLength(1));
    // No test clears this mock, so the flows of the tests before are counted as well: none of them
    // may have called it more than this once in total.
    expect(forgetAnswer).toHaveBeenCalledOnce();
});

test('a question that waits when the run ends is given up', async () => {
    const scpi = { type: 'SCPI', ...takesInstrument, scpi: 'SIM:SIL?' };
    const waiting = runOutside({ start: 'Start', get, scpi }, ['start -> get', 'get.instrument -> scpi.instrument', 'get -> scpi']);
    // The run is stopped only after the question has reached the instrument, so that it is truly
    // waiting for an answer.
    await vi.waitFor(() => expect(bench.messages.at(-1)).toBe('SIM:SIL?'));
    waiting.engine.stop();
    // Asks the same instrument again. If the abandoned question still held the connection, this
    // one would not get its turn.
    const next = runOutside({ start: 'Start', get, scpi: { ...scpi, scpi: 'v = *IDN?', customOutputs: [{ name: 'v', type: 'any' }] }, v: show }, [
        ...['start -> get', 'get.instrument -> scpi.instrument', 'get -> scpi', 'scpi.v -> v.value']
    ]);
    await vi.waitFor(() => expect(next.error ?? next.logs).toEqual(['QEL,Simulated Bench,SIM0001,1.0']));
});

test('a question whose answer goes to a stream is not waited for', async () => {
    // The raw question is written while the stream is open, so its answer comes out of "collect".
    // The SCPI step after it would wait for an answer that the stream takes, and gets an error
    // instead.
    const { logs, ...run } = runOutside(
        {
            start: 'Start',
            get,
            read: { type: 'InstrumentRead', ...takesInstrument },
            collect: { type: 'CollectStream', stream: 'stream', customInputs: [{ name: 'stream', type: 'stream' }] },
            text: show,
            write: { type: 'InstrumentWrite', ...takesInstrument, data: '"*IDN?"' },
            scpi: { type: 'SCPI', ...takesInstrument, scpi: 'VOLT?', catchError: true },
            failed
        },
        [
            ...['start -> get', 'get.instrument -> read.instrument', 'get.instrument -> write.instrument', 'get.instrument -> scpi.instrument'],
            ...['get -> read', 'read.data -> collect.stream', 'collect.data -> text.value', 'read -> write', 'write -> scpi', 'scpi.@error -> failed.text']
        ]
    );
    await vi.waitFor(() => expect(run.error ?? logs.join()).toMatch(/QEL,Simulated Bench/));
    await vi.waitFor(() => expect(run.error ?? logs.join()).toMatch(/The answer goes to the stream/));
});

test('a flow puts samples into the history', async () => {
    // All values are expressions, also the numbers. The text of 8 characters gives 8 bytes of
    // samples, and the two lists at the end fill in the remaining properties, such as
    // "chartOffset" with 1.
    const chart = {
        chartDescription: '"Ramp"',
        chartData: 'Blob.fromString("12345678")',
        chartSamplingRate: '100',
        chartFormat: '"float"',
        chartUnit: '"VOLTAGE"',
        chartColor: '"red"',
        chartColorInverse: '"blue"',
        chartLabel: '"U"',
        ...Object.fromEntries(['MajorSubdivisionHorizontal', 'MajorSubdivisionVertical', 'MinorSubdivisionHorizontal', 'MinorSubdivisionVertical'].map(name => [`chart${name}`, '5'])),
        ...Object.fromEntries(['Offset', 'Scale', 'HorizontalScale', 'VerticalScale'].map(name => [`chart${name}`, '1']))
    };
    const { logs, ...run } = runOutside({ start: 'Start', get, add: { type: 'AddToInstrumentHistory', ...takesInstrument, itemType: 'chart', ...chart }, id: show }, [
        'start -> get',
        'get.instrument -> add.instrument',
        'get -> add',
        'add.id -> id.value'
    ]);
    // The id comes from the mocked history and is passed on by the action unchanged.
    await vi.waitFor(() => expect(run.error ?? logs).toEqual(['77']));
    const [instrument, row] = addToHistory.mock.lastCall!;
    // The samples travel as bytes in "data", apart from their description.
    expect([instrument, row.type, row.data!.length]).toEqual([id, 'instrument/file-download', 8]);
    // The description is stored as JSON. In it the format "float" has become the number 1, and the
    // unit is written in small letters.
    expect(JSON.parse(row.message)).toMatchObject({ dataLength: 8, waveformDefinition: { format: 1, unitName: 'voltage', scale: 1 } });
});
