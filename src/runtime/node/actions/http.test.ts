/*
 * Sends web requests from flows to a small server on this machine and compares status, answer and
 * error. The server chooses its behavior by the path and otherwise sends back what it received, so
 * that method, headers and body can be read from the logged answer. It starts before the tests and
 * is shared by them, as is the counter of closed connections.
 */
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { openOutsidePage, runOutside, show } from '../testing/run-outside.ts';

let server: Server;
let address: string;
const aborted = vi.fn();

beforeAll(async () => {
    openOutsidePage();
    server = createServer(async (request, response) => {
        request.socket.on('close', aborted);
        // No answer at all: the connection stays open until the other side gives up, which the
        // last test relies on.
        if (request.url === '/never') return;
        if (request.url === '/missing') return void response.writeHead(404, 'Not Found').end('no');
        if (request.url === '/empty') return void response.writeHead(204).end();
        // In this character set the degree sign is a single byte that is not valid UTF-8. It
        // arrives intact only if the named set is used for decoding.
        if (request.url === '/old') return void response.setHeader('content-type', 'text/plain; charset=iso-8859-1').end('20 °C', 'latin1');
        let body = '';
        for await (const chunk of request) body += chunk;
        response.end(`${request.method} ${request.headers['x-name']} ${request.headers['x-empty']} ${body}`);
    });
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    // Known only now, so it is joined to the path when a request is made, and not in the table of
    // cases, which is built earlier.
    address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => void server.close());

/**
 * The first value is calculated to "a1". The second is empty, and such a header is not sent: the
 * server reports it as "undefined".
 */
const headers = [
    { name: '"X-Name"', value: '"a" + 1' },
    { name: '"X-Empty"', value: '""' }
];
const failed = { type: 'Log', value: 'text', customInputs: [{ name: 'text', type: 'string' }] };

function ask(properties: object, path = '/') {
    // Properties of a case come last and can replace the address, the method or anything else set
    // here.
    const step = { type: 'HTTP', method: 'get', url: JSON.stringify(address + path), headers, catchError: true, ...properties };
    return runOutside({ start: 'Start', step, status: show, result: show, failed }, [
        'start -> step',
        'step.status -> status.value',
        'step.result -> result.value',
        'step.@error -> failed.text'
    ]);
}

// Without a body the echoed line ends in a space. A refusal gives the error alone, with no status
// and no result before it.
test.each<[what: string, properties: object, path: string, logs: string[]]>([
    ['an answer with its status', {}, '/', ['200', 'GET a1 undefined ']],
    ['a body', { method: 'post', body: '"ä"' }, '/', ['200', 'POST a1 undefined ä']],
    ['an empty answer', {}, '/empty', ['204', '']],
    ['a text in the character set that the server names', {}, '/old', ['200', '20 °C']],
    ['a refusal', {}, '/missing', ['Failed: Not Found']],
    ['a body that is no text', { method: 'put', body: '5' }, '/', ['Body is not a string']],
    ['an address that is none', { url: '5' }, '/', ['Invalid URL property']],
    ['a file', { url: '"file:///etc/hosts"' }, '/', ['"file:" is not the beginning of a web address']],
    ['a port that is not for it', { url: '"http://127.0.0.1:6000"' }, '/', ["Port 6000 belongs to another service: web requests don't go there"]]
])('a flow gets %s', async (_, properties, path, expected) => {
    const { logs } = ask(properties, path);
    await vi.waitFor(() => expect(logs).toEqual(expected));
});

test('a server that is not there is told, and a request ends with the run', async () => {
    const { logs } = ask({ url: '"http://127.0.0.1:2"' });
    await vi.waitFor(() => expect(logs).toHaveLength(1));
    expect(logs[0]).toContain('ECONNREFUSED');
    // Listening for the request begins before it is sent, so that it can not be missed.
    const requested = new Promise(resolve => server.once('request', resolve));
    const { engine } = ask({}, '/never');
    await requested;
    // Connections of earlier requests may have been closed and counted by now. From here on only
    // what follows the stop counts.
    aborted.mockClear();
    engine.stop();
    await vi.waitFor(() => expect(aborted).toHaveBeenCalled());
});
