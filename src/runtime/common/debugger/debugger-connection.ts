import { runInAction } from 'mobx';
import { MessageReader, MessagesFromDebugger, writeMessage } from '../../../engine/common/debugger/protocol.ts';
import type { DebuggedRuntime } from './debugged-runtime.ts';
import { EngineMessages } from './engine-messages.ts';

/** The debugger's end of the way to an engine. */
export abstract class DebuggerConnectionBase {
    private readonly reader = new MessageReader();
    private readonly messages: EngineMessages;

    constructor(protected readonly runtime: DebuggedRuntime) {
        this.messages = new EngineMessages(runtime);
    }

    abstract start(): void | Promise<void>;
    abstract stop(): void;
    abstract sendMessageFromDebugger(text: string): void;

    /** The way is open; the engine waits until it is resumed. */
    onConnected(): void {
        if (this.runtime.resumeAtStart) this.sendMessageFromDebugger(writeMessage(MessagesFromDebugger.MESSAGE_FROM_DEBUGGER_RESUME));
    }

    /** Takes complete messages and parts of them. Views hear of all of them at once. */
    onMessageToDebugger(text: string): void {
        runInAction(() => {
            this.messages.handleAll(this.reader.read(text));
        });
    }
}
