import type { MirrorContract } from '../../common/messages/contract.ts';
import type { StartRecord } from '../../common/start-record.ts';

declare global {
    // Set by the page's first script.
    var brivonStart: StartRecord | undefined;
}

/** A mirror as the page knows it from its start: for what is asked before there is a connection, or without one. */
export function readAtStart<State extends object>({ mirror, initial }: MirrorContract<State>): State {
    return { ...initial, ...globalThis.brivonStart?.mirrors[mirror] };
}
