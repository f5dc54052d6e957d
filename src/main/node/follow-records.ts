/*
 * Ties the view state and the unsaved copies, which lie outside of the database, to the shortcuts
 * and lists of the database in use.
 */
import { join } from 'node:path';
import { carryOverViewState } from '../../instrument/node/carry-over-view-state.ts';
import { listsStore, unsavedCopyOf } from '../../instrument-lists/common/lists-store.ts';
import { keyInDatabase, USUAL_DATABASE } from '../../platform/common/database/databases.ts';
import type { ApplicationDatabase } from '../../platform/node/database/application-database.ts';
import { dropCopiesWith } from '../../platform/node/files/drop-copies.ts';
import type { KeptViewState } from '../../platform/node/settings/keep-view-state.ts';
import { unsavedCopiesOf } from '../../shortcuts/common/shortcut.ts';
import { shortcutsStore } from '../../shortcuts/common/shortcuts-store.ts';

interface KeptOutside {
    userDataFolder: string;
    viewState: KeptViewState;
    removeUnsavedCopy: (name: string) => Promise<void>;
}

/** What is kept of records outside of their database stays with them, and goes with them. */
export function followRecords(database: ApplicationDatabase, { userDataFolder, viewState, removeUnsavedCopy }: KeptOutside): void {
    const usualPath = join(userDataFolder, USUAL_DATABASE);
    carryOverViewState(viewState, database, usualPath);
    // The stores name a copy by the id of its record. The path of the database takes part in the
    // key, as the same id can occur in another database.
    const removeCopy = (name: string) => removeUnsavedCopy(keyInDatabase(name, database.path, usualPath));
    // A shortcut can have several unsaved copies. A list has one, hence the array around it below.
    dropCopiesWith(shortcutsStore, id => Object.values(unsavedCopiesOf(id)), removeCopy);
    dropCopiesWith(listsStore, id => [unsavedCopyOf(id)], removeCopy);
}
