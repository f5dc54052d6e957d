import type { CommandValueType } from '../../common/scpi/command-definition.ts';

/** One command line on its way to the instrument. */
export interface Send {
    command: string;
    isQuery: boolean;
    /** The least time since the write before, in milliseconds. */
    delay: number;
    /** How long a query waits for its answer, in milliseconds. */
    timeout: number;
    responseType?: CommandValueType;
    /** Whether the request is recorded. */
    log: boolean;
    /** Whoever wants to know the answer. */
    owner?: object;
}

/** Whatever its sender expects, the instrument will say something. */
export function isQuestion({ isQuery, command }: Send): boolean {
    return isQuery || command.includes('?');
}
