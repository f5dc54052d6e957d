/*
 * Sets up an MQTT broker, a web server, Modbus devices over TCP and a serial line, and a Python
 * script, then lets a single flow talk to them all at once. Each part of the flow begins at the
 * start step and ends by storing its answer in a variable, which a text widget shows on the page.
 * The test waits for those texts, then kills the application and checks that connections, process
 * and script folder are gone. Servers add their own closing to a shared list, which is worked
 * through after the test.
 */
import { Aedes } from 'aedes';
import { server as modbus } from 'jsmodbus';
import { existsSync, writeFileSync } from 'node:fs';
import { createServer as createWebServer } from 'node:http';
import { type AddressInfo, createServer, type Server } from 'node:net';
import { dirname, join } from 'node:path';
import { SerialPort } from 'serialport';
import { afterAll, expect, test } from 'vitest';
import { createWebSocketStream, WebSocketServer } from 'ws';
import { isAlive } from '../../src/base/node/testing/is-alive.ts';
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { openSerialPair } from '../../src/runtime/node/testing/serial-pair.ts';
import { Application } from './application.ts';

/* Whatever flows reach by a library is reached once from the built application: a bundle can leave out what the sources have. */

const application = new Application();
/**
 * The application comes first in the list, so it is gone before the servers that it talks to are
 * closed.
 */
const ends: (() => unknown)[] = [() => application.dispose()];
afterAll(async () => {
    // One after another, in the order in which they were added.
    for (const end of ends) await end();
});

/**
 * Port 0 lets the system pick a free port, so the test can't collide with another program. The
 * port is known only after listening has begun, which is why callers await it before they describe
 * the step that connects.
 */
async function listen(server: Server): Promise<number> {
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    ends.push(() => server.close());
    return (server.address() as AddressInfo).port;
}

/** Steps and lines whose names begin with the peer's, and which end in its variable. */
type Part = [steps: Parameters<typeof describeFlow>[0], lines: string[]];

/**
 * A step that sets a variable from a value arriving on a line. The added input is called value, so
 * the expression can use that name: keep('http', 'value', 'string') assigns http = value when
 * something reaches http-keep.value.
 */
const keep = (name: string, value: string, type: string) => ({ ...setVariable(`${name} = ${value}`), customInputs: [{ name: 'value', type }] });
/**
 * Each event name becomes an output of the step, to which lines refer as in mqtt-events.connect.
 */
const events = (...names: string[]) => ({ eventHandlers: names.map(eventName => ({ eventName, handlerType: 'flow' })) });

/**
 * The name serves as prefix of the steps, as topic and as variable, and with Link after it as the
 * connection, so two of these parts can stand in one flow. Events are attached before connecting,
 * so that the connect event finds its handler. Subscribing comes before publishing, because the
 * flow waits for its own message to come back.
 */
function overMqtt(name: string, protocol: string, port: number): Part {
    const step = (type: string, more: object = {}) => ({ type: `MQTT${type}`, connection: `${name}Link`, ...more });
    return [
        {
            [`${name}-init`]: step('Init', { protocol: JSON.stringify(protocol), host: '"127.0.0.1"', port: String(port), userName: '""', password: '""' }),
            [`${name}-events`]: step('Event', events('connect', 'message')),
            [`${name}-connect`]: step('Connect'),
            [`${name}-subscribe`]: step('Subscribe', { topic: `"${name}"` }),
            [`${name}-publish`]: step('Publish', { topic: `"${name}"`, payload: '"21.5 °C"' }),
            [`${name}-keep`]: keep(name, 'value.payload', 'struct:$MQTTMessage')
        },
        [
            ...[`start -> ${name}-init`, `${name}-init -> ${name}-events`, `${name}-events -> ${name}-connect`],
            ...[`${name}-events.connect -> ${name}-subscribe`, `${name}-subscribe -> ${name}-publish`, `${name}-events.message -> ${name}-keep.value`]
        ]
    ];
}

/**
 * Prints its process id and its own path for the checks at the end, then sleeps far longer than
 * the test takes, so that it is still running when the application is killed.
 */
const SCRIPT = 'import os, time\nprint(os.getpid(), __file__)\ntime.sleep(1000)';
const connectTo = (socket: string, port: number) => ({ type: 'TCPConnect', socket, ipAddress: '"127.0.0.1"', port: String(port) });
/**
 * Shared by the TCP and the serial part, which add just their connection. It asks for two
 * registers from address 0, which is what the devices below hold.
 */
const ask = { type: 'Modbus', serverAddress: '1', timeout: '20000', command: '03', startingRegisterAddress: '0', quantityOfRegisters: '2' };

test('flows of the built application reach brokers, servers, devices and scripts', async () => {
    const broker = await Aedes.createBroker();
    ends.push(() => broker.close());
    // The same answer for any plain request. The server also takes the web socket connections
    // below, so one port serves both the HTTP step and MQTT over web sockets.
    const web = createWebServer((_request, response) => response.end('{"price": 1155.234497}'));
    // The broker reads and writes streams, so the web socket is wrapped as one. The cast merely
    // satisfies the type of a second argument for which there is nothing to give.
    new WebSocketServer({ server: web }).on('connection', socket => void broker.handle(createWebSocketStream(socket), undefined as never));
    const webPort = await listen(web);
    // Registers are 16 bits wide with the high byte first, so 0, 7, 0, 8 reads as [7, 8].
    const holding = Buffer.from([0, 7, 0, 8]);
    const meter = createServer();
    new modbus.TCP(meter, { holding });
    // What is written to one end arrives at the other: the flow opens the first, and the Modbus
    // device answers on the second.
    const [own, other] = await openSerialPair();
    const line = new SerialPort({ path: other, baudRate: 9600 });
    // Closing a port that is no longer open is an error, so its state is asked first.
    ends.push(() => line.isOpen && line.close());
    new modbus.RTU(line, { holding });

    // The awaits inside the list run in order, so each server is listening before its port is
    // written into a step.
    const parts: Part[] = [
        overMqtt('mqtt', 'mqtt', await listen(createServer(broker.handle))),
        overMqtt('mqttOverWeb', 'ws', webPort),
        [
            { http: { type: 'HTTP', method: 'get', url: `"http://127.0.0.1:${webPort}"`, body: '""', headers: [] }, 'http-keep': keep('http', 'value', 'string') },
            ['start -> http', 'http.result -> http-keep.value']
        ],
        [
            {
                tcp: connectTo('meter', await listen(meter)),
                'tcp-events': { type: 'TCPEvent', socket: 'meter', ...events('ready') },
                modbus: { ...ask, connection: 'meter' },
                'modbus-keep': keep('modbus', 'JSON.stringify(value)', 'array:integer')
            },
            ['start -> tcp', 'tcp -> tcp-events', 'tcp-events.ready -> modbus', 'modbus.values -> modbus-keep.value']
        ],
        [
            {
                'serial-init': { type: 'SerialInit', connection: 'port', port: JSON.stringify(own), baudRate: '9600', dataBits: '8', stopBits: '1', parity: '"none"' },
                'serial-connect': { type: 'SerialConnect', connection: 'port' },
                serial: { ...ask, connection: 'port' },
                'serial-keep': keep('serial', 'JSON.stringify(value)', 'array:integer')
            },
            ['start -> serial-init', 'serial-init -> serial-connect', 'serial-connect -> serial', 'serial.values -> serial-keep.value']
        ],
        [
            {
                python: { type: 'PythonRun', scriptSourceOption: 'inline-script', scriptSourceInline: SCRIPT, pythonPath: '""' },
                'python-keep': keep('python', 'value', 'string')
            },
            ['start -> python', 'python.message -> python-keep.value']
        ]
    ];
    // The keys are the names of the variables, and their order is the order of the texts on the
    // page. Python has to stay last, as its text is taken from the end of the list below. Its
    // pattern picks out the process id and the script's path.
    const expected = { mqtt: '21.5 °C', mqttOverWeb: '21.5 °C', http: '{"price": 1155.234497}', modbus: '[7,8]', serial: '[7,8]', python: /^python: (\d+) (\S+)$/ };
    const names = Object.keys(expected);
    // Each text gets a row of 30 pixels, so the six of them end at 180, inside the page of 300.
    // The data is an expression such as "http: " + http.
    const widgets = names.map((name, index) => [`${name}-text`, { type: 'TextDashboardWidget', data: `"${name}: " + ${name}`, left: 0, top: 30 * index, width: 300, height: 30 }]);
    // The steps of all parts are merged into one object, where a name used twice would replace the
    // earlier step. The prefixes keep them apart.
    const flow = describeFlow({ start: 'Start', ...Object.assign({}, ...parts.map(([steps]) => steps)), ...Object.fromEntries(widgets) }, parts.flatMap(([, lines]) => lines));
    // Names of the connections that the steps above refer to. They are declared as variables that
    // begin as null.
    const objects = { mqttLink: 'MQTTConnection', mqttOverWebLink: 'MQTTConnection', meter: 'TCPSocket', port: 'SerialConnection' };
    const project = {
        settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} },
        variables: {
            globalVariables: [
                ...names.map(name => ({ name, type: 'string', defaultValue: '""' })),
                ...Object.entries(objects).map(([name, type]) => ({ name, type: `object:${type}`, defaultValue: 'null' }))
            ],
            structures: [],
            enums: []
        },
        userPages: [{ name: 'Main', left: 0, top: 0, width: 300, height: 300, ...flow }]
    };
    const file = join(application.userData, 'peers.qel-project');
    writeFileSync(file, JSON.stringify(project));
    const page = await application.start(file);
    await page.locator('.run-modes button:visible', { hasText: 'Run' }).click();
    const shown = Object.entries(expected).map(([name, value]) => page.getByText(value instanceof RegExp ? value : `${name}: ${value}`, { exact: true }));
    // The texts stay once they are shown, so it doesn't matter which peer answers first.
    for (const text of shown) await text.waitFor();

    // Nothing stays behind, even if nobody can clean up.
    const [, pid, script] = expected.python.exec((await shown.at(-1)!.textContent())!)!;
    const isRunning = () => isAlive(Number(pid));
    // Both have to be there before the kill, or finding them gone afterwards would prove nothing.
    expect([isRunning(), existsSync(script!)]).toEqual([true, true]);
    await application.kill();
    // Connections, process and folder vanish a moment after the kill, so all three are asked again
    // until they agree.
    await expect.poll(() => [broker.connectedClients, isRunning(), existsSync(dirname(script!))]).toEqual([0, false, false]);
});
