import { humanize } from '../../../base/common/text.ts';
import { qelClassToClassNameMap } from './class-registry.ts';
import { getClass, getClassInfo, getKey, getParent, getPropertyInfo, type QelNode } from './object-tree.ts';
import { getObjectPropertyDisplayName } from './property-flags.ts';
import { getProperty } from './property-path.ts';
import { QelObject } from './qel-object.ts';
import { findPropertyByNameInObject, isValue, type QelValueObject } from './value-object.ts';

export function getClassName(object: QelNode): string {
    return qelClassToClassNameMap.get(getClass(object)) ?? '';
}

/** What an object is called in trees, lists and messages. One that a file gives impossible values has a name too. */
export function getLabel(object: QelNode): string {
    if (Array.isArray(object)) return listName(object);
    const { label, listLabel } = getClassInfo(object);
    const { name } = object as QelObject & { name?: unknown };
    try {
        if (label) return label(object) ?? '';
        if (typeof name === 'string' && name) return name;
        // Elements of lists have no names, but a line that tells what they hold.
        const line = listLabel?.(object, true);
        if (line) return line;
    } catch (error) {
        console.error(error);
    }
    return typeof name === 'string' && name ? name : humanize(getClassName(object));
}

export function getListLabel(object: QelObject, isCollapsed: boolean): string {
    return getClassInfo(object).listLabel?.(object, isCollapsed) ?? getLabel(object);
}

export function getObjectIcon(object: QelNode): string | undefined {
    const { getIcon, icon } = getClassInfo(object);
    return getIcon?.(object) ?? icon;
}

/** The object's label; for one property's value the property's name and the value. */
export function objectToString(object: QelNode): string {
    const text = isValue(object) ? valueText(object) : getLabel(object);
    const list = getParent(object);
    const childLabel = Array.isArray(list) ? getPropertyInfo(list)?.childLabel : undefined;
    return childLabel ? childLabel(object as QelObject, text) : text;
}

/** The name of a property as messages quote it. */
export function humanizePropertyName(object: QelObject, name: string): string {
    const propertyInfo = findPropertyByNameInObject(object, name);
    if (propertyInfo) return getObjectPropertyDisplayName(object, propertyInfo);
    return getClassInfo(object).getPropertyDisplayName?.(object, name) ?? humanize(name);
}

/** The labels that lead to the object, without the project itself. */
export function getHumanReadableObjectPath(object: QelNode): string {
    const labels: string[] = [];
    for (let node = object, parent = getParent(node); parent; node = parent, parent = getParent(node))
        if (!Array.isArray(node) || node === object) labels.unshift(objectToString(node));
    return labels.join(' / ');
}

function valueText(valueObject: QelValueObject): string {
    const owner = getParent(valueObject) as QelObject;
    const key = getKey(valueObject)!;
    return `${humanizePropertyName(owner, key)}: ${String(getProperty(owner, key) ?? '')}`;
}

function listName(list: QelObject[]): string {
    const key = getKey(list) ?? '';
    const owner = getParent(list);
    return owner instanceof QelObject ? humanizePropertyName(owner, key) : humanize(key);
}
