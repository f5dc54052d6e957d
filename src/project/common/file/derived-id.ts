import type { JsonObject, PropertyInfo } from '../model/class-info.ts';
import { getClassInfo, getKey, getParentNotObservable, type QelNode } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';
import { md5 } from './md5.ts';

/**
 * The id of an object whose file gives it none: the same at every load, because it is made of the place. Objects are placed in
 * their list only when they are complete, so the length of a list is the index of the element that is being read.
 */
export function derivedId(object: QelObject, json: JsonObject): string {
    const path: string[] = [];
    let readProperty: string | undefined;
    for (let node: QelNode = object, parent = getParentNotObservable(node); parent; node = parent, parent = getParentNotObservable(node)) {
        const key = getKey(node);
        if (!Array.isArray(parent)) path.unshift(key ?? '');
        else path.unshift(identifyingName(node as QelObject, node === object ? json : undefined, readProperty) ?? String(parent.length));
        if (key) readProperty = key;
    }
    return guidOfText(`/${path.join('/')}`);
}

/** The same id for the same text. */
export function guidOfText(text: string): string {
    return md5(text).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

/**
 * The name by which a list's element is known. An ancestor whose name stands behind the property that is being read has none yet:
 * ids that were derived so must stay the same.
 */
function identifyingName(object: QelObject, json: JsonObject | undefined, readProperty: string | undefined): string | undefined {
    const { properties } = getClassInfo(object);
    const place = properties.findIndex(isIdentifyingName);
    if (place < 0) return undefined;
    if (!json && place > properties.findIndex(propertyInfo => propertyInfo.name === readProperty)) return undefined;
    const name: unknown = (json ?? object._qel_values).name;
    return name === undefined || name === null ? undefined : String(name);
}

function isIdentifyingName(propertyInfo: PropertyInfo): boolean {
    return propertyInfo.name === 'name' && Boolean(propertyInfo.unique || propertyInfo.uniqueIdentifier);
}
