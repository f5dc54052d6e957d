import type { InheritedValue, PropertyInfo } from './class-info.ts';
import { getClassInfo, type QelNode } from './object-tree.ts';
import { isPropertyHidden } from './property-flags.ts';
import { PropertyType } from './property-type.ts';
import type { QelObject } from './qel-object.ts';
import { valueOf } from './visit-objects.ts';

/** The properties that can be shown and changed for all selected objects at once. */
export function getCommonProperties(objects: readonly (QelNode | undefined)[], includeHidden = false): PropertyInfo[] {
    const present = objects.filter(object => object !== undefined && object !== null);
    if (!present.length || present.some(Array.isArray)) return [];
    const selection = present as QelObject[];
    // Thousands of objects are mostly of a few classes.
    const [first, ...others] = new Set(selection.map(getClassInfo));
    const properties = others.map(({ properties }) => new Set(properties));
    const isShared = (propertyInfo: PropertyInfo) =>
        selection.length === 1 || (canBeShared(propertyInfo) && properties.every(ofClass => ofClass.has(propertyInfo)));
    return first!.properties.filter(
        propertyInfo => isShared(propertyInfo) && (includeHidden || !selection.some(object => isPropertyHidden(object, propertyInfo)))
    );
}

function canBeShared({ type, unique, uniqueIdentifier }: PropertyInfo): boolean {
    return type !== PropertyType.Array && !(type === PropertyType.String && (unique || uniqueIdentifier));
}

export interface PropertySource {
    source: 'modified' | 'inherited' | 'default' | '';
    inheritedFrom?: QelObject;
}

/** Where the value of a property comes from; for several objects that differ it counts as modified. */
export function getPropertySourceInfo({ objects, propertyInfo }: { objects: QelObject[]; propertyInfo: PropertyInfo }): PropertySource {
    const first = sourceOf(objects[0], propertyInfo);
    const isSame = objects.every(object => {
        const { source, inheritedFrom } = sourceOf(object, propertyInfo);
        return source === first.source && inheritedFrom === first.inheritedFrom;
    });
    return isSame ? first : { source: 'modified' };
}

function sourceOf(object: QelObject, propertyInfo: PropertyInfo): PropertySource {
    const { propertyMenu, inheritable, nonInheritable } = propertyInfo;
    if (propertyMenu && !inheritable && !nonInheritable) return { source: '' };
    if (valueOf(object, propertyInfo) !== undefined) return { source: 'modified' };
    const inheritedFrom = inheritable ? getInheritedValue(object, propertyInfo.name)?.source : undefined;
    return inheritedFrom ? { source: 'inherited', inheritedFrom } : { source: 'default' };
}

/** The value that an object doesn't set itself, and the object that sets it. */
export function getInheritedValue(object: QelObject, propertyName: string): InheritedValue | undefined {
    return getClassInfo(object).getInheritedValue?.(object, propertyName);
}

/** Whether some property can be set back to what the object inherits, or to nothing. */
export function isAnyPropertyModified(object: QelObject): boolean {
    return getClassInfo(object).properties.some(
        propertyInfo => (propertyInfo.inheritable || propertyInfo.nonInheritable) && valueOf(object, propertyInfo) !== undefined
    );
}

/** @contract */
export function getPropertyAsString(object: QelObject, propertyInfo: PropertyInfo): string {
    const value = valueOf(object, propertyInfo);
    return value === undefined || value === null ? '' : String(value);
}
