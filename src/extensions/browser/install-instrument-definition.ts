/*
 * Opens a toast, hands the file to the shared installer with checks for instrument definitions,
 * and turns each outcome into a final update of that toast. The callbacks may refuse the file
 * while the installer runs, and isRefused carries this to the code after it.
 */
import { installExtension } from '../../platform/browser/extensions/install-extension.ts';
import { getExtensionTitle, INSTRUMENT_EXTENSION_TYPE } from '../../platform/common/extensions/extension-descriptor.ts';
import * as toast from '../../ui/browser/toast/toast.tsx';
import type { ToastType } from '../../ui/browser/toast/toasts.ts';
import { confirmReplace } from './confirm-replace.ts';

/** Installs the description of an instrument from a file. One toast tells how it goes, and how it ended. */
export async function importInstrumentDefinitionAsExtension(filePath: string): Promise<void> {
    const id = toast.info('Importing...', { autoClose: false });
    const end = (type: ToastType, render: string, autoClose = 5000) => toast.update(id, { type, render, autoClose });
    // An undefined result can mean a refusal or a cancellation. Without this flag "Import
    // canceled" would overwrite the reason for a refusal.
    let isRefused = false;
    const refuse = (reason: string) => {
        isRefused = true;
        end('error', reason);
    };
    try {
        const extension = await installExtension(filePath, {
            checkExtensionType: type => {
                if (type !== INSTRUMENT_EXTENSION_TYPE) refuse('This is not an instrument definition file.');
                // True exactly when the file has been refused.
                return isRefused;
            },
            notFound: () => refuse('This is not a valid instrument definition file.'),
            ...confirmReplace('instrument definition extension')
        });
        if (extension) end('success', `Instrument definition "${getExtensionTitle(extension)}" imported`);
        else if (!isRefused) end('info', 'Import canceled', 500);
    } catch (error) {
        console.error(error);
        end('error', (error as Error).message);
    }
}
