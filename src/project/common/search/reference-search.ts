import { expressionServices } from '../expression-services.ts';
import type { PropertyInfo } from '../model/class-info.ts';
import { getClassInfo, getKey, getParentNotObservable, getProjectStore, getRootObject, type QelNode } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import type { QelObject } from '../model/qel-object.ts';
import type { QelValueObject, TextRange } from '../model/value-object.ts';
import { findAllReferencedObjects } from '../project/asset-checks.ts';
import { IMPORT_AS_PREFIX } from '../project/assets.ts';
import type { Asset } from '../project/project-parts.ts';
import { getProject } from '../project/project-helpers.ts';
import { hasFlowSupport } from '../project/project-types.ts';
import { ImportDirective } from '../project/settings/directives.ts';
import { type PropertyValue, searchValues } from './visit-values.ts';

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
    if (getImportedProject && !getImportedProject(object)) return;
    yield* searchValues(referencedWithin?.(object) ?? root, found => names(found, object), extraObjects);
}

/** Every value that names an object. */
export function searchForAllReferences(root: QelNode): Generator<QelValueObject | undefined> {
    const types = [PropertyType.ObjectReference, PropertyType.ThemedColor, PropertyType.ConfigurationReference];
    return searchValues(root, ({ propertyInfo, value }) => Boolean(value) && types.includes(propertyInfo.type));
}

/** Whether anything in its project names the object. */
export function isReferenced(object: QelObject): boolean {
    for (const hit of searchForReference(getRootObject(object), object)) if (hit) return true;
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

function nameOf(object: QelObject): string | undefined {
    return object instanceof ImportDirective ? object.importAs : (object as QelObject & { name?: string }).name;
}

function names(found: PropertyValue, object: QelObject): boolean | TextRange[] {
    const { propertyInfo, value } = found;
    if (!value) return false;
    if (isNameOfObject(found)) return isObjectNamed(found, String(value), object);
    if (propertyInfo.type === PropertyType.ConfigurationReference)
        return Array.isArray(value) && value.some(name => isObjectNamed(found, name, object) === true);
    if (typeof value !== 'string' || !(propertyInfo.flowProperty || propertyInfo.isValueType)) return false;
    // Working out what names mean takes far longer than this look.
    if (!value.includes(nameOf(object)!)) return false;
    return expressionServices
        .resolveNames(found.object, propertyInfo, value)
        .filter(name => name.object === object)
        .map(({ start, end }) => ({ start, end }));
}

/** In projects with flows a property that can hold an expression does so, even where it refers to an object. */
function isNameOfObject({ object, propertyInfo }: PropertyValue): boolean {
    const { type, flowProperty, referencedObjectCollectionPath } = propertyInfo;
    if (type === PropertyType.ThemedColor) return true;
    if (type !== PropertyType.ObjectReference && !(type === PropertyType.Enum && referencedObjectCollectionPath)) return false;
    return !(typeof flowProperty === 'function' ? flowProperty(object) : flowProperty) || !hasFlowSupport(object);
}

function isObjectNamed(found: PropertyValue, name: string, object: QelObject): boolean | TextRange[] {
    const collectionPath = collectionPathOf(found.propertyInfo);
    if (!collectionPath) return false;
    const importedProject = getClassInfo(object).getImportedProject?.(object);
    if (importedProject) return Boolean(importedProject.findReferencedObject(object, collectionPath, name));
    if (object instanceof ImportDirective) {
        const prefix = object.importAs!;
        return name.startsWith(prefix + IMPORT_AS_PREFIX) && [{ start: 0, end: prefix.length }];
    }
    return Boolean(findAllReferencedObjects(getProject(found.object), collectionPath, name)?.includes(object as Asset));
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
