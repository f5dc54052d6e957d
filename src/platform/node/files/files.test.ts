/*
 * Tries the file service on real files and folders, without a server in between: calls go through
 * a connected page, uploads straight to `HttpRoutes.answer`. Uploads pass through `save`, whose
 * generator decides in which parts the body comes and whether it breaks off. Tests that make a
 * folder of their own remove it in `finally`, so a failed expectation leaves none behind.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import type { IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { Readable } from 'node:stream';
import { expect, test, vi } from 'vitest';
import { filesService, SAVE_FILE } from '../../common/files/files-service.ts';
import { ConnectedPage } from '../database/testing/connected-page.ts';
import { Pages } from '../messages/pages.ts';
import { HttpRoutes } from '../server/routes.ts';
import { serveFiles } from './files.ts';

/** What a request brings, in parts. */
function save(routes: HttpRoutes, path: string, parts: () => Iterable<Uint8Array>, options = {}) {
    // `URL` takes no relative address, so a host is needed, but it plays no part. The entries of
    // `options` become further query parameters beside `path`.
    return routes.answer('POST', new URL(`http://x${SAVE_FILE}?${new URLSearchParams({ path, ...options })}`), Readable.from(parts()) as IncomingMessage);
}

test('a copy of a file that a page has is kept until the page goes', async () => {
    const pages = new Pages();
    const routes = new HttpRoutes();
    serveFiles(pages, routes);
    const page = new ConnectedPage(pages);
    // Only the last part of the name may count: `../data.bin` has to become `data.bin` inside the
    // new folder, not a file beside it.
    const path = await page.client(filesService).placeForCopy('../data.bin');
    await save(routes, path, () => [1, 2, 3].map(byte => new Uint8Array(100_000).fill(byte)));
    expect(path).toMatch(/brivon-\w+[\\/]data\.bin$/);
    const content = readFileSync(path);
    // Three parts of 100,000 bytes make 300,000. The first byte comes from the part filled with 1
    // and the last, at index 299,999, from that filled with 3, so a lost or misplaced part would
    // show.
    expect([content.length, content[0], content[299_999]]).toEqual([300_000, 1, 3]);
    page.close();
    // Nobody waits for the removal that the closing page sets off, so the test has to ask
    // repeatedly.
    await vi.waitFor(() => expect(existsSync(dirname(path))).toBe(false));
});

test('what a page saves replaces a file only when all of it has come', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'brivon-files-'));
    try {
        const path = join(folder, 'picture.png');
        writeFileSync(path, 'old');
        const routes = new HttpRoutes();
        serveFiles(new Pages(), routes);
        const broken = function* () {
            // One part arrives before the failure. Writing straight into the file would have
            // overwritten `old` by then.
            yield Buffer.from('new');
            throw new Error('The picture is gone');
        };
        await expect(save(routes, path, broken)).rejects.toThrow('The picture is gone');
        expect(readFileSync(path, 'utf8')).toBe('old');
        await save(routes, path, () => [Buffer.from('new')]);
        expect(readFileSync(path, 'utf8')).toBe('new');
    } finally {
        rmSync(folder, { recursive: true });
    }
});

test.skipIf(process.platform === 'win32')('what a page saves in the place of a link leaves the file alone to which that leads', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'brivon-files-'));
    try {
        const [own, link] = [join(folder, 'own'), join(folder, 'link')];
        writeFileSync(own, 'own');
        symlinkSync(own, link);
        const routes = new HttpRoutes();
        serveFiles(new Pages(), routes);
        // The route asks only whether `replacesLink` is in the query, not for its value.
        await save(routes, link, () => [Buffer.from('new')], { replacesLink: 'true' });
        expect([own, link].map(path => readFileSync(path, 'utf8'))).toEqual(['own', 'new']);
    } finally {
        rmSync(folder, { recursive: true });
    }
});

test.skipIf(process.platform === 'win32')('what can\'t be read to its end is not offered as a file', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'brivon-files-'));
    try {
        mkdirSync(join(folder, 'folder'));
        writeFileSync(join(folder, 'file'), '');
        // For a pipe `stat` says neither file nor folder, so the listing drops it. Opening one to
        // read would wait for a writer.
        execFileSync('mkfifo', [join(folder, 'pipe')]);
        const pages = new Pages();
        serveFiles(pages, new HttpRoutes());
        const { entries } = await new ConnectedPage(pages).client(filesService).list(folder);
        expect(entries.map(({ name }) => name).sort()).toEqual(['file', 'folder']);
    } finally {
        rmSync(folder, { recursive: true });
    }
});
