import type { Links } from '../model/object-list.ts';
import { getParentNotObservable, type QelNode } from '../model/object-tree.ts';

/** Where the value that is being read stands, such as "userPages/0/components/3"; a list holds only what stands before it. */
export function placeOf(parent: QelNode | undefined, key: string | undefined): string {
    const path = key ? [key] : [];
    for (let node = parent; node; node = (node as Links)._qel_parent) {
        if (Array.isArray(node)) path.unshift(String(node.length));
        const ownKey = (node as Links)._qel_key;
        if (ownKey) path.unshift(ownKey);
    }
    return path.join('/') || 'The project';
}

/** The place of the list element that is being read and that is the object or holds it; nothing outside of lists. */
export function elementAround(object: QelNode): string | undefined {
    for (let node: QelNode | undefined = object; node; node = getParentNotObservable(node)) {
        const parent = getParentNotObservable(node);
        if (Array.isArray(parent)) return placeOf(parent, undefined);
    }
    return undefined;
}
