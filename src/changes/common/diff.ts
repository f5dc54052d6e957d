/*
 * Compares two states of a project and builds the tree of records that describes the differences.
 * diffObject asks findDifferent for the properties worth a look, and diffValue decides about each,
 * going down through diffArray for lists and diffObject for objects. The first step may name too
 * many properties, as those without a real difference give no record, but it must not miss one.
 * diffProjects compares the pages beforehand and hands the results down, so that the last pass
 * over the whole project finds them ready.
 */
import { objectToJS } from '../../project/common/file/object-writer.ts';
import { UnknownObject } from '../../project/common/file/unknown-object.ts';
import type { ClassInfo, JsonObject, PropertyInfo } from '../../project/common/model/class-info.ts';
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
    earlierValue,
    getKeptElsewhere,
    type ObjectChanges,
    type ObjectPropertyChange,
    ObjectPropertyValueUpdated,
    PropertyValueAdded,
    PropertyValueRemoved,
    PropertyValueUpdated,
    storedValue
} from './change-records.ts';

/** Pages after, with what was found for them already. */
type Known = ReadonlyMap<QelObject, ObjectChanges>;
/**
 * Its identity matters too: diffObject takes this very map as the sign that nothing was compared
 * beforehand.
 */
const NOTHING: Known = new Map();

/** Finds what differs between two states of a project, page by page. Without a state before, all that there is was added. */
export function* diffProjects(before: Project | undefined, after: Project): Generator<void, ObjectChanges> {
    const known = new Map<QelObject, ObjectChanges>();
    for (const page of after.pages) {
        // Looked up by id in the whole project before, so the place of the page doesn't matter
        // here.
        const pageBefore = before?._objectsMap.get(page.objID);
        if (pageBefore) known.set(page, diffObject(pageBefore, page));
        // The caller can pause here between two pages; the comparison of all the rest follows in
        // one go.
        yield;
    }
    return diffObject(before, after, known);
}

export function diffObject(objectBefore: QelObject | undefined, objectAfter: QelObject, known = NOTHING): ObjectChanges {
    const found = known.get(objectAfter);
    // A result counts only for the very pair of objects that it was made from.
    if (found && found.objectBefore === objectBefore) return found;
    // With pages compared beforehand, a look inside would go through them once more, so there a
    // list or object that isn't the very same simply counts as different. Otherwise the deep look
    // avoids making records for what is equal.
    const different = findDifferent(objectBefore, objectAfter, known === NOTHING ? isDifferentInside : isDifferent);
    if (different === NONE) return { objectBefore, objectAfter, changes: NONE };
    const changes: ObjectPropertyChange[] = [];
    for (const propertyInfo of different) {
        const change = diffValue(propertyInfo, objectBefore, objectAfter, known);
        if (change) changes.push(change);
    }
    return { objectBefore, objectAfter, changes };
}

function diffValue(propertyInfo: PropertyInfo, objectBefore: QelObject | undefined, objectAfter: QelObject, known: Known): ObjectPropertyChange | undefined {
    // A value kept elsewhere is worked out for the object after, so that both sides can be
    // compared.
    const before = objectBefore && earlierValue(objectBefore, objectAfter, propertyInfo);
    const after = storedValue(objectAfter, propertyInfo);
    // Only undefined means absent. From null to nothing is a removal, and from nothing to null an
    // addition.
    if (before === undefined) return new PropertyValueAdded(objectBefore, objectAfter, propertyInfo);
    if (after === undefined) return new PropertyValueRemoved(objectBefore, objectAfter, propertyInfo);
    if (isObjectList(before) && isObjectList(after)) {
        const arrayChanges = diffArray(propertyInfo, before, after, known);
        const isChanged = arrayChanges.changes.length > 0 || arrayChanges.shuffled;
        // A value before exists only where there is an object before, hence the assertion.
        return isChanged ? new ArrayPropertyValueUpdated(objectBefore!, objectAfter, propertyInfo, arrayChanges) : undefined;
    }
    if (before instanceof QelObject && after instanceof QelObject) {
        const objectChanges = diffObject(before, after, known);
        return objectChanges.changes.length ? new ObjectPropertyValueUpdated(objectBefore!, objectAfter, propertyInfo, objectChanges) : undefined;
    }
    // Compared as JSON: 1 and "1" differ, and so do records with their keys in another order,
    // while equal records that are separate objects don't.
    return textOf(before) === textOf(after) ? undefined : new PropertyValueUpdated(objectBefore, objectAfter, propertyInfo);
}

/**
 * Pairs the elements by their ids, not by their places. Additions and updates are collected in the
 * order after, removals follow in the order before.
 */
export function diffArray(propertyInfo: PropertyInfo, arrayBefore: QelObject[], arrayAfter: QelObject[], known = NOTHING): ArrayChanges {
    const [before, after] = [rawElements(arrayBefore), rawElements(arrayAfter)];
    // Made only when an element isn't at its old place, so an unchanged list needs no map.
    let places: Map<string, number> | undefined;
    /** Mostly at the same place. */
    const findBefore = (id: string, index: number): number => {
        if (before[index] && idOf(before[index]) === id) return index;
        places ??= new Map(before.map((element, place) => [idOf(element), place]));
        return places.get(id) ?? -1;
    };
    const changes: ArrayChanges['changes'] = [];
    let found = 0;
    let isShuffled = false;
    for (let index = 0; index < after.length; index++) {
        const element = after[index]!;
        const indexBefore = findBefore(idOf(element), index);
        if (indexBefore < 0) {
            changes.push(new ArrayElementAdded(arrayBefore, arrayAfter, propertyInfo, -1, index));
            continue;
        }
        found++;
        // An addition or removal shifts places too, so this alone doesn't prove another order.
        isShuffled ||= indexBefore !== index;
        const objectChanges = diffObject(before[indexBefore], element, known);
        if (objectChanges.changes.length) changes.push(new ArrayElementUpdated(arrayBefore, arrayAfter, propertyInfo, indexBefore, index, objectChanges));
    }
    // When all elements before have found their partner, none can be missing, and the set of ids
    // isn't needed.
    if (found < before.length) {
        const idsAfter = new Set(after.map(idOf));
        for (const [index, element] of before.entries())
            if (!idsAfter.has(idOf(element))) changes.push(new ArrayElementRemoved(arrayBefore, arrayAfter, propertyInfo, index, -1));
    }
    // From [a, b] to [c, a, b], a moves from 0 to 1 and b from 1 to 2, but only because c was
    // added. Another order is therefore told only where both lists have the same elements; updates
    // don't matter for that.
    const hasOthers = changes.some(change => !(change instanceof ArrayElementUpdated));
    const shuffled = isShuffled && !hasOthers ? new ArrayShuffled(arrayBefore, arrayAfter, propertyInfo) : undefined;
    return { arrayBefore, arrayAfter, changes, shuffled };
}

/**
 * Shared by all empty results and recognized by identity, so nothing may be pushed to it.
 */
const NONE: never[] = [];

/**
 * The properties whose values aren't the very same, in the order of the class. Most of what an object could have it hasn't, so its values
 * are looked through and not its properties. What `isDifferent` tells to be different needn't be.
 */
function findDifferent(before: QelObject | undefined, after: QelObject, isDifferent: Compare): readonly PropertyInfo[] {
    const valuesAfter = after._qel_values;
    const valuesBefore = before?._qel_values ?? {};
    let found: ComparedProperty[] = NONE;
    const add = (name: string) => {
        // A name that is neither compared nor held by a placeholder is dropped here, which also
        // keeps out computed properties and the project's changes.
        const property = getComparedProperties(after).get(name) ?? makeUnknownProperty(after, name);
        if (!property) return;
        // The first find starts a list of its own, as NONE must stay empty.
        if (found === NONE) found = [property];
        else found.push(property);
    };
    for (const name in valuesAfter) if (isDifferent(valuesBefore[name], valuesAfter[name])) add(name);
    // The first loop has seen each name that is present after, even with the value undefined; left
    // are those that have gone.
    for (const name in valuesBefore) if (valuesBefore[name] !== undefined && !(name in valuesAfter)) add(name);
    // The stored values tell nothing about these, so they are candidates each time and diffValue
    // compares them.
    if (before) for (const { name } of getKeptElsewhere(after)) add(name);
    if (found.length === 0) return NONE;
    // Properties of placeholders have the order Infinity and come last. Among them the difference
    // is NaN, which sort takes as equal, so they stay in the order found.
    return (found.length > 1 ? found.sort((a, b) => a.order - b.order) : found).map(({ info }) => info);
}

type Compare = (before: unknown, after: unknown) => boolean;

/** Most lists of a project are empty. */
const isDifferent = (before: unknown, after: unknown): boolean =>
    before !== after && !(Array.isArray(before) && Array.isArray(after) && rawElements(before).length === 0 && rawElements(after).length === 0);

/** The same with a look into objects and lists: most that an object holds hasn't changed, and nothing has to be made to find that. */
function isDifferentInside(before: unknown, after: unknown): boolean {
    if (before === after) return false;
    if (typeof before !== 'object' || typeof after !== 'object' || !before || !after) return true;
    // An object against anything else is different without a look inside.
    if (before instanceof QelObject || after instanceof QelObject) return !(before instanceof QelObject && after instanceof QelObject) || isObjectDifferent(before, after);
    if (!Array.isArray(before) || !Array.isArray(after)) return Array.isArray(before) || Array.isArray(after) || isRecordDifferent(before as JsonObject, after as JsonObject);
    const [elementsBefore, elementsAfter] = [rawElements(before), rawElements(after)];
    if (elementsBefore.length !== elementsAfter.length) return true;
    // Compared place by place. As the ids are among the values, the same elements in another order
    // are different too.
    for (let index = 0; index < elementsAfter.length; index++) if (isDifferentInside(elementsBefore[index], elementsAfter[index])) return true;
    return false;
}

/** As their texts are: the order counts. */
function isRecordDifferent(before: JsonObject, after: JsonObject): boolean {
    const [namesBefore, namesAfter] = [Object.keys(before), Object.keys(after)];
    // {a: 1, b: 2} and {b: 2, a: 1} have equally many names, but the first names differ already.
    return namesBefore.length !== namesAfter.length || namesAfter.some((name, index) => namesBefore[index] !== name || isDifferentInside(before[name], after[name]));
}

function isObjectDifferent(before: QelObject, after: QelObject): boolean {
    const valuesBefore = before._qel_values;
    const valuesAfter = after._qel_values;
    // None has gone where as many are there before and after: that is found sooner than each by its name.
    let added = 0;
    for (const name in valuesAfter) {
        const value: unknown = valuesAfter[name];
        const valueBefore: unknown = valuesBefore[name];
        // A value that is new, or has become undefined, ends the search here. After the loop each
        // value present after is therefore known to be present before.
        if (value !== valueBefore && isDifferentInside(valueBefore, value)) return true;
        if (value !== undefined) added++;
    }
    // With objID, name and left before, but only objID and name after, the count goes from 2 to
    // -1: one has gone.
    for (const name in valuesBefore) if (valuesBefore[name] !== undefined) added--;
    // What is kept elsewhere can't be judged from these values, so such an object counts as
    // different and diffValue decides.
    return added !== 0 || getKeptElsewhere(after).length > 0;
}

interface ComparedProperty {
    order: number;
    info: PropertyInfo;
}

const idOf = (object: QelObject): string => object._qel_values.objID as string;

/**
 * Kept for each class, as findDifferent needs the map for each name that it adds.
 */
const comparedProperties = new WeakMap<ClassInfo, ReadonlyMap<string, ComparedProperty>>();

function getComparedProperties(object: QelObject): ReadonlyMap<string, ComparedProperty> {
    const classInfo = getClassInfo(object);
    let compared = comparedProperties.get(classInfo);
    if (!compared) {
        // The changes part belongs to the display of the history, and would otherwise show up as a
        // difference itself.
        const isOfHistory = ({ name }: PropertyInfo) => object instanceof Project && name === 'changes';
        const properties = classInfo.properties.filter(propertyInfo => !propertyInfo.computed && !isOfHistory(propertyInfo));
        // The order counts only what is left after the filter.
        compared = new Map(properties.map((info, order) => [info.name, { order, info }]));
        comparedProperties.set(classInfo, compared);
    }
    return compared;
}

/** An object of a class that isn't known holds all that was stored. */
function makeUnknownProperty(object: QelObject, name: string): ComparedProperty | undefined {
    const holdsUnknown = object instanceof UnknownObject || getClassInfo(object).isPlaceholder === true;
    // The id serves to pair elements and is no difference to show.
    return holdsUnknown && name !== 'objID' ? { order: Infinity, info: { name, type: PropertyType.Any } } : undefined;
}

function textOf(value: unknown): string {
    // Objects and lists of the project become plain data first, so that their text is that of
    // their stored form.
    return JSON.stringify(isNode(value) ? objectToJS(value) : value);
}
