import type { CommandDefinition, CommandEnum, CommandSet } from './command-definition.ts';
import { compileHeader, neededMnemonic, normalizeHeader } from './command-header.ts';
import { commandsToTree, type MnemonicNode } from './mnemonic-tree.ts';

const MAX_FOUND = 1000;

interface KnownHeader {
    command: CommandDefinition;
    /** Compiled when a typed header has the mnemonic: thousands take long, and few of them can fit. */
    pattern?: RegExp;
    mnemonic: string;
}

/** The commands of one kind of instrument, to browse and to look up by what was typed. */
export class CommandCatalog {
    readonly commands: CommandDefinition[];
    readonly enums: CommandEnum[];
    readonly tree: MnemonicNode;
    #headers: KnownHeader[] | undefined;
    /** What was typed before: programs ask the same again and again. */
    #found = new Map<string, CommandDefinition | undefined>();

    constructor({ commands, enums }: CommandSet = { commands: [], enums: [] }) {
        this.commands = commands;
        this.enums = enums;
        this.tree = commandsToTree(commands);
    }

    /** The definition of a typed header, such as "MEAS:VOLT?". */
    find(header: string): CommandDefinition | undefined {
        if (this.#found.has(header)) return this.#found.get(header);
        this.#headers ??= this.commands.map(command => ({ mnemonic: neededMnemonic(command.name), command }));
        const typed = normalizeHeader(header);
        const capitals = typed.toUpperCase();
        const fits = (entry: KnownHeader) =>
            capitals.includes(entry.mnemonic) && (entry.pattern ??= compileHeader(entry.command.name)).test(typed);
        const command = this.#headers.find(fits)?.command;
        if (this.#found.size < MAX_FOUND) this.#found.set(header, command);
        return command;
    }
}
