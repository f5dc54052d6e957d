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

/** A command that nobody has bound has no effect. */
export function runWindowCommand({ window, args = [] }: WindowCommand): void {
    for (const handler of handlersOf(window)) handler(...args);
}

/** Whether anybody would carry the command out now; read as observable state. */
export const isWindowCommandBound = (name: WindowCommandName): boolean => handlersOf(name).length > 0;

mainProcess.on(windowCommandEvent, runWindowCommand);
