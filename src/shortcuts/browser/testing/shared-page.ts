/*
 * Runs both sides of the application in one test process: the main process's keeper of shortcuts
 * and the page's modules share a database in memory and one set of mirrors. Installing or
 * uninstalling an extension here changes the known extensions, then the mirror that pages see, and
 * finally calls the listeners that the keeper has registered.
 */
import { expect, vi } from 'vitest';
import { instrumentStore } from '../../../instrument/common/instrument-store.ts';
import { setDatabaseBackend } from '../../../platform/common/database/database-backend.ts';
import type { ExtensionDescriptor } from '../../../platform/common/extensions/extension-descriptor.ts';
import { extensionsMirror } from '../../../platform/common/extensions/extensions-service.ts';
import { ApplicationDatabase } from '../../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../../platform/node/database/main-backend.ts';
import { createMainProcessModule } from '../../../platform/node/database/testing/main-process-module.ts';
import { Pages } from '../../../platform/node/messages/pages.ts';
import { groupsStore } from '../../common/groups-store.ts';
import { shortcutsStore } from '../../common/shortcuts-store.ts';
import { keepShortcuts } from '../../node/keep-shortcuts.ts';

type Listener<About extends unknown[]> = (...about: About) => unknown;

/**
 * Lets the modules of pages work in this process, on a database in memory, and answers the main process's side. Import
 * those modules afterwards.
 */
export function becomePage() {
    const pages = new Pages();
    const stores = [instrumentStore, shortcutsStore, groupsStore];
    const database = new ApplicationDatabase(':memory:', { stores });
    // Set before any page module is loaded, because `shortcuts.ts` begins to watch its store on
    // import. Whatever asks for a worker fails.
    setDatabaseBackend(createMainBackend(database, () => Promise.reject(new Error('no workers'))));
    vi.doMock('../../../platform/browser/messages/main-process.ts', () => createMainProcessModule(pages));
    // Imported by page modules for its effect alone; being empty here, it leaves the backend set
    // above in place.
    vi.doMock('../../../platform/browser/database/connect.ts', () => ({}));

    const extensions = new Map<string, ExtensionDescriptor>();
    const listeners: { installed?: Listener<[ExtensionDescriptor, ExtensionDescriptor | undefined]>; uninstalled?: Listener<[string]> } = {};
    // Registers its listeners during this call, which is why `install` and `uninstall` can rely on
    // them.
    keepShortcuts(pages, database, {
        get: id => extensions.get(id),
        onExtensionInstalled: listener => ((listeners.installed = listener), () => {}),
        onExtensionUninstalled: listener => ((listeners.uninstalled = listener), () => {})
    });
    const mirror = pages.mirror(extensionsMirror);
    return {
        database,
        /** Completes when the page knows the extension. Without `isNew` it was there before shortcuts were. */
        async install(extension: Pick<ExtensionDescriptor, 'id' | 'properties'>, { isNew = true } = {}): Promise<void> {
            // The given extension is spread last, so it can override these defaults.
            const descriptor = { name: extension.id, version: '1', extensionType: 'zidi', ...extension };
            // Read before the map is overwritten; undefined at a first installation.
            const replaced = extensions.get(extension.id);
            extensions.set(extension.id, descriptor);
            mirror.change({ [extension.id]: descriptor });
            if (isNew) listeners.installed!(descriptor, replaced);
            // Imported only now, when the mocks are in place.
            const page = await import('../../../platform/browser/extensions/extensions.ts');
            await vi.waitFor(() => expect(page.extensions.get(extension.id)).toEqual(descriptor));
        },
        uninstall(id: string): void {
            extensions.delete(id);
            // Null takes the entry out of the mirror.
            mirror.change({ [id]: null });
            listeners.uninstalled!(id);
        }
    };
}
