/*
 * Gathers the project extensions installed in the user data folder, imports their code and answers
 * lookups by name from one map. Importing this module is enough to connect it, but no folder is
 * read before the first `load`. The other lookups see just what that load has put into the map, so
 * it has to be awaited before them.
 */
import { join } from 'node:path';
import { messageOf } from '../../base/common/error-message.ts';
import { connectExtensions } from '../../pages/common/actions/extension-contributions.ts';
import { type ExtensionCode, importExtensionCode } from '../../platform/common/extensions/extension-code.ts';
import { type ExtensionDescriptor, PROJECT_EXTENSION } from '../../platform/common/extensions/extension-descriptor.ts';
import { getModuleAddress } from '../../platform/node/extensions/code-module.ts';
import { ExtensionFolders } from '../../platform/node/extensions/extension-folders.ts';
import { loadExtension, type LoadedExtension } from '../../platform/node/extensions/load-extension.ts';
import { PackageManager } from '../../platform/node/extensions/package-manager.ts';
import { findUserDataFolder } from '../../platform/node/user-data.ts';

/*
 * Projects that are opened without a window use the same extensions as in one. What is installed is only read: the application may be
 * changing it.
 */

const installed = new Map<string, { descriptor: ExtensionDescriptor; code: ExtensionCode | string }>();

/**
 * Kept after the first call, so that all callers await one and the same load. A load that has
 * failed stays here too and isn't tried again.
 */
let loading: Promise<void> | undefined;

connectExtensions({
    load: () => (loading ??= loadAll()),
    find: name => installed.get(name)?.descriptor,
    // Expects a descriptor that `find` has returned; another name throws here.
    getCode: ({ name }) => installed.get(name)!.code,
    // Nobody is there to answer.
    showGenericDialog: () => Promise.reject()
});

async function loadAll(): Promise<void> {
    const own = join(findUserDataFolder(), 'extensions');
    const packages = new PackageManager(own);
    // Packages that can't be listed count as none, while a failure to list the own folders rejects
    // the whole load.
    const folders = [...(await new ExtensionFolders(own, '').list()), ...(await packages.getPackageFolders().catch(() => []))];
    for (const folder of folders) {
        const extension = await loadExtension(folder).catch(error => console.log(`The extension in "${folder}" is left out. ${messageOf(error)}`));
        if (extension?.descriptor.extensionType === PROJECT_EXTENSION) await add(extension, [folder, join(own, 'node_modules')]);
    }
}

async function add({ descriptor, codeFile }: LoadedExtension, folders: string[]): Promise<void> {
    await import('../../platform/common/extensions/extension-helpers.ts');
    // A failed import leaves its message in place of the code, so the extension is still found by
    // name.
    const code = await getModuleAddress(codeFile!, folders).then(importExtensionCode).catch(messageOf);
    installed.set(descriptor.name, { descriptor, code });
}
