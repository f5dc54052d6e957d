import { getProjectStore } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';
import { replaceObjectReference } from './reference-search.ts';

/** Gives an object a new name, and lets everything that names it follow, in one undo step. */
export function renameObject(object: QelObject, newName: string, propertyName = 'name'): void {
    const store = getProjectStore(object);
    store.undoManager.inGroup(() => {
        replaceObjectReference(object, newName);
        store.updateObject(object, { [propertyName]: newName });
    });
}
