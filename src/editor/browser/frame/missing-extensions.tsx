import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { delay } from '../../../base/common/delay.ts';
import { extensionsManagerStore } from '../../../extensions/browser/extensions-manager-store.ts';
import { downloadAndInstallExtension } from '../../../extensions/browser/install-from-catalog.ts';
import type { ExtensionDescriptor } from '../../../platform/common/extensions/extension-descriptor.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import * as toast from '../../../ui/browser/toast/toast.tsx';
import type { EditorSession } from '../session/editor-session.ts';
import './missing-extensions.css';

/** Of an extension that is known, the version to install. */
function findInstallable(name: string): ExtensionDescriptor | undefined {
    const all = extensionsManagerStore.extensionsVersionsCatalogBuilder.extensionsVersions;
    return all.find(({ versionInFocus }) => versionInFocus.name === name)?.versionInFocus;
}

/** Stands in place of the editor while a project lacks extensions that it names. */
export const MissingExtensions = observer(function MissingExtensions({ session }: { session: EditorSession }) {
    const names = session.store.project!.missingExtensions.map(({ extensionName }) => extensionName!);
    const installable = names.filter(findInstallable);
    const install = async (wanted: readonly string[]) => {
        for (const name of wanted) {
            const id = toast.info('Updating...', { autoClose: false });
            await delay(500);
            // The toast says what has failed.
            await downloadAndInstallExtension(findInstallable(name)!, id).catch(() => undefined);
        }
        const isLacking = session.store.project!.missingExtensions.some(({ extensionName }) => findInstallable(extensionName!));
        if (!isLacking) await session.reloadProject();
    };
    return (
        <section className="missing-extensions">
            <h2>{names.length > 1 ? 'Install missing extensions:' : 'Install missing extension:'}</h2>
            <ul>
                {names.map(name => (
                    <li key={name}>
                        <span>{name}</span>
                        {installable.includes(name) ? (
                            <Button color="primary" size="small" onClick={() => void install([name])}>
                                Install
                            </Button>
                        ) : (
                            <em>Unknown extension</em>
                        )}
                    </li>
                ))}
            </ul>
            <footer>
                <Button size="small" onClick={() => runInAction(() => (session.missingExtensionsResolved = true))}>
                    Edit Project
                </Button>
                {installable.length > 0 && (
                    <Button color="primary" size="small" onClick={() => void install(installable)}>
                        Install All
                    </Button>
                )}
            </footer>
        </section>
    );
});
