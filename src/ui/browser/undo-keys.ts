interface PressedKey {
    readonly key: string;
    readonly ctrlKey: boolean;
    readonly metaKey: boolean;
    readonly shiftKey: boolean;
    readonly altKey: boolean;
}

/** What the keys ask for: Ctrl+Z, or Ctrl+Y and Ctrl+Shift+Z. */
export function undoStepOf({ key, ctrlKey, metaKey, shiftKey, altKey }: PressedKey): 'undo' | 'redo' | undefined {
    if ((!ctrlKey && !metaKey) || altKey) return undefined;
    if (key.toLowerCase() === 'z') return shiftKey ? 'redo' : 'undo';
    return key.toLowerCase() === 'y' ? 'redo' : undefined;
}
