import { computed, makeObservable, observableShallow, runInAction } from 'mobx';
import type { PropertyInfo } from '../model/class-info.ts';
import { getLabel } from '../model/labels.ts';
import { getObjectPath } from '../model/object-path.ts';
import { getKey, getParentNotObservable, getRootObject, type QelNode } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';
import { isValue } from '../model/value-object.ts';
import { isNode } from '../model/visit-objects.ts';
import { eachMessage, Message, MessageType } from './message.ts';

/** The messages of one output section, some of them in groups. */
export class MessagesCollection {
    messages: Message[] = [];
    private openGroups: Message[] = [];

    constructor() {
        makeObservable(this, {
            messages: observableShallow,
            searchResults: computed,
            numErrors: computed,
            numWarnings: computed
        });
    }

    get searchResults(): Message[] {
        return this.ofType(MessageType.SEARCH_RESULT);
    }

    get numErrors(): number {
        return this.ofType(MessageType.ERROR).length;
    }

    get numWarnings(): number {
        return this.ofType(MessageType.WARNING).length;
    }

    /** Until the group is closed, what is pushed goes into it. */
    openGroup(group: Message): void {
        this.openGroups.push(group);
    }

    /** An empty group disappears unless it is to be kept. */
    closeGroup(keepEmpty = false): void {
        const group = this.openGroups.pop();
        if (!group) throw new Error('No group of messages is open.');
        if (group.messages!.length || keepEmpty) this.push(group);
    }

    push(message: Message): void {
        const group = this.openGroups.at(-1);
        runInAction(() => (group?.messages ?? this.messages).push(message));
    }

    /** Puts the message under groups that follow its object's place in the project. */
    pushAsTree(message: Message): void {
        if (!message.object) return this.push(message);
        const owner = isValue(message.object) ? getParentNotObservable(message.object)! : message.object;
        let node: QelNode = getRootObject(owner);
        let list = this.messages;
        for (const step of getObjectPath(owner)) {
            const child: unknown = (node as unknown as Record<string | number, unknown>)[step];
            if (!isNode(child)) break;
            node = child;
            list = this.groupOf(child, list);
        }
        runInAction(() => list.push(message));
    }

    setMessages(messages: Message[]): void {
        runInAction(() => (this.messages = messages));
    }

    clear(): void {
        this.setMessages([]);
    }

    /** Whether a message points at the property. */
    isPropertyInError(object: QelObject, propertyInfo: PropertyInfo): boolean {
        return this.hasMessageAbout(object, key => key === propertyInfo.name);
    }

    /** The same for a record of LVGL styles: for a whole part, one of its states, or some properties of that state. */
    isLVGLStylePropertyInError(stylesDefinition: QelObject, part: string, state?: string, propertyNames?: string[]): boolean {
        const start = ['definition', part, ...(state ? [state] : [])].join('.');
        const starts = propertyNames ? propertyNames.map(name => `${start}.${name}`) : [start];
        return this.hasMessageAbout(stylesDefinition, key => starts.some(start => key.startsWith(start)));
    }

    /** Whether a message points at a property of the object whose key passes the test. */
    private hasMessageAbout(object: QelObject, isKeyWanted: (key: string) => boolean): boolean {
        for (const { object: about } of eachMessage(this.messages))
            if (about && getParentNotObservable(about) === object && isKeyWanted(getKey(about) ?? '')) return true;
        return false;
    }

    private groupOf(object: QelNode, list: Message[]): Message[] {
        let group = list.find(message => message.type === MessageType.GROUP && message.object === object);
        if (!group) {
            group = Message.group(getLabel(object), object);
            const added = group;
            runInAction(() => list.push(added));
        }
        return group.messages!;
    }

    private ofType(type: MessageType): Message[] {
        return [...eachMessage(this.messages)].filter(message => message.type === type);
    }
}
