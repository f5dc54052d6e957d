import type { CommandDefinition, CommandEnum, CommandSet } from './command-definition.ts';
import { compileHeader, normalizeHeader } from './command-header.ts';
import { commandsToTree, type MnemonicNode } from './mnemonic-tree.ts';

const MAX_FOUND = 1000;

/** The commands of one kind of instrument, to browse and to look up by what was typed. */
export class CommandCatalog {
    readonly commands: CommandDefinition[];
    readonly enums: CommandEnum[];
    readonly tree: MnemonicNode;
    #headers: [header: RegExp, command: CommandDefinition][] | undefined;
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
        this.#headers ??= this.commands.map(command => [compileHeader(command.name), command]);
        const typed = normalizeHeader(header);
        const command = this.#headers.find(([pattern]) => pattern.test(typed))?.[1];
        if (this.#found.size < MAX_FOUND) this.#found.set(header, command);
        return command;
    }
}
