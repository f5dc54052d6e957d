/*
 * Measures how fast messages from an MQTT broker and lines over TCP reach the screen of a running
 * project, and how long the window is silent meanwhile. Broker and TCP peer run in this process,
 * and the generated project connects to both. The mqtt library alone is timed first, before the
 * application starts, and is the measure for both ways. All rounds draw their numbers from one
 * counter, so the last message can be foretold before sending and recognized when it arrives.
 */
import { Aedes } from 'aedes';
import { once } from 'node:events';
import { writeFileSync } from 'node:fs';
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import { join } from 'node:path';
import mqtt from 'mqtt';
import type { Page } from 'playwright-core';
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { Application } from '../journeys/application.ts';
import { watchSilence } from './longest-silence.ts';
import { median } from './times.ts';

export const name = 'Messages from outside in a window';

const MESSAGES = 30_000;
/** So many leave together. */
const BURST = 100;
const ROUNDS = 3;

export async function run() {
    const broker = await Aedes.createBroker();
    const brokerServer = await listen(createServer(broker.handle));
    const sockets = new Set<Socket>();
    // A socket without an error listener would throw in this process when the connection breaks.
    // The set holds whoever has connected, and say writes to all of them.
    const peer = await listen(createServer({ noDelay: true }, socket => void sockets.add(socket.on('error', () => {}))));
    // Messages are handed to the broker directly, with no publishing client in between whose own
    // speed would count.
    const publish = (payload: string) => broker.publish({ cmd: 'publish', topic: 'bench', payload, qos: 0, retain: false, dup: false }, () => {});
    const say = (text: string) => sockets.forEach(socket => socket.write(`${text}\n`));

    const application = new Application();
    try {
        const bare = await measureLibrary(portOf(brokerServer), publish);
        const file = join(application.userData, 'messages.qel-project');
        writeFileSync(file, JSON.stringify(makeProject(portOf(brokerServer), portOf(peer))));
        const page = await application.start(file);
        await page.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Run' }).click();
        // Both texts are set by the flow when its connections stand. Sending earlier would lose
        // messages, and the wait for the last one would run out.
        await page.getByText('MQTT: ready').waitFor();
        await page.getByText('TCP: ready').waitFor();
        const shown = await measure(page, 'MQTT', publish);
        const heard = await measure(page, 'TCP', say);
        return [
            { label: `${MESSAGES.toLocaleString('en')} messages of a broker, until the last is shown, to the bare library`, value: shown.time / bare, limit: 8, unit: 'x the time' },
            { label: 'The longest that the window was silent meanwhile', value: shown.silence, limit: 200, unit: 'ms' },
            { label: 'Messages of a broker that are shown in a second', value: (MESSAGES / shown.time) * 1000, unit: '' },
            { label: 'The same many lines over TCP, to the bare library', value: heard.time / bare, limit: 2, unit: 'x the time' },
            { label: 'The longest that the window was silent meanwhile', value: heard.silence, limit: 200, unit: 'ms' }
        ];
    } finally {
        await application.dispose();
        broker.close();
        brokerServer.close();
        peer.close();
    }
}

async function listen(server: Server): Promise<Server> {
    // Port 0 lets the system choose a free one, which portOf can read only once the server
    // listens.
    server.listen(0, '127.0.0.1');
    await once(server, 'listening');
    return server;
}

const portOf = (server: Server) => (server.address() as AddressInfo).port;

/** Shows the last message of each kind, as a flow has it. */
function makeProject(brokerPort: number, peerPort: number) {
    // The label before the value must stay as it is, since run and measure look for "MQTT: " and
    // "TCP: " in the page.
    const text = (name: string, top: number) => ({ type: 'TextDashboardWidget', data: `"${name}: " + last${name}`, left: 40, top, width: 300, height: 32 });
    const message = { ...setVariable('lastMQTT = m.payload'), customInputs: [{ name: 'm', type: 'struct:$MQTTMessage' }] };
    // Several lines can arrive as one piece of data, and the last is cut out: of
    // "100001\n100002\n", 14 characters long, places 7 to 13 give "100002" without its line break.
    // This counts on numbers of exactly six digits.
    const data = { ...setVariable('lastTCP = String.substring(d, String.length(d) - 7, String.length(d) - 1)'), customInputs: [{ name: 'd', type: 'string' }] };
    const handlers = (...names: string[]) => names.map(eventName => ({ eventName, handlerType: 'flow' }));
    // The event component comes before MQTTConnect, so that its handlers are there when the
    // connection is made. The TCP part follows the subscription, so "TCP: ready" also tells that
    // the flow has got past MQTTSubscribe.
    const flow = describeFlow(
        {
            start: 'Start',
            init: { type: 'MQTTInit', connection: 'broker', protocol: '"mqtt"', host: '"127.0.0.1"', port: String(brokerPort), userName: '""', password: '""' },
            events: { type: 'MQTTEvent', connection: 'broker', eventHandlers: handlers('message', 'connect') },
            connect: { type: 'MQTTConnect', connection: 'broker' },
            subscribe: { type: 'MQTTSubscribe', connection: 'broker', topic: '"bench"' },
            message,
            isConnected: setVariable('lastMQTT = "ready"'),
            socket: { type: 'TCPConnect', socket: 'socket', ipAddress: '"127.0.0.1"', port: String(peerPort) },
            socketEvents: { type: 'TCPEvent', socket: 'socket', eventHandlers: handlers('ready', 'data') },
            data,
            isOpen: setVariable('lastTCP = "ready"'),
            mqtt: text('MQTT', 40),
            tcp: text('TCP', 80)
        },
        [
            ...['start -> init', 'init -> events', 'events -> connect', 'connect -> subscribe', 'events.message -> message.m', 'events.connect -> isConnected'],
            ...['subscribe -> socket', 'socket -> socketEvents', 'socketEvents.data -> data.d', 'socketEvents.ready -> isOpen']
        ]
    );
    const globalVariables = [
        ...['lastMQTT', 'lastTCP'].map(name => ({ name, type: 'string', defaultValue: '""' })),
        { name: 'broker', type: 'object:MQTTConnection', defaultValue: 'null' },
        { name: 'socket', type: 'object:TCPSocket', defaultValue: 'null' }
    ];
    const general = { projectVersion: 'v3', projectType: 'dashboard' };
    return { settings: { general, build: {} }, variables: { globalVariables, structures: [], enums: [] }, userPages: [{ name: 'Main', left: 0, top: 0, width: 400, height: 160, ...flow }], actions: [], userWidgets: [] };
}

/**
 * Starting here, nine rounds of 30,000 end at 370,000, so all numbers have six digits. The TCP
 * expression needs that, and no number can be the beginning of a longer one when the page's text
 * is searched.
 */
let sent = 100_000;

/** Each message has the number of those before it. Answers the last. */
async function send(say: (text: string) => void): Promise<string> {
    for (let i = 0; i < MESSAGES; i++) {
        say(String(++sent));
        // Sending is one long loop in the process that also runs the broker and the peer. Giving
        // way after each hundred lets their sockets work, or everything would pile up until the
        // end.
        if (i % BURST === 0) await new Promise(resolve => setImmediate(resolve));
    }
    return String(sent);
}

async function measureLibrary(port: number, publish: (text: string) => void): Promise<number> {
    const client = await mqtt.connectAsync(`mqtt://127.0.0.1:${port}`);
    await client.subscribeAsync('bench');
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
        const start = performance.now();
        // The number is worked out before send raises the counter: with 100,000 sent so far, the
        // round ends with 130,000.
        const last = String(sent + MESSAGES);
        // The listener is set before the first message leaves, so that the last cannot slip by.
        const heard = new Promise<void>(resolve => client.on('message', (_topic, payload) => payload.toString() === last && resolve()));
        await send(publish);
        await heard;
        times.push(performance.now() - start);
        // Otherwise the listeners of earlier rounds would still read each message and make later
        // rounds slower.
        client.removeAllListeners('message');
    }
    await client.endAsync();
    return median(times);
}

async function measure(page: Page, name: string, say: (text: string) => void): Promise<{ time: number; silence: number }> {
    const rounds: { time: number; silence: number }[] = [];
    for (let round = 0; round < ROUNDS; round++) {
        const endWatch = await watchSilence(page);
        const start = performance.now();
        // The search starts before sending and is awaited after it, and its text is fixed while
        // the counter still has its old value. The page is looked at every 20 ms, so a time can be
        // too long by about that much.
        const shown = page.waitForFunction(text => document.body.innerText.includes(text), `${name}: ${sent + MESSAGES}`, { polling: 20, timeout: 120_000 });
        await send(say);
        await shown;
        const time = performance.now() - start;
        // The time is taken first, so that ending the watch does not add to it.
        rounds.push({ time, silence: await endWatch() });
    }
    // For the time a typical round counts, but for silence the worst of all rounds, as a single
    // long pause would be noticed.
    return { time: median(rounds.map(({ time }) => time)), silence: Math.max(...rounds.map(({ silence }) => silence)) };
}
