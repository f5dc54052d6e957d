import { Message, MessageType } from '../model/message.ts';
import { propertyInvalidValueMessage } from '../messages/property-messages.ts';
import type { PropertyInfo } from '../model/class-info.ts';
import { getLabel } from '../model/labels.ts';
import { getClassInfo, getPropertyInfo, type QelNode } from '../model/object-tree.ts';
import { getFlowPropertyKind, getPresentInfo, isPropertyDisabled } from '../model/property-flags.ts';
import { PropertyType } from '../model/property-type.ts';
import type { QelObject } from '../model/qel-object.ts';
import { getArrayAndObjectProperties, isNode, valueOf } from '../model/visit-objects.ts';
import { checkUnique, Siblings } from './check-unique.ts';

/**
 * Checks an object and all it holds; after each object the walk can pause. The answer is a group for the object with its own
 * messages first and then the groups of what it holds, or nothing when all is well.
 */
export function* checkObject(object: QelNode, siblings?: Siblings): Generator<void, Message | undefined> {
    const messages: Message[] = [];
    runCheck(object, siblings, messages);
    yield;
    const list = Array.isArray(object) ? new Siblings(object) : undefined;
    for (const child of childrenOf(object)) {
        const group = yield* checkObject(child, list);
        if (group) messages.push(group);
    }
    return messages.length ? new Message(MessageType.GROUP, getLabel(object), object, messages) : undefined;
}

/** A check that fails must not hide what the others find. */
function runCheck(object: QelNode, siblings: Siblings | undefined, messages: Message[]): void {
    try {
        if (Array.isArray(object)) getPropertyInfo(object)?.check?.(object, messages);
        else {
            getClassInfo(object).check?.(object, messages);
            checkChoices(object as QelObject, messages);
            checkUnique(object as QelObject, siblings, messages);
        }
    } catch (error) {
        console.error(error);
        messages.push(new Message(MessageType.ERROR, `The check failed: ${String(error)}`, object));
    }
}

/** A project file may hold anything in place of a choice. */
function checkChoices(object: QelObject, messages: Message[]): void {
    for (const propertyInfo of getClassInfo(object).properties) {
        if (propertyInfo.type !== PropertyType.Enum || !hasUnknownChoice(object, propertyInfo)) continue;
        const message = propertyInvalidValueMessage(object, propertyInfo.name);
        if (!messages.some(({ id }) => id === message.id)) messages.push(message);
    }
}

function hasUnknownChoice(object: QelObject, propertyInfo: PropertyInfo): boolean {
    const value = valueOf(object, propertyInfo) ?? '';
    if (value === '' || propertyInfo.computed || isPropertyDisabled(object, propertyInfo) || getFlowPropertyKind(object, propertyInfo)) return false;
    const { type, enumItems } = getPresentInfo(object, propertyInfo);
    if (type !== PropertyType.Enum || !enumItems) return false;
    const items = typeof enumItems === 'function' ? enumItems(object) : enumItems;
    return !items.some(({ id }) => String(id) === String(value));
}

function childrenOf(object: QelNode): QelNode[] {
    if (Array.isArray(object)) return [...object];
    return getArrayAndObjectProperties(object)
        .map(propertyInfo => valueOf(object as QelObject, propertyInfo))
        .filter(isNode);
}
