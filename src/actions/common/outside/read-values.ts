/*
 * Evaluates a named property of a running component and checks its type before the component acts
 * on it. The checks build on each other: readPort takes its number from readNumber and then
 * narrows the range, while readOptional settles undefined and null itself and leaves the rest to
 * the reader it is given.
 */
import type { ComponentExecution } from '../../../pages/common/running/component-execution.ts';

/* The values that a component needs. One of another type ends its execution with the message. */

export function readText(context: ComponentExecution, name: string, message: string): string {
    const value: unknown = context.evalProperty(name);
    if (typeof value !== 'string') throw new Error(message);
    return value;
}

export function readNumber(context: ComponentExecution, name: string, message: string): number {
    const value: unknown = context.evalProperty(name);
    // NaN has the type number too, so it needs a check of its own.
    if (typeof value !== 'number' || Number.isNaN(value)) throw new Error(message);
    return value;
}

export function readPort(context: ComponentExecution, name: string, message: string): number {
    const port = readNumber(context, name, message);
    // Both 0 and 65535 pass; 1.5, -1 and 65536 are refused.
    if (!Number.isInteger(port) || port < 0 || port > 65_535) throw new Error(`${message}: there is no port ${port}`);
    return port;
}

/** A value that may also be missing. */
export function readOptional<T>(context: ComponentExecution, name: string, read: typeof readText | typeof readNumber, message: string): T | undefined {
    // A property that has a value is evaluated twice: here and again in read.
    const value: unknown = context.evalProperty(name);
    return value === undefined || value === null ? undefined : (read(context, name, message) as T);
}
