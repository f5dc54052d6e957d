import { expressionServices } from '../expression-services.ts';
import type { ClassInfo, ImportedProject, PropertyInfo } from '../model/class-info.ts';
import { getClassInfo, getKey, getParentNotObservable, getProjectStore, getRootObject, type QelNode } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import type { QelObject } from '../model/qel-object.ts';
import type { QelValueObject, TextRange } from '../model/value-object.ts';
import { findAllReferencedObjects } from '../project/asset-checks.ts';
import { IMPORT_AS_PREFIX } from '../project/assets.ts';
import { getProject } from '../project/project-helpers.ts';
import { hasFlowSupport } from '../project/project-types.ts';
import { ImportDirective } from '../project/settings/directives.ts';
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

/** Every value that names an object. */
export function searchForAllReferences(root: QelNode): Generator<QelValueObject | undefined> {
    return searchReferences(root, ({ propertyInfo, value }) => REFERENCE_TYPES.includes(propertyInfo.type) && String(value) !== '');
}

/** Every object that something inside the root names, more than once if need be. It yields nothing where the search can pause. */
export function* searchForNamedObjects(root: QelNode): Generator<unknown> {
    const named: unknown[] = [];
    const collect = (found: PropertyValue) => {
        for (const { object } of referencesIn(found)) named.push(object);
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
    const isHit = (found: PropertyValue) => referencesIn(found).some(({ object }) => wanted.has(object));
    for (const hit of searchReferences(getRootObject(objects[0]), isHit)) if (hit) return true;
    return false;
}

/**
 * Lets everything that names the object use its new name. To be called while the object still has the old one, in the same undo
 * group as the change of the name.
 */
export function replaceObjectReference(object: QelObject, newName: string, extraObjects?: readonly QelObject[]): void {
    const hits = [...searchForReference(getRootObject(object), object, extraObjects)];
    for (const hit of hits) {
        const owner = hit && (getParentNotObservable(hit) as QelObject | undefined);
        const key = hit && getKey(hit);
        if (owner && key) getProjectStore(owner).updateObject(owner, { [key]: renamed(hit, nameOf(object)!, newName) });
    }
}

const REFERENCE_TYPES = [PropertyType.ObjectReference, PropertyType.ThemedColor, PropertyType.ConfigurationReference];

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

/** Also true for what holds further objects or values. */
function canRefer({ type, referencedObjectCollectionPath, flowProperty, isValueType, visitProperty }: PropertyInfo): boolean {
    const holdsMore = type === PropertyType.Array || type === PropertyType.Object || visitProperty !== undefined;
    return holdsMore || REFERENCE_TYPES.includes(type) || Boolean(referencedObjectCollectionPath || flowProperty || isValueType);
}

function nameOf(object: QelObject): string | undefined {
    return object instanceof ImportDirective ? object.importAs : (object as QelObject & { name?: string }).name;
}

/** Where the value names the object; true when the whole value does. */
function findPlaces(found: PropertyValue, object: QelObject): boolean | TextRange[] {
    // Working out what names mean takes far longer than this look.
    if (!String(found.value).includes(nameOf(object)!)) return false;
    const references = referencesIn(found).filter(reference => reference.object === object);
    return references.every(({ place }) => place) ? references.map(({ place }) => place!) : true;
}

/** Something that a value names, with the place of the name when the value holds more than it. */
interface Reference {
    object: unknown;
    place?: TextRange;
}

function referencesIn(found: PropertyValue): Reference[] {
    const { object, propertyInfo, value } = found;
    if (!value) return [];
    if (isNameOfObject(found)) return namedObjects(found, String(value));
    if (propertyInfo.type === PropertyType.ConfigurationReference)
        return Array.isArray(value) ? value.flatMap(name => namedObjects(found, String(name))) : [];
    if (typeof value !== 'string' || !(propertyInfo.flowProperty || propertyInfo.isValueType)) return [];
    return expressionServices()
        .resolveNames(object, propertyInfo, value)
        .map(({ start, end, object }) => ({ object, place: { start, end } }));
}

/** What a name in a reference means; "lib.Main" names the import "lib" too. */
function namedObjects({ object, propertyInfo }: PropertyValue, name: string): Reference[] {
    const collectionPath = collectionPathOf(propertyInfo);
    if (!collectionPath) return [];
    const project = getProject(object);
    const end = name.indexOf(IMPORT_AS_PREFIX);
    const directive = end > 0 ? project.settings.general.imports.find(({ importAs }) => importAs === name.slice(0, end)) : undefined;
    return [
        ...(directive ? [{ object: directive, place: { start: 0, end } }] : []),
        ...(findAllReferencedObjects(project, collectionPath, name) ?? []).map(object => ({ object }))
    ];
}

function isFoundIn(project: ImportedProject, found: PropertyValue): boolean {
    const collectionPath = isNameOfObject(found) && found.value ? collectionPathOf(found.propertyInfo) : undefined;
    return collectionPath !== undefined && project.findReferencedObject(found.object, collectionPath, String(found.value)) !== undefined;
}

/** In projects with flows a property that can hold an expression does so, even where it refers to an object. */
function isNameOfObject({ object, propertyInfo }: PropertyValue): boolean {
    const { type, flowProperty, referencedObjectCollectionPath } = propertyInfo;
    if (type === PropertyType.ThemedColor) return true;
    if (type !== PropertyType.ObjectReference && !(type === PropertyType.Enum && referencedObjectCollectionPath)) return false;
    return !(typeof flowProperty === 'function' ? flowProperty(object) : flowProperty) || !hasFlowSupport(object);
}

function collectionPathOf({ type, referencedObjectCollectionPath }: PropertyInfo): string | undefined {
    if (type === PropertyType.ConfigurationReference) return 'settings/build/configurations';
    return referencedObjectCollectionPath ?? (type === PropertyType.ThemedColor ? 'colors' : undefined);
}

function renamed({ value, foundPositions }: QelValueObject, oldName: string, newName: string): unknown {
    if (Array.isArray(value)) return value.map(name => (name === oldName ? newName : name));
    if (!foundPositions) return newName;
    return foundPositions.reduceRight((text, { start, end }) => text.slice(0, start) + newName + text.slice(end), String(value));
}
