import type { CommandDefinition, CommandParameter, CommandResponse } from './command-definition.ts';

export interface SyntaxEntry {
    name: string;
    /** Address of the help page. */
    url?: string;
    parameters: CommandParameter[];
    sendsBackDataBlock?: boolean;
    response?: CommandResponse;
}

/** The command form and the query form of one command. */
export interface TreeCommand {
    name: string;
    description: string;
    commandSyntax?: SyntaxEntry;
    querySyntax?: SyntaxEntry;
}

export interface MnemonicNode {
    mnemonic: string;
    optional?: boolean;
    numericSuffix?: 'none' | 'optional' | 'mandatory';
    nodes?: MnemonicNode[];
    command?: TreeCommand;
}

export function commandsToTree(definitions: CommandDefinition[]): MnemonicNode {
    const root: MnemonicNode = { mnemonic: '' };
    for (const definition of definitions) addCommandToTree(definition, root);
    return root;
}

export function addCommandToTree(definition: CommandDefinition, root: MnemonicNode): void {
    let node = root;
    for (const piece of splitCommandToMnemonics(definition.name)) {
        if (piece !== '' && piece !== '?') node = childFor(node, piece);
    }
    const { name, helpLink: url, parameters, response, sendsBackDataBlock } = definition;
    node.command ??= { name: name.replace(/\?$/, ''), description: definition.description };
    // Only one of its forms may be described.
    node.command.description ||= definition.description;
    if (name.endsWith('?')) node.command.querySyntax = { name, url, parameters, response };
    else node.command.commandSyntax = { name, url, parameters, sendsBackDataBlock };
}

/** Some instruments have thousands of commands side by side: to look through them for each one would take long. */
const childrenByKey = new WeakMap<MnemonicNode, Map<string, MnemonicNode>>();

function childFor(parent: MnemonicNode, piece: string): MnemonicNode {
    const optional = piece.startsWith('[');
    const numericSuffix = piece.includes('[<n>]') ? 'optional' : piece.includes('<n>') ? 'mandatory' : 'none';
    const mnemonic = piece.replace(/[[\]:]/g, '').replaceAll('<n>', '');
    const key = `${mnemonic} ${optional} ${numericSuffix}`;
    const children = childrenByKey.get(parent) ?? new Map<string, MnemonicNode>();
    childrenByKey.set(parent, children);
    let child = children.get(key);
    if (!child) {
        child = { mnemonic, optional, numericSuffix };
        children.set(key, child);
        (parent.nodes ??= []).push(child);
    }
    return child;
}

/** The pieces of a syntax name; some may be empty, and the mark of a query is a piece of its own. */
export function splitCommandToMnemonics(name: string): string[] {
    const pieces: string[] = [];
    let depth = 0;
    let start = 0;
    const emit = (end: number, next: number) => {
        pieces.push(name.slice(start, end));
        start = next;
    };
    for (let index = 0; index < name.length; index++) {
        const character = name[index];
        if (character === '[') {
            depth++;
            if (name[index + 1] === ':') {
                emit(index, index);
                index++;
            }
        } else if (character === ']') {
            depth--;
            if (depth === 0) emit(index + 1, index + 1);
        } else if (character === ':' && depth === 0) {
            emit(index, index + 1);
        } else if (character === '?') {
            emit(index, index);
        }
    }
    pieces.push(name.slice(start));
    return pieces;
}
