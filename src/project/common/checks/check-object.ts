import { Message, MessageType } from '../messages/message.ts';
import { getLabel } from '../model/labels.ts';
import { getClassInfo, getPropertyInfo, type QelNode } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';
import { getArrayAndObjectProperties, isNode, valueOf } from '../model/visit-objects.ts';

/**
 * Checks an object and all it holds; after each object the walk can pause. The answer is a group for the object with its own
 * messages first and then the groups of what it holds, or nothing when all is well.
 */
export function* checkObject(object: QelNode): Generator<void, Message | undefined> {
    const messages: Message[] = [];
    runCheck(object, messages);
    yield;
    for (const child of childrenOf(object)) {
        const group = yield* checkObject(child);
        if (group) messages.push(group);
    }
    return messages.length ? new Message(MessageType.GROUP, getLabel(object), object, messages) : undefined;
}

/** A check that fails must not hide what the others find. */
function runCheck(object: QelNode, messages: Message[]): void {
    try {
        if (Array.isArray(object)) getPropertyInfo(object)?.check?.(object, messages);
        else getClassInfo(object).check?.(object, messages);
    } catch (error) {
        console.error(error);
        messages.push(new Message(MessageType.ERROR, `The check failed: ${String(error)}`, object));
    }
}

function childrenOf(object: QelNode): QelNode[] {
    if (Array.isArray(object)) return [...object];
    return getArrayAndObjectProperties(object)
        .map(propertyInfo => valueOf(object as QelObject, propertyInfo))
        .filter(isNode);
}
