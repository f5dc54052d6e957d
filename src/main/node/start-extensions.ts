/*
 * Sets up one registry of extensions and connects to it what pages use to see, install and look up
 * extensions. The registry is returned because shortcuts and instruments look up extensions in it
 * too.
 */
import { dirname, join } from 'node:path';
import { sourceRootDir } from '../../base/node/application-folder.ts';
import { serveCatalog } from '../../extensions/node/serve-catalog.ts';
import { instrumentExtensionKind } from '../../instrument/node/extension/instrument-extension-kind.ts';
import { serveInstrumentExtensions } from '../../instrument/node/extension/serve-instrument-extensions.ts';
import type { SettingsState } from '../../platform/common/settings/settings-service.ts';
import type { ExtensionsRegistry } from '../../platform/node/extensions/extensions-registry.ts';
import { registerExtensionKind } from '../../platform/node/extensions/load-extension.ts';
import { serveExtensions } from '../../platform/node/extensions/serve-extensions.ts';
import type { MirrorSource } from '../../platform/node/messages/mirrors.ts';
import type { Notices } from '../../platform/node/messages/notices.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import type { ApplicationServer } from '../../platform/node/server/application-server.ts';

interface Surroundings {
    pages: Pages;
    notices: Notices;
    server: ApplicationServer;
    settings: MirrorSource<SettingsState>;
    userDataFolder: string;
}

/** Loads the extensions while the start goes on, and lets pages install others. */
export function startExtensions({ pages, notices, server, settings, userDataFolder }: Surroundings): ExtensionsRegistry {
    // Comes before the registry, so that instrument extensions are a known kind when the first
    // folder is loaded.
    registerExtensionKind(instrumentExtensionKind);
    // Installed extensions live in the user data folder. The shipped ones come from `resources`, a
    // sibling of the source folder.
    const registry = serveExtensions(pages, notices, server.routes, {
        folder: join(userDataFolder, 'extensions'),
        shippedFolder: join(dirname(sourceRootDir()), 'resources', 'extensions')
    });
    // Asks the registry at each call, because extensions come and go while the application runs.
    // An id that isn't installed gives `undefined`.
    serveInstrumentExtensions(pages, server.content, id => registry.get(id)?.installationFolderPath);
    serveCatalog(pages, server.routes, { registry, settings, userDataFolder });
    return registry;
}
