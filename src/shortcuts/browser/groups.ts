import { changeGroupNameInInstruments, deleteGroupInInstruments, instrumentsReady } from '../../instrument/browser/instruments.ts';
import { createStoreObjectsCollection } from '../../platform/common/database/objects-collection.ts';
import { transaction } from '../../platform/common/database/transaction.ts';
import { groupsStore } from '../common/groups-store.ts';
import type { IShortcut, ShortcutGroup } from '../common/shortcut.ts';
import { deleteShortcut, shortcuts, shortcutsReady, updateShortcut } from './shortcuts.ts';

const collection = createStoreObjectsCollection<ShortcutGroup>();

/** The user's groups by id. */
export const groups = collection.objects;

const ready = Promise.all([groupsStore.watch(collection).ready, shortcutsReady, instrumentsReady]);

const shortcutsOf = (groupName: string): IShortcut[] => [...shortcuts.values()].filter(shortcut => shortcut.groupName === groupName);

export const addGroup = ({ name }: ShortcutGroup): Promise<string> =>
    transaction('Add shortcuts group', writer => writer.create(groupsStore, { name }));

/** A new name goes to the group's shortcuts and to the instruments that have chosen the group, in the same step of undo. */
export async function updateGroup({ id, name }: ShortcutGroup): Promise<void> {
    await ready;
    const oldName = groups.get(id)?.name;
    await transaction('Edit shortcuts group', writer => {
        writer.update(groupsStore, { id, name });
        if (oldName === undefined || oldName === name) return;
        for (const shortcut of shortcutsOf(oldName)) updateShortcut(writer, { id: shortcut.id, groupName: name });
        changeGroupNameInInstruments(writer, oldName, name);
    });
}

/** Its shortcuts go with it, and no instrument has it chosen any more. */
export async function deleteGroup({ id, name }: ShortcutGroup): Promise<void> {
    await ready;
    await transaction('Delete shortcuts group', writer => {
        writer.delete(groupsStore, { id });
        for (const shortcut of shortcutsOf(name)) deleteShortcut(writer, shortcut);
        deleteGroupInInstruments(writer, name);
    });
}
