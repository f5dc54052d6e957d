import { humanizePropertyName } from '../model/labels.ts';
import { getProperty } from '../model/property-path.ts';
import type { QelObject } from '../model/qel-object.ts';
import { getChildOfObject } from '../model/value-object.ts';
import { Message, MessageType } from './message.ts';

/** A message about one property of an object. */
export function propertyMessage(object: QelObject, propertyName: string, text: string, type = MessageType.ERROR): Message {
    return new Message(type, text, getChildOfObject(object, propertyName));
}

const maker =
    (rest: (object: QelObject, propertyName: string) => string) =>
    (object: QelObject, propertyName: string, type = MessageType.ERROR): Message =>
        propertyMessage(object, propertyName, `"${humanizePropertyName(object, propertyName)}": ${rest(object, propertyName)}`, type);

export const propertyNotSetMessage = maker(() => 'not set.');
export const propertyNotUniqueMessage = maker(() => 'is not unique.');
export const propertySetButNotUsedMessage = maker(() => 'set but not used.');
export const propertyInvalidValueMessage = maker(() => 'invalid value.');
export const propertyNotFoundMessage = maker(
    (object, propertyName) => `"${String(getProperty(object, propertyName))}" not found.`
);
