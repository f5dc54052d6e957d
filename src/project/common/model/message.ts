import { makeObservable, observable } from 'mobx';
import { guid } from '../../../base/common/guid.ts';
import type { QelNode } from './object-tree.ts';
import { getObjectPathAsString } from './object-path.ts';

export enum MessageType {
    INFO,
    ERROR,
    WARNING,
    SEARCH_RESULT,
    GROUP
}

/** One line that a check, a build or a search reports about a project. */
export class Message {
    /** Set where one writer emits several messages about one object. */
    useGeneratedId = false;
    selected = false;
    private generatedId?: string;

    constructor(
        readonly type: MessageType,
        readonly text: string,
        /** What the message speaks of: an object, a list, or one property's value. */
        readonly object?: QelNode,
        /** Only a group has children. */
        readonly messages?: Message[]
    ) {
        makeObservable(this, { selected: observable });
    }

    /** A heading with messages below it, which views see come. */
    static group(text: string, object?: QelNode, messages: Message[] = []): Message {
        return new Message(MessageType.GROUP, text, object, observable.array(messages, { deep: false }));
    }

    get id(): string {
        if (this.object && !this.useGeneratedId) return getObjectPathAsString(this.object);
        return (this.generatedId ??= guid());
    }
}

/** Every message that isn't a group, at any depth, in order. */
export function* eachMessage(messages: readonly Message[]): Generator<Message> {
    for (const message of messages) {
        if (message.messages) yield* eachMessage(message.messages);
        else yield message;
    }
}
