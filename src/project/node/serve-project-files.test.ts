/*
 * Checks that the claims on a project file go by the file that a path leads to, so that a link and
 * its target count as one. A connected page talks to the served files through a client, and a
 * listener catches what is sent back to it.
 */
import { mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { ConnectedPage } from '../../platform/node/database/testing/connected-page.ts';
import { Pages } from '../../platform/node/messages/pages.ts';
import type { ContentHost } from '../../platform/node/server/content-host.ts';
import { HttpRoutes } from '../../platform/node/server/routes.ts';
import { projectFilesService, projectFileWanted } from '../common/store/project-files-service.ts';
import { serveProjectFiles } from './serve-project-files.ts';

// Windows lets a program make symbolic links only with special rights.
test.skipIf(process.platform === 'win32')('a project is edited in one place, also when a link leads to it', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'brivon-links-'));
    try {
        const [file, link] = [join(folder, 'a.qel-project'), join(folder, 'link.qel-project')];
        writeFileSync(file, '{}');
        symlinkSync(file, link);
        const pages = new Pages();
        serveProjectFiles(pages, new HttpRoutes(), {} as ContentHost);
        const page = new ConnectedPage(pages);
        const shown = vi.fn();
        page.on(projectFileWanted, shown);
        const files = page.client(projectFilesService);
        // The page may claim the same path twice, but the link is refused even to the page that
        // has the file.
        expect([await files.claim(file), await files.claim(file), await files.claim(link)]).toEqual([true, true, false]);
        // Asked with the claimed path the page gets nothing; with the link it is named as the
        // place, and told the claimed path instead of the link.
        expect([await files.showWhereOpen(file, null), await files.showWhereOpen(link, 'x')]).toEqual([undefined, 'this page']);
        await vi.waitFor(() => expect(shown.mock.lastCall).toContainEqual({ filePath: file, objID: 'x' }));
        // Released under its own path, the file is free under the link too.
        await files.release(file);
        expect([await files.isEdited(link), await files.claim(link)]).toEqual([false, true]);
    } finally {
        rmSync(folder, { recursive: true });
    }
});
