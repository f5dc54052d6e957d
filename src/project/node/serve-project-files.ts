/*
 * Answers what pages ask about project files. An HTTP route gives the content of a file, while a
 * message service takes the rest: writing, looking for versions, watching, and the claims of pages
 * on the files they edit. Calls that leave something open, a watch or a served folder, give the
 * page the function that ends it. The text of the clipboard goes into a mirror made for the pages.
 */
import type { Pages } from '../../platform/node/messages/pages.ts';
import type { ContentHost } from '../../platform/node/server/content-host.ts';
import { HttpError, type HttpRoutes } from '../../platform/node/server/routes.ts';
import { projectClipboardMirror, projectClipboardService } from '../common/clipboard/clipboard-service.ts';
import { PROJECT_FILE_ADDRESS, projectFileChanged, projectFilesService } from '../common/store/project-files-service.ts';
import { EditedFiles } from './edited-files.ts';
import { agreeToHost, fetchForProject } from './own-network.ts';
import { isOwnProject } from './project-agreements.ts';
import { nodeProjectFiles, openToRead } from './project-files.ts';

/** Lets pages open and save projects, and copy objects from one to the other. */
export function serveProjectFiles(pages: Pages, routes: HttpRoutes, contentHost: ContentHost): void {
    // A request without a path is tried with an empty one, and a file that can't be opened is
    // answered with 404 and the reason as its text.
    routes.get(PROJECT_FILE_ADDRESS, async ({ query }) => {
        const body = await openToRead(query.get('path') ?? '', { refusesLink: query.has('refusesLink') }).catch(error => {
            throw new HttpError(404, (error as Error).message);
        });
        // A project can be saved again at any time under the same address, so the browser must not
        // keep an answer.
        return { type: 'application/octet-stream', body, headers: { 'cache-control': 'no-store' } };
    });
    // Ends the watches, by page and watch id. Two pages may use the same id, so the page's id is
    // part of the key.
    const watches = new Map<string, () => void>();
    const edited = new EditedFiles();
    pages.serve(projectFilesService, {
        fetch: (_page, url, projectPath) => fetchForProject(url, projectPath),
        agreeToHost: (_page, projectPath, host) => agreeToHost(projectPath, host),
        write: (_page, path, data) => nodeProjectFiles.write(path, data),
        writeBeside: (_page, path, data) => nodeProjectFiles.writeBeside(path, data),
        exists: (_page, path) => nodeProjectFiles.exists(path),
        remove: (_page, path) => nodeProjectFiles.remove(path),
        findVersion: (_page, path, withDigest) => nodeProjectFiles.findVersion(path, withDigest),
        isOwnProject: (_page, path) => isOwnProject(path),
        showFolder: (page, path) => {
            const { url, close } = contentHost.serveFolder(path);
            // The folder is served until close is called, and nothing but the page holds that
            // function.
            page.own(close);
            return url;
        },
        watch: (page, watchId, path) => {
            const stop = nodeProjectFiles.watch(path, () => page.emit(projectFileChanged, watchId));
            const disown = page.own(stop);
            watches.set(`${page.id}/${watchId}`, () => {
                // The page gives up the function first, so that it doesn't stop a second time what
                // is stopped here.
                disown();
                stop();
            });
        },
        unwatch: (page, watchId) => {
            const key = `${page.id}/${watchId}`;
            // An id that isn't watched, or no longer, is passed over.
            watches.get(key)?.();
            watches.delete(key);
        },
        claim: (page, path) => edited.claim(page, path),
        release: (page, path) => edited.release(page, path),
        isEdited: (_page, path) => edited.isEdited(path),
        showWhereOpen: (page, path, objID) => edited.showWhereOpen(page, path, objID)
    });
    const clipboard = pages.mirror(projectClipboardMirror);
    pages.serve(projectClipboardService, { write: (_page, text) => clipboard.change({ text }) });
}
