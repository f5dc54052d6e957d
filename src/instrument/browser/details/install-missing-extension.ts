import { extensionsManagerStore } from '../../../extensions/browser/extensions-manager-store.ts';
import { downloadAndInstallExtension } from '../../../extensions/browser/install-from-catalog.ts';
import * as toast from '../../../ui/browser/toast/toast.tsx';
import type { InstrumentObject } from '../instrument-object.ts';

/** Installs what the instrument lacks from the catalog. The instrument takes it up by itself. */
export async function installMissingExtension({ instrumentExtensionId }: InstrumentObject): Promise<void> {
    const offered = extensionsManagerStore.getExtensionVersionsById(instrumentExtensionId);
    if (!offered) {
        toast.error('Instrument extension not found!');
        return;
    }
    const id = toast.info('Installing...', { autoClose: false });
    // Whatever goes wrong stands in the toast by then.
    const installed = await downloadAndInstallExtension(offered.latestVersion, id).catch(() => undefined);
    if (installed) toast.update(id, { render: 'Extensions successfully installed!', type: 'success', autoClose: 500 });
}
