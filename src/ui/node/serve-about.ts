import { stat } from 'node:fs/promises';
import { fetchUrlOrReadFromCache } from '../../base/node/fetch-url.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { aboutService, PRODUCT_LINKS } from '../common/about.ts';

/** Answers what the About box asks. */
export function serveAbout(pages: Pages): void {
    pages.serve(aboutService, {
        buildTime: async () => (await stat(process.argv[1]!)).mtimeMs,
        listReleases: () => fetchUrlOrReadFromCache(PRODUCT_LINKS.releaseList, 'json')
    });
}
