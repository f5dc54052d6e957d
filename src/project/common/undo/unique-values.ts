/*
 * Makes values unique in two rounds: first the new objects themselves against the list they go
 * into, then all that is tracked inside them against the whole project. Both rounds go through
 * `settle`, which picks a value, writes it into the object at once and notes the change. Sets of
 * taken values grow as the work goes on, so new objects also stay apart from each other.
 */
import { guid } from '../../../base/common/guid.ts';
import type { PropertyInfo } from '../model/class-info.ts';
import { allowChanges, indexAround } from '../model/guarded-changes.ts';
import { trackedPropertiesOf } from '../model/object-index.ts';
import { getClassInfo, getObjectStore } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import type { QelObject } from '../model/qel-object.ts';
import { TakenValues } from '../model/taken-values.ts';
import { valueOf, visitObjects } from '../model/visit-objects.ts';

/**
 * A property that both rounds change has two entries, and the `oldValue` of the second is the
 * `value` of the first. Only going backwards leads to the start.
 */
interface ChangedValue {
    object: QelObject;
    name: string;
    oldValue: unknown;
    value: unknown;
}

/** Gives objects that are about to be added the values of their own that their classes ask for. Answers what it has changed. */
export function ensureUniqueProperties(parent: readonly QelObject[], newObjects: readonly QelObject[]): ChangedValue[] {
    const changes: ChangedValue[] = [];
    const settle = (object: QelObject, propertyInfo: PropertyInfo, added: TakenValues, present?: TakenValues) => {
        const { name, type, makeUnique } = propertyInfo;
        const oldValue = valueOf(object, propertyInfo);
        // A GUID is always replaced, even if nobody else has it. Other values stay if they are
        // free.
        const free = type === PropertyType.GUID ? guid() : added.findFree(oldValue, present);
        const value = makeUnique && free !== oldValue ? makeUnique() : free;
        // Kept values are added too, or a later new object could keep the same one.
        added.add(value);
        if (value === oldValue) return;
        allowChanges(() => Object.assign(object, { [name]: value }));
        changes.push({ object, name, oldValue, value });
    };

    const inList = new Map<string, TakenValues>();
    for (const object of newObjects)
        for (const propertyInfo of getClassInfo(object).properties) {
            const { name, unique, uniqueIdentifier } = propertyInfo;
            if (!unique && !uniqueIdentifier) continue;
            // The list is read once for each name. If it holds 'a' and two new objects come with
            // 'a', the second also has to avoid what the first has got.
            if (!inList.has(name)) inList.set(name, takenIn(parent, name));
            settle(object, propertyInfo, inList.get(name)!);
        }

    // What isn't placed yet was made for a project.
    const index = () => indexAround(parent) ?? getObjectStore(parent as QelObject[]).project!._objectsMap;
    // Here the key is the property's record, not its name: properties of different classes may
    // share a name without sharing their values.
    const inProject = new Map<PropertyInfo, TakenValues>();
    for (const { object, propertyInfo } of valuesUniqueInProject(newObjects)) {
        if (!inProject.has(propertyInfo)) inProject.set(propertyInfo, new TakenValues());
        const present = index().getTakenValues(propertyInfo);
        settle(object, propertyInfo, inProject.get(propertyInfo)!, present);
    }
    return changes;
}

/** A value that no object of the list holds under that name. */
export function getUniquePropertyValue(objects: readonly QelObject[], name: string, value: unknown): any {
    // Nothing is reserved: a value has to be placed in the list before the next one is asked for.
    return takenIn(objects, name).findFree(value);
}

const takenIn = (objects: readonly QelObject[], name: string) =>
    new TakenValues(objects.map(object => (object as unknown as Record<string, unknown>)[name]));

function* valuesUniqueInProject(newObjects: readonly QelObject[]): Generator<{ object: QelObject; propertyInfo: PropertyInfo }> {
    for (const newObject of newObjects)
        for (const object of visitObjects(newObject))
            for (const propertyInfo of trackedPropertiesOf(object)) if (propertyInfo.uniqueInProject) yield { object, propertyInfo };
}
