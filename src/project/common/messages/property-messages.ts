import { humanizePropertyName } from '../model/labels.ts';
import { getProperty } from '../model/property-path.ts';
import { QelObject } from '../model/qel-object.ts';
import { getChildOfObject } from '../model/value-object.ts';
import { Message, MessageType } from '../model/message.ts';

/** A message about one property of an object, or of one inside it: "style.useStyle". */
export function propertyMessage(object: QelObject, path: string, text: string, type = MessageType.ERROR): Message {
    const { owner, name } = findOwner(object, path);
    return new Message(type, text, getChildOfObject(owner, name) ?? owner);
}

/** The innermost object that the path leads to. What is plain data in it, such as the value of a user property, has the rest of the path as its name. */
function findOwner(object: QelObject, path: string): { owner: QelObject; name: string } {
    for (let end = path.lastIndexOf('.'); end > 0; end = path.lastIndexOf('.', end - 1)) {
        const owner = getProperty(object, path.slice(0, end));
        if (owner instanceof QelObject) return { owner, name: path.slice(end + 1) };
    }
    return { owner: object, name: path };
}

const maker =
    (rest: (owner: QelObject, name: string) => string) =>
    (object: QelObject, path: string, type = MessageType.ERROR): Message => {
        const { owner, name } = findOwner(object, path);
        return propertyMessage(owner, name, `"${humanizePropertyName(owner, name)}": ${rest(owner, name)}`, type);
    };

export const propertyNotSetMessage = maker(() => 'not set.');
export const propertyNotUniqueMessage = maker(() => 'is not unique.');
export const propertySetButNotUsedMessage = maker(() => 'set but not used.');
export const propertyInvalidValueMessage = maker(() => 'invalid value.');
export const propertyNotFoundMessage = maker((owner, name) => `"${String(getProperty(owner, name))}" not found.`);
