import { createSocket, type Socket } from 'node:dgram';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { openOutsidePage, runOutside } from '../testing/run-outside.ts';

beforeEach(() => void openOutsidePage());

async function openPeer(port = 0): Promise<Socket> {
    const peer = createSocket('udp4');
    await new Promise<void>((resolve, reject) => peer.once('error', reject).bind(port, '127.0.0.1', resolve));
    onTestFinished(() => void peer.close());
    return peer;
}

const log = (text: string) => ({ type: 'Log', value: JSON.stringify(text) });
const listen = (port: number) => ({ type: 'UDPIn', multicast: 'udp', ipv: 'udp4', port: String(port) });
const send = (port: number, payload = '"ä1"') => ({ type: 'UDPOut', multicast: 'udp', ipv: 'udp4', outportType: 'random', port: String(port), address: '"127.0.0.1"', payload });
/**
 * Logs the port of the sender and the text, as in "50000: hello", so one entry shows where a
 * message came from and what it said.
 */
const port = { type: 'Log', value: 'message.port + ": " + Blob.toString(message.payload)', customInputs: [{ name: 'message', type: 'struct:$UDPMessage' }] };

/** A port that nobody uses at the moment. */
async function findPort(): Promise<number> {
    const peer = createSocket('udp4');
    await new Promise<void>(resolve => peer.bind(0, '127.0.0.1', resolve));
    // The address has to be read while the socket is open. The caller gets the port only after the
    // close, when a flow can bind it.
    const { port } = peer.address();
    await new Promise<void>(resolve => peer.close(resolve));
    return port;
}

test('each listener at a port gets each message, also when something was sent to that port before', async () => {
    const [peer, free] = [await openPeer(), await findPort()];
    // The early message goes to the port before the flow listens there, and nothing receives it:
    // the log starts with ready alone. After that both listeners share the one port.
    const { logs, engine } = runOutside(
        { start: 'Start', early: send(free), one: listen(free), two: listen(free), m1: port, m2: port, ready: log('ready') },
        ['start -> early', 'early -> one', 'one -> two', 'two -> ready', 'one.message -> m1.message', 'two.message -> m2.message']
    );
    await vi.waitFor(() => expect(logs).toEqual(['ready']));
    peer.send('hello', free, '127.0.0.1');
    const expected = `${peer.address().port}: hello`;
    await vi.waitFor(() => expect(logs).toEqual(['ready', expected, expected]));
    engine.stop();
    // A plain bind fails while another socket holds the port, so this succeeds only after the
    // stopped engine has let go of it.
    await vi.waitFor(() => openPeer(free));
});

test('messages to one port come from one socket', async () => {
    const peer = await openPeer();
    const received: string[] = [];
    peer.on('message', (message, { port }) => received.push(`${port} ${String(message)}`));
    const target = peer.address().port;
    runOutside({ start: 'Start', one: send(target), two: send(target, '"b"') }, ['start -> one', 'one -> two']);
    await vi.waitFor(() => expect(received).toHaveLength(2));
    // The port is chosen by the system, so it is taken from the first message; the second has to
    // show the same one.
    const [from] = received[0]!.split(' ');
    expect(received).toEqual([`${from} ä1`, `${from} b`]);
});

test('a port that does not exist is refused', async () => {
    // Port numbers have 16 bits and end at 65535.
    const run = runOutside({ start: 'Start', in: listen(80_000) }, ['start -> in']);
    await vi.waitFor(() => expect(run.error?.message).toBe('invalid Port property: there is no port 80000'));
});

test('a listener joins its multicast group', async () => {
    const [peer, free] = [await openPeer(), await findPort()];
    const group = { multicast: 'multicast', group: '"239.1.2.3"', iface: '"127.0.0.1"' };
    const { logs, ...run } = runOutside({ start: 'Start', in: { ...listen(free), ...group }, message: port, ready: log('ready') }, ['start -> in', 'in -> ready', 'in.message -> message.message']);
    await vi.waitFor(() => expect(run.error ?? logs).toEqual(['ready']));
    // Messages to a group leave through one interface. It has to be the one on which the flow
    // joined, here the loopback.
    peer.setMulticastInterface('127.0.0.1');
    peer.send('to all', free, '239.1.2.3');
    await vi.waitFor(() => expect(logs).toEqual(['ready', `${peer.address().port}: to all`]));
});
