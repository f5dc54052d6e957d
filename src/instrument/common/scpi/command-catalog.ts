import type { CommandDefinition, CommandEnum, CommandSet } from './command-definition.ts';
import { compileHeader, normalizeHeader } from './command-header.ts';
import { commandsToTree, type MnemonicNode } from './mnemonic-tree.ts';

/** The commands of one kind of instrument, to browse and to look up by what was typed. */
export class CommandCatalog {
    readonly commands: CommandDefinition[];
    readonly enums: CommandEnum[];
    readonly tree: MnemonicNode;
    #headers: [header: RegExp, command: CommandDefinition][] | undefined;

    constructor({ commands, enums }: CommandSet = { commands: [], enums: [] }) {
        this.commands = commands;
        this.enums = enums;
        this.tree = commandsToTree(commands);
    }

    /** The definition of a typed header, such as "MEAS:VOLT?". */
    find(header: string): CommandDefinition | undefined {
        this.#headers ??= this.commands.map(command => [compileHeader(command.name), command]);
        const typed = normalizeHeader(header);
        return this.#headers.find(([pattern]) => pattern.test(typed))?.[1];
    }
}
