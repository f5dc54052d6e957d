export interface KeyEvent {
    key: string;
    altKey: boolean;
    ctrlKey: boolean;
    metaKey: boolean;
    shiftKey: boolean;
    getModifierState(key: string): boolean;
}

/**
 * Whether the browser might act on a key: load, print, find, close, zoom and so on. Typing is left alone, and editing text
 * too where that is being done. It needs nothing around it, so that its text can run in other places.
 */
export function isBrowserKey(event: KeyEvent, isMac: boolean, isEditing: boolean): boolean {
    const { key, altKey, shiftKey } = event;
    const belongsToSystem = (key === 'F4' && altKey) || (key === 'F10' && shiftKey);
    if (/^(F\d+|Browser.*|Launch.*|Help|Refresh|ZoomToggle)$/.test(key)) return !belongsToSystem;
    if (key === 'Escape') return shiftKey;
    // Characters that are typed with a third-level key arrive as if Ctrl and Alt were held.
    if (event.getModifierState('AltGraph')) return false;
    const isEditingKey = /^([acvxyz]|Arrow.*|Home|End|Backspace|Delete|Insert|Enter|Control|Shift|Meta)$/i.test(key);
    if (isMac ? event.metaKey : event.ctrlKey) return !(isEditing && isEditingKey);
    return altKey && !isMac && /^(ArrowLeft|ArrowRight|Home|[a-z])$/i.test(key);
}
