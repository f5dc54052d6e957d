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

/** An address can lead to another one, which is looked at as well. */
async function follow(url: string, request: RequestInit, check: (url: string) => Promise<void>): Promise<Response> {
    for (let step = 0, address = url; step < MOST_STEPS; step++) {
        await check(address);
        const response = await fetch(address, { ...request, redirect: 'manual' });
        const next = response.status >= 300 && response.status < 400 && response.headers.get('location');
        if (!next) return response;
        await response.body?.cancel();
        address = new URL(next, address).href;
    }
    throw new Error(`${url} leads from one address to the next`);
}

interface FetchOptions {
    headers?: Record<string, string>;
    /** Throws for an address that must not be asked. */
    check?: (url: string) => Promise<void>;
}

/** Fetches an address as bytes. */
export async function fetchBytes(url: string, { headers = {}, check = async () => {} }: FetchOptions = {}): Promise<Uint8Array<ArrayBuffer>> {
    const silence = new AbortController();
    const { host } = new URL(url);
    const timer = setTimeout(() => silence.abort(new Error(`${host} does not answer`)), PATIENCE);
    try {
        const response = await follow(url, { headers, signal: silence.signal }, check);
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
