import { isReserverdKeybinding, isSameKeybinding } from '../../base/common/keybindings.ts';
import { mirror } from '../../platform/browser/messages/main-process.ts';
import { menuMirror } from '../../platform/common/windows/menu-mirror.ts';
import { keybindingOf } from '../../ui/browser/property/keybinding-property.tsx';
import type { IShortcut } from '../common/shortcut.ts';

const menu = mirror(menuMirror);

/** A text field in which shortcuts work too, as long as their keys type nothing: give it the attribute `data-shortcuts`. */
const TEXT_FIELD = 'input:not([type=checkbox], [type=radio], [type=button]), textarea, select, [contenteditable=true]';

/**
 * Calls back when the keys of a shortcut are pressed, until the returned function is called. Of two shortcuts with the
 * same keys the later one in the map counts. Dialogs keep all keys to themselves, and the application those that it needs, whatever a
 * shortcut out of a file says.
 */
export function bindShortcuts(shortcuts: { get(): ReadonlyMap<string, IShortcut> }, onPressed: (shortcut: IShortcut) => void): () => void {
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.defaultPrevented || event.isComposing || isForTextField(event)) return;
        const keybinding = keybindingOf(event);
        // Only modifiers are held so far.
        if (keybinding.endsWith('+') && event.key !== '+') return;
        const shortcut = [...shortcuts.get().values()].findLast(each => each.keybinding && isSameKeybinding(keybinding, each.keybinding));
        if (!shortcut || isReserverdKeybinding(keybinding, menu.reservedKeybindings)) return;
        event.preventDefault();
        event.stopPropagation();
        if (!event.repeat) onPressed(shortcut);
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
}

function isForTextField({ target, key, ctrlKey, altKey, metaKey }: KeyboardEvent): boolean {
    const field = target instanceof Element ? target.closest(TEXT_FIELD) : null;
    const isTyped = key.length === 1 && !ctrlKey && !altKey && !metaKey;
    return field !== null && (isTyped || !field.matches('[data-shortcuts]'));
}
