/*
 * Answers HTTP requests and WebSocket upgrades on one reserved port for two origins: the
 * application's own pages and the foreign content of ContentHost. A request is first sorted by its
 * host header, then the shell page at "/" has its own check, and the rest must carry the secret
 * before its path is looked at. The start script, built page files and registered routes come
 * after that, and their answers leave through send. An entrance word is traded for the secret
 * cookie, which later requests and the message socket must show. The constructor creates the
 * identity and all listeners, but nobody is answered until open is called.
 */
import { existsSync, readFileSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { join } from 'node:path';
import { Readable, type Duplex } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { type WebSocket, WebSocketServer } from 'ws';
import { randomText } from '../../../base/node/random-text.ts';
import { APPLICATION_ICON } from '../../common/application-icon.ts';
import { type Frame, MESSAGE_LIMIT } from '../../common/messages/frames.ts';
import { CONTENT_HOST } from '../../common/origins.ts';
import type { StartRecord } from '../../common/start-record.ts';
import type { PageSocket, Pages } from '../messages/pages.ts';
import { ContentHost } from './content-host.ts';
import { fileAnswer } from './folder-files.ts';
import { hasSecret, type Identity, isSameText, refuseCall, refuseRequest, refuseShell, refuseSocket, type Refusal } from './guard.ts';
import { ReservedPort } from './reserved-port.ts';
import { decodePath, type HttpAnswer, HttpError, HttpRoutes } from './routes.ts';

/** A built file with a checksum in its name never changes, so that the browser keeps it, and its compiled code too. */
const NAMED_BY_CONTENT = /-[A-Z0-9]{8}\.\w+$/;

/** The font of nearly all text, as the style sheets name it. Without it the browser looks for another one first. */
const TEXT_FONT = /inter-latin-wght-normal-\w+\.woff2/;

/**
 * For a page of which not even the first script could be loaded, or one that it imports: nothing else is there yet that could ask for it
 * again, or tell the user.
 */
const LOAD_AGAIN = `{
    const key = 'window/first-loads';
    const failures = Number(sessionStorage.getItem(key));
    let isLoaded = false;
    document.addEventListener('load', ({ target }) => {
        if (target.type !== 'module' || isLoaded) return;
        isLoaded = true;
        sessionStorage.removeItem(key);
    }, true);
    document.addEventListener('error', ({ target }) => {
        if (target.type !== 'module' || isLoaded) return;
        sessionStorage.setItem(key, failures < 3 ? failures + 1 : 0);
        if (failures < 3) setTimeout(() => location.reload(), 1000);
        else document.body.append("This window can't be loaded. Start Brivon again. If that doesn't help, install it anew: your data stays where it is.");
    }, true);
}`;

export interface ServerOptions {
    /**
     * Gives the start record its mirrors and open windows, and takes over each accepted message
     * socket.
     */
    pages: Pages;
    /** The folder with the bundled pages. */
    pagesFolder: string;
    /** The shell page is answered when this is done: by then the window holds the secret and the start record is whole. */
    shellReady?: () => Promise<unknown>;
}

/** Serves the pages of the application, to them alone. */
export class ApplicationServer {
    /**
     * Asked last, after the start script and the page files. A route that is not marked for
     * elements needs the call word as well.
     */
    readonly routes = new HttpRoutes();
    readonly content: ContentHost;
    readonly port: number;
    readonly identity: Identity;
    /**
     * Owns the listening port and the count of connections; the HTTP server only borrows both.
     */
    #reserved: ReservedPort;
    #server = createServer((request, response) => void this.#answer(request, response));
    /**
     * With noServer it listens nowhere itself: sockets reach it through #upgrade alone, after the
     * checks there.
     */
    #sockets = new WebSocketServer({ noServer: true, maxPayload: MESSAGE_LIMIT, perMessageDeflate: false });
    #options: ServerOptions;
    /**
     * Words handed out and not used yet; each one leaves the set when it is traded in #enter.
     */
    #entrances = new Set<string>();

    /**
     * Port 0 lets the system choose, and then other ports are tried if needed. A given port that
     * is taken makes this fail at once.
     */
    static async listen({ withPort = false, ...options }: ServerOptions & { withPort?: boolean }, port = 0): Promise<ApplicationServer> {
        const server = new ApplicationServer(await ReservedPort.open(withPort, port), options);
        server.open();
        return server;
    }

    constructor(reserved: ReservedPort, options: ServerOptions) {
        this.#options = options;
        this.#reserved = reserved;
        this.port = reserved.port;
        this.identity = reserved.identity;
        // A suffix exists only when addresses are visible in a browser, and then foreign pages may
        // open windows. Reading the identity above has created the secret, which stays the same
        // from here on.
        this.content = new ContentHost(CONTENT_HOST + reserved.suffix, this.identity.host, reserved.suffix !== '');
        this.#server.on('upgrade', (request, socket, head) => this.#upgrade(request, socket, head));
    }

    /** Answers from now on, also whoever has come already. */
    open(): void {
        // Connections that waited are passed on as soon as the server listens, so the upgrade
        // listener must be there before this call.
        this.#reserved.handOver(this.#server);
    }

    /** An address that lets one browser in, once. */
    createEntrance(): string {
        const word = randomText(16, 'base64url');
        this.#entrances.add(word);
        return `http://${this.identity.host}/?enter=${word}`;
    }

    /**
     * Stops new connections first, then ends the open ones. Upgraded sockets are not among those
     * that closeAllConnections ends, so they are terminated on their own; otherwise the wait for
     * the server could last as long as a window stays open. An error from closing fulfils the
     * promise too.
     */
    async close(): Promise<void> {
        this.#reserved.close();
        for (const socket of this.#sockets.clients) socket.terminate();
        this.#server.closeAllConnections();
        await new Promise(resolve => this.#server.close(resolve));
    }

    async #answer(request: IncomingMessage, response: ServerResponse) {
        // From here on this connection is not dropped when there are too many, even if the request
        // itself is refused later.
        if (hasSecret(request, this.identity)) this.#reserved.connections.know(request.socket);
        try {
            const url = this.#addressOf(request);
            const isForeign = request.headers.host === this.content.host;
            // Set before anything is answered, so that refusals and errors carry them too. An
            // answer can still replace one by the same name in send.
            for (const [name, value] of Object.entries(isForeign ? this.content.headers : this.#headers)) response.setHeader(name, value);
            // Must come before refuseRequest, which turns away any host but the application's own.
            if (isForeign) return await send(response, request, await this.content.answer(request, url));
            if (url.pathname === '/') return await this.#answerShell(request, response, url);

            const refusal = refuseRequest(request, this.identity);
            if (refusal) return await send(response, request, toAnswer(refusal));
            await send(response, request, await this.#find(request, url));
        } catch (error) {
            // The browser went away before a stream was finished, as on a reload. That is ordinary
            // and isn't logged.
            const isGone = (error as NodeJS.ErrnoException).code === 'ERR_STREAM_PREMATURE_CLOSE';
            // The query is cut off, since an entrance word may stand in it.
            if (!(error instanceof HttpError) && !isGone) console.error(`Answering ${request.method} ${request.url?.split('?')[0]} failed:`, error);
            const status = error instanceof HttpError ? error.status : 500;
            // Once the headers are out, the status can't change any more. Breaking the connection
            // shows the browser that the answer is incomplete, where a plain end could pass for a
            // whole one.
            if (!response.headersSent) await send(response, request, toAnswer({ status, reason: (error as Error).message })).catch(() => {});
            else response.destroy();
        }
    }

    async #find(request: IncomingMessage, url: URL): Promise<HttpAnswer | undefined> {
        // Only a page's own script element gets it: what reads it as text would have the word in it.
        if (request.method === 'GET' && url.pathname === '/start.js' && request.headers['sec-fetch-dest'] === 'script') return this.#startRecord();
        if (request.method === 'GET' && url.pathname.startsWith('/pages/')) {
            const answer = await fileAnswer(this.#options.pagesFolder, decodePath(url.pathname.slice('/pages/'.length)));
            // Replaces the "no-cache" set in #answer. For example, "/pages/chunk-0A1B2C3D.js" is
            // kept for a year, while "/pages/home-frame.js" is asked for again and may be answered
            // with 304.
            if (answer && NAMED_BY_CONTENT.test(url.pathname)) answer.headers = { ...answer.headers, 'cache-control': 'private, max-age=31536000, immutable' };
            return answer;
        }
        const method = request.method ?? 'GET';
        // An element such as an image can't add a header of its own, so routes meant for elements
        // are spared the call word. They have still passed refuseRequest.
        const refusal = this.routes.isForElements(method, url) ? undefined : refuseCall(request, this.identity);
        return refusal ? toAnswer(refusal) : this.routes.answer(method, url, request);
    }

    async #answerShell(request: IncomingMessage, response: ServerResponse, url: URL) {
        const refusal = refuseShell(request, this.identity);
        if (refusal) return send(response, request, toAnswer(refusal));
        const word = url.searchParams.get('enter');
        // An empty "enter" counts as a word as well and is refused in #enter; only an address
        // without it goes on to the page.
        if (word !== null) return this.#enter(word, response, request);
        await this.#options.shellReady?.();
        const page = url.searchParams.get('page') ?? 'home';
        // The name becomes part of file names and markup, so only small letters and hyphens pass:
        // "page=help-view" is kept, "page=../x" becomes "home".
        await send(response, request, { type: 'text/html; charset=utf-8', body: this.#shellPage(/^[a-z-]+$/.test(page) ? page : 'home') });
    }

    /**
     * A page may have a frame, which is on the screen first and then loads the rest. All that the frame needs is asked for
     * at once, and nothing else: it would hold up the first picture.
     */
    #shellPage(page: string): string {
        // Empty when the page has no frame. Then nothing is found to preload for it, and the
        // markup names "home.js" instead of "home-frame.js".
        const frame = this.#readPageFile(`${page}-frame.js`);
        // Finds relative imports in double quotes: import{a}from"./shared.js" gives "shared.js",
        // which the browser can then fetch before it has read the frame script.
        const early = [...frame.matchAll(/\bimport\b[^"]*"\.\/([^"]+)"/g)].map(([, file]) => file);
        const preloads = early.map(file => `<link rel="modulepreload" href="/pages/${file}">`);
        const font = TEXT_FONT.exec(this.#readPageFile(`${page}.css`))?.[0];
        if (font) preloads.push(`<link rel="preload" as="font" crossorigin href="/pages/${font}">`);
        return `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<title>Brivon</title>
<link rel="icon" href="${APPLICATION_ICON}">
<link rel="stylesheet" href="/pages/${page}.css">
<script src="/start.js"></script>
<script type="module" src="/pages/${page}${frame && '-frame'}.js"></script>
${preloads.join('\n')}
</head>
<body spellcheck="false"><div id="Brivon_Content"></div></body>
</html>
`;
    }

    /**
     * A missing file gives an empty text, since a page needs neither a frame nor a style sheet
     * that names the font.
     */
    #readPageFile(name: string): string {
        const path = join(this.#options.pagesFolder, name);
        return existsSync(path) ? readFileSync(path, 'utf8') : '';
    }

    /** Trades a word that works once for the secret, and takes it out of the address. */
    async #enter(word: string, response: ServerResponse, request: IncomingMessage) {
        const known = [...this.#entrances].find(entrance => isSameText(word, entrance));
        if (!known) return send(response, request, toAnswer({ status: 403, reason: 'This address was used already. Start Brivon again for a new one.' }));
        // Removed before the answer is written, so that a second request with the same word finds
        // nothing.
        this.#entrances.delete(known);
        const { cookieName, secret } = this.identity;
        // Browsers accept a cookie name that begins with "__Host-" only with Secure, Path=/ and no
        // Domain, so these attributes have to stay. HttpOnly keeps the secret from scripts.
        response.setHeader('set-cookie', `${cookieName}=${secret}; Path=/; HttpOnly; Secure; SameSite=Strict`);
        response.writeHead(303, { location: '/' }).end();
    }

    /** A script, since pages run no inline ones; it is asked for with the secret, like everything but the shell. */
    #startRecord(): HttpAnswer {
        const { mirrors, all } = this.#options.pages;
        // The revision and the states come from one snapshot and have to stay together; #upgrade
        // reads a revision from the socket's address.
        const { revision, states } = mirrors.snapshot();
        const openWindows = [...all].map(({ windowId }) => windowId);
        const record = JSON.stringify({ callWord: this.identity.callWord, revision, mirrors: states, openWindows } satisfies StartRecord);
        // The shell loads this as a classic script in its head, before the module script. So the
        // theme is set before the body exists, and the listeners of LOAD_AGAIN are there before a
        // module can fail. Without settings the theme is light.
        const body = `globalThis.brivonStart=${record};document.documentElement.dataset.theme=brivonStart.mirrors.settings?.isDarkTheme?'dark':'light';${LOAD_AGAIN}`;
        return { type: 'text/javascript; charset=utf-8', body, headers: { 'cache-control': 'no-store' } };
    }

    #upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
        // Whoever hangs up while being refused must not end the application.
        socket.on('error', () => socket.destroy());
        const url = this.#addressOf(request);
        // The path is looked at only after the secret, so a stranger doesn't learn which paths
        // exist.
        const refusal = refuseSocket(request, this.identity) ?? (url.pathname === '/messages' ? undefined : { status: 404, reason: 'Not found' });
        if (refusal) {
            // Ending closes only our half of the connection; once the refusal is written, the
            // other half goes too.
            socket.once('finish', () => socket.destroy());
            socket.end(`HTTP/1.1 ${refusal.status} Refused\r\nconnection: close\r\ncontent-length: 0\r\n\r\n`);
            return;
        }
        // An upgrade doesn't pass through #answer, so the connection has to be marked as known
        // here.
        this.#reserved.connections.know(request.socket);
        this.#sockets.handleUpgrade(request, socket, head, client => {
            // An "error" event without a listener would be thrown, for instance after a message
            // above MESSAGE_LIMIT.
            client.on('error', error => console.error('A page was disconnected:', error.message));
            const { searchParams } = url;
            // A revision that is missing or no number becomes 0: "12" gives 12, "abc" gives 0.
            this.#options.pages.connect(searchParams.get('window') ?? '', Number(searchParams.get('revision')) || 0, pageSocket(client, socket));
        });
    }

    /** Whatever was asked for, this is an address: what is none asks for nothing. */
    #addressOf({ url = '' }: IncomingMessage): URL {
        // The host is always our own, whatever the request line says: "/a?b=1" is kept, while "*"
        // or a full address becomes "/-".
        return new URL(`http://${this.identity.host}${url.startsWith('/') ? url : '/-'}`);
    }

    /**
     * Scripts come from this origin only, without inline ones, which is why the start record is a
     * file. The content host may be shown in frames, but no page may frame this one.
     */
    get #headers() {
        return {
            'content-security-policy': [
                "default-src 'none'",
                "script-src 'self' 'wasm-unsafe-eval'",
                "style-src 'self' 'unsafe-inline'",
                "img-src 'self' data: blob:",
                "media-src 'self' data: blob:",
                "font-src 'self' data:",
                "connect-src 'self' data: blob:",
                "worker-src 'self' blob:",
                `frame-src http://${this.content.host}`,
                "frame-ancestors 'none'",
                "base-uri 'none'",
                "form-action 'none'"
            ].join('; '),
            'x-content-type-options': 'nosniff',
            'referrer-policy': 'no-referrer',
            'cross-origin-opener-policy': 'same-origin',
            'cross-origin-resource-policy': 'same-origin',
            'cache-control': 'no-cache'
        };
    }
}

function toAnswer({ status, reason }: Refusal): HttpAnswer {
    return { status, type: 'text/plain; charset=utf-8', body: reason };
}

/**
 * Writes one answer to its end; no answer at all means 404. The etag decides between the body and
 * an empty 304.
 */
async function send(response: ServerResponse, request: IncomingMessage, answer: HttpAnswer = toAnswer({ status: 404, reason: 'Not found' })) {
    for (const [name, value] of Object.entries(answer.headers ?? {})) response.setHeader(name, value);
    if (answer.etag) response.setHeader('etag', answer.etag);
    const isKnown = answer.etag !== undefined && request.headers['if-none-match'] === answer.etag;
    // The length was set for the whole body, which a 304 doesn't send.
    if (isKnown) response.removeHeader('content-length');
    response.writeHead(isKnown ? 304 : (answer.status ?? 200), { 'content-type': answer.type });
    if (answer.body instanceof Readable) {
        if (!isKnown && request.method !== 'HEAD') return pipeline(answer.body, response);
        // A stream that nobody reads would keep its file open.
        answer.body.destroy();
    }
    response.end(isKnown || request.method === 'HEAD' || answer.body instanceof Readable ? undefined : answer.body);
}

/**
 * The little that Pages needs of a socket. Waiting bytes are counted by the client, but the news
 * that they are gone comes from the connection below it.
 */
function pageSocket(client: WebSocket, socket: Duplex): PageSocket {
    return {
        send: frame => client.send(frame),
        waiting: () => client.bufferedAmount,
        onEmpty: listener => socket.on('drain', listener),
        close: (code, reason) => client.close(code, reason),
        onFrame: listener => client.on('message', (data: Buffer, isBinary) => listener(toFrame(data, isBinary))),
        onClose: listener => client.on('close', listener)
    };
}

/**
 * The library delivers text as bytes too, so the flag alone tells the two kinds apart.
 */
function toFrame(data: Buffer, isBinary: boolean): Frame {
    return isBinary ? data : data.toString('utf8');
}
