import { Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';

/** What keeps a project from running on the device. All of it is told at once. */
export class Problems {
    readonly messages: Message[] = [];

    report(object: QelObject, text: string): void {
        this.add(new Message(MessageType.ERROR, text, object));
    }

    /** Some things are looked at several times. */
    private add(message: Message): void {
        if (!this.messages.some(({ text, id }) => text === message.text && id === message.id)) this.messages.push(message);
    }

    /** Answers nothing where the work fails, and reports why. */
    at<T>(object: QelObject, propertyName: string | undefined, work: () => T): T | undefined {
        try {
            return work();
        } catch (error) {
            const { message } = error as Error;
            if (propertyName === undefined) this.report(object, message);
            else this.add(propertyMessage(object, propertyName, message));
            return undefined;
        }
    }
}
