import { computed, makeObservable, observable, observableShallow, runInAction } from 'mobx';
import { isObjectExists } from '../model/children.ts';
import type { PropertyInfo } from '../model/class-info.ts';
import { getLabel } from '../model/labels.ts';
import { getAncestors, getKey, getParentNotObservable, type QelNode } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';
import { isValue } from '../model/value-object.ts';
import { eachMessage, Message, MessageType } from '../model/message.ts';

/** The messages of one output section, some of them in groups. A search may find many thousands. */
export class MessagesCollection {
    messages: Message[] = [];
    private openGroups: Message[] = [];
    /** How many messages of each type there are, at any depth. */
    private readonly counts = observable.map<MessageType, number>();
    /** The groups that stand for objects. */
    private readonly treeGroups = new Map<QelNode, Message>();

    constructor() {
        makeObservable(this, { messages: observableShallow, searchResults: computed });
    }

    get searchResults(): Message[] {
        return [...eachMessage(this.messages)].filter(({ type }) => type === MessageType.SEARCH_RESULT);
    }

    get numMessages(): number {
        return [...this.counts.values()].reduce((sum, count) => sum + count, 0);
    }

    get numSearchResults(): number {
        return this.counts.get(MessageType.SEARCH_RESULT) ?? 0;
    }

    get numErrors(): number {
        return this.counts.get(MessageType.ERROR) ?? 0;
    }

    get numWarnings(): number {
        return this.counts.get(MessageType.WARNING) ?? 0;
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
        if (group) group.messages!.push(message);
        else this.add(message, this.messages);
    }

    /** Puts the message under groups that follow its object's place in the project. */
    pushAsTree(message: Message): void {
        if (!message.object) return this.push(message);
        const owner = isValue(message.object) ? getParentNotObservable(message.object)! : message.object;
        let list = this.messages;
        for (const node of getAncestors(owner).slice(1)) {
            let group = this.treeGroups.get(node);
            if (!group) {
                // What was removed meanwhile has no place of its own.
                if (!isObjectExists(node)) break;
                group = Message.group(getLabel(node), node);
                this.add(group, list);
            }
            list = group.messages!;
        }
        this.add(message, list);
    }

    setMessages(messages: Message[]): void {
        runInAction(() => {
            this.messages = messages;
            this.counts.clear();
            this.treeGroups.clear();
            this.register(messages);
        });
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
        const start = `${['definition', part, ...(state ? [state] : [])].join('.')}.`;
        const starts = propertyNames ? propertyNames.map(name => start + name) : [start];
        return this.hasMessageAbout(stylesDefinition, key => starts.some(start => key.startsWith(start)));
    }

    /** Whether a message points at a property of the object whose key passes the test. */
    private hasMessageAbout(object: QelObject, isKeyWanted: (key: string) => boolean): boolean {
        for (const { object: about } of eachMessage(this.messages))
            if (about && getParentNotObservable(about) === object && isKeyWanted(getKey(about) ?? '')) return true;
        return false;
    }

    /** Adds to the top level or to the list of a group that is there. */
    private add(message: Message, list: Message[]): void {
        runInAction(() => {
            list.push(message);
            this.register([message]);
        });
    }

    private register(messages: readonly Message[]): void {
        for (const message of messages) {
            if (message.messages) {
                if (message.object) this.treeGroups.set(message.object, message);
                this.register(message.messages);
            } else this.counts.set(message.type, (this.counts.get(message.type) ?? 0) + 1);
        }
    }
}
