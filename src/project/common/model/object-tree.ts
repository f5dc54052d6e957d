import { reportRead } from '../../../base/common/tracked-values.ts';
import type { ClassInfo, Move, PropertyInfo } from './class-info.ts';
import { getTypeClass, isSubclassOf } from './class-registry.ts';
import type { Links } from './object-list.ts';
import type { ObjectStore } from './object-store.ts';
import { QelObject, type QelObjectClass } from './qel-object.ts';

/** Where an object or a list of objects stands in its document. */
export type QelNode = QelObject | QelObject[];

const links = (object: QelNode) => object as Links;

/** The parent; observed, so that a view follows when the object is moved or removed. */
export function getParent(object: QelNode): QelNode | undefined {
    const { _qel_parent: parent, _qel_key: key } = links(object);
    if (Array.isArray(parent)) void parent.length;
    else if (parent && key) reportRead(parent, key);
    return parent;
}

export function getParentNotObservable(object: QelNode): QelNode | undefined {
    return links(object)._qel_parent;
}

export function setParent(object: QelNode, parent: QelNode | undefined): void {
    links(object)._qel_parent = parent;
}

/** The property that holds the object; nothing for an element of a list. */
export function getKey(object: QelNode): string | undefined {
    return links(object)._qel_key;
}

export function setKey(object: QelNode, key: string | undefined): void {
    links(object)._qel_key = key;
}

export function getPropertyInfo(list: QelObject[]): PropertyInfo | undefined {
    return links(list)._qel_propertyInfo;
}

export function setPropertyInfo(list: QelObject[], propertyInfo: PropertyInfo): void {
    links(list)._qel_propertyInfo = propertyInfo;
}

/** A short id by which views find the object again while its store lives. */
export function getId(object: QelNode): string {
    const id = links(object)._qel_id;
    if (id !== undefined) return id;
    const store = getObjectStore(object);
    return setId(store, object, store.getChildId());
}

export function setId(store: ObjectStore, object: QelNode, id: string): string {
    links(object)._qel_id = id;
    store.objects.set(id, object);
    return id;
}

export function getRootObject(object: QelNode): QelObject {
    let root = object;
    for (let parent = links(root)._qel_parent; parent; parent = links(root)._qel_parent) root = parent;
    return root as QelObject;
}

/** The store in which the object's project is open. */
export function getObjectStore(object: QelNode): ObjectStore {
    const store = getRootObject(object)._store;
    if (!store) throw new Error('The object belongs to no project.');
    return store;
}

export function isAncestor(object: QelNode | undefined, ancestor: QelNode | undefined): boolean {
    if (!ancestor) return false;
    for (let node = object; node; node = getParent(node)) if (node === ancestor) return true;
    return false;
}

/** Whether an object that is taken out of its place only goes to another one in the owner: then what refers to it there stays. */
export function movesWithin(owner: QelNode, move: Move | undefined): boolean {
    return isAncestor(move?.dropPlace, owner);
}

export function isProperAncestor(object: QelNode | undefined, ancestor: QelNode | undefined): boolean {
    return object !== undefined && object !== ancestor && isAncestor(getParent(object), ancestor);
}

/** From the root down to the object itself. */
export function getAncestors(object: QelNode): QelNode[] {
    const ancestors = [object];
    for (let parent = getParent(object); parent; parent = getParent(parent)) ancestors.unshift(parent);
    return ancestors;
}

export function areAllChildrenOfTheSameParent(objects: QelNode[]): boolean {
    return objects.every(object => getParent(object) === getParent(objects[0]));
}

export function getClass(object: QelNode): QelObjectClass {
    if (!Array.isArray(object)) return object.constructor as QelObjectClass;
    const propertyInfo = getPropertyInfo(object);
    return (propertyInfo && getTypeClass(propertyInfo)) ?? QelObject;
}

export function getClassInfo(object: QelNode): ClassInfo {
    return getClass(object).classInfo;
}

/** The object itself or its nearest ancestor whose class is or derives from the record. */
export function getAncestorOfType<T extends QelObject>(object: QelNode, classInfo: ClassInfo<T>): T | undefined {
    for (let node: QelNode | undefined = object; node; node = getParentNotObservable(node))
        if (!Array.isArray(node) && isSubclassOf(getClassInfo(node), classInfo)) return node as T;
    return undefined;
}

export function isObjectInstanceOf(object: QelNode, classInfo: ClassInfo): boolean {
    return !Array.isArray(object) && isSubclassOf(getClassInfo(object), classInfo);
}

export function isArrayElement(object: QelNode): boolean {
    return Array.isArray(getParentNotObservable(object));
}
