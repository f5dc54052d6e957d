/*
 * Supplies the stores behind the page for shared shortcuts and groups, and the switch between its
 * two lists. Shortcuts without a group or with an instrument's group are filtered out. Edits and
 * deletions run in one transaction and reach the matching copies as well, so a row that stands for
 * several copies changes as a whole.
 */
import { computed, observable } from 'mobx';
import { transaction } from '../../platform/common/database/transaction.ts';
import { isSameShortcutFromDifferentExtension } from '../common/is-same-shortcut-from-different-extension.ts';
import { type IShortcut, isInstrumentGroup } from '../common/shortcut.ts';
import { addGroup, deleteGroup, groups, updateGroup } from './groups.ts';
import type { ShortcutsOrGroups } from './list-state.ts';
import { addShortcut, deleteShortcut, shortcuts, updateShortcut } from './shortcuts.ts';
import type { IGroupsStore, IShortcutsStore } from './stores.ts';

/** What the page "Shortcuts and Groups" shows. */
export const shortcutsOrGroups: ShortcutsOrGroups = observable.box(true);

/** Every shortcut that more than one instrument can have. */
export const allShortcuts = computed(
    () => new Map([...shortcuts].filter(([, { groupName }]) => groupName !== '' && !isInstrumentGroup(groupName)))
);

/** The copies of a shortcut that other versions of its extension have brought. */
function getOtherCopies(id: string): IShortcut[] {
    // An id that is not stored matches nothing, so the result is an empty list.
    const stored = shortcuts.get(id);
    return [...allShortcuts.get().values()].filter(other => stored && other.id !== id && isSameShortcutFromDifferentExtension(stored, other));
}

export const pageShortcutsStore: IShortcutsStore = {
    get shortcuts() {
        return allShortcuts.get();
    },
    isScpiInstrument: true,
    addShortcut: shortcut => transaction('Add shortcut', writer => addShortcut(writer, shortcut)),
    updateShortcut: changes =>
        transaction('Edit shortcut', writer => {
            // The group and originalId are left out of what the copies get: each copy keeps its
            // own.
            const { originalId, groupName, ...common } = changes;
            // The copies are looked up before the first update, while the match can still be made
            // on the record as it was stored.
            const copies = getOtherCopies(changes.id);
            updateShortcut(writer, changes);
            for (const { id } of copies) updateShortcut(writer, { ...common, id });
        }),
    deleteShortcut: shortcut =>
        transaction('Delete shortcut', writer => {
            // The array is complete before the loop deletes anything, so the copies are found
            // while the shortcut is still there.
            for (const each of [shortcut, ...getOtherCopies(shortcut.id)]) deleteShortcut(writer, each);
        })
};

export const pageGroupsStore: IGroupsStore = { groups, addGroup, updateGroup, deleteGroup };
