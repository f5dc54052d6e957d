/*
 * Builds the toolbar dropdown that offers three targets for the selected history items. Each entry
 * hands the store and the selection to one of the export functions, which ask for the rest
 * themselves.
 */
import type { ReactNode } from 'react';
import type { HistoryItem } from '../../history/browser/model/history-item.ts';
import type { Store } from '../../platform/common/database/store.ts';
import { DropdownIconAction, DropdownItem } from '../../ui/browser/action/dropdown-actions.tsx';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { addToExistingNotebook, addToNewNotebook, exportActivityLogItems } from './export-items.tsx';
import { notebooks } from './notebooks.ts';

/** In the toolbar of every history: takes the selected items into a notebook. */
export function exportTool({ store, selection }: { store: Store; selection: readonly HistoryItem[] }): ReactNode {
    // With nothing selected there is no button at all, so the export functions aren't called from
    // here with an empty list.
    if (selection.length === 0) return null;
    // The three export functions share one signature, so the type of one stands for all. Clicks
    // don't wait for the promise; tellFailure takes what is thrown.
    const item = (text: string, take: typeof addToNewNotebook) => <DropdownItem text={text} onClick={() => void tellFailure(() => take(store, selection))} />;
    return (
        <DropdownIconAction icon="material:library_add" title="Export selected history items to notebook" hasArrow>
            {item('Export as notebook file', exportActivityLogItems)}
            {item('Export to a new notebook', addToNewNotebook)}
            {notebooks.size > 0 && item('Export to an existing notebook', addToExistingNotebook)}
        </DropdownIconAction>
    );
}
