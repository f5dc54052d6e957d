/*
 * Runs flows with MQTT steps against a real broker that listens on a local port, and checks what
 * the flows log and what the broker sees. Small helpers build the steps, which all share one
 * global variable that holds the connection. In each flow the order is init, then events, then
 * connect, so that the handlers are in place before anything can happen on the connection.
 * Messages, errors and the end of a connection come back through outputs of the events step, while
 * the sequence after connect goes on by itself. The last test leaves flows out and makes the
 * connection from its parameters.
 */
import { Aedes } from 'aedes';
import { type AddressInfo, createServer } from 'node:net';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { useSteadyClock } from '../../../base/common/testing/steady-clock.ts';
import { objectVariableTypes } from '../../../flow/common/types/object-variable-types.ts';
import '../../../lvgl-widgets/common/register-lvgl-widgets.ts';
import { openOutsidePage, runOutside, show } from '../testing/run-outside.ts';

useSteadyClock();
beforeEach(() => void openOutsidePage());

async function startBroker() {
    const broker = await Aedes.createBroker();
    const server = createServer(broker.handle);
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    // Closing the server just stops new connections, so the broker is closed as well to end those
    // that are still open.
    onTestFinished(() => {
        broker.close();
        server.close();
    });
    return { broker, port: (server.address() as AddressInfo).port };
}

const globalVariables = [{ name: 'broker', type: 'object:MQTTConnection' }];
const log = (value: string) => ({ type: 'Log', value });
const step = (type: string, more: object = {}) => ({ type: `MQTT${type}`, connection: 'broker', ...more });
/**
 * These properties are expressions, so a text carries its own quotes inside the string, and an
 * empty user name is a pair of quotes.
 */
const init = (port: number) => step('Init', { protocol: '"mqtt"', host: '"127.0.0.1"', port: String(port), userName: '""', password: '""' });
/**
 * Each name becomes an output of the step, which a flow connects as events.message or
 * events.close.
 */
const events = (...names: string[]) => step('Event', { eventHandlers: names.map(eventName => ({ eventName, handlerType: 'flow' })) });

test.each(['dashboard', 'lvgl'])('a flow of a project for %s publishes and hears what others publish, until the run ends', async projectType => {
    const { broker, port } = await startBroker();
    const message = { type: 'Log', value: 'm.topic + ": " + m.payload', customInputs: [{ name: 'm', type: 'struct:$MQTTMessage' }] };
    const { logs, engine, ...run } = runOutside(
        {
            start: 'Start',
            init: init(port),
            events: events('message'),
            connect: step('Connect'),
            subscribe: step('Subscribe', { topic: '"room/+"' }),
            publish: step('Publish', { topic: '"room/1"', payload: '"21 °C"' }),
            message
        },
        ['start -> init', 'init -> events', 'events -> connect', 'connect -> subscribe', 'subscribe -> publish', 'events.message -> message.m'],
        { globalVariables, projectType, flowSupport: true, general: projectType === 'lvgl' ? { lvglVersion: '9.2.2' } : {} }
    );
    // A broker may give what it keeps of a topic beside the message itself.
    await vi.waitFor(() => expect(run.error ?? logs).toContain('room/1: 21 °C'));
    // The 50 messages are sent without a pause, faster than a flow would take them one by one.
    for (let i = 0; i < 50; i++) broker.publish({ cmd: 'publish', topic: 'room/2', payload: String(i), qos: 0, retain: false, dup: false }, () => {});
    // Comparing the whole list proves that none is lost, doubled or out of order.
    await vi.waitFor(() => expect(logs.filter(line => line.startsWith('room/2'))).toEqual(Array.from({ length: 50 }, (_, i) => `room/2: ${i}`)));
    expect(broker.connectedClients).toBe(1);
    // Nothing in the flow disconnects, so it is the end of the run that has to close the
    // connection.
    engine.stop();
    await vi.waitFor(() => expect(broker.connectedClients).toBe(0));
});

test('who sees old values because more messages come than the flow can take is told so, once', async () => {
    const { broker, port } = await startBroker();
    const { logs } = runOutside(
        { start: 'Start', init: init(port), events: events('message'), connect: step('Connect'), subscribe: step('Subscribe', { topic: '"a"' }), publish: step('Publish', { topic: '"a"', payload: '"0"' }), message: { type: 'Log', value: 'm.payload', customInputs: [{ name: 'm', type: 'struct:$MQTTMessage' }] } },
        ['start -> init', 'init -> events', 'events -> connect', 'connect -> subscribe', 'subscribe -> publish', 'events.message -> message.m'],
        { globalVariables }
    );
    // The flow's own message shows that it is connected and subscribed, so the clock is changed
    // only after that.
    await vi.waitFor(() => expect(logs).toContain('0'));
    // The real function is kept before the spy replaces it; calling Date.now inside the mock would
    // call the mock again without end.
    const now = Date.now.bind(Date);
    let looks = 0;
    // Each look at the clock adds 5 more seconds: the first sees the true time, the second 5
    // seconds more, the third 10. Messages thus seem to wait long without the test being slow.
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 5000 * looks++);
    onTestFinished(() => clock.mockRestore());
    for (const payload of ['1', '2', '3']) broker.publish({ cmd: 'publish', topic: 'a', payload, qos: 0, retain: false, dup: false }, () => {});
    await vi.waitFor(() => expect(logs).toContain('3'));
    // Three messages come under the fast clock, yet the warning must not be repeated for each.
    expect(logs.filter(line => line.startsWith('More messages come'))).toHaveLength(1);
});

test('what was published before the end still reaches the broker, however large, and events tell of the end', async () => {
    const { broker, port } = await startBroker();
    const heard: string[] = [];
    // Topics that start with $ are the broker's own reports and are left out. The length is that
    // of the bytes, not of the characters.
    broker.on('publish', ({ topic, payload }) => void (topic.startsWith('$') || heard.push(`${topic}: ${payload.length}`)));
    const { logs } = runOutside(
        {
            start: 'Start',
            init: init(port),
            events: events('message', 'close', 'end'),
            connect: step('Connect'),
            subscribe: step('Subscribe', { topic: '"a"' }),
            publish: step('Publish', { topic: '"a"', payload: 'String.padStart("", 700000, "é")' }),
            disconnect: step('Disconnect'),
            length: { type: 'Log', value: 'String.length(m.payload)', customInputs: [{ name: 'm', type: 'struct:$MQTTMessage' }] },
            close: log('"close"'),
            end: log('"end"')
        },
        [
            ...['start -> init', 'init -> events', 'events -> connect', 'connect -> subscribe', 'subscribe -> publish', 'publish -> disconnect'],
            ...['events.message -> length.m', 'events.close -> close', 'events.end -> end']
        ],
        { globalVariables }
    );
    // The flow subscribes to the topic it publishes to, so a length may be logged before these
    // two. Only the last lines are compared, and close has to come before end.
    await vi.waitFor(() => expect(logs.slice(-2)).toEqual(['close', 'end']));
    // 700000 times "é" at two bytes each in UTF-8 makes 1400000. The disconnect step follows the
    // publish step directly, so a connection cut too early would lose the message or part of it.
    expect(heard).toEqual(['a: 1400000']);
    await vi.waitFor(() => expect(broker.connectedClients).toBe(0));
});

test.each([
    ['a broker that is not there', {}, 'connect ECONNREFUSED 127.0.0.1:1'],
    ['a protocol that nobody knows', { protocol: '"foo"' }, 'Unknown protocol "foo"']
])('%s is told by events, and shown in the status', async (_what, address, error) => {
    // The address of the row replaces parts of the init step: the first row keeps port 1, where
    // nothing listens, and the second changes just the protocol. Both failures have to arrive
    // through the error event. The color is logged after the error, when the status must already
    // show it.
    const { logs, engine } = runOutside(
        { start: 'Start', init: { ...init(1), ...address }, events: events('error'), connect: step('Connect'), error: show, color: log('broker.status.color') },
        ['start -> init', 'init -> events', 'events -> connect', 'events.error -> error.value', 'error -> color'],
        { globalVariables }
    );
    await vi.waitFor(() => expect(logs.slice(0, 2)).toEqual([error, 'red']));
    engine.stop();
});

test('after a refusal a flow can connect again, and wrong topics leave the connection alone', async () => {
    const { broker, port } = await startBroker();
    let attempts = 0;
    // The first attempt is refused and later ones are accepted. The flow tries again because its
    // end event leads back to the connect step.
    broker.authenticate = (_client, _userName, _password, answer) => answer(null, ++attempts > 1);
    const { logs } = runOutside(
        {
            start: 'Start',
            init: init(port),
            events: events('connect', 'end', 'error', 'message'),
            connect: step('Connect'),
            subscribe: step('Subscribe', { topic: '"a/#/b"' }),
            publish: step('Publish', { topic: '"a/+"', payload: '"1"' }),
            nameless: step('Subscribe', { topic: '""' }),
            right: step('Subscribe', { topic: '"a/#"' }),
            last: step('Publish', { topic: '"a/b"', payload: '"2"' }),
            error: show,
            message: { type: 'Log', value: 'm.payload', customInputs: [{ name: 'm', type: 'struct:$MQTTMessage' }] }
        },
        [
            ...['start -> init', 'init -> events', 'events -> connect', 'events.end -> connect', 'events.connect -> subscribe', 'subscribe -> publish'],
            ...['publish -> nameless', 'nameless -> right', 'right -> last', 'events.error -> error.value', 'events.message -> message.m']
        ],
        { globalVariables }
    );
    // The valid subscription "a/#" covers "a/b", so this payload shows that the connection still
    // works after the three wrong topics.
    await vi.waitFor(() => expect(logs).toContain('2'));
    // The refusal comes first. Then "#" is wrong before the last level, "+" is wrong in a topic to
    // publish to, and an empty topic is wrong anywhere. Each is reported as an error event while
    // the sequence goes on to the next step.
    expect(logs.slice(0, 4)).toEqual(['Connection refused: Not authorized', 'Invalid topic "a/#/b"', 'Invalid topic "a/+"', 'Invalid topic ""']);
    // A third attempt would mean that a wrong topic had ended the connection.
    expect(attempts).toBe(2);
});

test('a connection made of its parameters connects while a project runs', async () => {
    const { broker, port } = await startBroker();
    const type = objectVariableTypes.get('MQTTConnection')!;
    // With true as its second argument, createValue connects by itself, without a connect step;
    // destroyValue then has to disconnect.
    const connection = type.createValue({ protocol: 'mqtt', host: '127.0.0.1', port, id: 1 }, true);
    await vi.waitFor(() => expect(broker.connectedClients).toBe(1));
    type.destroyValue(connection);
    await vi.waitFor(() => expect(broker.connectedClients).toBe(0));
});
