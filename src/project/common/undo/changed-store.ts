import type { ObjectStore } from '../model/object-store.ts';
import { getObjectStore, type QelNode } from '../model/object-tree.ts';
import type { UndoManager } from './undo-manager.ts';

/** What changes ask of the store in which the project is open. */
export interface ChangedStore {
    /** Takes changes of the place, or throws where it can't be changed. */
    undoManagerFor(place: QelNode): UndoManager;
    /** For changes of the document that no undo step holds. */
    changedWithoutUndo(): void;
}

export const getChangedStore = (place: QelNode): ChangedStore => getObjectStore(place) as ObjectStore & ChangedStore;

export const undoManagerFor = (place: QelNode): UndoManager => getChangedStore(place).undoManagerFor(place);
