import type { Store } from '../../common/database/store.ts';

/** What wasn't saved of a record goes with it when it goes for good. The records have names. */
export function dropCopiesWith(store: Store, copiesOf: (id: string) => readonly string[], removeUnsavedCopy: (name: string) => Promise<void>): void {
    const remove = (name: string) => removeUnsavedCopy(name).catch(error => console.error("An unsaved copy can't be removed:", error));
    const deleteObject = (gone: { id?: string; name?: string }) => {
        // Of one that went to the trash all is told.
        if (gone.id !== undefined && gone.name === undefined) copiesOf(gone.id).forEach(remove);
    };
    store.watch({ createObject() {}, updateObject() {}, deleteObject }, { skipInitialQuery: true });
}
