import type { DebuggedRuntime } from '../debugger/debugged-runtime.ts';
import { SocketDebuggerConnection } from './socket-debugger-connection.ts';

/** To the debugger of a simulator, by the window that shows it. */
export class WebSimulatorDebuggerConnection extends SocketDebuggerConnection {
    constructor(runtime: DebuggedRuntime, simulator: string) {
        super(runtime, { simulator });
    }
}
