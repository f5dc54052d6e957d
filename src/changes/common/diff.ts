import { objectToJS } from '../../project/common/file/object-writer.ts';
import { UnknownObject } from '../../project/common/file/unknown-object.ts';
import type { ClassInfo, PropertyInfo } from '../../project/common/model/class-info.ts';
import { isObjectList, rawElements } from '../../project/common/model/object-list.ts';
import { getClassInfo } from '../../project/common/model/object-tree.ts';
import { PropertyType } from '../../project/common/model/property-type.ts';
import { QelObject } from '../../project/common/model/qel-object.ts';
import { isNode } from '../../project/common/model/visit-objects.ts';
import { Project } from '../../project/common/project/project.ts';
import {
    type ArrayChanges,
    ArrayElementAdded,
    ArrayElementRemoved,
    ArrayElementUpdated,
    ArrayPropertyValueUpdated,
    ArrayShuffled,
    type ObjectChanges,
    type ObjectPropertyChange,
    ObjectPropertyValueUpdated,
    PropertyValueAdded,
    PropertyValueRemoved,
    PropertyValueUpdated,
    storedValue
} from './change-records.ts';

/** Finds what differs between two states of an object, in steps. Without a state before, all that it has was added. */
export function* diffObject(objectBefore: QelObject | undefined, objectAfter: QelObject): Generator<void, ObjectChanges> {
    const changes: ObjectPropertyChange[] = [];
    for (const propertyInfo of getComparedProperties(objectBefore, objectAfter)) {
        const before = objectBefore && storedValue(objectBefore, propertyInfo);
        const after = storedValue(objectAfter, propertyInfo);
        if (before === after) continue;
        const change = yield* diffValue(propertyInfo, objectBefore, objectAfter, before, after);
        if (change) changes.push(change);
    }
    return { objectBefore, objectAfter, changes };
}

function* diffValue(
    propertyInfo: PropertyInfo,
    objectBefore: QelObject | undefined,
    objectAfter: QelObject,
    before: unknown,
    after: unknown
): Generator<void, ObjectPropertyChange | undefined> {
    if (before === undefined) return new PropertyValueAdded(objectBefore, objectAfter, propertyInfo);
    if (after === undefined) return new PropertyValueRemoved(objectBefore, objectAfter, propertyInfo);
    if (isObjectList(before) && isObjectList(after)) {
        // Most lists of a project are empty.
        if (!rawElements(before).length && !rawElements(after).length) return undefined;
        const arrayChanges = yield* diffArray(propertyInfo, before, after);
        const isDifferent = arrayChanges.changes.length > 0 || arrayChanges.shuffled;
        return isDifferent ? new ArrayPropertyValueUpdated(objectBefore!, objectAfter, propertyInfo, arrayChanges) : undefined;
    }
    if (before instanceof QelObject && after instanceof QelObject) {
        const objectChanges = yield* diffObject(before, after);
        return objectChanges.changes.length ? new ObjectPropertyValueUpdated(objectBefore!, objectAfter, propertyInfo, objectChanges) : undefined;
    }
    return textOf(before) === textOf(after) ? undefined : new PropertyValueUpdated(objectBefore, objectAfter, propertyInfo);
}

export function* diffArray(propertyInfo: PropertyInfo, arrayBefore: QelObject[], arrayAfter: QelObject[]): Generator<void, ArrayChanges> {
    const [before, after] = [rawElements(arrayBefore), rawElements(arrayAfter)];
    const indexesBefore = new Map(before.map(({ objID }, index) => [objID, index]));
    const changes: ArrayChanges['changes'] = [];
    let isShuffled = false;
    for (const [index, element] of after.entries()) {
        const indexBefore = indexesBefore.get(element.objID);
        if (indexBefore === undefined) {
            changes.push(new ArrayElementAdded(arrayBefore, arrayAfter, propertyInfo, -1, index));
            continue;
        }
        indexesBefore.delete(element.objID);
        isShuffled ||= indexBefore !== index;
        const objectChanges = yield* diffObject(before[indexBefore], element);
        if (objectChanges.changes.length) changes.push(new ArrayElementUpdated(arrayBefore, arrayAfter, propertyInfo, indexBefore, index, objectChanges));
        yield;
    }
    for (const index of indexesBefore.values()) changes.push(new ArrayElementRemoved(arrayBefore, arrayAfter, propertyInfo, index, -1));
    const hasOthers = changes.some(change => !(change instanceof ArrayElementUpdated));
    const shuffled = isShuffled && !hasOthers ? new ArrayShuffled(arrayBefore, arrayAfter, propertyInfo) : undefined;
    return { arrayBefore, arrayAfter, changes, shuffled };
}

const comparedProperties = new WeakMap<ClassInfo, readonly PropertyInfo[]>();

function getComparedProperties(before: QelObject | undefined, after: QelObject): readonly PropertyInfo[] {
    const classInfo = getClassInfo(after);
    let properties = comparedProperties.get(classInfo);
    if (!properties) {
        const isOfHistory = ({ name }: PropertyInfo) => after instanceof Project && name === 'changes';
        properties = classInfo.properties.filter(propertyInfo => !propertyInfo.computed && !isOfHistory(propertyInfo));
        comparedProperties.set(classInfo, properties);
    }
    const holdsUnknown = classInfo.isPlaceholder || after instanceof UnknownObject;
    return holdsUnknown ? [...properties, ...getUnknownProperties(properties, before, after)] : properties;
}

/** An object of a class that isn't known holds all that was stored. */
function getUnknownProperties(known: readonly PropertyInfo[], before: QelObject | undefined, after: QelObject): PropertyInfo[] {
    const names = new Set([...Object.keys(after._qel_values), ...Object.keys(before?._qel_values ?? {})]);
    names.delete('objID');
    for (const { name } of known) names.delete(name);
    return Array.from(names, name => ({ name, type: PropertyType.Any }));
}

function textOf(value: unknown): string {
    return JSON.stringify(isNode(value) ? objectToJS(value) : value);
}
