import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { filesService } from '../../common/files/files-service.ts';
import { ConnectedPage } from '../database/testing/connected-page.ts';
import { Pages } from '../messages/pages.ts';
import { serveFiles } from './files.ts';

test('a file that a page sends is kept whole, until the page goes', async () => {
    const pages = new Pages();
    serveFiles(pages);
    const page = new ConnectedPage(pages);
    const stream = page.stream(1);
    const answer = page.client(filesService).keepCopy('../data.bin', 1);
    for (const byte of [1, 2, 3]) await stream.write(new Uint8Array(100_000).fill(byte));
    stream.end();
    const path = await answer;
    expect(path).toMatch(/brivon-\w+[\\/]data\.bin$/);
    const content = readFileSync(path);
    expect([content.length, content[0], content[299_999]]).toEqual([300_000, 1, 3]);
    page.close();
    await vi.waitFor(() => expect(existsSync(dirname(path))).toBe(false));
});

test('what a page saves replaces a file only when all of it has come', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'brivon-files-'));
    try {
        const path = join(folder, 'picture.png');
        writeFileSync(path, 'old');
        const pages = new Pages();
        serveFiles(pages);
        const page = new ConnectedPage(pages);
        const save = async (id: number, end: (stream: ReturnType<typeof page.stream>) => void) => {
            const stream = page.stream(id);
            const answer = page.client(filesService).save(path, id);
            await stream.write(new TextEncoder().encode('new'));
            end(stream);
            await answer;
        };
        await expect(save(1, stream => stream.end('The picture is gone'))).rejects.toThrow('The picture is gone');
        expect(readFileSync(path, 'utf8')).toBe('old');
        await save(2, stream => stream.end());
        expect(readFileSync(path, 'utf8')).toBe('new');
    } finally {
        rmSync(folder, { recursive: true });
    }
});

test.skipIf(process.platform === 'win32')('what can\'t be read to its end is not offered as a file', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'brivon-files-'));
    try {
        mkdirSync(join(folder, 'folder'));
        writeFileSync(join(folder, 'file'), '');
        execFileSync('mkfifo', [join(folder, 'pipe')]);
        const pages = new Pages();
        serveFiles(pages);
        const { entries } = await new ConnectedPage(pages).client(filesService).list(folder);
        expect(entries.map(({ name }) => name).sort()).toEqual(['file', 'folder']);
    } finally {
        rmSync(folder, { recursive: true });
    }
});
