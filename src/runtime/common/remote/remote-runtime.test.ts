/*
 * Tests RemoteRuntime against a simulated instrument that lives in the same process. The
 * instrument notes each line said to it, runs the uploaded app in a real engine, and exchanges
 * debugger messages over a TCP socket on the local machine. open() creates the instrument and its
 * server, hooks both into the places where the runtime looks for instruments, channels and
 * dialogs, and returns the runtime with the notes shown to the user. Tests then compare what was
 * said, what was noted and how the run stands.
 */
import { when } from 'mobx';
import { createServer, type Server, type Socket } from 'node:net';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import '../../../actions/common/register-actions.ts';
import '../../../pages/common/register-pages.ts';
import { type FlowInstrument, provideFlowInstruments } from '../../../actions/common/instruments/instrument-value.ts';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import type { AssetMap } from '../../../build/common/assets/asset-map.ts';
import { EngineDebugger } from '../../../engine/common/debugger/debugger.ts';
import { MessagesToDebugger } from '../../../engine/common/debugger/protocol.ts';
import { Reporter } from '../../../engine/common/debugger/reporter.ts';
import { createEngine } from '../../../engine/common/host/create-engine.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { ConnectionParameters } from '../../../instrument/common/connection-parameters.ts';
import type { UploadInstructions } from '../../../instrument/common/upload-instructions.ts';
import { provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { MainLoop } from '../simulator/main-loop.ts';
import { openTcpChannel } from '../../node/tcp-channel.ts';
import { provideDebuggerChannels } from './debugger-channel.ts';
import { RemoteRuntime } from './remote-runtime.ts';

/** Runs what is uploaded to it, and speaks with a debugger over the network. */
class SimulatedInstrument implements FlowInstrument {
    readonly uuid = 'bench';
    readonly id = '1';
    readonly isConnected = true;
    /**
     * Being of type 'ethernet', this gets the runtime to open a debugger connection; a test
     * replaces it to go without.
     */
    lastConnection = { type: 'ethernet', ethernetParameters: { address: '127.0.0.1' } } as ConnectionParameters;
    readonly properties = {};
    readonly defaultFileUploadInstructions = {} as UploadInstructions;
    readonly said: string[] = [];
    /**
     * Set by open() once the runtime exists, and called only when the app is run, as the map comes
     * from the runtime's build.
     */
    getMap!: () => AssetMap;
    /**
     * The path with which 'SCR:RUN?' is answered while something runs. A test changes it to
     * pretend that another app has taken over.
     */
    running = '/Scripts/blink.app';
    /**
     * Lets a test act at the very moment a line is said, before the line has its effect.
     */
    onSaid?: (line: string) => void;
    private socket: Socket | undefined;
    private app = new Uint8Array();
    private control: EngineDebugger | undefined;
    private loop: MainLoop | undefined;
    /**
     * The debugger connects before the app is uploaded, so what it sends until the engine exists
     * is gathered here.
     */
    private early = '';
    readonly server: Server = createServer(socket => {
        this.socket = socket;
        // Without a listener, Node would throw the socket's 'error' event as an uncaught
        // exception.
        socket.on('error', () => {});
        // Latin1 turns each byte into one character, which is how the debugger channel carries
        // bytes.
        socket.setEncoding('latin1').on('data', text => {
            if (this.control) this.control.receive(String(text));
            else this.early += String(text);
            this.loop?.wake();
        });
    });

    readonly connection: FlowInstrument['connection'] = {
        isConnected: true,
        isIdle: false,
        error: undefined,
        connect: async () => {},
        disconnect: async () => {},
        onRead: () => {},
        offRead: () => {}
    };

    readonly talk = {
        acquire: async () => {},
        release: () => {},
        giveUpRequest: async () => {}, sendAtOnce: async () => {},
        // hear() returns undefined, so the answer is the one on the right: the quoted path while
        // the loop exists, otherwise a pair of quotes, which the runtime takes as nothing running.
        query: async (line: string) => this.hear(line) ?? (this.loop ? `"${this.running}"` : '""'),
        command: async (line: string) => this.hear(line),
        upload: ({ destinationFileName, destinationFolderPath, sourceData }: UploadInstructions, onSuccess: () => void) => {
            // Noted before success is told, so that a hook can leave the run while the upload is
            // still going on.
            this.hear(`upload ${destinationFolderPath}/${destinationFileName}`);
            this.app = sourceData as Uint8Array<ArrayBuffer>;
            onSuccess();
        }
    };

    private hear(line: string): undefined {
        this.said.push(line);
        this.onSaid?.(line);
        // The quote in the prefix keeps the query 'SCR:RUN?' from starting a run.
        if (line.startsWith('SCR:RUN "')) this.run();
        if (line === 'SCR:STOP') this.end();
    }

    private run(): void {
        const nothing = () => undefined;
        const host = { executeComponent: nothing, getObjectField: nothing, getSystemConstant: nothing, releaseComponentState: nothing, releaseObject: nothing };
        const engine = createEngine({ image: this.app, map: this.getMap() }, host);
        const reporter = new Reporter(engine);
        reporter.setFilter(0xffffffff);
        this.control = new EngineDebugger(engine, reporter);
        this.loop = new MainLoop(engine, () => {
            // Text is written seven characters at a time: 16 characters go out as 7, 7 and 2, so
            // the receiver must cope with messages cut anywhere.
            const text = reporter.flush();
            // In pieces, as networks deliver it.
            for (let i = 0; i < text.length; i += 7) this.socket?.write(text.slice(i, i + 7), 'latin1');
            return Infinity;
        });
        // What came too early is delivered before the page is shown, ahead of the start of its
        // flow.
        this.control.receive(this.early);
        engine.pages.show(0);
        this.loop.wake();
    }

    /**
     * May be called more than once, by 'SCR:STOP' and again after the test. Clearing the loop
     * makes 'SCR:RUN?' answer that nothing runs, and destroying the socket closes the connection
     * from the instrument's side.
     */
    end(): void {
        this.loop?.end();
        this.loop = undefined;
        this.socket?.destroy();
    }
}

let instrument: SimulatedInstrument;
// Frees the port and the socket even when a test has failed midway.
afterEach(() => {
    instrument.end();
    instrument.server.close();
});

async function open() {
    instrument = new SimulatedInstrument();
    // Port 0 lets the system pick a free port, which is why the number is read only after the
    // server listens.
    await new Promise<void>(resolve => instrument.server.listen(0, '127.0.0.1', resolve));
    const { port } = instrument.server.address() as { port: number };
    const notes: string[] = [];
    provideFlowInstruments({
        find: () => instrument,
        findByUuid: () => instrument,
        ready: Promise.resolve(),
        choose: async () => instrument,
        openTalk: () => instrument.talk,
        forgetAnswer: async () => {},
        addToHistory: async () => ''
    });
    // Ignores the place that is asked for and goes to the local server instead.
    provideDebuggerChannels((_, onText, onClose) => openTcpChannel('127.0.0.1', port, onText, onClose));
    // Gathers the progress text and its outcome in one list, so the last note tells how the start
    // has ended.
    provideProjectDialogs({
        showProgress: text => {
            notes.push(text);
            return { succeed: note => notes.push(note), fail: note => notes.push(note) };
        }
    });
    const flow = describeFlow({ start: 'Start', set: setVariable('count = 5') }, ['start -> set']);
    const globalVariables = [{ name: 'count', type: 'integer', defaultValue: '0' }];
    const project = openProject({ projectType: 'applet', flowSupport: true, globalVariables, userPages: [{ name: 'Main', ...flow }] });
    // The file name on the instrument is derived from this path: 'blink.app'.
    getProjectStore(project).filePath = '/projects/blink.qel-project';
    const runtime = new RemoteRuntime(getProjectStore(project));
    instrument.getMap = () => runtime.runMap.assetMap;
    return { runtime, notes };
}

test('a project is sent to an instrument, runs there, and is debugged over the network', async () => {
    const { runtime, notes } = await open();
    await runtime.startRuntime(true);
    expect(notes).toEqual(['Uploading app...', 'Flow started']);
    // Nothing ran before, so 'SCR:RUN?' is followed by neither 'SCR:STOP' nor a second delay.
    expect(instrument.said).toEqual(['upload /Scripts/blink.app', 'SYST:DEL 100', 'SCR:RUN?', 'SCR:RUN "/Scripts/blink.app"']);
    // Started with the debugger, the run waits at its first component until it is stepped.
    await when(() => runtime.queue[0]?.component.objID === 'start');
    runtime.runSingleStep('step-into');
    await when(() => runtime.queue[0]?.component.objID === 'set');
    runtime.resume();
    await when(() => runtime.dataContext.get('count') === 5);
    await runtime.stopRuntime(false);
    // The first four lines belong to the start, so the slice shows what stopping has said.
    expect(instrument.said.slice(4)).toEqual(['SCR:RUN?', 'SCR:STOP']);
});

test('whoever leaves a run lets go on what has taken its place on the instrument', async () => {
    const { runtime } = await open();
    await runtime.startRuntime(true);
    // The name ends in 'blink.app' too, but the comparison includes the slash before it.
    // '/blink.app' is not found in this path, so no 'SCR:STOP' may follow.
    instrument.running = '/Scripts/other blink.app';
    await runtime.stopRuntime(false);
    expect(instrument.said.slice(4)).toEqual(['SCR:RUN?']);
});

test('messages that make no sense are passed over, whatever comes with them', async () => {
    const { runtime } = await open();
    await runtime.startRuntime(true);
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    onTestFinished(() => report.mockRestore());
    const { MESSAGE_TO_DEBUGGER_GLOBAL_VARIABLE_INIT: variable, MESSAGE_TO_DEBUGGER_VALUE_CHANGED: value, MESSAGE_TO_DEBUGGER_LOG: log } = MessagesToDebugger;
    // The log message comes last: it shows up only if the two messages before it are passed over
    // without ending the reading. Its quotes have to arrive unchanged.
    runtime.debuggerConnection!.onMessageToDebugger(`${variable}\t99\n${value}\t1\n${log}\t4\t0\t0\t"raw" text\n`);
    expect(runtime.logs.logs.map(({ label }) => label)).toEqual(['"raw" text']);
    await runtime.stopRuntime(false);
});

test('whoever leaves while the project is being sent starts nothing', async () => {
    const { runtime, notes } = await open();
    // The run is left during the upload, which itself still succeeds; a check after it then has to
    // keep 'SCR:RUN' from being sent.
    instrument.onSaid = line => line.startsWith('upload') && void runtime.stopRuntime(false);
    await runtime.startRuntime(false);
    expect(instrument.said).not.toContain('SCR:RUN "/Scripts/blink.app"');
    expect(notes.at(-1)).toBe('Cancelled');
});

test('the debugger tells when the instrument has closed the connection', async () => {
    const { runtime } = await open();
    await runtime.startRuntime(true);
    instrument.end();
    await when(() => runtime.isStopped);
    // The same text is expected twice: as the error of the runtime and as its only log entry.
    expect([runtime.error, ...runtime.logs.logs.map(({ label }) => label)]).toEqual(Array(2).fill('Connection with debugger is closed'));
});

// The full stop in the first note matters: with a debugger connection the note is 'Flow started'
// without one.
test.each([
    [false, 'Flow started.'],
    [true, 'connected by Ethernet']
])('without a network a project runs on an instrument, but not in the debugger (%s)', async (isDebuggerActive, note) => {
    const { runtime, notes } = await open();
    instrument.lastConnection = { type: 'serial' } as ConnectionParameters;
    await runtime.startRuntime(isDebuggerActive);
    expect(notes.at(-1)).toContain(note);
});

test('an instrument without a debugger is told as such', async () => {
    const { runtime, notes } = await open();
    // With the server closed beforehand, the connection is refused.
    await new Promise(resolve => instrument.server.close(resolve));
    await runtime.startRuntime(false);
    expect(notes.at(-1)).toMatch(/^Error: There is no debugger at 127.0.0.1, port \d+: /);
});
