import { providedFunction } from '../../../base/common/provided.ts';
import type { DebuggerPlace } from './debugger-channel-service.ts';

/** Bytes both ways, one character each. */
export interface DebuggerChannel {
    send(text: string): void;
    close(): void;
}

/** Connects to the debugger of an instrument. `onClose` hears why, where something went wrong. */
type OpenDebugger = (place: DebuggerPlace, onText: (text: string) => void, onClose: (error?: string) => void) => Promise<DebuggerChannel>;

export const [openDebugger, provideDebuggerChannels] = providedFunction<OpenDebugger>(() =>
    Promise.reject(new Error('Instruments can not be reached from here'))
);
