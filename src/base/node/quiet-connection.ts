/**
 * For `connect`: after ten quiet seconds the system looks whether the other side is still there. If nobody answers, the
 * connection ends with an error some ten seconds later. Without that it would seem to be open for ever.
 */
export const LOOKS_AFTER_SILENCE = { keepAlive: true, keepAliveInitialDelay: 10_000 } as const;
