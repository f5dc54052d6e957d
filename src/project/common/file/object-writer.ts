import type { JsonObject } from '../model/class-info.ts';
import { isObjectList, rawElements } from '../model/object-list.ts';
import { getClassInfo, type QelNode } from '../model/object-tree.ts';
import { QelObject } from '../model/qel-object.ts';
import { isNode } from '../model/visit-objects.ts';
import { getFileForm } from './file-form.ts';
import { UnknownObject } from './unknown-object.ts';

/** The text of an object. The hook may rewrite the plain copy that is written. */
export function objectToJson(
    object: QelNode,
    indentation?: number,
    hook?: (copy: JsonObject, object: QelNode) => void
): string {
    const copy = objectToJS(object);
    hook?.(copy, object);
    return JSON.stringify(copy, undefined, indentation);
}

/** A plain copy of an object or a list, with its keys in the order of the file and without transient ones. */
export function objectToJS(object: QelObject): JsonObject;
export function objectToJS(object: QelNode): JsonObject | JsonObject[];
export function objectToJS(object: QelNode): JsonObject | JsonObject[] {
    return Array.isArray(object) ? rawElements(object).map(copyObject) : copyObject(object);
}

/** JSON of what code hands over: records that may hold live objects and lists. */
export function toPlainCopy(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value;
    if (value instanceof QelObject || isObjectList(value)) return objectToJS(value);
    if (Array.isArray(value)) return value.map(toPlainCopy);
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, toPlainCopy(item)]));
}

function copyObject(object: QelObject): JsonObject {
    const values = object._qel_values;
    if (object instanceof UnknownObject) return structuredClone(values);
    const copy: JsonObject = {};
    const { keys, parts, computedInCopies } = getFileForm(getClassInfo(object));
    for (const key of keys) {
        const value = computedInCopies.includes(key) ? (object as unknown as JsonObject)[key] : values[key];
        if (value === undefined) continue;
        if (typeof value !== 'object') copy[key] = value;
        else copy[key] = parts.has(key) && !isNode(value) ? structuredClone(value) : copyValue(value);
    }
    for (const key in values) {
        const value = values[key];
        if (value === undefined || Object.hasOwn(copy, key) || key.startsWith('_')) continue;
        copy[key] = copyValue(value);
    }
    return copy;
}

function copyValue(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value;
    if (value instanceof QelObject) return copyObject(value);
    if (isObjectList(value)) return rawElements(value).map(copyObject);
    if (Array.isArray(value)) return value.map(copyValue);
    const copy: JsonObject = {};
    for (const [key, item] of Object.entries(value)) if (!key.startsWith('_')) copy[key] = copyValue(item);
    return copy;
}
