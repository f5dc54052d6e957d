import { stat } from 'node:fs/promises';
import { join } from 'node:path';
import { sourceRootDir } from '../../base/node/application-folder.ts';
import { fetchUrlOrReadFromCache } from '../../base/node/fetch-url.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { aboutService, PRODUCT_LINKS } from '../common/about.ts';

/** Answers what the About box asks. */
export function serveAbout(pages: Pages): void {
    pages.serve(aboutService, {
        // Whatever has started it: `npm start` loads it from a script that is older.
        buildTime: async () => (await stat(join(sourceRootDir(), 'main.cjs'))).mtimeMs,
        listReleases: () => fetchUrlOrReadFromCache(PRODUCT_LINKS.releaseList, 'json')
    });
}
