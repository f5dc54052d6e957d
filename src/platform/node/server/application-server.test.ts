/*
 * Starts real servers on loopback ports and sends them hand-made requests, so that each header a
 * browser would set can be right, wrong or missing. One `server` with three extra routes serves
 * most tests; `previous` is there for its secret, which `server` must refuse. `own` builds the
 * headers of an accepted request, and the refused cases change or drop parts of it, so the status
 * shows which check answered. Tests that close a server or give back a port open their own, since
 * the shared two must last until `afterAll`.
 */
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { connect as connectSocket, createServer } from 'node:net';
import { networkInterfaces, tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { Pages } from '../messages/pages.ts';
import { ApplicationServer } from './application-server.ts';
import { fileAnswer } from './folder-files.ts';
import { MAX_CONNECTIONS } from './connection-limit.ts';
import { ReservedPort } from './reserved-port.ts';
import { readBody } from './routes.ts';

let folder: string;
let server: ApplicationServer;
let previous: ApplicationServer;
const pages = new Pages();

beforeAll(async () => {
    folder = mkdtempSync(join(tmpdir(), 'server-'));
    mkdirSync(join(folder, 'pages'));
    writeFileSync(join(folder, 'pages', 'home.js'), 'ours');
    writeFileSync(join(folder, 'secret.txt'), 'not for pages');
    // The link itself lies inside the served folder and its target outside, so a check of the
    // path's text alone would let it through.
    symlinkSync(join(folder, 'secret.txt'), join(folder, 'pages', 'link.txt'));
    const options = { pages, pagesFolder: join(folder, 'pages'), withPort: false };
    server = await ApplicationServer.listen(options);
    previous = await ApplicationServer.listen(options);
    // `getForElements` answers requests without the `brivon-call` header, as `ofMarkup` sends
    // them; the `/data/` route below, registered with `get`, refuses the same headers with 403.
    server.routes.getForElements('/pictures/', () => ({ type: 'image/png', body: 'a picture' }));
    server.routes.get('/data/', ({ rest }) => fileAnswer(join(folder, 'pages'), rest));
    // The answer is the number of bytes read. The limit of 100,000 is what the 413 case exceeds
    // with its body of 5,000,000.
    server.routes.post('/upload', async ({ body }) => ({ type: 'text/plain', body: `${(await readBody(body, 100_000)).length}` }));
});
afterAll(async () => {
    await server.close();
    await previous.close();
    rmSync(folder, { recursive: true });
});

/**
 * A function, because `server` is first assigned in `beforeAll`, and because callers such as
 * `without` change the object they get.
 */
const own = (): Record<string, string> => ({
    host: 'brivon.localhost',
    'sec-fetch-site': 'same-origin',
    cookie: `${server.identity.cookieName}=${server.identity.secret}`,
    'brivon-call': server.identity.callWord
});

/** What pictures, links and libraries send: the browser adds the rest to every request of a page. */
const ofMarkup = () => {
    const { 'brivon-call': _, ...headers } = own();
    return headers;
};

/**
 * What a POST needs on top of `own`: with a foreign origin the upload is refused with 403, with
 * the type `text/plain` with 415.
 */
const post = { origin: 'http://brivon.localhost', 'content-type': 'application/octet-stream' };

/** Node's own client sends any header as it stands, as an attacker would. */
function ask(path: string, headers: Record<string, string>, method = 'GET', body = '', port = server.port): Promise<{ status: number; text: string; headers: Record<string, unknown> }> {
    return new Promise((resolve, reject) => {
        request({ host: '127.0.0.1', port, path, method, headers }, response => {
            let text = '';
            response.on('data', chunk => (text += chunk)).on('end', () => resolve({ status: response.statusCode!, text, headers: response.headers }));
        })
            .on('error', reject)
            .end(body);
    });
}

test('the application gets its pages, its start record and its routes', async () => {
    expect(await ask('/pages/home.js', own())).toMatchObject({ status: 200, text: 'ours' });
    expect((await ask('/start.js', { ...own(), 'sec-fetch-dest': 'script' })).text).toContain('brivonStart');
    expect((await ask('/pictures/a', ofMarkup())).text).toBe('a picture');
    expect(await ask('/upload', { ...own(), ...post }, 'POST', 'x')).toMatchObject({ status: 200, text: '1' });
    // The first visit has neither cookie nor call word, yet it must get the shell. That is why the
    // shell must not contain the secret: whoever can ask for it would read it.
    const shell = await ask('/', { host: 'brivon.localhost', 'sec-fetch-site': 'none', 'sec-fetch-dest': 'document' });
    expect(shell.status).toBe(200);
    expect(shell.text).not.toContain(server.identity.secret);
    expect(shell.headers['content-security-policy']).toContain("frame-ancestors 'none'");
});

test('whoever asks while the application still loads is answered when it has', async () => {
    const reserved = await ReservedPort.open(false);
    // Both requests are sent before an `ApplicationServer` exists for this port. They carry the
    // secret of `reserved`, since the cookie from `own` belongs to `server`. Two are sent to show
    // that more than one can wait.
    const asked = Promise.all([1, 2].map(() => ask('/pages/home.js', { ...own(), cookie: `${reserved.identity.cookieName}=${reserved.identity.secret}` }, 'GET', '', reserved.port)));
    // Gives both requests time to arrive at the reserved port; without the pause they might come
    // after `open` and the waiting would go untested.
    await new Promise(resolve => setTimeout(resolve, 50));
    const late = new ApplicationServer(reserved, { pages, pagesFolder: join(folder, 'pages') });
    late.open();
    expect((await asked).map(({ text }) => text)).toEqual(['ours', 'ours']);
    await late.close();
    // Closing the server must also give up the port that was reserved before it, so a new
    // connection is refused.
    await expect(once(connectSocket(reserved.port, '127.0.0.1'), 'connect')).rejects.toThrow('ECONNREFUSED');
});

test('a port that is given back keeps nobody waiting', async () => {
    const reserved = await ReservedPort.open(false);
    // This connection sends nothing, so no request is there to be answered; `close` has to end the
    // bare socket.
    const early = connectSocket(reserved.port, '127.0.0.1');
    await once(early, 'connect');
    await new Promise(resolve => setTimeout(resolve, 20));
    reserved.close();
    // `resume` is needed because a socket that nobody reads doesn't reach its end, and then
    // `close` would not be emitted.
    await once(early.resume(), 'close');
});

// Runs only where the machine has the address ::1, as the test has to listen and connect there.
test.runIf(Object.values(networkInterfaces()).flat().some(info => info?.address === '::1'))('nobody else can be where a browser looks first for a visible address', async () => {
    const visible = await ApplicationServer.listen({ pages, pagesFolder: join(folder, 'pages'), withPort: true });
    const { port } = visible;
    const takePort = createServer().listen(port, '::1');
    await expect(once(takePort, 'listening')).rejects.toThrow('EADDRINUSE');
    // The server does answer on ::1, but the host is then `[::1]` with the port and not the
    // application's name, hence 421.
    expect((await fetch(`http://[::1]:${port}/`)).status).toBe(421);
    await visible.close();
    // The same listener succeeds once `visible` is closed, which shows that the earlier failure
    // came from the server and that `close` frees ::1 too.
    await once(takePort.listen(port, '::1'), 'listening');
    takePort.close();
});

describe('hostile requests', () => {
    const without = (name: string) => {
        const headers = own();
        delete headers[name];
        return headers;
    };
    // Each row holds a function and not a started request, because the table is built before
    // `beforeAll` has assigned `server`. By status: 421 is a wrong host, 401 a missing or wrong
    // secret, and 403 a request whose origin, fetch headers, call word or entrance word doesn't
    // fit.
    test.each<[string, number, () => Promise<{ status: number; text: string }>]>([
        ['a name that was made to lead here', 421, () => ask('/pages/home.js', { ...own(), host: 'evil.example' })],
        ['the loopback address instead of the name', 421, () => ask('/pages/home.js', { ...own(), host: `127.0.0.1:${server.port}` })],
        ['a host that only begins like ours', 421, () => ask('/pages/home.js', { ...own(), host: 'brivon.localhost.evil.example' })],
        ['a rebinding name asks for the shell', 421, () => ask('/', { host: 'evil.example', 'sec-fetch-site': 'none', 'sec-fetch-dest': 'document' })],
        ['another site', 403, () => ask('/pages/home.js', { ...own(), 'sec-fetch-site': 'cross-site' })],
        ['the sandboxed content', 403, () => ask('/start.js', { ...own(), 'sec-fetch-site': 'same-site' })],
        ['another program, without the browser\'s mark', 403, () => ask('/start.js', without('sec-fetch-site'))],
        ['a foreign page that frames the shell', 403, () => ask('/', { host: 'brivon.localhost', 'sec-fetch-site': 'cross-site', 'sec-fetch-dest': 'iframe' })],
        ['no secret', 401, () => ask('/start.js', without('cookie'))],
        ['the secret of another start', 401, () => ask('/start.js', { ...own(), cookie: `${server.identity.cookieName}=${previous.identity.secret}` })],
        ['a picture in foreign markup that is a file', 403, () => ask('/data/home.js', ofMarkup())],
        ['a library that was told to load data', 403, () => ask('/data/home.js', { ...ofMarkup(), 'brivon-call': 'true' })],
        ['a library that was told to send data', 403, () => ask('/upload', { ...ofMarkup(), ...post }, 'POST', '{}')],
        ['a library that reads the start record', 403, () => ask('/start.js', { ...ofMarkup(), 'sec-fetch-dest': 'empty' })],
        ['a path that climbs out', 404, () => ask('/pages/%2e%2e%2fsecret.txt', own())],
        ['a route whose path climbs out', 404, () => ask('/data/..%2fsecret.txt', own())],
        ['a link that leads out', 404, () => ask('/pages/link.txt', own())],
        ['an address that is none', 404, () => ask('//[', own())],
        ['a path that can\'t be decoded', 400, () => ask('/pages/%zz', own())],
        ['more than a route takes', 413, () => ask('/upload', { ...own(), ...post }, 'POST', 'x'.repeat(5_000_000))],
        ['a form of a foreign page', 403, () => ask('/upload', { ...own(), origin: 'http://evil.example', 'content-type': 'application/json' }, 'POST')],
        ['a form\'s body type', 415, () => ask('/upload', { ...own(), origin: 'http://brivon.localhost', 'content-type': 'text/plain' }, 'POST')],
        ['another method', 405, () => ask('/upload', own(), 'DELETE')],
        ['a word that was never given out', 403, () => ask('/?enter=guess', { host: 'brivon.localhost', 'sec-fetch-site': 'none', 'sec-fetch-dest': 'document' })]
    ])('%s', async (_, status, attack) => {
        const answer = await attack();
        expect(answer.status).toBe(status);
        // This is the content of `secret.txt`. A refusal with the right status would still fail
        // here if it carried the file's text.
        expect(answer.text).not.toContain('not for pages');
    });

    test('no answer lets other origins use it, and neither does a refusal', async () => {
        const foreign = { host: 'brivon-content.localhost', origin: 'http://evil.example' };
        // Covers different ways to an answer: a foreign origin with the right cookie, a missing
        // cookie, an unknown path under another host, and a path that can't be decoded. The
        // headers must be set on all of them.
        const asked = [ask('/start.js', { ...own(), origin: 'http://evil.example' }), ask('/start.js', without('cookie')), ask('/unknown/', foreign), ask('/unknown/%zz', foreign)];
        for (const { headers } of await Promise.all(asked)) {
            expect(headers).toMatchObject({ 'x-content-type-options': 'nosniff', 'referrer-policy': 'no-referrer' });
            expect(headers['content-security-policy']).toContain('frame-ancestors');
            expect(Object.keys(headers).filter(name => name.startsWith('access-control'))).toEqual([]);
        }
    });
});

describe('sockets', () => {
    // Never rejects: it resolves with `open` or with the error's message, which contains the
    // status of the refused upgrade. So one `toContain` fits both outcomes.
    const connect = (headers: Record<string, string>, path = '/messages') =>
        new Promise<string>(resolve => {
            const socket = new WebSocket(`ws://127.0.0.1:${server.port}${path}`, { headers });
            socket.on('open', () => (socket.close(), resolve('open')));
            socket.on('error', error => resolve(error.message));
        });
    // Leaves just host and origin in `head`. Upgrades are accepted without `sec-fetch-site`, so
    // the origin has to tell pages apart here.
    const { 'sec-fetch-site': _, ...head } = { 'sec-fetch-site': '', host: 'brivon.localhost', origin: 'http://brivon.localhost' };
    const cookie = () => ({ cookie: own()['cookie']! });

    test.each<[string, () => Record<string, string>, string]>([
        ['our page', () => ({ ...head, ...cookie() }), 'open'],
        ['a foreign page', () => ({ ...head, ...cookie(), origin: 'http://evil.example' }), '403'],
        ['an opaque origin', () => ({ ...head, ...cookie(), origin: 'null' }), '403'],
        ['a page of another port', () => ({ ...head, ...cookie(), origin: 'http://brivon.localhost:8080' }), '403'],
        ['no origin', () => ({ host: head.host, ...cookie() }), '403'],
        ['a rebinding name', () => ({ ...head, ...cookie(), host: 'evil.example' }), '421'],
        ['no secret', () => head, '401'],
        ['the secret of another start', () => ({ ...head, cookie: `${server.identity.cookieName}=${previous.identity.secret}` }), '401']
    ])('%s', async (_, headers, outcome) => {
        expect(await connect(headers())).toContain(outcome);
    });

    test('neither an address that is none nor a connection that breaks off ends the application', async () => {
        expect(await connect({ ...head, ...cookie() }, '//[')).toContain('404');
        const socket = connectSocket(server.port, '127.0.0.1');
        // Two upgrade requests in one write: the first refusal arrives as data, and the reset
        // below can then hit the server while it still deals with the connection. An error event
        // on a socket that has no listener for it would end the process.
        socket.write('GET / HTTP/1.1\r\nhost: evil.example\r\nconnection: upgrade\r\nupgrade: websocket\r\n\r\n'.repeat(2));
        await once(socket, 'data');
        socket.resetAndDestroy();
        expect(await connect({ ...head, ...cookie() })).toBe('open');
    });

    test('a malformed or oversized message closes its socket alone', async () => {
        // `PageConnection` logs the message it refuses, which is expected here and kept out of the
        // test's output.
        vi.spyOn(console, 'error').mockReturnValue();
        const headers = { ...head, ...cookie() };
        const open = () => new Promise<WebSocket>(resolve => {
            const socket: WebSocket = new WebSocket(`ws://127.0.0.1:${server.port}/messages`, { headers }).on('open', () => resolve(socket));
        });
        const [other, hostile, oversized] = [await open(), await open(), await open()];
        // The listeners are attached before anything is sent, so neither close can be missed.
        const closed = [hostile, oversized].map(socket => new Promise<number>(resolve => socket.on('close', resolve)));
        hostile.send('{"not":"a message"}');
        // One byte more than 32 MiB, that is 33,554,433 bytes. The close code 1009 stands for a
        // message that is too big, while 1008 comes from the `catch` in `PageConnection`, which
        // met a frame it couldn't take.
        oversized.send(Buffer.alloc((32 << 20) + 1));
        expect(await Promise.all(closed)).toEqual([1008, 1009]);
        expect(other.readyState).toBe(WebSocket.OPEN);
        other.close();
    });
});

test('others can\'t use up the file handles of this process', async () => {
    // The empty error listener keeps a reset connection from failing the run, and `resume` lets
    // each socket notice that the server closed it.
    const sockets = Array.from({ length: MAX_CONNECTIONS + 10 }, () => connectSocket(server.port, '127.0.0.1').on('error', () => {}).resume());
    // At least 10 and not exactly 10, since other connections to the server may count towards the
    // limit too. `waitFor` repeats the check until it holds or its time is up.
    await vi.waitFor(() => expect(sockets.filter(socket => socket.closed).length).toBeGreaterThanOrEqual(10));
    // Nor do they keep its own pages away.
    expect((await ask('/pages/home.js', own())).text).toBe('ours');
    for (const socket of sockets) socket.destroy();
});

test('an entrance opens once and hands over the secret in a cookie that scripts can\'t read', async () => {
    // `createEntrance` gives a whole address; `ask` takes a path and names the host in a header.
    const path = server.createEntrance().replace('http://brivon.localhost', '');
    const head = { host: 'brivon.localhost', 'sec-fetch-site': 'none', 'sec-fetch-dest': 'document' };
    const first = await ask(path, head);
    // The redirect to `/` takes the word out of the address, and the cookie set with it carries
    // the secret from then on.
    expect(first).toMatchObject({ status: 303, headers: { location: '/' } });
    expect(String(first.headers['set-cookie'])).toMatch(/HttpOnly; Secure; SameSite=Strict/);
    // The same request a second time is refused like a word that was never given out, so an
    // address left in a history opens nothing.
    expect((await ask(path, head)).status).toBe(403);
});
