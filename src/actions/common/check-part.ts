import type { Message } from '../../project/common/messages/message.ts';
import { propertyMessage } from '../../project/common/messages/property-messages.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';

/** Checks an expression that stands in a part of a component, such as one case of several. */
export function checkPart<Name extends string>(
    part: QelObject & Record<Name, string>,
    name: Name,
    what: string,
    check: (owner: QelObject, text: string) => void,
    messages: Message[]
): void {
    try {
        check(part, part[name]);
    } catch (error) {
        messages.push(propertyMessage(part, name, `Invalid ${what}: ${(error as Error).message}`));
    }
}
