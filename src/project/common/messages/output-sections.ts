/*
 * Gathers the messages of checks, builds and searches by section and derives from them the titles,
 * counts and selection that a view shows. Writers name a section by its number, and
 * `OutputSections` passes the call on to that section's `MessagesCollection`, wrapping plain text
 * in a `Message` first. Selection runs the other way: a section remembers the chosen message and
 * asks the navigation of the shared `ProjectView` to show its object.
 */
import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import type { QelNode } from '../model/object-tree.ts';
import { Message, MessageType } from '../model/message.ts';
import { MessagesCollection } from './messages-collection.ts';

/**
 * The numbers serve as indexes into `OutputSections.sections`, so their order must match that of
 * `names` in its constructor.
 */
export enum Section {
    CHECKS,
    OUTPUT,
    SEARCH,
    REFERENCES
}

/** What the sections need to know of the window that shows them. */
export interface OutputUIState {
    readonly activeOutputSection: Section;
    readonly searchPattern: string;
}

/** Where the project is shown: what it is open in knows that. */
export interface ProjectView {
    readonly outputUIState?: OutputUIState | undefined;
    readonly navigation?: { showObjects(objects: QelNode[]): void } | undefined;
}

export interface SectionTitle {
    text: string;
    /** Icons behind the text, each with the number that it counts. */
    marks: { icon: string; count?: number }[];
}

/** One list of messages: of the checks, the build, a search or a search for references. */
export class OutputSection {
    readonly permanent = true;
    /** True while a check, a build or a search is at work. */
    loading = false;
    readonly messages = new MessagesCollection();
    selectedMessage: Message | undefined = undefined;

    constructor(
        private readonly view: ProjectView,
        readonly id: Section,
        readonly name: string,
        /** The layout tab that shows the section. */
        readonly tabId: string
    ) {
        // `selectedMessage` is tracked by reference only: assigning another message notifies
        // observers, while the message itself isn't converted.
        makeObservable(this, {
            loading: observable,
            selectedMessage: observableRef,
            title: computed,
            clear: action,
            selectMessage: action
        });
    }

    get showsSearchResults(): boolean {
        return this.id === Section.SEARCH || this.id === Section.REFERENCES;
    }

    /**
     * Without a UI state, Checks counts as the active section.
     */
    get active(): boolean {
        return (this.view.outputUIState?.activeOutputSection ?? Section.CHECKS) === this.id;
    }

    get title(): SectionTitle {
        if (this.id === Section.CHECKS) return { text: this.name, marks: this.checkMarks };
        const results = this.messages.numSearchResults;
        // A search with a pattern shows even a zero, "Search (0)", so that it differs from no
        // search. References without results stays "References", and with three becomes
        // "References (3)".
        const isShown = results > 0 || (this.id === Section.SEARCH && Boolean(this.view.outputUIState?.searchPattern));
        return { text: this.showsSearchResults && isShown ? `${this.name} (${results})` : this.name, marks: [] };
    }

    get numErrors(): number {
        return this.messages.numErrors;
    }

    get numWarnings(): number {
        return this.messages.numWarnings;
    }

    get selectedObject(): QelNode | undefined {
        return this.selectedMessage?.object;
    }

    /**
     * The selection goes with the list, or `selectedObject` would still answer for a message that
     * is no longer there.
     */
    clear(): void {
        this.messages.clear();
        this.selectedMessage = undefined;
    }

    /** Shows the message's object, also when the message is selected already. */
    selectMessage(message: Message): void {
        if (message !== this.selectedMessage) {
            // The old message must lose its flag before the field is overwritten, since the field
            // is what leads to it.
            if (this.selectedMessage) this.selectedMessage.selected = false;
            message.selected = true;
            this.selectedMessage = message;
        }
        // A message without an object leaves the navigation where it is.
        if (message.object) this.view.navigation?.showObjects([message.object]);
    }

    /**
     * Two errors and no warnings give one error mark with 2; when both counts are zero, a check
     * icon without a number stands alone.
     */
    private get checkMarks(): SectionTitle['marks'] {
        const { numErrors, numWarnings } = this;
        if (!numErrors && !numWarnings) return [{ icon: 'material:check' }];
        return [
            ...(numErrors ? [{ icon: 'material:error', count: numErrors }] : []),
            ...(numWarnings ? [{ icon: 'material:warning', count: numWarnings }] : [])
        ];
    }
}

/** The four sections of one project. */
export class OutputSections {
    readonly sections: readonly OutputSection[];

    constructor(view: ProjectView) {
        const names = ['Checks', 'Output', 'Search', 'References'];
        // The index becomes the section's id and the upper-case name its tab: "Search" gets id 2
        // and tab "SEARCH".
        this.sections = names.map((name, id) => new OutputSection(view, id, name, name.toUpperCase()));
    }

    getSection(section: Section): OutputSection {
        return this.sections[section];
    }

    setLoading(section: Section, loading: boolean): void {
        // `loading` is observable, so the assignment is wrapped in an action for callers that
        // aren't in one.
        action(() => (this.getSection(section).loading = loading))();
    }

    clear(section: Section): void {
        this.getSection(section).clear();
    }

    openGroup(section: Section, text: string): void {
        this.getSection(section).messages.openGroup(Message.group(text));
    }

    write(section: Section, type: MessageType, text: string, object?: QelNode): void {
        this.getSection(section).messages.push(new Message(type, text, object));
    }

    closeGroup(section: Section, keepEmpty = false): void {
        this.getSection(section).messages.closeGroup(keepEmpty);
    }

    writeAsTree(section: Section, type: MessageType, text: string, object: QelNode): void {
        this.getSection(section).messages.pushAsTree(new Message(type, text, object));
    }

    setMessages(section: Section, messages: Message[]): void {
        this.getSection(section).messages.setMessages(messages);
    }
}
