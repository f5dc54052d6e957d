/*
 * Carries the text messages of a debugger over a channel that opens at start: what arrives goes to
 * the base class, and what the runtime sends goes out by the channel. The channel field is also
 * the sign that the connection stands, so a message without it, or a loss of it, stops a run whose
 * debugger is active with an error.
 */
import { DebuggerConnectionBase } from '../debugger/debugger-connection.ts';
import type { DebuggedRuntime } from '../debugger/debugged-runtime.ts';
import { type DebuggerChannel, openDebugger } from './debugger-channel.ts';
import type { DebuggerPlace } from './debugger-channel-service.ts';

/** To the debugger of an instrument, over the network. */
export class SocketDebuggerConnection extends DebuggerConnectionBase {
    private channel: DebuggerChannel | undefined;

    constructor(
        runtime: DebuggedRuntime,
        private readonly place: DebuggerPlace
    ) {
        super(runtime);
    }

    async start(): Promise<void> {
        this.channel = await openDebugger(
            this.place,
            text => this.onMessageToDebugger(text),
            error => this.onClosed(error)
        );
        this.onConnected();
    }

    stop(): void {
        const { channel } = this;
        // Cleared before the closing, so that a close reported back finds no channel in onClosed
        // and isn't taken for a lost connection.
        this.channel = undefined;
        channel?.close();
    }

    sendMessageFromDebugger(text: string): void {
        if (this.channel) this.channel.send(text);
        else if (this.runtime.isDebuggerActive) this.runtime.stopRuntimeWithError('Connection with debugger is closed');
    }

    private onClosed(error: string | undefined): void {
        if (!this.channel) return;
        this.channel = undefined;
        if (error) console.error(error);
        if (this.runtime.isDebuggerActive) this.runtime.stopRuntimeWithError('Connection with debugger is closed');
    }
}
