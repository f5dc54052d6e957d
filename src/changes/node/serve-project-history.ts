import type { Pages } from '../../platform/node/messages/pages.ts';
import { HttpError, type HttpRoutes } from '../../platform/node/server/routes.ts';
import { projectHistoryService, REVISION_ADDRESS } from '../common/project-history-service.ts';
import { openRevision, readProjectHistory } from './project-history.ts';

const SIDES = [1, 2, 3] as const;

/** Tells pages what git knows of the files of projects. */
export function serveProjectHistory(pages: Pages, routes: HttpRoutes): void {
    pages.serve(projectHistoryService, { read: (_page, projectFilePath) => readProjectHistory(projectFilePath) });
    routes.get(REVISION_ADDRESS, async ({ query }) => {
        const [file = '', hash, path, side] = ['file', 'hash', 'path', 'side'].map(name => query.get(name) ?? undefined);
        const revision = hash !== undefined && path !== undefined ? { hash, path } : SIDES.find(each => String(each) === side);
        const body = await openRevision(file, revision).catch(error => {
            throw new HttpError(404, (error as Error).message);
        });
        return { type: 'application/octet-stream', body, headers: { 'cache-control': 'no-store' } };
    });
}
