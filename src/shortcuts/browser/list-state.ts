import { type IObservableValue, makeObservable, observable, action } from 'mobx';
import { isFlag, ViewState } from '../../ui/browser/view-state.ts';

/** True shows the list of shortcuts, false the list of groups. */
export type ShortcutsOrGroups = IObservableValue<boolean>;

export const showExtensionShortcuts = new ViewState('Shortcuts_showExtensionShortcuts', isFlag, true);

/** The selected row of all lists of one kind in this window. */
class SelectedRow {
    id: string | undefined = undefined;
    /** The row that was added last: lists bring it into view. */
    addedId: string | undefined = undefined;

    constructor() {
        makeObservable(this, { id: observable, addedId: observable, select: action, selectAdded: action });
    }

    select(id: string): void {
        this.id = id;
    }

    selectAdded(id: string): void {
        this.id = id;
        this.addedId = id;
    }
}

export const selectedShortcut = new SelectedRow();
export const selectedGroup = new SelectedRow();
