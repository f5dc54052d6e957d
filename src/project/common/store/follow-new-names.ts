import type { QelObject } from '../model/qel-object.ts';
import { visitObjects } from '../model/visit-objects.ts';
import type { Project } from '../project/project.ts';
import { nameOf, replaceObjectReferences } from '../search/reference-search.ts';
import type { ProjectStore } from './project-store.ts';

/** Another project, which this one uses, was read again: where objects have new names there, this one goes on with them. To be called while the names still lead to the old state. */
export function followNewNames(store: ProjectStore, before: Project, now: Project): void {
    if (!store.canEdit || store.runtime) return;
    const newNames = new Map<QelObject, string>();
    for (const object of visitObjects(before)) {
        const same = now._objectsMap.get(object.objID);
        const [oldName, newName] = [nameOf(object), same && nameOf(same)];
        if (oldName && newName && newName !== oldName) newNames.set(object, newName);
    }
    if (newNames.size) store.undoManager.inGroup(() => replaceObjectReferences(newNames, undefined, store.project));
}
