import { getElement as getDynamicElement, setField, toNumber, toText } from '../../../flow/common/expression/dynamic-values.ts';
import type { FieldsType } from '../../../flow/common/types/flow-value-types.ts';

/*
 * Flows have two kinds of containers. Structures and arrays behave as copies: whoever assigns one has a value of his own. JSON
 * values, streams and the objects of the host are passed on as they are, and a change is seen by everybody who holds them.
 */

/** A structure of a flow. Its fields are plain properties in their declared order; those of `{x: 1}` have no declaration. */
export class FlowRecord {
    /** Stands on the class, not in the record. */
    declare static type?: FieldsType;
}

export function makeRecordClass(type: FieldsType): new () => FlowRecord {
    return class extends FlowRecord {
        static override type = type;
    };
}

export const getRecordType = (record: object): FieldsType | undefined => (record.constructor as typeof FlowRecord).type;

/** Arrays that came from JSON. They look like those of flows, and records of JSON are known by having no class. */
const jsonArrays = new WeakSet<object>();

/** Notes that the value is JSON, before the flow sees it. */
export function markAsJson<T>(value: T): T {
    if (Array.isArray(value)) jsonArrays.add(value);
    return value;
}

/** Whether the value behaves as a copy. */
export const isCopied = (value: unknown): value is object =>
    typeof value === 'object' && value !== null && (Array.isArray(value) ? !jsonArrays.has(value) : value instanceof FlowRecord);

export const isCopiedArray = (value: unknown): boolean => Array.isArray(value) && !jsonArrays.has(value);

export const isPlainObject = (value: object): boolean => {
    const prototype = Object.getPrototypeOf(value);
    return prototype === Object.prototype || prototype === null;
};

export const isJson = (value: unknown): boolean =>
    typeof value === 'object' && value !== null && (Array.isArray(value) ? jsonArrays.has(value) : isPlainObject(value));

/** A copy that can be changed without anybody noticing. What isn't copied in flows stays the same inside it. */
export function copyContainer<T>(value: T): T {
    if (!isCopied(value)) return value;
    const copy = copyShell(value);
    if (Array.isArray(copy)) for (let i = 0; i < copy.length; i++) copy[i] = copyContainer(copy[i]);
    else for (const [name, field] of Object.entries(copy)) if (typeof field === 'object') setField(copy as Record<string, unknown>, name, copyContainer(field));
    return copy;
}

/** The same, but what lies in the copy is still that of the original. */
export function copyShell<T extends object>(value: T): T {
    if (Array.isArray(value)) return value.slice() as unknown as T;
    const copy = new (value.constructor as new () => Record<string, unknown>)();
    for (const [name, field] of Object.entries(value)) setField(copy, name, field);
    return copy as T;
}

/** Whether nobody can tell the two apart: what behaves as a copy counts by what it holds. */
export function areAlike(left: unknown, right: unknown): boolean {
    if (Object.is(left, right)) return true;
    if (left instanceof Date && right instanceof Date) return Object.is(left.getTime(), right.getTime());
    if (!isCopied(left) || !isCopied(right) || left.constructor !== right.constructor) return false;
    if (Array.isArray(left)) return Array.isArray(right) && left.length === right.length && left.every((element, index) => areAlike(element, right[index]));
    const [fields, others] = [Object.entries(left), Object.entries(right)];
    return fields.length === others.length && fields.every(([name, field], index) => name === others[index]![0] && areAlike(field, others[index]![1]));
}

/** How the host reads the fields of its own objects. */
export type GetHostField = (object: object, field: number | string) => unknown;

/** The element of an array, or the field of a record under its name or number; absent when there is none. */
export function getElement(container: unknown, key: unknown, getHostField: GetHostField): unknown {
    if (Array.isArray(container)) {
        const element = container[typeof key === 'number' ? key : toNumber(key)];
        return typeof element === 'object' && jsonArrays.has(container) ? markAsJson(element) : element;
    }
    if (typeof container !== 'object' || container === null) return undefined;
    if (container instanceof FlowRecord) return (container as Record<string, unknown>)[nameOfField(container, key)];
    if (isPlainObject(container)) return markAsJson(getDynamicElement(container, key));
    return getHostField(container, typeof key === 'number' ? key : toText(key));
}

/** Whether the value is the container, or has it somewhere inside. */
function holdsContainer(value: unknown, container: object, seen = new Set<unknown>()): boolean {
    if (value === container) return true;
    if (typeof value !== 'object' || value === null || !(isCopied(value) || isJson(value)) || seen.has(value)) return false;
    seen.add(value);
    return (Array.isArray(value) ? value : Object.values(value)).some(element => holdsContainer(element, container, seen));
}

/**
 * By the containers that lie inside others, the one for which each was copied. While that one is held alone, so is what was copied for
 * it: a change of one element among thousands copies no other.
 */
const owners = new WeakMap<object, object>();

/** The JSON value in which a container lies that is being changed. */
function findJsonAround(container: object): object | undefined {
    let around: object | undefined = container;
    while (around && !isJson(around)) around = owners.get(around);
    return around;
}

export function refuseLoop(container: object, value: unknown): void {
    const json = typeof value === 'object' && value !== null ? findJsonAround(container) : undefined;
    if (json && holdsContainer(value, json)) throw new Error("A JSON value can't hold itself");
}

/** Makes the element that of the container alone, so that it can be changed. Nothing when it is already, or isn't copied at all. */
export function ownElement(container: object, key: unknown, element: unknown): object | undefined {
    // Nobody knows who else has read a JSON value.
    if (!isCopied(element) || (isCopied(container) ? owners.get(element) === container : !isJson(container))) return undefined;
    const copy = copyShell(element);
    owners.set(copy, container);
    if (Array.isArray(container)) container[toNumber(key)] = copy;
    else setField(container as Record<string, unknown>, nameOfField(container, key), copy);
    return copy;
}

/** Before the element at a position, or else at the end of an array, which changes itself. */
export function addElements(array: unknown[], elements: readonly unknown[], position = array.length): void {
    if (position < array.length) array.splice(Math.max(position, 0), 0, ...elements);
    else for (const element of elements) array.push(element);
}

/** Changes the container itself. Throws when it has no such element. */
export function setElement(container: unknown, key: unknown, value: unknown): void {
    if (container === undefined || container === null) throw new Error('There is no structure or array to assign to');
    if (Array.isArray(container)) {
        const index = toNumber(key);
        if (!Number.isInteger(index) || index < 0 || index >= container.length)
            throw new Error(`There is no element ${toText(key)} to assign to: the array has ${container.length}`);
        refuseLoop(container, value);
        container[index] = value;
        return;
    }
    if (typeof container === 'object' && container !== null && !(container instanceof Date)) {
        const name = nameOfField(container, key);
        const type = getRecordType(container);
        // A structure has the fields that it declares.
        if (!type || type.open || Object.hasOwn(type.fieldIndexes, name)) {
            refuseLoop(container, value);
            setField(container as Record<string, unknown>, name, value);
            return;
        }
    }
    throw new Error(`There is no element ${toText(key)} to assign to`);
}

function nameOfField(record: object, key: unknown): string {
    if (typeof key !== 'number') return toText(key);
    return getRecordType(record)?.fields[key]?.name ?? String(key);
}
