import type { EditRole } from '../../../platform/common/windows/menu.ts';
import { windows } from '../../../platform/browser/windows/current-window.ts';
import { isMac } from '../keys-and-buttons.ts';
import { isApplicationWindow } from '../../../platform/browser/messages/window-address.ts';

export const isTextSelected = (): boolean => getSelection()?.isCollapsed === false;

/** Does to the focused text field what its own keys do. */
export function editText(role: EditRole): void {
    if (isDoneByEditor(role)) return;
    if (role !== 'Paste') document.execCommand(role);
    else if (isApplicationWindow) void windows.paste();
    else void navigator.clipboard.readText().then(text => document.execCommand('insertText', false, text));
}

const EDITOR_KEYS = (): Partial<Record<EditRole, string>> => ({ Undo: 'z', Redo: isMac() ? 'Z' : 'y', SelectAll: 'a' });

/** Code and rich-text editors keep an undo and a selection of their own, which only their keys reach; so does the undo of a project's fields. */
function isDoneByEditor(role: EditRole): boolean {
    const key = EDITOR_KEYS()[role];
    const field = document.activeElement;
    if (!key || !(field instanceof HTMLElement) || (role === 'SelectAll' && !field.isContentEditable)) return false;
    const press = new KeyboardEvent('keydown', {
        key,
        code: `Key${key.toUpperCase()}`,
        keyCode: key.toUpperCase().charCodeAt(0),
        ctrlKey: !isMac(),
        metaKey: isMac(),
        shiftKey: key === 'Z',
        bubbles: true,
        cancelable: true
    });
    return !field.dispatchEvent(press);
}
