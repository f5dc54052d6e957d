export const ConnectionState = { IDLE: 0, CONNECTING: 1, TESTING: 2, CONNECTED: 3, DISCONNECTING: 4 } as const;
export type ConnectionState = (typeof ConnectionState)[keyof typeof ConnectionState];

export const ConnectionErrorCode = { NONE: 0, NOT_FOUND: 1, CLOSED_BY_INSTRUMENT: 2, UNKNOWN: 3 } as const;
export type ConnectionErrorCode = (typeof ConnectionErrorCode)[keyof typeof ConnectionErrorCode];

/** What everyone may know about an instrument's connection. */
export interface ConnectionStatus {
    state: ConnectionState;
    errorCode: ConnectionErrorCode;
    /** The text shown to the user; null when there is nothing to tell. */
    error: string | null;
    isPlotterEnabled: boolean;
    /** By the user, at the instrument: a flow that goes on doesn't connect it again. */
    isSwitchedOff: boolean;
}

export const IDLE_STATUS: ConnectionStatus = {
    state: ConnectionState.IDLE,
    errorCode: ConnectionErrorCode.NONE,
    error: null,
    isPlotterEnabled: false,
    isSwitchedOff: false
};

/** Connecting, being tested, or on its way down. */
export function isTransitionState(state: ConnectionState): boolean {
    return state !== ConnectionState.IDLE && state !== ConnectionState.CONNECTED;
}
