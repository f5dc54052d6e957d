import { findClass } from '../model/class-registry.ts';
import { getParentNotObservable, type QelNode } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';

/*
 * What was copied is often still selected when it is pasted, and after that its copy is. Neither is then meant as the place for the next
 * one: copies stand beside each other, also where one could hold the other.
 */

/** By the ids of what was copied and of its copies: what they have in common. */
const families = new Map<string, string>();

const familyOf = (ids: readonly string[]) => ids.map(id => families.get(id)).find(family => family !== undefined) ?? ids[0];

export const rememberPasted = (text: string, pasted: readonly QelObject[]): void => rememberCopies(readCopiedIds(text), pasted);

export function rememberCopies(ids: readonly string[], copies: readonly QelObject[]): void {
    const family = familyOf(ids);
    if (family) for (const id of [...ids, ...copies.map(({ objID }) => objID)]) families.set(id, family);
}

/** What was copied, or a copy of it, if the target is that or lies in it. */
export function findCopyAround(text: string, target: QelNode): QelObject | undefined {
    const ids = readCopiedIds(text);
    const family = familyOf(ids);
    const members = new Set(ids);
    let found: QelObject | undefined;
    for (let node: QelNode | undefined = target; node; node = getParentNotObservable(node))
        if (!Array.isArray(node) && (members.has(node.objID) || (family && families.get(node.objID) === family))) found = node;
    return found;
}

/** The objects themselves, not what is inside them. Some lie in an envelope. */
function readCopiedIds(text: string): string[] {
    const { objectClassName, object, objects = [object!] } = JSON.parse(text) as { objectClassName: string; object?: string; objects?: string[] };
    const copied = objects.map(json => JSON.parse(json) as { objID?: string; [key: string]: unknown });
    const isEnvelope = findClass(objectClassName)?.classInfo.isEnvelope;
    const held = isEnvelope ? copied.flatMap(envelope => Object.values(envelope).filter(Array.isArray).flat() as { objID?: string }[]) : copied;
    return held.map(({ objID }) => objID).filter(id => id !== undefined);
}
