import { type WindowCommand, type WindowCommandName, type WindowCommands, windowCommandEvent } from '../../common/windows/window-commands.ts';
import { mainProcess } from '../messages/main-process.ts';

type Handler<Name extends WindowCommandName> = (...args: WindowCommands[Name]) => unknown;

const handlers = new Map<WindowCommandName, Set<Handler<any>>>();

/** Carries out a command of the menu until the returned function is called. A tab does so while it is active. */
export function onWindowCommand<Name extends WindowCommandName>(name: Name, handler: Handler<Name>): () => void {
    const bound = handlers.get(name) ?? new Set();
    handlers.set(name, bound.add(handler));
    return () => bound.delete(handler);
}

/** A command that nobody has bound has no effect. */
export function runWindowCommand({ window, args = [] }: WindowCommand): void {
    for (const handler of [...(handlers.get(window) ?? [])]) handler(...args);
}

export const isWindowCommandBound = (name: WindowCommandName): boolean => (handlers.get(name)?.size ?? 0) > 0;

mainProcess.on(windowCommandEvent, runWindowCommand);
