interface PressedKey {
    readonly key: string;
    readonly ctrlKey: boolean;
    readonly metaKey: boolean;
    readonly shiftKey: boolean;
    readonly altKey: boolean;
}

export type UndoStep = 'undo' | 'redo';

/** The event of an editor that has nothing to undo or redo any more; `detail` says which was asked for. */
export const UNDO_AROUND = 'undo-around';
/**
 * The event of an editor in which the user is about to take back the first of what he has typed since it got the focus. It shows all of
 * that then. Who cancels the event has taken it back, as a step of his own, which can be redone.
 */
export const TAKE_BACK = 'take-back';

/** To be called by an editor with an undo of its own where that ends: the rest is a matter of whatever is around it. */
export const askAround = (editor: Element, detail: UndoStep): boolean => editor.dispatchEvent(new CustomEvent(UNDO_AROUND, { bubbles: true, detail }));
export const isTakenBackAround = (editor: Element): boolean => !editor.dispatchEvent(new Event(TAKE_BACK, { bubbles: true, cancelable: true }));

/** What the keys ask for: Ctrl+Z, or Ctrl+Y and Ctrl+Shift+Z. */
export function undoStepOf({ key, ctrlKey, metaKey, shiftKey, altKey }: PressedKey): UndoStep | undefined {
    if ((!ctrlKey && !metaKey) || altKey) return undefined;
    if (key.toLowerCase() === 'z') return shiftKey ? 'redo' : 'undo';
    return key.toLowerCase() === 'y' ? 'redo' : undefined;
}
