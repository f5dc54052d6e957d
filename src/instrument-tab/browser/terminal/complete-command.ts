import type { SyntaxEntry } from '../../../instrument/common/scpi/mnemonic-tree.ts';
import { splitCommandToMnemonics } from '../../../instrument/common/scpi/mnemonic-tree.ts';
import { compareMnemonic, makeItShort } from '../../../instrument/common/scpi/mnemonics.ts';
import type { CommandsTree } from '../commands/commands-tree.ts';

/** More wouldn't be read; another letter brings fewer. */
const MOST_COMPLETIONS = 50;

export interface Completion {
    /** The text in place of what was typed from `start` to the caret. */
    text: string;
    start: number;
}

interface Mnemonic {
    name: string;
    isOptional: boolean;
    suffix: 'none' | 'optional' | 'mandatory';
}

/** How the command before the caret may go on: commands and queries of the catalog that begin as it does. */
export function completeCommand(tree: CommandsTree, beforeCaret: string): Completion[] {
    const start = beforeCaret.lastIndexOf(';') + 1;
    const typed = beforeCaret.slice(start).trimStart();
    if (!/^[*:\w]+$/.test(typed)) return [];
    // After another command a header continues that one's path, unless it says that it begins anew.
    if (start > 0 && !/^[*:]/.test(typed)) return [];
    const root = typed.startsWith(':') ? ':' : '';
    const parts = typed.slice(root.length).split(':');
    const texts = new Set<string>();
    for (const syntax of syntaxesOf(tree)) {
        const text = complete(mnemonicsOf(syntax), parts);
        if (text !== undefined) texts.add(root + text + (syntax.name.endsWith('?') ? '?' : ''));
        if (texts.size === MOST_COMPLETIONS) break;
    }
    texts.delete(typed);
    return [...texts].map(text => ({ text, start: beforeCaret.length - typed.length }));
}

/** A command of the catalog in short, with the numbers that the user has typed. */
export function writeInShort(syntax: SyntaxEntry, typed: string): string {
    const text = /\d/.test(typed) && complete(mnemonicsOf(syntax), typed.replace(/^:/, '').split(':'));
    return text ? text + (syntax.name.endsWith('?') ? '?' : '') : makeItShort(syntax);
}

function* syntaxesOf(tree: CommandsTree): Generator<SyntaxEntry> {
    for (const { commandSyntax, querySyntax } of tree.nodes()) {
        if (commandSyntax) yield commandSyntax;
        if (querySyntax) yield querySyntax;
    }
}

const known = new WeakMap<SyntaxEntry, Mnemonic[]>();

function mnemonicsOf(syntax: SyntaxEntry): Mnemonic[] {
    let mnemonics = known.get(syntax);
    if (!mnemonics) known.set(syntax, (mnemonics = readMnemonics(syntax.name)));
    return mnemonics;
}

const readMnemonics = (name: string): Mnemonic[] =>
    splitCommandToMnemonics(name)
        .filter(piece => piece !== '' && piece !== '?')
        .map(piece => ({
            name: piece.replace(/\[?<n>\]?|[[\]:]/g, ''),
            isOptional: piece.startsWith('['),
            suffix: piece.includes('[<n>]') ? 'optional' : piece.includes('<n>') ? 'mandatory' : 'none'
        }));

/** The whole header, when the typed parts are its beginning. Optional mnemonics stand in it only if they were typed. */
function complete(mnemonics: readonly Mnemonic[], parts: readonly string[]): string | undefined {
    const [mnemonic, ...others] = mnemonics;
    if (!mnemonic) return parts.length ? undefined : '';
    const [part, ...further] = parts;
    if (part === undefined) return join(mnemonic.isOptional ? '' : mnemonic.name + defaultSuffix(mnemonic), complete(others, []));
    const isSkipped = mnemonic.isOptional && part === '';
    const found = isSkipped ? undefined : matchPart(mnemonic, part, further.length === 0);
    const rest = found === undefined ? undefined : complete(others, further);
    if (rest !== undefined) return join(found!, rest);
    return mnemonic.isOptional ? complete(others, parts) : undefined;
}

/** The mnemonic in full, with the number that was typed. Only the last part may still be unfinished. */
function matchPart(mnemonic: Mnemonic, part: string, isLast: boolean): string | undefined {
    const { name, suffix } = mnemonic;
    const [, letters = '', digits = ''] = suffix === 'none' ? ['', part] : /^(.*?)(\d*)$/.exec(part)!;
    const isMeant = isLast && !digits ? name.toLowerCase().startsWith(letters.toLowerCase()) : compareMnemonic(name, letters);
    return isMeant ? name + (digits || defaultSuffix(mnemonic)) : undefined;
}

const defaultSuffix = ({ suffix }: Mnemonic): string => (suffix === 'mandatory' ? '1' : '');

const join = (first: string, rest: string | undefined): string | undefined =>
    rest === undefined ? undefined : first && rest ? `${first}:${rest}` : first + rest;
