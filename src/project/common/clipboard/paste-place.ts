import type { ClassInfo, PropertyInfo } from '../model/class-info.ts';
import { getTypeClass, isSubclassOf } from '../model/class-registry.ts';
import { getClass, getClassInfo, getParent, type QelNode } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import { QelObject } from '../model/qel-object.ts';
import { valueOf } from '../model/visit-objects.ts';

/** A list or object that takes what is pasted, or an empty property that it becomes the value of. */
export type PastePlace = QelNode | PropertyInfo;

/** Where objects of a class go when the target is chosen: into it, or else into what is around it. */
export function findPastePlace(target: QelNode, pastedClass: ClassInfo, isSingleObject: boolean): PastePlace | undefined {
    for (let node: QelNode | undefined = target; node; node = getParent(node)) {
        const place = findPastePlaceInside(node, pastedClass, isSingleObject);
        // Only the target itself can get a new value for a property.
        if (place && (node === target || Array.isArray(place) || place instanceof QelObject)) return place;
    }
    return undefined;
}

export function findPastePlaceInside(target: QelNode, pastedClass: ClassInfo, isSingleObject: boolean): PastePlace | undefined {
    if (pastedClass.isPastedInto) return pastedClass.isPastedInto(target) ? target : undefined;
    if (Array.isArray(target)) return isSubclassOf(pastedClass, getClass(target).classInfo) ? target : undefined;
    const { findPastePlaceInside: hook, properties } = getClassInfo(target);
    if (hook) return hook(target, pastedClass, isSingleObject);
    const fits = (propertyInfo: PropertyInfo, type: PropertyType) => {
        const typeClass = propertyInfo.type === type ? getTypeClass(propertyInfo) : undefined;
        return typeClass !== undefined && isSubclassOf(pastedClass, typeClass.classInfo);
    };
    const list = properties.find(property => fits(property, PropertyType.Array) && Array.isArray(valueOf(target, property)));
    if (list) return valueOf(target, list) as QelNode;
    return isSingleObject ? properties.find(property => fits(property, PropertyType.Object) && !valueOf(target, property)) : undefined;
}
