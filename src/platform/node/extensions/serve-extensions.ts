/*
 * Builds the parts that deal with extensions and answers the calls of pages with them. The
 * installer works on the same registry that is returned, so what pages change shows up there. What
 * a page prepares waits in `preparations` under a word, and the page later accepts or dismisses it
 * by that word. Loading isn't awaited: the caller gets the registry before its extensions are
 * there.
 */
import { extensionsService } from '../../common/extensions/extensions-service.ts';
import type { Notices } from '../messages/notices.ts';
import type { Pages } from '../messages/pages.ts';
import type { HttpRoutes } from '../server/routes.ts';
import { ExtensionFolders } from './extension-folders.ts';
import { ExtensionsRegistry } from './extensions-registry.ts';
import { PackageInstaller } from './package-installer.ts';
import { Preparations } from './preparations.ts';

export interface ExtensionsPlaces {
    /** The folder of the user's extensions. */
    folder: string;
    /** Extensions that come with the application, each in a folder named by its id. */
    shippedFolder: string;
}

/** Loads the extensions, and lets pages install, change and uninstall them. Register the kinds of extensions before. */
export function serveExtensions(pages: Pages, notices: Notices, routes: HttpRoutes, { folder, shippedFolder }: ExtensionsPlaces): ExtensionsRegistry {
    const registry = new ExtensionsRegistry(pages, routes, new ExtensionFolders(folder, shippedFolder));
    const installer = new PackageInstaller(registry);
    const preparations = new Preparations();
    pages.serve(extensionsService, {
        readPackage: async (_, path) => (await installer.read(path)) ?? null,
        // `add` comes only after the installer has finished, so a failed preparation leaves
        // nothing waiting. The page may have closed by then.
        preparePackage: async (page, path, agreed) => preparations.add(page, await installer.prepare(path, agreed)),
        prepareProjectExtension: async (page, source) => preparations.add(page, await installer.prepareProjectExtension(source)),
        acceptPrepared: (_, preparation) => preparations.accept(preparation),
        // `take` removes the entry first: a second call, or one after `accept` or the end of the
        // page, finds nothing and does nothing.
        dismissPrepared: (_, preparation) => preparations.take(preparation)?.dismiss(),
        restoreShipped: (_, id) => installer.restoreShipped(id),
        reloadLinkedExtensions: () => registry.reloadLinked(),
        uninstallExtension: (_, id) => installer.uninstall(id),
        exportExtension: (_, id, path) => installer.export(id, path),
        changeExtensionProperties: (_, id, properties) => installer.changeProperties(id, properties),
        changeExtensionImage: (_, id, path) => installer.changeImage(id, path)
    });
    // All troubles become one notice with a line for each. With none, the length 0 ends the
    // expression and nothing is told.
    void registry.load().then(troubles => troubles.length && notices.tell('extensions', 'warning', troubles.join('\n')));
    return registry;
}
