/*
 * Answers the pages' requests for downloads: web addresses go through one fetching function, which
 * refuses other addresses and rewords network failures, while local files are read directly. The
 * list of downloads is checked against its schema and its addresses completed before a page gets
 * it. Bytes from either source must pass the same size limit.
 */
import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import * as v from 'valibot';
import { formatBytes } from '../../base/common/sizes.ts';
import { isWebAddress } from '../../base/common/web-address.ts';
import { fetchUrlOrReadFromCache } from '../../base/node/fetch-url.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { downloadsService, type ZarboAddresses, zarboAddressesSchema } from '../common/downloads-service.ts';

/** Lets pages read what is offered for the bench instrument. */
export function serveDownloads(pages: Pages, getListAddress: () => string): void {
    pages.serve(downloadsService, {
        // The address is asked for at each call, so a changed one counts from the next call on.
        findAddresses: async () => {
            const listAddress = getListAddress();
            return listAddress === '' ? null : readAddresses(await get(listAddress, 'json'), listAddress);
        },
        fetchJson: (_, url) => get(url, 'json'),
        fetchFile: async (_, url, digest) => {
            const bytes = (await get(url, 'bytes')) as Uint8Array;
            // The digest must be bare hex digits in either case: with a prefix such as "sha256:"
            // it would never match. Null skips the check.
            if (digest && createHash('sha256').update(bytes).digest('hex') !== digest.toLowerCase()) throw new Error(`${url} is damaged: it has another digest than published`);
            // Networks that want a sign-in answer everything with their page.
            if (/^\s*<(!doctype|html)/i.test(Buffer.from(bytes.subarray(0, 100)).toString('latin1'))) throw new Error(`${new URL(url).host} gives a web page for ${url}`);
            return checkSize(bytes, url);
        },
        readFile: async (_, path) => {
            const { size } = await stat(path);
            // A file over the limit is not read at all: an object with only its length goes to the
            // check, which throws with that size.
            return checkSize(size > MOST ? { length: size } : await readFile(path), path);
        }
    });
}

/** More can't be sent to a page at once, and no instrument takes it. */
const MOST = 24 << 20;

/**
 * Exactly 24 × 1,048,576 = 25,165,824 bytes still pass; one more throws. What is no Uint8Array
 * throws whatever its length.
 */
function checkSize<Bytes extends { length: number }>(bytes: Bytes, name: string): Uint8Array<ArrayBuffer> {
    if (!(bytes instanceof Uint8Array) || bytes.length > MOST) throw new Error(`${name} has ${formatBytes(bytes.length)}, which is too much for the instrument`);
    return bytes as Uint8Array<ArrayBuffer>;
}

async function get(url: string, kind: 'json' | 'bytes'): Promise<unknown> {
    // Others have written these addresses.
    if (!isWebAddress(url)) throw new Error(`"${url}" is no web address`);
    try {
        // Without the await, a rejection would leave the function past the catch below.
        return await (kind === 'json' ? fetchUrlOrReadFromCache(url, kind) : fetchUrlOrReadFromCache(url, kind));
    } catch (error) {
        // fetch reports network failures as a TypeError, with the actual reason in its cause.
        // Other errors pass on unchanged.
        if (!(error instanceof TypeError)) throw error;
        throw new Error(`${new URL(url).host} can't be reached: ${error.cause instanceof Error ? error.cause.message : error.message}`);
    }
}

/** Addresses that lead nowhere are left out. */
function readAddresses(list: unknown, base: string): ZarboAddresses {
    const read = v.safeParse(zarboAddressesSchema, list);
    if (!read.success) throw new Error(`${base} is no list of downloads`);
    const complete = (address: string | undefined) => {
        if (address === undefined || !URL.canParse(address, base)) return undefined;
        // URL percent-encodes the angle brackets of the model placeholder, so they are put back
        // for whoever fills in the model. "fw/a.json" in a list at "/x/list.json" becomes
        // "/x/fw/a.json" on the same host.
        const url = new URL(address, base).href.replace(/%3Cmodel%3E/gi, '<model>');
        // An absolute address ignores the base and may have another scheme, hence this check after
        // completion.
        return isWebAddress(url) ? url : undefined;
    };
    const { PINOUT_PAGES, ...addresses } = read.output;
    return {
        ...(Object.fromEntries(Object.entries(addresses).map(([name, address]) => [name, complete(address)])) as Omit<ZarboAddresses, 'PINOUT_PAGES'>),
        PINOUT_PAGES: PINOUT_PAGES.flatMap(({ url, fileName }) => {
            // A page whose address is dropped goes as a whole, file name included, whereas the
            // single addresses above keep their key with undefined.
            const address = complete(url);
            return address ? [{ url: address, fileName }] : [];
        })
    };
}
