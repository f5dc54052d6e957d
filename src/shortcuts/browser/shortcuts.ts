import '../../platform/browser/database/connect.ts';
import type { StoreWriter } from '../../platform/common/database/database-backend.ts';
import { createStoreObjectsCollection } from '../../platform/common/database/objects-collection.ts';
import type { IShortcut, ShortcutChanges } from '../common/shortcut.ts';
import { shortcutsStore } from '../common/shortcuts-store.ts';

const collection = createStoreObjectsCollection<IShortcut>();

/** Every stored shortcut by its id. A shortcut that changes is a new record here. */
export const shortcuts = collection.objects;

/** Completes when the shortcuts of the database are there. */
export const shortcutsReady: Promise<void> = shortcutsStore.watch(collection).ready;

/** For the transactions of those who know what else belongs to the change. Answers the new id. */
export const addShortcut = (writer: StoreWriter, { id, ...shortcut }: IShortcut): string => writer.create(shortcutsStore, shortcut);

/** Fields that are absent keep their values. */
export function updateShortcut(writer: StoreWriter, changes: ShortcutChanges): void {
    // The user may have done that in another window while he edited it here.
    if (!shortcuts.has(changes.id)) throw new Error('This shortcut has been deleted meanwhile.');
    writer.update(shortcutsStore, changes);
}

export const deleteShortcut = (writer: StoreWriter, { id }: { id: string }): void => writer.delete(shortcutsStore, { id });
