/*
 * Answers the pages' requests about instrument extensions. An extension id is turned into its
 * folder first; the folder then gets an address from the content host, for its help or for its
 * simulator, and the command set is read with links that lead to the help. Addresses are kept for
 * as long as the service lives, so asking again gives the same one.
 */
import { join } from 'node:path';
import type { Pages } from '../../../platform/node/messages/pages.ts';
import type { ContentHost } from '../../../platform/node/server/content-host.ts';
import { instrumentExtensionsService, readCommandSet } from '../../common/extension/instrument-extensions-service.ts';

/** Gives the pages the command sets of extensions, and shows their help from an origin of its own. */
export function serveInstrumentExtensions(pages: Pages, contentHost: ContentHost, findFolder: (extensionId: string) => string | undefined): void {
    // Addresses by folder. Help is kept under the folder "docs" and the simulator under the
    // extension's folder itself, so the two of one extension don't collide.
    const addresses = new Map<string, string>();
    // Calls `serve` the first time a folder is asked for, and answers from the map afterwards.
    const getAddress = (folder: string, serve: (folder: string) => { url: string }) => {
        const address = addresses.get(folder) ?? serve(folder).url;
        addresses.set(folder, address);
        return address;
    };
    // Links are made by adding "/" and the page, so an address that ends in a slash would give two
    // in a row.
    const docsUrlOf = (folder: string) => getAddress(join(folder, 'docs'), docs => contentHost.serveFolder(docs)).replace(/\/$/, '');
    // Throws before anything is served or read, so the page that asked gets the message.
    const getFolder = (extensionId: string) => {
        const folder = findFolder(extensionId);
        if (folder === undefined) throw new Error('The extension of this instrument is not installed');
        return folder;
    };
    pages.serve(instrumentExtensionsService, {
        loadCommands: (_, extensionId) => {
            const folder = getFolder(extensionId);
            return readCommandSet({ folder, docsUrl: docsUrlOf(folder) });
        },
        findSimulator: (_, extensionId) => getAddress(getFolder(extensionId), folder => contentHost.serveProgram(folder))
    });
}
