import { join } from 'node:path';
import type { Pages } from '../../../platform/node/messages/pages.ts';
import type { ContentHost } from '../../../platform/node/server/content-host.ts';
import { instrumentExtensionsService, readCommandSet } from '../../common/extension/instrument-extensions-service.ts';

/** Gives the pages the command sets of extensions, and shows their help from an origin of its own. */
export function serveInstrumentExtensions(pages: Pages, contentHost: ContentHost, findFolder: (extensionId: string) => string | undefined): void {
    const addresses = new Map<string, string>();
    const docsUrlOf = (folder: string) => {
        const known = addresses.get(folder);
        if (known !== undefined) return known;
        const address = contentHost.serveFolder(join(folder, 'docs')).url.replace(/\/$/, '');
        addresses.set(folder, address);
        return address;
    };
    pages.serve(instrumentExtensionsService, {
        loadCommands: (_, extensionId) => {
            const folder = findFolder(extensionId);
            if (folder === undefined) throw new Error('The extension of this instrument is not installed');
            return readCommandSet({ folder, docsUrl: docsUrlOf(folder) });
        }
    });
}
