// The page of a simulated instrument that runs the flows that are sent to it, and speaks with their debugger. Its files
// are loaded by script, as programs do.
import type { AssetMap } from '../../src/build/common/assets/asset-map.ts';
import { bytesToCharacters, charactersToBytes } from '../../src/base/common/bytes.ts';
import { EngineDebugger } from '../../src/engine/common/debugger/debugger.ts';
import { Reporter } from '../../src/engine/common/debugger/reporter.ts';
import { createEngine } from '../../src/engine/common/host/create-engine.ts';
import { MainLoop } from '../../src/runtime/common/simulator/main-loop.ts';

const simulatorID = new URLSearchParams(location.search).get('id');
/**
 * The ID from the address of this page goes along with each message, so that the parent can tell
 * which simulator is speaking.
 */
const post = (message: object) => parent.postMessage({ simulatorID, ...message }, '*');
const map = (await (await fetch('map.json')).json()) as AssetMap;

let app = new Uint8Array();
let flowDebugger: EngineDebugger | undefined;
let loop: MainLoop | undefined;
/**
 * What the debugger sends before a flow runs. It is kept here until run() has made something to
 * receive it.
 */
let early = '';

function run(): void {
    // The engine wants a host, but the flows here get nothing from it: each of its calls answers
    // undefined.
    const nothing = () => undefined;
    const host = { executeComponent: nothing, getObjectField: nothing, getSystemConstant: nothing, releaseComponentState: nothing, releaseObject: nothing };
    const engine = createEngine({ image: app, map }, host);
    const reporter = new Reporter(engine);
    reporter.setFilter(0xffffffff);
    flowDebugger = new EngineDebugger(engine, reporter);
    loop = new MainLoop(engine, () => {
        const text = reporter.flush();
        if (text) post({ msgId: 'web-simulator-write-debugger-buffer', debuggerOutputBuffer: charactersToBytes(text) });
        return Infinity;
    });
    flowDebugger.receive(early);
    engine.pages.show(0);
    loop.wake();
}

/**
 * Functions and not plain texts, because the last answer depends on whether a loop is running at
 * the moment of the question.
 */
const ANSWERS: Record<string, () => string> = {
    '*IDN?': () => 'ACME,Flow runner,1,1.0',
    '*OPC?': () => '1',
    'SCR:RUN?': () => (loop ? '"/Scripts/timer.app"' : '""')
};

/** A line, or one that sends a file in a block. */
function hear(text: string): string {
    const block = /^FILE #(\d)/.exec(text);
    if (block) {
        // The digit after # tells how many digits the length has. In "FILE #15hello" the data
        // starts at 6 + 1 + 1 = 8 and is 5 long. The text must be longer than 13, as the line
        // break after the data has to be there too; until then everything is handed back to wait
        // for more.
        const start = 'FILE #'.length + 1 + Number(block[1]);
        const length = Number(text.slice('FILE #'.length + 1, start));
        if (text.length <= start + length) return text;
        app = charactersToBytes(text.slice(start, start + length));
        return hear(text.slice(start + length + 1));
    }
    const end = text.indexOf('\n');
    if (end < 0) return text;
    for (const command of text.slice(0, end).split(';')) {
        const answer = ANSWERS[command]?.();
        if (answer !== undefined) post({ msgId: 'web-simulator-write-scpi-buffer', scpiOutputBuffer: charactersToBytes(`${answer}\n`).buffer });
        if (command.startsWith('SCR:RUN "')) run();
        if (command === 'SCR:STOP') {
            loop?.end();
            loop = undefined;
        }
    }
    // Goes on with the next line until only an unfinished one is left, which the caller puts
    // before whatever arrives next.
    return hear(text.slice(end + 1));
}

let received = '';
addEventListener('message', ({ data: { msgId, data } }) => {
    if (msgId === 'web-simulator-connection-scpi-write') received = hear(received + bytesToCharacters(data));
    else if (msgId === 'web-simulator-connection-debugger-write') {
        if (flowDebugger) flowDebugger.receive(bytesToCharacters(data));
        else early += bytesToCharacters(data);
        loop?.wake();
    }
});
// Comes last, when the map is loaded and the listener is in place: a message sent to this page
// before that would be lost.
post({ msgId: 'web-simulator-loaded' });
