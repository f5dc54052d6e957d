/** Fetches an address, always from the network: parsed when `kind` is "json", else as bytes. */
export async function fetchUrlOrReadFromCache(url: string, kind: 'json'): Promise<unknown>;
export async function fetchUrlOrReadFromCache(url: string, kind: 'bytes'): Promise<Uint8Array>;
export async function fetchUrlOrReadFromCache(url: string, kind: 'json' | 'bytes'): Promise<unknown> {
    const response = await fetch(url, { headers: { 'cache-control': 'no-cache' } });
    // The page of an error must not be taken for what was asked for.
    if (!response.ok) throw new Error(`${new URL(url).host} answered ${response.status} ${response.statusText} for ${url}`);
    return kind === 'json' ? response.json() : new Uint8Array(await response.arrayBuffer());
}
