import { joinBytes } from '../common/bytes.ts';
import { formatBytes } from '../common/sizes.ts';

/** What one address may give, and what all may that are read at the same time. Foreign files name addresses, and one may never end. */
const MOST = 256 << 20;
const MOST_TOGETHER = 4 * MOST;

let arriving = 0;

/** The whole body of an answer, up to a size. */
export async function readBytes(response: Response, limit = MOST): Promise<Uint8Array<ArrayBuffer>> {
    const pieces: Uint8Array[] = [];
    let size = 0;
    try {
        for await (const piece of response.body ?? []) {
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

/** Fetches an address, always from the network: parsed when `kind` is "json", else as bytes. */
export async function fetchUrlOrReadFromCache(url: string, kind: 'json'): Promise<unknown>;
export async function fetchUrlOrReadFromCache(url: string, kind: 'bytes'): Promise<Uint8Array>;
export async function fetchUrlOrReadFromCache(url: string, kind: 'json' | 'bytes'): Promise<unknown> {
    const response = await fetch(url, { headers: { 'cache-control': 'no-cache' } });
    // The page of an error must not be taken for what was asked for.
    if (!response.ok) throw new Error(`${new URL(url).host} answered ${response.status} ${response.statusText} for ${url}`);
    const bytes = await readBytes(response);
    return kind === 'json' ? JSON.parse(new TextDecoder().decode(bytes)) : bytes;
}
