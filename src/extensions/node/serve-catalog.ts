/*
 * Answers pages that ask for the extensions catalog, its pictures and its packages. The list joins
 * the entries kept from the online catalog with those shipped with the application, and points
 * pictures to a route served here, which finds the entry again by id and version. Packages go
 * through the message service instead: a downloaded file is handed out only when its digest fits,
 * and is remembered together with its removal until it is discarded.
 */
import { isSafePictureAddress } from '../../base/common/safe-pictures.ts';
import { removeFile } from '../../base/node/files.ts';
import { withShownTexts } from '../../platform/common/extensions/extension-descriptor.ts';
import { settingsMirror } from '../../platform/common/settings/settings-service.ts';
import type { ExtensionsRegistry } from '../../platform/node/extensions/extensions-registry.ts';
import { loadExtension } from '../../platform/node/extensions/load-extension.ts';
import { CatalogFiles } from '../../platform/node/catalogs/catalog-files.ts';
import { download } from '../../platform/node/catalogs/download.ts';
import { catalogImplementation, fetchPicture, progressOf } from '../../platform/node/catalogs/serve-online-catalog.ts';
import type { MirrorSource } from '../../platform/node/messages/mirrors.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { fileAnswer } from '../../platform/node/server/folder-files.ts';
import type { HttpRoutes } from '../../platform/node/server/routes.ts';
import { CATALOG_ADDRESS, type CatalogEntry, catalogService } from '../common/catalog.ts';

const PICTURES = `${CATALOG_ADDRESS}pictures/`;

export interface CatalogSources {
    registry: ExtensionsRegistry;
    settings: MirrorSource<(typeof settingsMirror)['initial']>;
    userDataFolder: string;
}

/** Lets pages see what can be installed: the extensions that come with the application, and those of the online catalog. */
export function serveCatalog(pages: Pages, routes: HttpRoutes, { registry, settings, userDataFolder }: CatalogSources): void {
    const files = new CatalogFiles({ folder: userDataFolder, name: 'catalog', getUrl: () => settings.state.catalogUrl, toEntry: toCatalogEntry });
    // The kept copy belongs to the former address, so it is dropped when a patch names this
    // setting; other patches leave it alone.
    settings.subscribe(patch => void ('catalogUrl' in patch && files.clear()));

    // Started once and not awaited here: both routes await the same promise, so the shipped
    // folders are loaded a single time.
    const shipped = loadShipped(registry);
    routes.get(CATALOG_ADDRESS, async () => {
        const entries = [...(await files.readSound()), ...(await shipped).map(({ entry }) => entry)];
        return { type: 'application/json; charset=utf-8', body: JSON.stringify(entries.map(withPictureAddress)) };
    });
    routes.getForElements(PICTURES, async ({ query }) => {
        const isAskedFor = ({ id, version }: CatalogEntry) => id === query.get('id') && version === query.get('version');
        // The online entry is asked first; when there is none, or it has no picture, the shipped
        // one of the same id and version is tried.
        const { image } = (await files.readSound()).find(isAskedFor) ?? {};
        if (image) return fetchPicture(files.getAddress(image), settings.state.catalogUrl);
        const own = (await shipped).find(({ entry }) => isAskedFor(entry));
        return own?.entry.image ? fileAnswer(own.folder, own.entry.image) : undefined;
    });

    const downloads = new Map<string, () => void>();
    pages.serve(catalogService, {
        ...catalogImplementation(files),
        downloadPackage: async (page, url, expected, transfer) => {
            const { path, sha256 } = await download(files.getAddress(url), progressOf(page, transfer));
            // Nobody waits for the removal, so a failure has to be caught here and is only logged.
            const remove = () => void removeFile(path).catch(error => console.error(`Removing ${path} failed:`, error));
            if (sha256 !== expected) {
                remove();
                return null;
            }
            downloads.set(path, remove);
            // Registered with the page besides the explicit discardPackage; whichever comes second
            // finds no entry in the map and does nothing.
            page.own(() => discard(path));
            return path;
        },
        discardPackage: (_, path) => discard(path)
    });
    const discard = (path: string) => {
        // Only paths that downloadPackage recorded are in the map, so another path removes
        // nothing.
        downloads.get(path)?.();
        downloads.delete(path);
    };
}

async function loadShipped({ folders }: ExtensionsRegistry): Promise<{ entry: CatalogEntry; folder: string }[]> {
    // A folder that can't be loaded gives undefined and is left out below, instead of failing the
    // whole list.
    const found = await Promise.all(
        (await folders.listShipped()).map(async folder => ({ folder, loaded: await loadExtension(folder).catch(() => undefined) }))
    );
    return found.flatMap(({ folder, loaded }) => {
        if (!loaded) return [];
        // The folder path is taken out because isInstalled goes by it: with it, a shipped entry
        // would count as installed.
        const { installationFolderPath, ...descriptor } = loaded.descriptor;
        return { folder, entry: { ...descriptor, brivon: {}, isShipped: true } };
    });
}

/** Pages show pictures of the application's own address only. */
function withPictureAddress({ image, ...entry }: CatalogEntry): CatalogEntry {
    if (typeof image !== 'string' || !image) return entry;
    if (image.startsWith('data:')) return isSafePictureAddress(image) ? { ...entry, image } : entry;
    // Id "a" in version "1.0.0" becomes "/extensions/catalog/pictures/?id=a&version=1.0.0";
    // URLSearchParams escapes what an address can't hold as it is.
    return { ...entry, image: `${PICTURES}?${new URLSearchParams({ id: entry.id, version: entry.version })}` };
}

/** As in a package, the name is the id where there is none. */
function toCatalogEntry(value: any): CatalogEntry | undefined {
    const id = value?.id ?? value?.name;
    const texts = [id, value?.name, value?.version, value?.extensionType];
    // The texts are checked first, so a null value fails there and its brivon is never read. The
    // type of null is "object" too, hence the extra comparison.
    const isEntry = texts.every(text => typeof text === 'string') && typeof value.brivon === 'object' && value.brivon !== null;
    return isEntry ? withShownTexts<CatalogEntry>({ ...value, id }) : undefined;
}
