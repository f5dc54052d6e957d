/*
 * A page that loses its connection to the main process can't get it back: all that it had opened there has ended. What isn't saved in it waits
 * in the browser until it is loaded again. The browser may have no such place, as where it doesn't trust the address.
 */

const PLACE = 'unsaved';

const addressOf = (name: string): string => `/unsaved?${encodeURIComponent(name)}`;

export async function keepInBrowser(name: string, content: Blob): Promise<void> {
    await (await caches.open(PLACE)).put(addressOf(name), new Response(content));
}

/** Answers what the browser has kept, which is nobody else's then. */
export async function takeFromBrowser(name: string): Promise<Blob | undefined> {
    if (!globalThis.caches || !(await caches.has(PLACE))) return undefined;
    const place = await caches.open(PLACE);
    const kept = await (await place.match(addressOf(name)))?.blob();
    await place.delete(addressOf(name));
    if ((await place.keys()).length === 0) await caches.delete(PLACE);
    return kept;
}
