/*
 * Joins the groups that all instruments share with the choice that one instrument makes among
 * them. The groups themselves are read and changed through the shared functions; enabling one only
 * changes the instrument's own list, from which isGroupEnabled reads. The instrument is looked up
 * in the tab at each call, as it can be absent.
 */
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { transaction } from '../../../platform/common/database/transaction.ts';
import { addGroup, deleteGroup, groups, updateGroup } from '../../../shortcuts/browser/groups.ts';
import type { IGroupsStore } from '../../../shortcuts/browser/stores.ts';
import type { ShortcutGroup } from '../../../shortcuts/common/shortcut.ts';

/** The user's groups, and which of them the instrument of one tab shows. */
export class GroupsStore implements IGroupsStore {
    readonly groups = groups;
    readonly addGroup = addGroup;
    readonly updateGroup = updateGroup;
    readonly deleteGroup = deleteGroup;
    readonly #tab: { readonly instrument: InstrumentObject | undefined };

    constructor(tab: { readonly instrument: InstrumentObject | undefined }) {
        this.#tab = tab;
    }

    /**
     * Groups are matched by name, not by id; without an instrument none is enabled.
     */
    isGroupEnabled = ({ name }: ShortcutGroup): boolean => this.#tab.instrument?.selectedShortcutGroups.includes(name) ?? false;

    async enableGroup({ name }: ShortcutGroup, enabled: boolean): Promise<void> {
        const { instrument } = this.#tab;
        if (!instrument) return;
        if (enabled) await transaction('Add shortcut group to instrument', writer => instrument.addShortcutGroupToInstrument(name, writer));
        else await transaction('Remove shortcut group from instrument', writer => instrument.removeShortcutGroupFromInstrument(name, writer));
    }
}
