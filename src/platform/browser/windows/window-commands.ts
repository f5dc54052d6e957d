import { observable, runInAction } from 'mobx';
import { type WindowCommand, type WindowCommandName, type WindowCommands, windowCommandEvent } from '../../common/windows/window-commands.ts';
import { mainProcess } from '../messages/main-process.ts';

type Handler<Name extends WindowCommandName> = (...args: WindowCommands[Name]) => unknown;

const handlers = observable.map<WindowCommandName, readonly Handler<any>[]>([], { deep: false });

const handlersOf = (name: WindowCommandName) => handlers.get(name) ?? [];

/** Carries out a command of the menu until the returned function is called. A tab does so while it is active. */
export function onWindowCommand<Name extends WindowCommandName>(name: Name, handler: Handler<Name>): () => void {
    runInAction(() => handlers.set(name, [...handlersOf(name), handler]));
    return () => runInAction(() => handlers.set(name, handlersOf(name).filter(other => other !== handler)));
}

/** The menu answers before the rest of the page has started: what nobody can carry out yet waits until then. */
const starting = observable.box(true);
const early: WindowCommand[] = [];

/** In a page that has started, a command that nobody has bound has no effect. */
export function runWindowCommand(command: WindowCommand): void {
    const { window, args = [] } = command;
    const bound = handlersOf(window);
    if (bound.length === 0 && starting.get()) early.push(command);
    for (const handler of bound) handler(...args);
}

export function runEarlyCommands(): void {
    runInAction(() => starting.set(false));
    early.splice(0).forEach(runWindowCommand);
}

/** Whether anybody would carry the command out; read as observable state. */
export const isWindowCommandBound = (name: WindowCommandName): boolean => starting.get() || handlersOf(name).length > 0;

mainProcess.on(windowCommandEvent, runWindowCommand);
