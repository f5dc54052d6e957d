import type { CommandValueType } from '../../common/scpi/command-definition.ts';
import { countQuestions, isQuestion, readHeader, splitLine } from '../../common/scpi/command-line.ts';
import type { Lock } from './connection-lock.ts';

/** One command line on its way to the instrument. */
export interface Send {
    command: string;
    isQuery: boolean;
    /** The least time since the write before, in milliseconds. */
    delay: number;
    /** How long a query waits for its answer, in milliseconds. */
    timeout: number;
    responseType?: CommandValueType;
    /** Whether the request is recorded, and what it is answered. */
    log: boolean;
    /** Whoever wants to know the answer. */
    owner?: object;
    /** Only an answer like this isn't recorded then: any other tells of something else. */
    ownAnswer?: string;
    /** Under which it was asked. */
    lock?: Lock;
    /** A command that goes before all that waits. */
    atOnce?: boolean;
    /** But not before what its owner has sent. */
    followsOwn?: boolean | undefined;
    /** It has been written. */
    onWritten?: () => void;
    /** Whether a line can be the answer of a query; any can otherwise. */
    accepts?: (line: string) => boolean;
}

/** By which questions are known again, however they are spelt. */
export const headerOf = ({ command }: Send): string => readHeader(command).toUpperCase();

/** Whatever its sender expects, the instrument will say something. */
export const isAnswered = ({ isQuery, command }: Send): boolean => isQuery || isQuestion(command);

/** Whether the line was wanted by nobody but who asked. A prompt may stand before it. */
export const isOwnAnswer = (query: Send | undefined, line: string): boolean =>
    query !== undefined && !query.log && (query.ownAnswer === undefined || new RegExp(`(^|[^\\w.])${query.ownAnswer}$`).test(line.trim()));

/** Whether a line answers all that a command line has asked. Some instruments answer each question in a line of its own. */
export function isWholeAnswer(command: string, answer: string): boolean {
    // Most lines ask one thing.
    if (command.indexOf('?') === command.lastIndexOf('?')) return true;
    return splitLine(answer.trim()).length >= countQuestions(command);
}
