/*
 * Turns a connection status into the dot and label of a list entry. The checks run from the
 * strongest statement to the weakest, and the first that holds decides.
 */
import { ConnectionErrorCode, ConnectionState, type ConnectionStatus, isTransitionState } from './connection-state.ts';

/** How lists show an instrument's connection: the colour of its dot, or "loader" for a spinner. */
export interface InstrumentStateInfo {
    color: string;
    label: string;
    error?: string;
}

export function describeInstrumentState(wasEverConnected: boolean, { state, errorCode, error }: ConnectionStatus): InstrumentStateInfo {
    if (!wasEverConnected) return { color: '#666', label: 'Newly added' };
    if (state === ConnectionState.CONNECTED) return { color: 'green', label: 'Connected' };
    // Must precede the general error check, which would label it "Disconnected".
    if (errorCode === ConnectionErrorCode.NOT_FOUND) return { color: '#ccc', label: 'Not found' };
    if (errorCode !== ConnectionErrorCode.NONE) return { color: '#ccc', label: 'Disconnected', error: error ?? undefined };
    // Without an error code, only a transition shows the spinner.
    return { color: isTransitionState(state) ? 'loader' : 'red', label: 'Disconnected' };
}
