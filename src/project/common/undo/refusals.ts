import { indexAround } from '../model/guarded-changes.ts';
import type { QelObject } from '../model/qel-object.ts';
import { visitObjects } from '../model/visit-objects.ts';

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
