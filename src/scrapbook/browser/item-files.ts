import '../../editor/browser/connect-project-files.ts';
import { projectFiles, provideProjectFiles } from '../../project/common/store/project-files.ts';
import { isInScrapbook } from '../../project/common/store/file-paths.ts';
import type { ProjectBytes } from '../common/scrapbook-services.ts';
import { getScrapbookName, parseItemUrl } from './item-links.ts';
import { model } from './scrapbook-manager.ts';
import type { ScrapbookItem } from './scrapbook-store.ts';

/* An item's project is opened, edited and saved like that of a file, as long as its scrapbook is the open one. */

async function findItem(url: string): Promise<ScrapbookItem> {
    if (!parseItemUrl(url)) throw new Error('Not a scrapbook item');
    await model.opened();
    const item = model.findItem(url);
    if (!item) throw new Error('Scrapbook item not found');
    return item;
}

const readItem = async (url: string) => model.store.readProject(await findItem(url));

function getScrapbookItemTabTitle(url: string): string {
    const link = parseItemUrl(url);
    if (!link) return url;
    void model.opened();
    return `${model.findItem(url)?.name ?? '[NOT FOUND]'} - ${getScrapbookName(link.filePath)} - Scrapbook Item`;
}

const files = projectFiles();

provideProjectFiles({
    ...files,
    fetch: async url => (isInScrapbook(url) ? (await readItem(url)).project : files.fetch(url)),
    write: async (path, data) => (isInScrapbook(path) ? model.store.setItemQelProject(await findItem(path), data as string | ProjectBytes) : files.write(path, data)),
    findVersion: async (path, withDigest) => {
        if (!isInScrapbook(path)) return files.findVersion!(path, withDigest);
        const { digest } = await readItem(path);
        return { stamp: digest, digest };
    },
    titleOf: getScrapbookItemTabTitle
});
