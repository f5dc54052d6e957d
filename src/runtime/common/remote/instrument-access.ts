import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/** What a project needs of the instrument that runs it. */
export interface TargetInstrument {
    readonly isConnected: boolean;
    /** Where the instrument's debugger is reached; nothing when it has none. */
    readonly debuggerAddress: string | undefined;
    connect(): void;
    /** Has the instrument for itself while something is said, none of which goes into the history. */
    talk<Result>(say: (lines: InstrumentLines) => Promise<Result>): Promise<Result>;
}

export interface InstrumentLines {
    query(line: string): Promise<unknown>;
    command(line: string): Promise<unknown>;
    upload(file: { name: string; folder: string; data: Uint8Array<ArrayBuffer> }): Promise<void>;
}

/** Bytes both ways, one character each. */
export interface DebuggerChannel {
    send(text: string): void;
    close(): void;
}

export interface InstrumentAccess {
    /** Nothing when the user has chosen none. */
    chooseInstrument(store: ProjectStore): Promise<TargetInstrument | undefined>;
    /** `onClose` hears why, where something went wrong. */
    openDebugger(address: string, onText: (text: string) => void, onClose: (error?: string) => void): Promise<DebuggerChannel>;
}

let access: InstrumentAccess | undefined;

/** Called by the page that can reach instruments. */
export function provideInstrumentAccess(provided: InstrumentAccess): void {
    access = provided;
}

export function instrumentAccess(): InstrumentAccess {
    if (!access) throw new Error('Instruments can not be reached from here');
    return access;
}
