import { createHash } from 'node:crypto';
import { mkdir, open, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { unsavedCopiesService } from '../common/store/unsaved-copies-service.ts';

export function serveUnsavedCopies(pages: Pages, userDataFolder: string): void {
    const folder = join(userDataFolder, 'unsaved-projects');
    const copyOf = (path: string) => join(folder, createHash('sha256').update(path).digest('hex').slice(0, 32));
    pages.serve(unsavedCopiesService, {
        find: async (_page, path) => {
            const { size } = await stat(copyOf(path)).catch(() => ({ size: 0 }));
            return size > 0 ? copyOf(path) : undefined;
        },
        prepare: async (_page, path) => {
            await mkdir(folder, { recursive: true, mode: 0o700 });
            // Whoever replaces a file gives the new one its permissions.
            await (await open(copyOf(path), 'a', 0o600)).close();
            return copyOf(path);
        },
        drop: (_page, path) => rm(copyOf(path), { force: true })
    });
}
