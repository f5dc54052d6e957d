/*
 * Gives the actions of pages access to the extensions of projects. Importing the module is enough
 * to connect them: load fills a map with the code of each project extension, and getCode later
 * answers from it without waiting.
 */
import { connectExtensions } from '../../../pages/common/actions/extension-contributions.ts';
import { extensionFailures, extensions, tryLoadExtensionCode } from '../../../platform/browser/extensions/extensions.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { ExtensionCode } from '../../../platform/common/extensions/extension-code.ts';
import { type ExtensionDescriptor, PROJECT_EXTENSION } from '../../../platform/common/extensions/extension-descriptor.ts';
import { extensionsService } from '../../../platform/common/extensions/extensions-service.ts';
import { showGenericDialog } from '../../../ui/browser/generic-dialog/show-generic-dialog.tsx';

/** For a project that is read again: those on which somebody works in place are, too. */
export const reloadLinkedExtensions = (): Promise<void> => mainProcess.client(extensionsService).reloadLinkedExtensions();

/**
 * Keyed by the descriptor object, not its id: a new descriptor for the same extension has no code
 * here until load has run again.
 */
const loaded = new Map<ExtensionDescriptor, ExtensionCode>();

connectExtensions({
    async load() {
        const ofProjects = [...extensions.values()].filter(({ extensionType }) => extensionType === PROJECT_EXTENSION);
        await Promise.all(ofProjects.map(async extension => loaded.set(extension, await tryLoadExtensionCode(extension))));
    },
    find: name => [...extensions.values()].find(extension => extension.name === name),
    // A recorded failure wins over loaded code; an extension with neither yields an empty object.
    getCode: extension => extensionFailures.get(extension.id) ?? loaded.get(extension) ?? {},
    showGenericDialog
});
