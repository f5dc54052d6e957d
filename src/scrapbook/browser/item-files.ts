/*
 * Puts itself between the editor and its project files, so that addresses of scrapbook items are
 * read, written and titled here while other paths go on to the earlier functions. An item of the
 * open scrapbook is handled through the store in memory, one of another scrapbook through the
 * services that work on its file. `findItem` makes that choice for reading and writing, `findName`
 * for titles.
 */
import { observable, runInAction } from 'mobx';
import '../../editor/browser/connect-project-files.ts';
import { projectFiles, provideProjectFiles } from '../../project/common/store/project-files.ts';
import { isInScrapbook } from '../../project/common/store/file-paths.ts';
import { changeItem, type ProjectBytes, readItemProject, readScrapbook } from '../common/scrapbook-services.ts';
import { getScrapbookName, parseItemUrl } from './item-links.ts';
import { model } from './scrapbook-manager.ts';
import { type ScrapbookItem, toProjectBytes } from './scrapbook-store.ts';

/* An item's project is opened, edited and saved like that of a file, whichever scrapbook is the open one. */

const NOT_FOUND = '[NOT FOUND]';

/** An item of the open scrapbook, or where one of another stands. */
async function findItem(url: string): Promise<ScrapbookItem | { path: string; id: string }> {
    const link = parseItemUrl(url);
    if (!link) throw new Error('Not a scrapbook item');
    await model.opened();
    // The open scrapbook is known only after the wait above. An item elsewhere is answered as a
    // path and an id, and callers tell the two cases apart by `path`.
    if (link.filePath !== model.selectedFile) return { path: link.filePath, id: link.id };
    const item = model.findItem(url);
    if (!item) throw new Error('Scrapbook item not found');
    return item;
}

async function readItem(url: string): Promise<{ project: ProjectBytes; digest: string }> {
    const item = await findItem(url);
    return 'path' in item ? readItemProject(item) : model.store.readProject(item);
}

async function writeItem(url: string, data: string | ProjectBytes): Promise<void> {
    const item = await findItem(url);
    if (!('path' in item)) return model.store.setItemQelProject(item, data);
    // The project is read first for its digest, which goes along as the state that the change
    // starts from.
    const { digest } = await readItemProject(item);
    await changeItem({ ...item, from: { digest }, to: { project: toProjectBytes(data) } });
}

/** The names of items whose scrapbook isn't the open one, by their addresses. */
const namesElsewhere = observable.map<string, string>();
/**
 * Addresses whose scrapbook has been asked for. Titles are worked out often, and without this each
 * time would read the file again.
 */
const asked = new Set<string>();

function findName(url: string, { filePath, id }: { filePath: string; id: string }): string {
    if (filePath === model.selectedFile) {
        // It may be renamed before another scrapbook is opened.
        asked.delete(url);
        return model.findItem(url)?.name ?? NOT_FOUND;
    }
    // Waits until a scrapbook is open, as before that nobody knows whether the item is in it. A
    // missing item and a failed reading end the same way, as not found.
    if (model.selectedFile !== undefined && !asked.has(url)) {
        asked.add(url);
        readScrapbook({ path: filePath, mayCreate: false })
            .then(items => items.find(item => item.id === id)?.name ?? NOT_FOUND)
            .catch(() => NOT_FOUND)
            .then(name => runInAction(() => namesElsewhere.set(url, name)));
    }
    // Shows dots until the name arrives. The map is observable, so a title drawn by an observer
    // then changes by itself.
    return namesElsewhere.get(url) ?? '…';
}

function getScrapbookItemTabTitle(url: string): string {
    const link = parseItemUrl(url);
    if (!link) return url;
    // Starts the opening without waiting, as a title is needed at once. An item `Buttons` in
    // `Parts` gets `Buttons - Parts - Scrapbook Item`.
    void model.opened();
    return `${findName(url, link)} - ${getScrapbookName(link.filePath)} - Scrapbook Item`;
}

/**
 * Taken before they are replaced below; otherwise other paths would lead back here without end.
 */
const files = projectFiles();

provideProjectFiles({
    ...files,
    fetch: async (url, projectPath) => (isInScrapbook(url) ? (await readItem(url)).project : files.fetch(url, projectPath)),
    write: async (path, data) => (isInScrapbook(path) ? writeItem(path, data as string | ProjectBytes) : files.write(path, data)),
    findVersion: async (path, withDigest) => {
        if (!isInScrapbook(path)) return files.findVersion!(path, withDigest);
        // Items have no file time of their own here, so the digest serves as the stamp too. It is
        // found by reading the item, even if no digest was asked for.
        const { digest } = await readItem(path);
        return { stamp: digest, digest };
    },
    titleOf: getScrapbookItemTabTitle
});
