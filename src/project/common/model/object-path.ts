/*
 * Turns an object's place in the tree into a path of keys and indexes, and walks such a path back
 * down from a root. The string forms join and split the same steps with slashes.
 */
import { getKey, getParentNotObservable, type QelNode } from './object-tree.ts';
import type { QelObject } from './qel-object.ts';
import { isNode } from './visit-objects.ts';

/** The names and indexes that lead from the root to the object. */
export function getObjectPath(object: QelNode): (string | number)[] {
    // Filled from the object upwards, so each step goes in front; a root gives an empty path.
    const path: (string | number)[] = [];
    for (let node = object, parent = getParentNotObservable(node); parent; node = parent, parent = getParentNotObservable(node))
        path.unshift(Array.isArray(parent) ? parent.indexOf(node as QelObject) : (getKey(node) ?? ''));
    return path;
}

export function getObjectFromPath(root: QelNode, path: readonly (string | number)[]): QelNode | undefined {
    let node: unknown = root;
    for (const step of path) {
        if (!isNode(node)) return undefined;
        node = (node as unknown as Record<string | number, unknown>)[step];
    }
    return isNode(node) ? node : undefined;
}

export function getObjectPathAsString(object: QelNode): string {
    return getObjectPath(object).join('/');
}

/**
 * Indexes arrive as strings here; "2" reads the same element as 2.
 */
export function getObjectFromStringPath(root: QelNode, path: string): QelNode | undefined {
    return path === '' ? root : getObjectFromPath(root, path.split('/'));
}
