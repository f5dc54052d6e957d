/*
 * Runs flows with MQTT steps on the device engine alone and checks their logs, errors and the
 * calls that were made. The steps share one connection through the project variable broker: Init
 * puts it there, and the others find it by that name. Events come back either through an output of
 * the Event step or as the input of an action. Every run also has to give back its memory and to
 * have met failed reservations.
 */
import { expect, test } from 'vitest';
import '../../lvgl-widgets/common/register-lvgl-widgets.ts';
import { describeFlow } from '../../actions/common/testing/describe-flow.ts';
import { openProject } from '../../flow/common/testing/open-project.ts';
import { build } from '../common/testing/run-flow.ts';
import { DeviceEngine } from './testing/device-engine.ts';

/* The client of these tests is its own broker: src/device-engine/testing/mqtt-client.h */

const device = await DeviceEngine.compile();

/**
 * step("Init") describes an MQTTInit component; the variable named here is declared in run.
 */
const step = (type: string, more: object = {}) => ({ type: `MQTT${type}`, connection: 'broker', ...more });
/**
 * The values are expressions, so texts carry quotes of their own, while the port is a bare number.
 */
const init = { protocol: '"mqtt"', host: '"here"', port: '1883', userName: '"me"', password: '""' };
const log = (value: string) => ({ type: 'Log', value });
/**
 * Each name becomes an output of the step, used in lines as events.message.
 */
const events = (...names: string[]) => step('Event', { eventHandlers: names.map(eventName => ({ eventName, handlerType: 'flow' })) });
/**
 * The topic is turned into a literal here, but the payload is an expression that brings its own
 * quotes.
 */
const publish = (topic: string, payload: string) => step('Publish', { topic: `"${topic}"`, payload });

function run(steps: Parameters<typeof describeFlow>[0], lines: string[], actions: object[] = []) {
    // Only the test with the loop uses count.
    const globalVariables = [{ name: 'broker', type: 'any' }, { name: 'count', type: 'integer' }];
    const page = { name: 'Main', left: 0, top: 0, width: 10, height: 10, ...describeFlow(steps, lines) };
    const { image } = build(openProject({ projectType: 'lvgl', flowSupport: true, general: { lvglVersion: '9.2.2' }, userPages: [page], actions, globalVariables }));
    const outcome = device.run(image, ['start', '100']);
    // These checks hold for flows that end with an error too, so the tests of messages below also
    // cover cleaning up.
    expect(outcome.blocks).toBe(0);
    expect(outcome.failures).toBeGreaterThan(0);
    return outcome;
}

test('a flow publishes and hears what comes', () => {
    const { logs, error, calls } = run(
        {
            start: 'Start',
            init: step('Init', init),
            events: events('message', 'connect', 'end'),
            connect: step('Connect'),
            subscribe: step('Subscribe', { topic: '"room/1"' }),
            publish: publish('room/1', '"21 °C"'),
            other: publish('room/2', '"22 °C"'),
            unsubscribe: step('Unsubscribe', { topic: '"room/1"' }),
            late: publish('room/1', '"23 °C"'),
            state: log('broker.isConnected + " " + broker.host + " " + broker.port'),
            disconnect: step('Disconnect'),
            message: { type: 'Log', value: 'm.topic + ": " + m.payload + JSON.stringify(m)', customInputs: [{ name: 'm', type: 'struct:$MQTTMessage' }] },
            untyped: { type: 'Log', value: 'm.payload', customInputs: [{ name: 'm', type: 'any' }] },
            connected: log('"connected"'),
            ended: log('"ended " + broker.isConnected')
        },
        [
            ...['start -> init', 'init -> events', 'events -> connect', 'connect -> subscribe', 'subscribe -> publish', 'publish -> other', 'other -> unsubscribe'],
            ...['unsubscribe -> late', 'late -> state', 'state -> disconnect'],
            ...['events.message -> message.m', 'events.message -> untyped.m', 'events.connect -> connected', 'events.end -> ended']
        ]
    );
    expect(error).toBeUndefined();
    expect(calls).toContain('mqtt mqtt here 1883 me ');
    // Sorting makes this a check of which texts occur, not of their order. "21 °C" comes from the
    // untyped input and again within the longer line. Nothing of room/2 appears, as it was not
    // subscribed to, nor "23 °C", which was sent after unsubscribing.
    expect(logs.toSorted()).toEqual(['21 °C', 'connected', 'ended false', 'room/1: 21 °C{"topic":"room/1","payload":"21 °C"}', 'true here 1883']);
});

test('an event calls an action with what it brings', () => {
    const show = { type: 'Log', value: 'm.payload', customInputs: [{ name: 'm', type: 'struct:$MQTTMessage' }] };
    // The input has the type of the message, so what the event brings goes straight on to show.
    const heard = { name: 'heard', ...describeFlow({ message: { type: 'Input', name: 'message', inputType: 'struct:$MQTTMessage' }, show }, ['message -> show.m']) };
    // The handler names an action instead of a flow output, so no line leaves the events step.
    const steps = {
        start: 'Start',
        init: step('Init', init),
        events: step('Event', { eventHandlers: [{ eventName: 'message', handlerType: 'action', action: 'heard' }] }),
        connect: step('Connect'),
        subscribe: step('Subscribe', { topic: '"a"' }),
        publish: publish('a', '"hello"')
    };
    const { logs, error } = run(steps, ['start -> init', 'init -> events', 'events -> connect', 'connect -> subscribe', 'subscribe -> publish'], [heard]);
    expect([logs, error]).toEqual([['hello'], undefined]);
});

test('events tell of a broker that is not there, and a connection ends when no flow knows it any more', () => {
    const steps = {
        start: 'Start',
        again: { type: 'Loop', variable: 'count', from: '1', to: '3', step: '1', version: 1 },
        init: step('Init', { ...init, host: '"nobody"' }),
        isLast: { type: 'IsTrue', value: 'count == 3' },
        events: events('error'),
        connect: step('Connect'),
        show: { ...log('why + ": " + broker.id'), customInputs: [{ name: 'why', type: 'string' }] }
    };
    // For counts 1 and 2 the False output leads back into the loop, and each further Init replaces
    // the connection in broker. Only at 3 does the flow listen for errors and connect.
    const { logs, error, calls } = run(steps, ['start -> again.start', 'again -> init', 'init -> isLast', 'isLast.False -> again.next', 'isLast.True -> events', 'events -> connect', 'events.error -> show.why']);
    expect(error).toBeUndefined();
    // The 3 is the id of the third connection, the one that broker holds by then.
    expect(logs).toEqual(['There is no broker: 3']);
    // The second word is the protocol when a connection is made, and otherwise what was done. The
    // first connection ends after the second is made, when broker no longer holds it.
    expect(calls.filter(call => call.startsWith('mqtt')).map(call => call.split(' ')[1])).toEqual(['mqtt', 'mqtt', 'end', 'mqtt']);
});

// Each row has a part of the message and the single step that causes it. In the last one no Init
// has run, so broker holds no connection.
test.each([
    ['invalid Port property', step('Init', { ...init, port: '"x"' })],
    ['There is no MQTT client for this connection', step('Init', { ...init, protocol: '"ws"' })],
    ['invalid Connection property', step('Connect')]
])('%s', (message, component) => {
    expect(run({ start: 'Start', component }, ['start -> component']).error).toContain(message);
});
