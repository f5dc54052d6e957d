import type { Message } from '../../../project/common/model/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';

/** A name that several objects of a list have is reported once, at the last of them. */
export function checkOwnName(object: QelObject & { name: string }, kind: string, messages: Message[]): void {
    const namesakes = (getParent(object) as (typeof object)[]).filter(({ name }) => name === object.name);
    if (object.name && namesakes.length > 1 && namesakes.at(-1) === object)
        messages.push(propertyMessage(object, 'name', `${kind} name '${object.name}' is not unique`));
}
