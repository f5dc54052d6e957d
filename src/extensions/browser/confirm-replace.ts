/*
 * Supplies the three decisions an installation needs when some version of the extension is already
 * there. Each one words what is installed and leaves the rest to a shared question, whose answer
 * becomes true or false.
 */
import type { InstallDecisions } from '../../platform/browser/extensions/install-extension.ts';
import { type ExtensionDescriptor, getExtensionTitle } from '../../platform/common/extensions/extension-descriptor.ts';
import { showMessageBox } from '../../ui/browser/dialog/message-box.tsx';

type ReplaceDecisions = Pick<InstallDecisions, 'confirmReplaceNewerVersion' | 'confirmReplaceOlderVersion' | 'confirmReplaceTheSameVersion'>;

/** Asks before an installed version is replaced. `kind` names in the question what is installed. */
export function confirmReplace(kind: string): ReplaceDecisions {
    const ask = async (extension: ExtensionDescriptor, isInstalled: string) => {
        const answer = await showMessageBox({
            type: 'question',
            message: `You are about to install version ${extension.version} of the '${getExtensionTitle(extension)}' ${kind}.`,
            detail: `${isInstalled}\nClick 'OK' to replace the installed version.\nClick 'Cancel' to stop the installation.`,
            buttons: ['OK', 'Cancel'],
            cancelId: 1
        });
        // The answer is the index of a button, so 0 is OK. Anything else, including the index
        // given as `cancelId`, leaves the installed version in place.
        return answer === 0;
    };
    // The first argument is what would be installed, the second what is there now, so the version
    // in the detail comes from the second.
    return {
        confirmReplaceNewerVersion: (extension, { version }) => ask(extension, `The newer version ${version} is already installed.`),
        confirmReplaceOlderVersion: (extension, { version }) => ask(extension, `The older version ${version} is already installed.`),
        confirmReplaceTheSameVersion: extension => ask(extension, 'That version is already installed.')
    };
}
