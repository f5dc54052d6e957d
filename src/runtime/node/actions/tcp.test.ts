/*
 * Runs flows that connect to TCP servers or listen for clients themselves, with plain node:net
 * sockets at the other end. In the client tests startServer opens a server on a free port,
 * connectTo makes the step that fills the global variable link, and TCPEvent steps turn what
 * happens on that socket into log entries. The order of these entries is what most expectations
 * are about: ready comes before data, and close comes last. runServer turns the roles around, with
 * a flow that listens and a test that connects.
 */
import { connect, createServer, type Server, type Socket } from 'node:net';
import type { AddressInfo } from 'node:net';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { describeFlow } from '../../../actions/common/testing/describe-flow.ts';
import { openOutsidePage, runOutside, show } from '../testing/run-outside.ts';

beforeEach(() => void openOutsidePage());

const globalVariables = [{ name: 'link', type: 'object:TCPSocket' }];
const failed = { type: 'Log', value: 'text', customInputs: [{ name: 'text', type: 'string' }] };
const log = (text: string) => ({ type: 'Log', value: JSON.stringify(text) });
/**
 * Makes handlers that lead on in the flow: an output of the TCPEvent step with the name of the
 * event, as in the line 'events.ready -> ready'.
 */
const handlers = (...names: string[]) => names.map(eventName => ({ eventName, handlerType: 'flow' }));

async function startServer(onSocket: (socket: Socket) => void): Promise<number> {
    // With allowHalfOpen the server's socket does not end its own side when the flow ends. What
    // the flow hears then comes from its own closing or from an end that the test sends.
    const server: Server = createServer({ allowHalfOpen: true }, onSocket);
    // Port 0 lets the system choose a free port, which address() can tell only once the server
    // listens.
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    onTestFinished(() => void server.close());
    return (server.address() as AddressInfo).port;
}

const connectTo = (port: number) => ({ type: 'TCPConnect', socket: 'link', ipAddress: '"127.0.0.1"', port: String(port) });

test('a flow hears what a server sends, then once that the connection is closed', async () => {
    let client!: Socket;
    // 0x61 is "a", and 0xc3 is the first of the two bytes of "ä" in UTF-8. The flow has to log "a"
    // and hold the other byte back until 0xa4 follows.
    const port = await startServer(socket => void (client = socket).write(Buffer.from([0x61, 0xc3])));
    const events = { type: 'TCPEvent', socket: 'link', eventHandlers: handlers('ready', 'data', 'end', 'close') };
    const { logs, ...run } = runOutside(
        { start: 'Start', open: connectTo(port), events, ready: log('ready'), data: show, end: log('end'), close: log('close') },
        ['start -> open', 'open -> events', 'events.ready -> ready', 'events.data -> data.value', 'events.end -> end', 'events.close -> close'],
        { globalVariables }
    );
    // The two bytes of a character come apart.
    await vi.waitFor(() => expect(run.error ?? logs).toEqual(['ready', 'a']));
    client.end(Buffer.from([0xa4]));
    // Compares the whole list, so an event that comes twice, or half a character, would fail here.
    await vi.waitFor(() => expect(run.error ?? logs).toEqual(['ready', 'a', 'ä', 'end', 'close']));
});

test('who listens late hears first that there is a connection', async () => {
    // The server speaks as soon as the flow is connected. The flow listens only after a delay of
    // 100 ms, so both the connection and "hello" can be there before it does, and neither may be
    // lost.
    const port = await startServer(socket => void socket.write('hello'));
    const events = { type: 'TCPEvent', socket: 'link', eventHandlers: handlers('ready', 'data') };
    const { logs } = runOutside(
        { start: 'Start', open: connectTo(port), wait: { type: 'Delay', milliseconds: '100' }, events, ready: log('ready'), data: show },
        ['start -> open', 'open -> wait', 'wait -> events', 'events.ready -> ready', 'events.data -> data.value'],
        { globalVariables }
    );
    await vi.waitFor(() => expect(logs).toEqual(['ready', 'hello']));
});

test('a flow that closes its connection at once hears that there was one', async () => {
    // Nobody wants the data, but a socket that is not read does not get to its end, so resume()
    // throws the data away.
    const port = await startServer(socket => void socket.resume());
    const events = { type: 'TCPEvent', socket: 'link', eventHandlers: handlers('ready', 'close') };
    // Disconnect follows the TCPEvent step directly, without waiting for ready, so it can come
    // while the connection is still being made.
    const { logs } = runOutside(
        { start: 'Start', open: connectTo(port), events, end: { type: 'TCPDisconnect', socket: 'link' }, ready: log('ready'), close: log('close') },
        ['start -> open', 'open -> events', 'events -> end', 'events.ready -> ready', 'events.close -> close'],
        { globalVariables }
    );
    await vi.waitFor(() => expect(logs).toContain('close'));
    // Waiting for close first and comparing then makes sure that ready is there too, that it came
    // before, and that nothing else was logged.
    expect(logs).toEqual(['ready', 'close']);
});

test('an event calls an action with what it brings', async () => {
    const port = await startServer(socket => void socket.end('hello'));
    // An action of its own with one input, text. The handler names it as 'heard', and the data of
    // the event becomes that input.
    const heard = { name: 'heard', ...describeFlow({ text: { type: 'Input', name: 'text', inputType: 'string' }, show }, ['text -> show.value']) };
    const events = { type: 'TCPEvent', socket: 'link', eventHandlers: [{ eventName: 'data', handlerType: 'action', action: 'heard' }, ...handlers('close')] };
    const { logs, ...run } = runOutside({ start: 'Start', open: connectTo(port), events, close: log('close') }, ['start -> open', 'open -> events', 'events.close -> close'], {
        globalVariables,
        actions: [heard]
    });
    await vi.waitFor(() => expect(run.error ?? logs).toEqual(['hello', 'close']));
});

test('all that was written before the connection is closed arrives, and nothing else', async () => {
    let received = '';
    let isClosed = false;
    // setEncoding joins characters that are split between pieces. The end event comes after the
    // last data, so isClosed also means that received is complete.
    const port = await startServer(socket => void socket.setEncoding('utf8').on('data', text => (received += text)).on('end', () => (isClosed = true)));
    // Three million characters are too many to leave in one go, so most of them may still wait in
    // the flow's socket when Disconnect runs right after the write.
    const write = { type: 'TCPWrite', socket: 'link', data: 'String.padStart("end", 3000000, "x")' };
    runOutside(
        { start: 'Start', open: connectTo(port), events: { type: 'TCPEvent', socket: 'link', eventHandlers: handlers('ready') }, write, close: { type: 'TCPDisconnect', socket: 'link' }, late: { ...write, data: '"late"' } },
        ['start -> open', 'open -> events', 'events.ready -> write', 'write -> close', 'close -> late'],
        { globalVariables }
    );
    await vi.waitFor(() => expect(isClosed).toBe(true));
    // "xend" at the end shows that the last piece came, and the exact length that nothing is
    // missing and that "late", written after the close, was not added.
    expect([received.length, received.endsWith('xend')]).toEqual([3_000_000, true]);
});

test('who listens for the end only hears of it, whatever was said before', async () => {
    const port = await startServer(socket => void socket.end('x'.repeat(3_000_000)));
    // There is no handler for data here. A Node stream comes to its end only after its data was
    // read, so the three million characters have to be taken off the socket although no one asks
    // for them.
    const events = { type: 'TCPEvent', socket: 'link', eventHandlers: handlers('end', 'close') };
    const state = { type: 'Log', value: 'link.isConnected' };
    const { logs } = runOutside(
        { start: 'Start', open: connectTo(port), events, end: log('end'), close: log('close'), state },
        ['start -> open', 'open -> events', 'events.end -> end', 'events.close -> close', 'close -> state'],
        { globalVariables }
    );
    await vi.waitFor(() => expect(logs).toEqual(['end', 'close', 'false']));
});

test('a connection that fails is an event', async () => {
    const events = { type: 'TCPEvent', socket: 'link', eventHandlers: handlers('error', 'close') };
    const { logs } = runOutside(
        { start: 'Start', open: connectTo(1), events, error: show, close: log('close') },
        ['start -> open', 'open -> events', 'events.error -> error.value', 'events.close -> close'],
        { globalVariables }
    );
    await vi.waitFor(() => expect(logs).toEqual(['connect ECONNREFUSED 127.0.0.1:1', 'close']));
});

/** A flow that answers each client with what it says. */
function runServer(port: number) {
    const socketInput = { socket: 'socket', customInputs: [{ name: 'socket', type: 'object:TCPSocket' }] };
    // The step has two inputs: the socket of the client, which listen.connection brings, and the
    // text, which events.data brings. For "one" it writes "got one" back.
    const write = { type: 'TCPWrite', socket: 'socket', data: '"got " + data', customInputs: ['socket', 'data'].map((name, i) => ({ name, type: ['object:TCPSocket', 'string'][i] })) };
    const listen = { type: 'TCPListen', port: String(port), ipAddress: '"127.0.0.1"', maxConnections: '5', catchError: true };
    const state = { type: 'Log', value: 'socket.isConnected', customInputs: socketInput.customInputs };
    return runOutside({ start: 'Start', listen, state, events: { type: 'TCPEvent', ...socketInput, eventHandlers: handlers('data') }, write, failed, began: log('began') }, [
        'start -> listen',
        'listen -> began',
        'listen.connection -> state.socket',
        'listen.connection -> events.socket',
        'listen.connection -> write.socket',
        'listen.@error -> failed.text',
        'events.data -> write.data'
    ]);
}

test('a flow serves clients until the run ends; a taken port is an error', async () => {
    // This server only holds a port, so that the first flow finds it taken.
    const free = createServer();
    await new Promise<void>(resolve => free.listen(0, '127.0.0.1', resolve));
    const { port } = free.address() as AddressInfo;
    const taken = runServer(port);
    await vi.waitFor(() => expect(taken.logs).toContain(`listen EADDRINUSE: address already in use 127.0.0.1:${port}`));
    // close() calls back once the port is free again. Without the wait the second flow could meet
    // the same error.
    await new Promise(resolve => free.close(resolve));

    const { engine, logs } = runServer(port);
    const talk = () => {
        const socket = connect(port, '127.0.0.1');
        onTestFinished(() => void socket.destroy());
        return new Promise<Socket>((resolve, reject) => socket.once('connect', () => resolve(socket)).once('error', reject));
    };
    // The flow begins to listen some time after runServer returns. Until then connections are
    // refused, talk rejects, and waitFor tries again with a new socket.
    const client = await vi.waitFor(talk);
    let answer = '';
    client.on('data', data => (answer += data)).write('one');
    await vi.waitFor(() => expect(answer).toBe('got one'));
    expect(logs).toEqual(['began', 'true']);
    // The listener has to be there before the engine stops, or the close could pass unheard and
    // the test would wait forever.
    const closed = new Promise(resolve => client.once('close', resolve));
    engine.stop();
    await closed;
    // Stopping ends the connection that was open and also gives up the port, so a new client is
    // refused.
    await vi.waitFor(() => expect(talk()).rejects.toThrow('ECONNREFUSED'));
});
