/*
 * All simple messages share one event of the main process; each listener picks out its own by
 * name.
 */
import { type SimpleMessage, simpleMessageEvent, type SimpleMessages } from '../../common/windows/simple-message.ts';
import { mainProcess } from '../messages/main-process.ts';

/** Tells every window, this one too. @contract */
export function sendSimpleMessage<Name extends keyof SimpleMessages>(message: Name, args: SimpleMessages[Name]): void {
    mainProcess.emit(simpleMessageEvent, { message, args } as SimpleMessage);
}

export function onSimpleMessage<Name extends keyof SimpleMessages>(message: Name, callback: (args: SimpleMessages[Name]) => void): () => void {
    // The name is compared first: only then do `args` have the type that the callback expects.
    return mainProcess.on(simpleMessageEvent, received => received.message === message && callback(received.args as SimpleMessages[Name]));
}
