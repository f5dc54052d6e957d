import { delay } from '../../../base/common/delay.ts';
import { extensionsManagerStore } from '../../../extensions/browser/extensions-manager-store.ts';
import { downloadAndInstallExtension } from '../../../extensions/browser/install-from-catalog.ts';
import type { ExtensionDescriptor } from '../../../platform/common/extensions/extension-descriptor.ts';
import * as toast from '../../../ui/browser/toast/toast.tsx';
import type { EditorSession } from '../session/editor-session.ts';

/** Of an extension that is known, the version to install. */
export function findInstallable(name: string): ExtensionDescriptor | undefined {
    const all = extensionsManagerStore.extensionsVersionsCatalogBuilder.extensionsVersions;
    return all.find(({ versionInFocus }) => versionInFocus.name === name)?.versionInFocus;
}

/** Installs extensions that the project lacks. With the last one of them the project is read again. */
export async function installMissingExtensions(session: EditorSession, names: readonly string[]): Promise<void> {
    for (const name of names) {
        const id = toast.info('Updating...', { autoClose: false });
        await delay(500);
        // The toast says what has failed.
        await downloadAndInstallExtension(findInstallable(name)!, id).catch(() => undefined);
    }
    const isLacking = session.store.project!.missingExtensions.some(findInstallable);
    if (!isLacking) await session.reloadProject();
}
