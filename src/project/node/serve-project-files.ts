import type { Pages } from '../../platform/node/messages/pages.ts';
import { projectFilesService } from '../common/store/project-files-service.ts';
import { nodeProjectFiles } from './project-files.ts';

/** Lets pages open and save projects. */
export function serveProjectFiles(pages: Pages): void {
    pages.serve(projectFilesService, {
        read: (_page, path) => nodeProjectFiles.read(path),
        fetch: (_page, url) => nodeProjectFiles.fetch(url),
        write: (_page, path, data) => nodeProjectFiles.write(path, data),
        exists: (_page, path) => nodeProjectFiles.exists(path)
    });
}
