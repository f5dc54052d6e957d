import type { ClassInfo, ImportedProject, PropertyInfo } from '../model/class-info.ts';
import { getClassInfo, getKey, getParentNotObservable, getRootObject, type QelNode } from '../model/object-tree.ts';
import { getPresentInfo } from '../model/property-flags.ts';
import { PropertyType } from '../model/property-type.ts';
import { getProperty } from '../model/property-path.ts';
import type { QelObject } from '../model/qel-object.ts';
import type { QelValueObject, TextRange } from '../model/value-object.ts';
import { updateInProject } from '../undo/edits.ts';
import { findNamedObjects, getNamedCollection, type NamedObject } from './named-objects.ts';
import { type PropertyValue, searchValues, type Test } from './visit-values.ts';

/**
 * The values that name the object, with points at which the search can pause. What counts is what a name means at its place, not
 * how it is written. Values that name the object inside a longer text tell where.
 */
export function* searchForReference(
    root: QelNode,
    object: QelObject,
    extraObjects?: readonly QelObject[]
): Generator<QelValueObject | undefined> {
    if (!getParentNotObservable(object) || !nameOf(object)) return;
    const { getImportedProject, referencedWithin } = getClassInfo(object);
    if (getImportedProject) {
        const project = getImportedProject(object);
        if (project) yield* searchReferences(root, found => isFoundIn(project, found), extraObjects);
    } else yield* searchReferences(referencedWithin?.(object) ?? root, found => findPlaces(found, object), extraObjects);
}

/** Every value that names an object, or should. */
export function searchForAllReferences(root: QelNode): Generator<QelValueObject | undefined> {
    return searchReferences(root, found => {
        const { object, propertyInfo, value } = found;
        if (String(value) === '') return false;
        return getNamedCollection(object, getPresentInfo(object, propertyInfo)) !== undefined || findNamedObjects(found).length > 0;
    });
}

/** The values that may name something by one of the words. */
export function* searchForText(root: QelNode, words: readonly string[]): Generator<QelValueObject> {
    for (const hit of searchReferences(root, ({ value }) => words.some(word => String(value).includes(word)))) if (hit) yield hit;
}

/** Every object that something inside the root names, more than once if need be. It yields nothing where the search can pause. */
export function* searchForNamedObjects(root: QelNode): Generator<unknown> {
    const named: unknown[] = [];
    const collect = (found: PropertyValue) => {
        for (const { object } of findNamedObjects(found)) named.push(object);
        return false;
    };
    for (const _pause of searchReferences(root, collect)) {
        yield* named.splice(0);
        yield undefined;
    }
}

/** Whether anything in its project names the object. */
export function isReferenced(object: QelObject): boolean {
    for (const hit of searchForReference(getRootObject(object), object)) if (hit) return true;
    return false;
}

/** One walk for all costs about as much as ten walks that look for one object each. */
const MANY_OBJECTS = 10;

/** Whether anything in their project names one of the objects. */
export function isAnyReferenced(objects: readonly QelObject[]): boolean {
    if (objects.length < MANY_OBJECTS) return objects.some(isReferenced);
    const wanted = new Set<unknown>(objects);
    const isHit = (found: PropertyValue) => findNamedObjects(found).some(({ object }) => wanted.has(object));
    for (const hit of searchReferences(getRootObject(objects[0]), isHit)) if (hit) return true;
    return false;
}

/**
 * Lets everything that names the object use its new name, as for many objects.
 * @contract
 */
export const replaceObjectReference = (object: QelObject, newName: string, extraObjects?: readonly QelObject[]): void =>
    replaceObjectReferences(new Map([[object, newName]]), extraObjects);

/**
 * Lets everything that names one of the objects, all of one project, use its new name. They may also exchange their names. To be called
 * while they still have the old ones, in the same undo group as the change of the names.
 */
export function replaceObjectReferences(newNames: ReadonlyMap<QelObject, string>, extraObjects?: readonly QelObject[]): void {
    const [first, ...others] = newNames.keys();
    if (!first) return;
    const root = others.length ? undefined : getClassInfo(first).referencedWithin?.(first);
    const oldNames = Array.from(newNames.keys(), nameOf);
    const named: NamedObject[][] = [];
    const collect = (found: PropertyValue) => {
        if (newNames.size < MANY_OBJECTS && !oldNames.some(name => mayName(found, name))) return false;
        const all = findNamedObjects(found);
        const isHit = all.some(({ object }) => newNames.has(object as QelObject));
        if (isHit) named.push(all);
        return isHit;
    };
    const hits = [...searchReferences(root ?? getRootObject(first), collect, extraObjects)].filter(hit => hit !== undefined);
    replaceNames(hits.map((place, index) => ({ place, value: place.value, named: named[index] })), newNames);
}

/** A value, and what it names. */
export interface NamingPlace {
    place: QelValueObject;
    value: unknown;
    named: readonly NamedObject[];
}

/** The same where it is known already what each value names. */
export function replaceNames(places: readonly NamingPlace[], newNames: ReadonlyMap<QelObject, string>): void {
    const oldNames = new Map(Array.from(newNames.keys(), object => [object, nameOf(object)]));
    const changes = places.flatMap(({ place, value, named }) => {
        const renamed = named.filter(({ object }) => newNames.has(object as QelObject)).map(({ object, place }) => ({ oldName: oldNames.get(object as QelObject), newName: newNames.get(object as QelObject)!, place }));
        return renamed.length ? [{ place, newValue: replaceInValue(value, renamed) }] : [];
    });
    for (const { place, newValue } of changes) setFound(place, newValue);
}

function replaceInValue(value: unknown, renamed: readonly { oldName: string | undefined; newName: string; place?: TextRange }[]): unknown {
    if (Array.isArray(value)) return value.map(name => renamed.find(({ oldName }) => oldName === name)?.newName ?? name);
    return renamed.find(({ place }) => !place)?.newName ?? renamed.reduceRight((text, { place, newName }) => replaceRange(text, place!, newName), String(value));
}

function setFound(hit: QelValueObject, value: unknown): void {
    const owner = getParentNotObservable(hit) as QelObject | undefined;
    const key = getKey(hit);
    if (owner && key) updateInProject(owner, { [key]: value });
}

/** Looks only where something can be named: a rename waits for the walk through the whole project. */
function searchReferences(root: QelNode, test: Test, extraObjects?: readonly QelObject[]): Generator<QelValueObject | undefined> {
    return searchValues(root, test, extraObjects, propertiesThatRefer);
}

const propertiesOfClasses = new WeakMap<ClassInfo, PropertyInfo[]>();

function propertiesThatRefer(classInfo: ClassInfo): PropertyInfo[] {
    let found = propertiesOfClasses.get(classInfo);
    if (!found) {
        found = classInfo.properties.filter(canRefer);
        propertiesOfClasses.set(classInfo, found);
    }
    return found;
}

const REFERENCE_TYPES = [PropertyType.ObjectReference, PropertyType.ThemedColor, PropertyType.ConfigurationReference];

/** Also true for what holds further objects or values. */
function canRefer({ type, referencedObjectCollectionPath, flowProperty, isValueType, givesVariables, visitProperty }: PropertyInfo): boolean {
    const holdsMore = type === PropertyType.Array || type === PropertyType.Object || visitProperty !== undefined;
    return holdsMore || REFERENCE_TYPES.includes(type) || Boolean(referencedObjectCollectionPath || flowProperty || isValueType || givesVariables);
}

/** What others write where they mean the object. */
export function nameOf(object: QelObject): string | undefined {
    return getProperty(object, getClassInfo(object).nameProperty ?? 'name') as string | undefined;
}

/** Working out what names mean takes far longer than this look. */
const mayName = ({ value }: PropertyValue, name: string | undefined): boolean => Boolean(name) && String(value).includes(name!);

/** Where the value names the object; true when the whole value does. */
function findPlaces(found: PropertyValue, object: QelObject): boolean | TextRange[] {
    if (!mayName(found, nameOf(object))) return false;
    const references = findNamedObjects(found).filter(reference => reference.object === object);
    return references.every(({ place }) => place) ? references.map(({ place }) => place!) : true;
}

function isFoundIn(project: ImportedProject, { object, propertyInfo, value }: PropertyValue): boolean {
    const collectionPath = value ? getNamedCollection(object, getPresentInfo(object, propertyInfo)) : undefined;
    return collectionPath !== undefined && project.findReferencedObject(object, collectionPath, String(value)) !== undefined;
}

const replaceRange = (text: string, { start, end }: TextRange, newText: string): string => text.slice(0, start) + newText + text.slice(end);
