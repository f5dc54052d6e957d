import { realpath } from 'node:fs/promises';
import type { PageConnection, Pages } from '../../platform/node/messages/pages.ts';
import type { ContentHost } from '../../platform/node/server/content-host.ts';
import { HttpError, type HttpRoutes } from '../../platform/node/server/routes.ts';
import { projectClipboardMirror, projectClipboardService } from '../common/clipboard/clipboard-service.ts';
import { PROJECT_FILE_ADDRESS, projectFileChanged, projectFilesService, projectFileWanted } from '../common/store/project-files-service.ts';
import { fetchForProject } from './own-network.ts';
import { nodeProjectFiles, openToRead } from './project-files.ts';

/** Lets pages open and save projects, and copy objects from one to the other. */
export function serveProjectFiles(pages: Pages, routes: HttpRoutes, contentHost: ContentHost): void {
    routes.get(PROJECT_FILE_ADDRESS, async ({ query }) => {
        const body = await openToRead(query.get('path') ?? '').catch(error => {
            throw new HttpError(404, (error as Error).message);
        });
        return { type: 'application/octet-stream', body, headers: { 'cache-control': 'no-store' } };
    });
    const watches = new Map<string, () => void>();
    /** The pages that edit files, each under its own path: links lead to some by others. */
    const holders = new Map<string, { page: PageConnection; path: string; disown(): void }>();
    const realPathOf = (path: string) => realpath(path).catch(() => path);
    pages.serve(projectFilesService, {
        fetch: (_page, url, projectPath) => fetchForProject(url, projectPath),
        write: (_page, path, data) => nodeProjectFiles.write(path, data),
        writeBeside: (_page, path, data) => nodeProjectFiles.writeBeside(path, data),
        exists: (_page, path) => nodeProjectFiles.exists(path),
        isLink: (_page, path) => nodeProjectFiles.isLink(path),
        remove: (_page, path) => nodeProjectFiles.remove(path),
        findVersion: (_page, path, withDigest) => nodeProjectFiles.findVersion(path, withDigest),
        showFolder: (page, path) => {
            const { url, close } = contentHost.serveFolder(path);
            page.own(close);
            return url;
        },
        watch: (page, watchId, path) => {
            const stop = nodeProjectFiles.watch(path, () => page.emit(projectFileChanged, watchId));
            const disown = page.own(stop);
            watches.set(`${page.id}/${watchId}`, () => {
                disown();
                stop();
            });
        },
        unwatch: (page, watchId) => {
            const key = `${page.id}/${watchId}`;
            watches.get(key)?.();
            watches.delete(key);
        },
        claim: async (page, path) => {
            const file = await realPathOf(path);
            const known = holders.get(file);
            if (known) return known.page === page && known.path === path;
            const holder = { page, path, disown: () => {} };
            holders.set(file, holder);
            // It may have gone meanwhile.
            holder.disown = page.own(() => void holders.delete(file));
            return true;
        },
        release: (page, path) => {
            for (const [file, holder] of holders) {
                if (holder.page !== page || holder.path !== path) continue;
                holder.disown();
                holders.delete(file);
            }
        },
        isEdited: async (_page, path) => holders.has(await realPathOf(path)),
        showWhereOpen: async (page, path, objID) => {
            const holder = holders.get(await realPathOf(path));
            if (!holder || (holder.page === page && holder.path === path)) return false;
            holder.page.emit(projectFileWanted, { filePath: holder.path, objID });
            return true;
        }
    });
    const clipboard = pages.mirror(projectClipboardMirror);
    pages.serve(projectClipboardService, { write: (_page, text) => clipboard.change({ text }) });
}
