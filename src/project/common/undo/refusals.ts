import { indexAround } from '../model/guarded-changes.ts';
import { getProjectStore, type QelNode } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';
import { visitObjects } from '../model/visit-objects.ts';
import { getProject } from '../project/project-helpers.ts';
import type { UndoManager } from './undo-manager.ts';

/** Takes changes of the place. No file would get those of a project that this one only uses. */
export function undoManagerFor(place: QelNode): UndoManager {
    const { _isReadOnly, projectName } = getProject(place);
    if (_isReadOnly) throw new Error(`"${projectName}" is only used by this project. Open it to change it.`);
    return getProjectStore(place).undoManager;
}

/** An object in two places would be written twice, with one id. */
export function refuseSecondPlace(objects: readonly QelObject[]): void {
    const seen = new Set<QelObject>();
    for (const newObject of objects)
        for (const object of visitObjects(newObject)) {
            if (seen.has(object) || isStanding(object)) throw new Error('The object has a place in the project already: remove it there first.');
            seen.add(object);
        }
}

/** Whether the object stands in its project now. */
export function isStanding(object: QelObject): boolean {
    return indexAround(object)?.holds(object) ?? false;
}
