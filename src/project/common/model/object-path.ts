import { getKey, getParentNotObservable, type QelNode } from './object-tree.ts';
import { QelObject } from './qel-object.ts';

/** The names and indexes that lead from the root to the object. */
export function getObjectPath(object: QelNode): (string | number)[] {
    const path: (string | number)[] = [];
    for (let node = object, parent = getParentNotObservable(node); parent; node = parent, parent = getParentNotObservable(node))
        path.unshift(Array.isArray(parent) ? parent.indexOf(node as QelObject) : (getKey(node) ?? ''));
    return path;
}

export function getObjectFromPath(root: QelNode, path: readonly (string | number)[]): QelNode | undefined {
    let node: unknown = root;
    for (const step of path) {
        if (!(node instanceof QelObject) && !Array.isArray(node)) return undefined;
        node = (node as unknown as Record<string | number, unknown>)[step];
    }
    return node instanceof QelObject || Array.isArray(node) ? node : undefined;
}

export function getObjectPathAsString(object: QelNode): string {
    return getObjectPath(object).join('/');
}

export function getObjectFromStringPath(root: QelNode, path: string): QelNode | undefined {
    return path === '' ? root : getObjectFromPath(root, path.split('/'));
}
