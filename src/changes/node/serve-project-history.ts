/*
 * Connects pages with git's knowledge in two ways: the history is answered as a message, while the
 * content of a revision is streamed over HTTP, since it may be requested by address.
 */
import type { Pages } from '../../platform/node/messages/pages.ts';
import { HttpError, type HttpRoutes } from '../../platform/node/server/routes.ts';
import { projectHistoryService, REVISION_ADDRESS } from '../common/project-history-service.ts';
import { openRevision, readProjectHistory } from './project-history.ts';

/** Tells pages what git knows of the files of projects. */
export function serveProjectHistory(pages: Pages, routes: HttpRoutes): void {
    pages.serve(projectHistoryService, { read: (_page, projectFilePath) => readProjectHistory(projectFilePath) });
    routes.get(REVISION_ADDRESS, async ({ query }) => {
        const [file = '', hash, path] = ['file', 'hash', 'path'].map(name => query.get(name) ?? undefined);
        // With only one of hash and path the staged file comes. A failure to open becomes a 404
        // that carries its reason.
        const body = await openRevision(file, hash !== undefined && path !== undefined ? { hash, path } : undefined).catch(error => {
            throw new HttpError(404, (error as Error).message);
        });
        // The staged file can change under the same address.
        return { type: 'application/octet-stream', body, headers: { 'cache-control': 'no-store' } };
    });
}
