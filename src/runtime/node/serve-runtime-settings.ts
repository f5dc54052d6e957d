/*
 * Serves changes to settings files, both as a service for pages and as a POST route, and keeps one
 * JSON file per instrument in a folder under the user's data. Both ways end in the same `change`,
 * which hands the parsed changes to `changeSettingsFile`.
 */
import { mkdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { type HttpRoutes, readBody } from '../../platform/node/server/routes.ts';
import { LONGEST_PROJECT } from '../../project/common/store/project-files.ts';
import { CHANGE_RUNTIME_SETTINGS, runtimeSettingsService } from '../common/settings/settings-service.ts';
import { changeSettingsFile } from '../common/settings/settings-file.ts';

/** Writes what runs keep, for all pages in turn. */
export function serveRuntimeSettings(pages: Pages, routes: HttpRoutes, userDataFolder: string): void {
    const change = (path: string, changes: string) => changeSettingsFile(path, JSON.parse(changes));
    const folder = join(userDataFolder, 'instrument-dashboards');
    // Databases from elsewhere have ids of their own making.
    const fileOf = (uuid: string) => join(folder, `${encodeURIComponent(uuid)}.json`);
    pages.serve(runtimeSettingsService, {
        change: (_page, path, changes) => change(path, changes),
        findFileOfInstrument: async (_page, uuid) => {
            // The folder has to exist before a page learns the path and sends changes for it. With
            // `recursive` an existing folder is no error.
            await mkdir(folder, { recursive: true });
            // An id `a/b` gives `a%2Fb.json`, which stays one name within the folder.
            return fileOf(uuid);
        },
        // With `force`, forgetting an instrument that has no file succeeds too.
        forgetInstrument: (_page, uuid) => rm(fileOf(uuid), { force: true })
    });
    routes.post(CHANGE_RUNTIME_SETTINGS, async ({ query, body }) => {
        await change(query.get('path') ?? '', (await readBody(body, LONGEST_PROJECT)).toString());
        return { type: 'text/plain', body: '' };
    });
}
