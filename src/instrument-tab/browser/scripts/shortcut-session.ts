/** A run, as those see it who may stop it. */
export interface ShortcutSession {
    _stop(): void;
}
