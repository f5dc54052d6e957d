/*
 * Keeps a command line, the search text derived from it and the node selected in the commands
 * catalog. Setting the line passes it to the search while the two are linked; a changed search
 * text selects the first node found, and the steps move on from there. The catalog is loaded when
 * it is first read, so a line may come before its nodes, and the selection is then made once they
 * arrive. The selection lives in two places, here and as a mark on the node, and `selectNode`
 * keeps them in step.
 */
import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { findInstrumentExtension } from '../../../instrument/browser/instrument-extensions.ts';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { matchCommand } from '../../../instrument/common/scpi/mnemonics.ts';
import { readViewText, writeViewText } from '../../../ui/browser/view-state.ts';
import { type CommandNode, CommandsTree } from '../commands/commands-tree.ts';
import { searchTextOf } from './search-text.ts';

const LINK_KEY = 'linkCommandInputWithDocumentationBrowser';

/** One switch for all terminals of the window. */
const isLinked = observable.box(readViewText(LINK_KEY) !== 'false');

/** A command or query of the catalog that fits the search. */
export interface FoundNode {
    readonly id: string;
    readonly label: string;
    readonly data: CommandNode;
    readonly commandNode: CommandNode;
    readonly selected: boolean;
}

/**
 * Tries the command before the query for each text, so a node that has both and fits by both is
 * labelled with its command.
 */
function findName({ commandSyntax, querySyntax }: CommandNode, texts: Iterable<string>): string | undefined {
    for (const text of texts) {
        const name = matchCommand(commandSyntax, text) ?? matchCommand(querySyntax, text);
        if (name !== undefined) return name;
    }
    return undefined;
}

/** A command line, and the search in the commands catalog that follows it. */
export class TerminalState {
    instrument: Pick<InstrumentObject, 'instrumentExtensionId'> | undefined;
    /**
     * Undefined until a search has been made; an empty line on a new state leaves it so.
     */
    searchText: string | undefined = undefined;
    private line = '';
    private chosen: CommandNode | undefined = undefined;
    #catalog: { extension: unknown; tree: CommandsTree } | undefined;

    constructor(instrument?: TerminalState['instrument']) {
        this.instrument = instrument;
        makeObservable<this, 'line' | 'chosen'>(this, {
            instrument: observableRef,
            searchText: observable,
            line: observable,
            chosen: observableRef,
            foundNodes: computed,
            setSearchText: action,
            selectNode: action
        });
    }

    get command(): string {
        return this.line;
    }

    set command(command: string) {
        // One action for both changes, so no reaction sees the new line with the old search text.
        this.#change(() => {
            this.line = command;
            if (isLinked.get()) this.setSearchText(command);
        });
    }

    /** Whether the search follows the command line. */
    get linkCommandInputWithDocumentationBrowser(): boolean {
        return isLinked.get();
    }

    set linkCommandInputWithDocumentationBrowser(linked: boolean) {
        // Stored as "true" or "false"; on reading, only "false" turns the link off.
        writeViewText(LINK_KEY, String(linked));
        this.#change(() => {
            isLinked.set(linked);
            // Catches up with what was typed while the two were apart.
            if (linked) this.setSearchText(this.command);
        });
    }

    get selectedNode(): CommandNode | undefined {
        return this.chosen;
    }

    /** The commands of the instrument's extension, read again when there is another one. */
    get commandsTree(): CommandsTree {
        const extension = this.instrument && findInstrumentExtension(this.instrument.instrumentExtensionId);
        // Compared by identity: another extension object brings a new tree, even if its id is the
        // same.
        if (!this.#catalog || this.#catalog.extension !== extension) {
            const tree = new CommandsTree();
            // Kept before the load begins, so that reads during the load get this tree and don't
            // start another.
            this.#catalog = { extension, tree };
            if (extension) tree.load(extension.id);
            // The line may have been typed before.
            void tree.waitLoad().then(() => this.#change(() => this.chosen ?? this.selectFirstNode()));
        }
        return this.#catalog.tree;
    }

    get foundNodes(): readonly FoundNode[] {
        const { searchText } = this;
        if (!searchText) return [];
        const found: FoundNode[] = [];
        // In the catalog ":SOUR2:VOLT" has no number, and mostly no colon in front.
        const texts = new Set([searchText, searchText.replace(/^:|\d+(?=:|$)/g, '')]);
        // ":SOUR2:VOLT" is looked up as typed and as "SOUR:VOLT". A node is listed once, whichever
        // of them fits. Reading `chosen` here makes the list follow the selection too.
        for (const node of this.commandsTree.nodes()) {
            const name = findName(node, texts);
            if (name !== undefined) found.push({ id: name, label: name, data: node, commandNode: node, selected: node === this.chosen });
        }
        return found;
    }

    /** -1 when the selected node isn't among those that were found. */
    get selectedNodeIndex(): number {
        return this.foundNodes.findIndex(({ selected }) => selected);
    }

    /** Searches for the command that the line holds. */
    setSearchText(line: string): void {
        const searchText = searchTextOf(line);
        // Typing on from "VOLT 1" to "VOLT 12" leaves the search text at "VOLT", so a node that
        // the user has stepped to stays selected.
        if (searchText === (this.searchText ?? '')) return;
        this.searchText = searchText;
        // Must come after the new text is set, because `foundNodes` is computed from it.
        this.selectFirstNode();
    }

    /**
     * Takes the mark off the old node before marking the new one, in an order that also works when
     * both are the same. Undefined clears the selection.
     */
    selectNode(node: CommandNode | FoundNode | undefined): void {
        if (this.chosen) this.chosen.selected = false;
        this.chosen = node && 'commandNode' in node ? node.commandNode : node;
        if (this.chosen) this.chosen.selected = true;
    }

    selectFirstNode(): void {
        // With an empty search the last selection stays; with a search that finds nothing it is
        // cleared.
        if (this.searchText) this.selectNode(this.foundNodes[0]);
    }

    selectPreviousNode(): void {
        this.#step(-1);
    }

    selectNextNode(): void {
        this.#step(1);
    }

    #step(direction: number): void {
        const { foundNodes, selectedNodeIndex } = this;
        if (!foundNodes.length) return;
        // Without a selection among the found nodes, either direction begins at the first. The
        // length is added so that the remainder can't be negative: of three nodes, a step back
        // from 0 gives (0 - 1 + 3) % 3 = 2.
        const next = selectedNodeIndex < 0 ? 0 : (selectedNodeIndex + direction + foundNodes.length) % foundNodes.length;
        this.selectNode(foundNodes[next]);
    }

    /**
     * The setters and the callback after loading are not actions themselves, so they make their
     * changes through this one.
     */
    #change = action((change: () => void) => change());
}
