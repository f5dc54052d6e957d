/*
 * Opens a floating panel with the extensions list and answers with the name of the extension
 * chosen there. The dialog passes nothing to the list, so the choice travels through the store:
 * the function sets filter, exclusions and selection before the panel is shown, and the observing
 * component reads the selection to decide whether Select can be used.
 */
import { observer } from 'mobx-react-lite';
import { extensions } from '../../platform/browser/extensions/extensions.ts';
import { Button } from '../../ui/browser/action/button.tsx';
import { showDialog } from '../../ui/browser/dialog/show-dialog.tsx';
import { ViewFilter } from '../common/extensions-versions.ts';
import { ExtensionsList } from './extensions-list.tsx';
import { extensionsManagerStore as store } from './extensions-manager-store.ts';

/**
 * Lets the user choose an installed project extension and gives its name. The given names are left out. Nothing is ever
 * answered when the dialog is closed without a choice.
 */
export function showSelectProjectExtensionDialog(extensionNames: readonly string[]): Promise<string> {
    store.switchToProjectExtensions();
    store.select({ chosenFilter: ViewFilter.ALL, excludeExtensions: extensionNames });
    // This is a second call so that the first node is read after the filter and exclusions are
    // stored; with no node left, the selection is undefined.
    store.select({ selectedExtension: store.extensionNodes[0]?.data });
    return new Promise(resolve => {
        const select = (name: string) => {
            resolve(name);
            panel?.close();
        };
        const [panel] = showDialog(<SelectProjectExtensionDialog onSelect={select} onCancel={() => panel?.close()} />, {
            floatingPanel: {
                id: 'select-project-extension-dialog',
                title: 'Select Project Editor Extension',
                width: Math.min(1024, innerWidth * 0.9),
                height: Math.min(600, innerHeight * 0.9),
                modeless: true,
                // The exclusions lie in the shared store and would outlast the panel, so they are
                // taken back here.
                onclosed: () => store.select({ excludeExtensions: undefined })
            }
        });
    });
}

const SelectProjectExtensionDialog = observer(function SelectProjectExtensionDialog(props: { onSelect: (name: string) => void; onCancel: () => void }) {
    // Undefined while nothing is selected or the id isn't registered; the button is then disabled,
    // which is what makes the assertion below hold.
    const installed = store.selectedExtension && extensions.get(store.selectedExtension.id);
    return (
        <div className="extensions-dialog">
            <div className="extensions-body">
                <ExtensionsList />
            </div>
            <footer>
                <Button onClick={props.onCancel}>Cancel</Button>
                <Button color="primary" disabled={!installed} onClick={() => props.onSelect(installed!.name)}>
                    Select
                </Button>
            </footer>
        </div>
    );
});
