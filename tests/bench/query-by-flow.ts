import '../../src/actions/common/register-actions.ts';
import '../../src/pages/common/register-pages.ts';
import { provideFlowInstruments } from '../../src/actions/common/instruments/instrument-value.ts';
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { buildAssets } from '../../src/build/common/build-assets.ts';
import { createEngine } from '../../src/engine/common/host/create-engine.ts';
import type { Engine } from '../../src/engine/common/run/engine.ts';
import { RunRecorder } from '../../src/engine/common/testing/run-recorder.ts';
import { openProject } from '../../src/flow/common/testing/open-project.ts';
import { IpcConnection } from '../../src/instrument/browser/ipc-connection.ts';
import { makeEngineHost } from '../../src/runtime/common/simulator/engine-host.ts';
import { MainLoop } from '../../src/runtime/common/simulator/main-loop.ts';
import { getProjectStore } from '../../src/project/common/store/get-project-store.ts';

/**
 * `meter` is the variable which the `keep` step fills, so the question goes to the instrument that
 * `get` has found. The answer lands in `voltage`.
 */
const scpi = { type: 'SCPI', instrument: 'meter', scpi: 'voltage = MEAS?' };
const components = {
    start: 'Start',
    get: { type: 'GetInstrument', instrumentId: '"any"' },
    keep: { ...setVariable('meter = instrument'), customInputs: [{ name: 'instrument', type: 'object:Instrument' }] },
    scpi,
    done: { type: 'Log', value: '"done"' }
};
/**
 * The instrument is fetched and kept once, before the loop. Each pass then runs `scpi`, whose end
 * asks the loop for the next one, and `done` logs after the last. `loop` itself is added in
 * `queryByFlow`, as it depends on the count.
 */
const lines = ['start -> get', 'get.instrument -> keep.instrument', 'keep -> loop.start', 'loop -> scpi', 'scpi -> loop.next', 'loop.done -> done'];
const globalVariables = [
    { name: 'meter', type: 'object:Instrument', defaultValue: 'null' },
    { name: 'voltage', type: 'double', defaultValue: '0' },
    { name: 'count', type: 'integer', defaultValue: '0' }
];

/** Lets a flow ask an instrument so often, and answers how long each question took in milliseconds. */
export async function queryByFlow(id: string, count: number): Promise<number> {
    const instrument = {
        id,
        commandsProtocol: 'SCPI',
        lastConnection: undefined,
        isConnected: true,
        properties: {},
        getQueryResponseType: async () => undefined,
        isCommandSendsBackDataBlock: async () => false
    } as const;
    const known = { ...instrument, uuid: 'bench', connection: new IpcConnection(instrument) };
    // Each way of finding an instrument answers the same one, so the id "any" in the flow works
    // and no dialog has to open.
    provideFlowInstruments({
        find: () => known,
        findByUuid: () => known,
        ready: Promise.resolve(),
        choose: async () => known,
        openTalk: () => new IpcConnection(instrument),
        forgetAnswer: async () => {},
        addToHistory: async () => ''
    });
    // The bounds are expressions and therefore text: a count of 1000 gives from '1' to '1000'.
    const loop = { type: 'Loop', variable: 'count', from: '1', to: String(count), step: '1' };
    const project = openProject({ userPages: [{ name: 'Main', ...describeFlow({ ...components, loop }, lines) }], globalVariables });
    const { GUI_ASSETS_DATA: image, GUI_ASSETS_DATA_MAP_JS: map } = buildAssets(project);
    // The host gets a function instead of the engine, since the engine doesn't exist yet while its
    // host is made.
    const engine: Engine = createEngine({ image, map }, makeEngineHost(getProjectStore(project), map, () => engine));
    // Set before the page is shown, so that no log or error of the flow is missed.
    const recorder = (engine.observer = new RunRecorder());
    const done = new Promise<void>((resolve, reject) => {
        // Logs with other texts are passed over.
        recorder.onLog = (_type, _state, _component, getText) => void (getText() === 'done' && resolve());
        recorder.onFlowError = (_state, _component, message) => reject(new Error(message));
    });
    const mainLoop = new MainLoop(engine, () => Infinity);
    // The clock also covers the start of the flow and fetching the instrument; divided by a large
    // count, that share becomes small.
    const start = performance.now();
    engine.pages.show(0);
    mainLoop.wake();
    // Throws with the flow's own message if a step fails.
    await done;
    const time = performance.now() - start;
    engine.stop();
    mainLoop.end();
    return time / count;
}
