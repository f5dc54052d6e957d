import { existsSync, readFileSync } from 'node:fs';
import { dirname } from 'node:path';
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
