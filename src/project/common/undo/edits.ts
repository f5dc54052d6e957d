import { runInAction } from 'mobx';
import { groupBy } from '../../../base/common/group-by.ts';
import { createObject } from '../file/create-object.ts';
import { objectToJS } from '../file/object-writer.ts';
import type { JsonObject, Move, PropertyInfo } from '../model/class-info.ts';
import { getTypeClass } from '../model/class-registry.ts';
import type { NewValues } from '../model/new-values.ts';
import { createObjectList, insertElements } from '../model/object-list.ts';
import { allowChanges } from '../model/guarded-changes.ts';
import { getClassInfo, getObjectStore, getParentNotObservable, getPropertyInfo } from '../model/object-tree.ts';
import { QelObject } from '../model/qel-object.ts';
import { findPropertyByNameInObject } from '../model/value-object.ts';
import { isNode, valueOf } from '../model/visit-objects.ts';
import { addObject, addObjects, deleteObject, deleteObjects, insertObject, insertObjectAfter, insertObjectBefore } from './commands.ts';
import { getChangedStore, undoManagerFor } from './changed-store.ts';
import { setValues, updateObject } from './update-command.ts';

/*
 * How users and features change a project: the commands, with what the classes ask for around them. Each call is one undo step,
 * or a part of the group that is open.
 */

/** New values by the names of their fields, or by paths such as "definition.MAIN.color". */
export type Changes<T> = NewValues<T> & { readonly [path: `${string}.${string}`]: unknown };

export function addToProject<Element extends QelObject, T extends Element>(parent: Element[], object: T): T {
    return prepared(parent, [object], ([object]) => addObject(parent, object as T));
}

export function addAllToProject<Element extends QelObject, T extends Element>(parent: Element[], objects: T[]): T[] {
    return prepared(parent, objects, objects => addObjects(parent, objects));
}

export function insertIntoProject<Element extends QelObject, T extends Element>(parent: Element[], index: number, object: T): T {
    return prepared(parent, [object], ([object]) => insertObject(parent, index, object as T));
}

export function insertBeforeInProject<T extends QelObject>(sibling: QelObject, object: T): T {
    return prepared(getParentNotObservable(sibling) as QelObject[], [object], ([object]) => insertObjectBefore(sibling, object as T));
}

export function insertAfterInProject<T extends QelObject>(sibling: QelObject, object: T): T {
    return prepared(getParentNotObservable(sibling) as QelObject[], [object], ([object]) => insertObjectAfter(sibling, object as T));
}

/** Lets the list prepare what comes from elsewhere. An object that only changes its place in the list stays as it is. */
function prepared<T extends QelObject, Result>(list: QelObject[], objects: T[], add: (objects: T[]) => Result): Result {
    const interceptAddObject = getPropertyInfo(list)?.interceptAddObject;
    if (!interceptAddObject) return add(objects);
    const prepare = (object: T) => (getParentNotObservable(object) === list ? object : (interceptAddObject(list, object) as T));
    return undoManagerFor(list).inGroup(() => add(objects.map(prepare)));
}

/** Keys may lead into plain records: "definition.MAIN.color". Names that can't be set are left out with a note on the console. */
export function updateInProject<T extends QelObject>(object: T, values: Changes<NoInfer<T>>): void {
    updateObject(object, toChanges(object, values));
}

/**
 * For the few changes that are saved and yet no step of the user's work, such as how a view shows the document. They mark the project
 * as modified; undo passes over them.
 */
export function updateWithoutUndo<T extends QelObject>(object: T, values: Changes<NoInfer<T>>): void {
    runInAction(() => {
        allowChanges(() => setValues(object, toChanges(object, values)));
        getChangedStore(object).changedWithoutUndo();
    });
}

function toChanges(object: QelObject, values: Readonly<Record<string, unknown>>): Record<string, unknown> {
    const changes: Record<string, unknown> = {};
    for (const [path, value] of Object.entries(values)) {
        const [name, ...steps] = path.split('.');
        const propertyInfo = findPropertyByNameInObject(object, name);
        if (!propertyInfo) console.error('ignored unknown property', path);
        else if (propertyInfo.computed && !propertyInfo.modifiable) console.warn('ignored computed property', path);
        else if (!steps.length) changes[name] = toValue(object, propertyInfo, value, true);
        else {
            const record = withValueAt(changes[name] ?? valueOf(object, propertyInfo), steps, value);
            changes[name] = toValue(object, propertyInfo, record, false);
        }
    }
    return changes;
}

/** Makes project objects of the JSON that is given for an Object or Array property. */
function toValue(object: QelObject, propertyInfo: PropertyInfo, value: unknown, freshIds: boolean): unknown {
    const typeClass = getTypeClass(propertyInfo);
    if (!typeClass || value === undefined || value === null || isNode(value)) return value;
    if (Array.isArray(value) && value[0] instanceof QelObject) return toObjectList(value);
    return createObject(getObjectStore(object), value as JsonObject, typeClass, propertyInfo.name, freshIds);
}

/** Removes what refers to the objects, and then those of them that are still there. */
export function deleteFromProject(objects: readonly QelObject[]): void {
    if (objects.length < 2) {
        for (const object of objects) deleteOneFromProject(object);
        return;
    }
    undoManagerFor(objects[0]).inGroup(() => {
        for (const [classInfo, alike] of groupBy(objects, getClassInfo)) classInfo.deleteObjectsRefHook?.(alike);
        for (const object of objects) getClassInfo(object).deleteObjectRefHook?.(object);
        deleteObjects(objects.filter(object => getClassInfo(object).deleteObjectFilterHook?.(object) !== false));
    });
}

/** Removes one object; with a drop place it is only being moved. */
export function deleteOneFromProject(object: QelObject, options?: Move): void {
    undoManagerFor(object).inGroup(() => {
        getClassInfo(object).deleteObjectRefHook?.(object, options);
        deleteObject(object);
    });
}

function toObjectList(objects: QelObject[]): QelObject[] {
    const list = createObjectList();
    insertElements(list, 0, objects);
    return list;
}

function withValueAt(record: unknown, steps: string[], value: unknown): JsonObject {
    const copy: JsonObject = record instanceof QelObject ? objectToJS(record) : structuredClone(record ?? {});
    const last = steps.at(-1)!;
    let place = copy;
    for (const step of steps.slice(0, -1)) place = place[step] ??= {};
    if (value === undefined) delete place[last];
    else place[last] = value;
    return copy;
}
