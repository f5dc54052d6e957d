import type { JsonObject } from '../model/class-info.ts';
import { isObjectList, rawElements } from '../model/object-list.ts';
import { getClassInfo, type QelNode } from '../model/object-tree.ts';
import { QelObject } from '../model/qel-object.ts';
import { type FileForm, getFileForm } from './file-form.ts';
import { UnknownObject } from './unknown-object.ts';

/** Each pause costs a little. */
const ELEMENTS_OF_A_STEP = 10;

export function objectToJson(object: QelNode): string {
    return JSON.stringify(objectToJS(object));
}

/** A plain copy of an object or a list, with its keys in the order of the file and without transient ones. */
export function objectToJS(object: QelObject): JsonObject;
export function objectToJS(object: QelNode): JsonObject | JsonObject[];
export function objectToJS(object: QelNode): JsonObject | JsonObject[] {
    return Array.isArray(object) ? rawElements(object).map(element => copyObject(element)) : copyObject(object);
}

/** The same for a whole project, with pauses between the elements of lists that stand so deep or less. */
export function* objectToJSInSteps(object: QelObject, depth: number): Generator<void, JsonObject> {
    if (depth === 0) return copyObject(object);
    const copies = new Map<unknown, unknown>();
    for (const value of Object.values(object._qel_values)) {
        if (value instanceof QelObject) copies.set(value, yield* objectToJSInSteps(value, depth - 1));
        if (!isObjectList(value)) continue;
        const list: JsonObject[] = [];
        copies.set(value, list);
        for (const element of rawElements(value)) {
            list.push(yield* objectToJSInSteps(element, depth - 1));
            if (list.length % ELEMENTS_OF_A_STEP === 0) yield;
        }
    }
    return copyObject(object, copies);
}

/** JSON of what code hands over: records that may hold live objects and lists. */
export function toPlainCopy(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value;
    if (value instanceof QelObject || isObjectList(value)) return objectToJS(value);
    if (Array.isArray(value)) return value.map(toPlainCopy);
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, toPlainCopy(item)]));
}

/** What was copied before is taken from there. */
function copyObject(object: QelObject, copies?: ReadonlyMap<unknown, unknown>): JsonObject {
    const values = object._qel_values;
    if (object instanceof UnknownObject) return structuredClone(values);
    const form = getFileForm(getClassInfo(object));
    if (isInOrder(values, form)) return copyInOrder(values, form, copies);
    const copy: JsonObject = {};
    for (const key of form.keys) {
        const value = form.computedInCopies.includes(key) ? (object as unknown as JsonObject)[key] : values[key];
        if (value !== undefined) copy[key] = typeof value === 'object' ? copyProperty(key, value, form, copies) : value;
    }
    for (const key in values) {
        const value = values[key];
        if (value === undefined || Object.hasOwn(copy, key) || key.startsWith('_')) continue;
        copy[key] = copyValue(value);
    }
    return copy;
}

/**
 * Whether an object holds what its file will, in the same order, as most do that were loaded from one. Asked before anything inside is
 * copied: what was copied in vain would be copied twice on each level.
 */
function isInOrder(values: JsonObject, { keys, computedInCopies }: FileForm): boolean {
    if (computedInCopies.length) return false;
    let place = 0;
    for (const key in values) {
        if (values[key] === undefined) return false;
        while (place < keys.length && keys[place] !== key) place++;
        // What the class doesn't know comes last.
        if (place++ >= keys.length && (keys.includes(key) || key.startsWith('_'))) return false;
    }
    return true;
}

/** A clone takes a fraction of what its values would one by one. */
function copyInOrder(values: JsonObject, form: FileForm, copies?: ReadonlyMap<unknown, unknown>): JsonObject {
    const copy = { ...values };
    for (const key in copy) {
        const value: unknown = copy[key];
        if (typeof value === 'object') copy[key] = copyProperty(key, value, form, copies);
    }
    return copy;
}

function copyProperty(key: string, value: unknown, { parts, writers }: FileForm, copies?: ReadonlyMap<unknown, unknown>): unknown {
    const write = writers.get(key);
    if (write) return write(value);
    return copies?.get(value) ?? copyNode(value) ?? (parts.has(key) ? structuredClone(value) : copyValue(value));
}

/** Nothing for what is no part of the document's tree. */
function copyNode(value: unknown): JsonObject | JsonObject[] | undefined {
    if (value instanceof QelObject) return copyObject(value);
    if (!Array.isArray(value)) return undefined;
    const elements: QelObject[] = rawElements(value);
    return elements === value ? undefined : elements.map(element => copyObject(element));
}

function copyValue(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value;
    const node = copyNode(value);
    if (node) return node;
    if (Array.isArray(value)) return value.map(copyValue);
    const copy: JsonObject = { ...value };
    for (const key in copy) {
        if (key.startsWith('_')) delete copy[key];
        else if (typeof copy[key] === 'object') copy[key] = copyValue(copy[key]);
    }
    return copy;
}
