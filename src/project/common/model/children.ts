import type { QelObject } from './qel-object.ts';
import { getClassInfo, getKey, getParent, getPropertyInfo, isAncestor, type QelNode } from './object-tree.ts';
import { isPropertyEnumerable } from './property-flags.ts';
import { PropertyType } from './property-type.ts';
import { getArrayAndObjectProperties, isNode, valueOf } from './visit-objects.ts';

/**
 * What trees show below an object. The elements of its only list stand for the list, unless the list is to be a node of its own.
 *
 * @contract
 */
export function getChildren(object: QelNode): QelNode[] {
    if (Array.isArray(object)) return object;
    const held = getArrayAndObjectProperties(object)
        .filter(propertyInfo => isPropertyEnumerable(object, propertyInfo))
        .map(propertyInfo => ({ propertyInfo, value: valueOf(object, propertyInfo) }))
        .filter((entry): entry is { propertyInfo: typeof entry.propertyInfo; value: QelNode } => isNode(entry.value));
    const [{ propertyInfo, value } = { propertyInfo: undefined, value: undefined }] = held;
    if (held.length === 1 && propertyInfo?.type === PropertyType.Array && propertyInfo.showOnlyChildrenInTree !== false)
        return value as QelObject[];
    return held.map(({ value }) => value);
}

export function isShowOnlyChildrenInTree(list: QelObject[]): boolean {
    return getPropertyInfo(list)?.showOnlyChildrenInTree !== false;
}

/** Whether an object can have a row that opens. */
export function canContainChildren(object: QelNode): boolean {
    return Array.isArray(object) || getArrayAndObjectProperties(object).some(propertyInfo => isPropertyEnumerable(object, propertyInfo));
}

/** Whether the object still stands in its project. */
export function isObjectExists(object: QelNode): boolean {
    for (let node: QelNode | undefined = object; node; node = getParent(node)) if (!isInPlace(node)) return false;
    return true;
}

/** Whether the object's parent still holds it: what is removed keeps its links. */
export function isInPlace(object: QelNode): boolean {
    const parent = getParent(object);
    if (Array.isArray(parent)) return parent.includes(object as QelObject);
    return !parent || (parent as unknown as Record<string, unknown>)[getKey(object)!] === object;
}

/** The list into which a new sibling or element goes. */
export function listFor(object: QelNode): QelObject[] | undefined {
    const list = Array.isArray(object) ? object : getParent(object);
    return Array.isArray(list) ? list : undefined;
}

/** Whether the list of a navigation object becomes the selected panel when it gets the focus. */
export function isPartOfNavigation(object: QelNode): boolean {
    const list = listFor(object);
    return list !== undefined && getPropertyInfo(list)?.partOfNavigation !== false;
}

export function canAdd(object: QelNode): boolean {
    const list = listFor(object);
    return list !== undefined && getClassInfo(list).newItem !== undefined;
}

/** An object can't be put into itself. @contract */
export function canContain(target: QelNode, object: QelObject): boolean {
    return !isAncestor(target, object);
}
