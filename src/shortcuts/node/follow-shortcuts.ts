import { unsavedCopiesOf } from '../common/shortcut.ts';
import { shortcutsStore } from '../common/shortcuts-store.ts';

/** What wasn't saved of a shortcut goes with it when it goes for good. */
export function followShortcuts(removeUnsavedCopy: (name: string) => Promise<void>): void {
    const remove = (name: string) => removeUnsavedCopy(name).catch(error => console.error("An unsaved copy can't be removed:", error));
    const deleteObject = (gone: { id?: string; name?: string }) => {
        // Of one that went to the trash all is told.
        if (gone.id !== undefined && gone.name === undefined) Object.values(unsavedCopiesOf(gone.id)).forEach(remove);
    };
    shortcutsStore.watch({ createObject() {}, updateObject() {}, deleteObject }, { skipInitialQuery: true });
}
