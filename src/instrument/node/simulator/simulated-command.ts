import { compileHeader } from '../../common/scpi/command-header.ts';
import type { BenchModel } from './bench-model.ts';
import type { StatusModel } from './status-model.ts';

/** What a simulated command can see and do. */
export interface CommandContext {
    model: BenchModel;
    status: StatusModel;
    identification: string;
    parameters: string[];
    /** The numeric suffixes of the header, 1 where none was typed. */
    suffixes: number[];
    /** Sends bytes at once, outside the regular answer. */
    send(bytes: string | Uint8Array): void;
    wait(milliseconds: number): Promise<void>;
    /** The same, for as long as a real one takes to do such a thing. */
    takeTime(): Promise<void>;
    /** Ends the connection without a farewell. */
    drop(): void;
    /** Ends all connections, and accepts new ones when it has started again. */
    restart(): void;
}

export type CommandResult = string | Uint8Array | void;

export interface SimulatedCommand {
    /** How it's typed, for the list of commands shown at the start. */
    usage: string;
    help: string;
    header: RegExp;
    run(context: CommandContext): CommandResult | Promise<CommandResult>;
}

export function command(syntax: string, usage: string, help: string, run: SimulatedCommand['run']): SimulatedCommand {
    return { usage, help, header: compileHeader(syntax), run };
}

/** A mistake in a command, told to the sender as the instrument's error number and text. */
export class CommandError extends Error {
    readonly number: number;

    constructor(number: number, message: string) {
        super(message);
        this.number = number;
    }
}

export function numberParameter(context: CommandContext, index: number, fallback?: number): number {
    const text = context.parameters[index];
    if (text === undefined) {
        if (fallback !== undefined) return fallback;
        throw new CommandError(-109, 'Missing parameter');
    }
    const match = /^([+-]?(?:\d+\.?\d*|\.\d+)(?:E[+-]?\d+)?)\s*(M|U|K)?[A-Z]*$/i.exec(text);
    if (!match) throw new CommandError(-104, 'Data type error');
    return Number(match[1]) * ({ M: 1e-3, U: 1e-6, K: 1e3 }[match[2]?.toUpperCase() ?? ''] ?? 1);
}

export function booleanParameter(context: CommandContext): boolean {
    const text = context.parameters[0]?.toUpperCase();
    if (text === undefined) throw new CommandError(-109, 'Missing parameter');
    if (!['ON', 'OFF', '1', '0'].includes(text)) throw new CommandError(-224, 'Illegal parameter value');
    return text === 'ON' || text === '1';
}

export function textParameter(context: CommandContext, index: number): string {
    const text = context.parameters[index];
    if (text === undefined) throw new CommandError(-109, 'Missing parameter');
    return text.replace(/^(["'])(.*)\1$/, '$2');
}
