import type { OnWarning } from '../../../flow/common/expression/expression.ts';
import { type Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';

/** Checks the expression in a property of a component, or of a part of one, such as one case of several. */
export function checkPart(
    part: QelObject,
    name: string,
    what: string,
    check: (owner: QelObject, text: string, onWarning: OnWarning) => void,
    messages: Message[]
): void {
    const warn: OnWarning = ({ message }) => void messages.push(propertyMessage(part, name, message, MessageType.WARNING));
    try {
        check(part, (part as unknown as Record<string, string>)[name]!, warn);
    } catch (error) {
        messages.push(propertyMessage(part, name, `Invalid ${what}: ${(error as Error).message}`));
    }
}
