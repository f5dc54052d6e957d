import { action, makeObservable, observable, observableRef } from 'mobx';
import { findInstrumentExtension, loadCommandCatalog } from '../../../instrument/browser/instrument-extensions.ts';
import type { CommandEnum } from '../../../instrument/common/scpi/command-definition.ts';
import { matchCommand } from '../../../instrument/common/scpi/mnemonics.ts';
import type { MnemonicNode, SyntaxEntry } from '../../../instrument/common/scpi/mnemonic-tree.ts';

/** One mnemonic of an instrument's commands, as trees show it. */
export class CommandNode {
    readonly id: string;
    readonly label: string;
    selected = false;
    expanded = false;
    readonly children: readonly CommandNode[];
    readonly commandSyntax: SyntaxEntry | undefined;
    readonly querySyntax: SyntaxEntry | undefined;

    constructor({ mnemonic, optional, nodes = [], command }: MnemonicNode) {
        this.id = optional ? `${mnemonic}_optional` : mnemonic;
        this.label = mnemonic;
        this.children = nodes.map(node => new CommandNode(node));
        this.commandSyntax = command?.commandSyntax;
        this.querySyntax = command?.querySyntax;
        makeObservable(this, { selected: observable, expanded: observable });
    }
}

/** The commands that an instrument extension describes; empty until they are loaded, and when they can't be. */
export class CommandsTree {
    readonly id = '';
    readonly label = '';
    readonly selected = false;
    readonly expanded = true;
    /** A node like the others, but for no command. */
    readonly commandSyntax = undefined;
    readonly querySyntax = undefined;
    children: readonly CommandNode[] = [];
    enums: readonly CommandEnum[] = [];
    readonly #found = new Map<string, SyntaxEntry>();
    #loaded: Promise<void> = Promise.resolve();

    constructor() {
        makeObservable(this, { children: observableRef, enums: observableRef });
    }

    load(extensionId: string): void {
        const extension = findInstrumentExtension(extensionId);
        if (!extension) return;
        this.#loaded = loadCommandCatalog(extension).then(
            action(({ tree, enums }) => {
                this.enums = enums;
                this.children = (tree.nodes ?? []).map(node => new CommandNode(node));
            })
        );
    }

    waitLoad(): Promise<void> {
        return this.#loaded;
    }

    /** The first command or query whose name fits the typed text. @contract */
    findCommand(text: string): SyntaxEntry | undefined {
        const known = this.#found.get(text);
        if (known) return known;
        for (const { querySyntax, commandSyntax } of this.nodes()) {
            const syntax = [querySyntax, commandSyntax].find(each => matchCommand(each, text));
            if (!syntax) continue;
            this.#found.set(text, syntax);
            return syntax;
        }
        return undefined;
    }

    /** Every node, each before its children. */
    *nodes(from: readonly CommandNode[] = this.children): Generator<CommandNode> {
        for (const node of from) {
            yield node;
            yield* this.nodes(node.children);
        }
    }
}

const trees = new Map<string, CommandsTree>();

/** The window's one tree of this extension; an empty one until the extension is installed. */
export function getCommandsTree(extensionId: string): CommandsTree {
    const known = trees.get(extensionId);
    if (known) return known;
    const tree = new CommandsTree();
    if (findInstrumentExtension(extensionId)) trees.set(extensionId, tree);
    tree.load(extensionId);
    return tree;
}
