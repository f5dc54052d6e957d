/*
 * Runs the catalog files, the download and the pictures against a small HTTP server on this
 * machine, which answers from the record `online`. Each test fills that record, lets `files` fetch
 * from the server into a temporary folder and compares what is kept afterwards. Folder, server and
 * address are made anew before each test, so nothing that one test keeps or spoils reaches the
 * next.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { writeZip } from '../../../base/node/zip-writer.ts';
import { typeOfFile } from '../server/folder-files.ts';
import { CatalogFiles } from './catalog-files.ts';
import { download } from './download.ts';
import { fetchPicture } from './serve-online-catalog.ts';

let folder: string;
let server: Server;
let files: CatalogFiles<{ id: string }>;
let online: Record<string, string | Uint8Array>;
/**
 * `files` asks for this at each use instead of keeping a copy, so a test can switch to another
 * catalog by assigning it.
 */
let address: string;

const entry = { id: 'meter', name: 'Meter' };
/**
 * Entries without a text as id are dropped one by one: of `[entry, { id: 5 }, null]` only `entry`
 * is kept.
 */
const toEntry = (value: any): { id: string } | undefined => (typeof value?.id === 'string' ? value : undefined);
const may = { lastModified: '2026-05-01T00:00:00.000Z', by: 'us' };

/**
 * The order counts: the first input becomes the first file of the archive, which is the one read
 * as the list.
 */
async function publish(...inputs: [name: string, content: unknown][]) {
    const path = join(folder, 'catalog.zip');
    await writeZip(path, inputs.map(([name, content]) => ({ name, data: JSON.stringify(content) })));
    online['/catalog.zip'] = readFileSync(path);
}

beforeEach(async () => {
    folder = mkdtempSync(join(tmpdir(), 'catalog-'));
    online = { '/catalog-version.json': JSON.stringify(may) };
    server = createServer(({ url = '' }, response) => response.writeHead(online[url] ? 200 : 404, { 'content-type': typeOfFile(url) }).end(online[url] ?? 'Not found'));
    // Port 0 lets the system pick a free port, so the address is known only once the server
    // listens.
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    files = new CatalogFiles({ folder, name: 'catalog', getUrl: () => address, toEntry });
});
afterEach(() => {
    server.close();
    rmSync(folder, { recursive: true });
});

test('the online catalog is kept, with its version', async () => {
    await publish(['catalog.json', [entry, { id: 5 }, null]], ['other.json', []]);
    expect([await files.read(), await files.readVersion()]).toEqual([[], null]);
    await files.replace(await files.fetchVersion(), () => {});
    expect([await files.read(), await files.readVersion()]).toEqual([[entry], may]);
    expect(JSON.parse(readFileSync(files.catalogPath, 'utf8'))).toEqual([entry]);
    await files.clear();
    expect([await files.read(), await files.readVersion()]).toEqual([[], null]);
});

test.each<[string, () => unknown]>([
    ['is missing', () => delete online['/catalog.zip']],
    ['is no archive', () => (online['/catalog.zip'] = 'x'.repeat(100))],
    ['holds something else', () => publish(['catalog.json', { entry }])]
])('a new catalog that %s leaves the old one with its old version', async (_, spoil) => {
    await publish(['catalog.json', [entry]]);
    await files.replace(may, () => {});
    await spoil();
    // The new list is fetched, unpacked and checked before anything is written, so a failure at
    // any of these steps leaves both kept files alone.
    await expect(files.replace({ lastModified: '2026-06-01T00:00:00.000Z' }, () => {})).rejects.toThrow();
    expect([await files.read(), await files.readVersion()]).toEqual([[entry], may]);
});

test('a catalog that comes when another one was chosen is not kept', async () => {
    await publish(['catalog.json', [entry]]);
    // Progress is told during the download, after `replace` has noted the address it started with.
    // Emptying the address here makes the comparison before the first write fail.
    await expect(files.replace(may, () => (address = ''))).rejects.toThrow('Another catalog');
    expect([await files.read(), await files.readVersion()]).toEqual([[], null]);
});

test('the version of a catalog that can not be read counts for nothing', async () => {
    writeFileSync(files.catalogVersionPath, JSON.stringify(may));
    // The file exists but doesn't parse. A failed read isn't remembered, so each of the three
    // calls below meets the damage itself.
    writeFileSync(files.catalogPath, '[');
    expect(await files.readVersion()).toBeNull();
    await expect(files.read()).rejects.toThrow("can't be read");
    expect(await files.readSound()).toEqual([]);
});

test('a download tells how far it is and what its digest is', async () => {
    online['/package.zip'] = 'abc';
    const progress: number[] = [];
    const { path, sha256 } = await download(files.getAddress('package.zip'), received => progress.push(received));
    expect(sha256).toBe('ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad');
    expect(readFileSync(path, 'utf8')).toBe('abc');
    // The first chunk is told at once, whatever the interval, and these three bytes come as one
    // chunk.
    expect(progress).toEqual([3]);
    rmSync(path);
    await expect(download(files.getAddress('missing.zip'), () => {})).rejects.toThrow('404 Not Found');
});

test('a drawing, with which a window can stand still, is no picture of a catalog', async () => {
    Object.assign(online, { '/meter.png': 'abc', '/meter.svg': '<svg/>' });
    expect((await fetchPicture(files.getAddress('meter.png'), address))?.type).toBe('image/png');
    expect(await fetchPicture(files.getAddress('meter.svg'), address)).toBeUndefined();
});

test('a catalog shows no picture of a device in the own network, unless it lies there itself', async () => {
    online['/meter.png'] = 'picture';
    expect(await fetchPicture(`${address}/meter.png`, address)).toBeDefined();
    await expect(fetchPicture(`${address}/meter.png`, 'https://catalog.example/')).rejects.toThrow('own network');
});
