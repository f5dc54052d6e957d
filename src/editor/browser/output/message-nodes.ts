import { reaction, untracked } from 'mobx';
import { type ReactNode, useEffect, useMemo, useReducer } from 'react';
import { type Message, MessageType } from '../../../project/common/model/message.ts';
import type { OutputSection } from '../../../project/common/messages/output-sections.ts';
import type { TreeNode } from '../../../ui/browser/tree/tree.tsx';

/** Milliseconds between two pictures while messages come. */
const REDRAWN_AFTER = 100;

/** One message in the tree, as long as its section holds it. */
class MessageNode implements TreeNode {
    readonly id: string;
    readonly expanded = true;
    readonly children: this[] = [];

    constructor(
        private readonly nodes: MessageNodes,
        readonly message: Message
    ) {
        this.id = message.id;
    }

    get label(): ReactNode {
        return this.nodes.renderMessage(this.message);
    }

    get text(): string {
        return this.message.text;
    }

    /** Messages about the same object are selected together. */
    get selected(): boolean {
        const { selected, selectedId } = this.nodes;
        return selected !== undefined && (this.message === selected || this.id === selectedId);
    }

    get selectable(): boolean {
        return !this.nodes.section.showsSearchResults || this.message.type === MessageType.SEARCH_RESULT;
    }
}

export class MessageNodes {
    selected: Message | undefined;
    selectedId: string | undefined;
    private shown: readonly Message[] = [];
    private top: MessageNode[] = [];

    constructor(
        readonly section: OutputSection,
        readonly renderMessage: (message: Message) => ReactNode
    ) {}

    /** Groups only grow until all messages are replaced, so the nodes that are there stay. */
    read(): readonly MessageNode[] {
        const { messages } = this.section.messages;
        if (messages !== this.shown) this.top = [];
        this.shown = messages;
        this.add(messages, this.top);
        return this.top;
    }

    private add(messages: readonly Message[], nodes: MessageNode[]): void {
        if (messages.length > nodes.length) for (const message of messages.slice(nodes.length)) nodes.push(new MessageNode(this, message));
        for (const { message, children } of nodes) if (message.messages) this.add(message.messages, children);
    }
}

/** The messages of a section for a tree. A search finds many thousands: they are drawn a few times a second, and only what is new is made. */
export function useMessageNodes(section: OutputSection, renderMessage: (message: Message) => ReactNode): readonly MessageNode[] {
    const [, redraw] = useReducer((count: number) => count + 1, 0);
    const nodes = useMemo(() => new MessageNodes(section, renderMessage), [section, renderMessage]);
    useEffect(() => {
        const { messages: all } = section;
        return reaction(() => [all.messages, all.messages.length, all.numMessages], redraw, { delay: REDRAWN_AFTER });
    }, [section]);
    nodes.selected = section.selectedMessage;
    nodes.selectedId = section.selectedMessage?.id;
    return untracked(() => nodes.read());
}
