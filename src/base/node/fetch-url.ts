import type { LookupAddress } from 'node:dns';
import { lookup } from 'node:dns/promises';
import type { IncomingMessage } from 'node:http';
import type { LookupFunction } from 'node:net';
import { Readable } from 'node:stream';
import { joinBytes } from '../common/bytes.ts';
import { formatBytes } from '../common/sizes.ts';

/** What one address may give, and what all may that are read at the same time. Foreign files name addresses, and one may never end. */
const MOST = 256 << 20;
const MOST_TOGETHER = 4 * MOST;

let arriving = 0;

/** The whole body of an answer, up to a size. */
export async function readBytes(response: Response, limit = MOST, onPiece = () => {}): Promise<Uint8Array<ArrayBuffer>> {
    const pieces: Uint8Array[] = [];
    let size = 0;
    try {
        for await (const piece of response.body ?? []) {
            onPiece();
            pieces.push(piece);
            size += piece.length;
            arriving += piece.length;
            if (size > limit) throw new Error(`${response.url} gives more than ${formatBytes(limit)}`);
            if (arriving > MOST_TOGETHER) throw new Error('Too much is loaded at the same time');
        }
        return joinBytes(pieces);
    } finally {
        arriving -= size;
    }
}

/** Whoever says nothing for so many milliseconds is not waited for: a project opens only when all that it names has come or failed. */
const PATIENCE = 15_000;

const MOST_STEPS = 20;

/** Throws for a place that must not be asked. A name can stand for several, and for others a moment later. */
export type Check = (url: URL, addresses: readonly LookupAddress[]) => Promise<void>;

interface Request {
    headers: Record<string, string>;
    signal: AbortSignal;
}

/** An address can lead to another one, which is checked as well. */
async function follow(url: string, request: Request, check: Check): Promise<Response> {
    let address = new URL(url);
    for (let step = 0; step < MOST_STEPS; step++) {
        const places = await lookup(address.hostname.replace(/^\[|\]$/g, ''), { all: true });
        await check(address, places);
        const response = await ask(address, places, request);
        const next = response.status >= 300 && response.status < 400 && response.headers.get('location');
        if (!next) return response;
        await response.body?.cancel();
        address = new URL(next, address);
    }
    throw new Error(`${url} leads from one address to the next`);
}

/** Asks the places that were checked: the name isn't looked up again. */
async function ask(url: URL, places: LookupAddress[], { headers, signal }: Request): Promise<Response> {
    const { request } = url.protocol === 'https:' ? await import('node:https') : await import('node:http');
    const found: LookupFunction = (_name, { all }, answer) => (all ? answer(null, places) : answer(null, places[0]!.address, places[0]!.family));
    const message = await new Promise<IncomingMessage>((resolve, reject) =>
        request(url, { headers, signal, lookup: found, agent: false }, resolve).on('error', reject).end()
    );
    const status = message.statusCode!;
    const hasBody = status >= 200 && ![204, 205, 304].includes(status);
    if (!hasBody) message.resume();
    const told = Object.entries(message.headersDistinct).flatMap(([name, values = []]) => values.map(value => [name, value] as [string, string]));
    return new Response(hasBody ? (Readable.toWeb(message) as ReadableStream<Uint8Array>) : null, { status, statusText: message.statusMessage!, headers: told });
}

/** In milliseconds, for the whole answer. */
const LONGEST_ANSWER = 60_000;

/** Fetches an address that others have named. */
export const fetchChecked = (url: string, check: Check): Promise<Response> => follow(url, { headers: {}, signal: AbortSignal.timeout(LONGEST_ANSWER) }, check);

interface FetchOptions {
    headers?: Record<string, string>;
    check?: Check;
}

/** Fetches an address as bytes. */
export async function fetchBytes(url: string, { headers = {}, check }: FetchOptions = {}): Promise<Uint8Array<ArrayBuffer>> {
    const silence = new AbortController();
    const { host } = new URL(url);
    const timer = setTimeout(() => silence.abort(new Error(`${host} does not answer`)), PATIENCE);
    try {
        const request = { headers, signal: silence.signal };
        const response = await (check ? follow(url, request, check) : fetch(url, request));
        // The page of an error must not be taken for what was asked for.
        if (!response.ok) throw new Error(`${host} answered ${response.status} ${response.statusText} for ${url}`);
        return await readBytes(response, MOST, () => timer.refresh());
    } finally {
        clearTimeout(timer);
    }
}

/** Fetches an address, always from the network: parsed when `kind` is "json", else as bytes. */
export async function fetchUrlOrReadFromCache(url: string, kind: 'json'): Promise<unknown>;
export async function fetchUrlOrReadFromCache(url: string, kind: 'bytes'): Promise<Uint8Array>;
export async function fetchUrlOrReadFromCache(url: string, kind: 'json' | 'bytes'): Promise<unknown> {
    const bytes = await fetchBytes(url, { headers: { 'cache-control': 'no-cache' } });
    return kind === 'json' ? JSON.parse(new TextDecoder().decode(bytes)) : bytes;
}
