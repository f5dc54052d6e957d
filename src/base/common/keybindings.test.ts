/*
 * Checks reserved keys in other orders and letter cases.
 */
import { expect, test } from 'vitest';
import { isReserverdKeybinding } from './keybindings.ts';

test('keys of the menu and of the application itself are reserved', () => {
    const menu = ['Ctrl+Shift+N', 'F11'];
    expect(['shift+ctrl+n', 'f11', 'Ctrl+c', 'TAB'].every(keys => isReserverdKeybinding(keys, menu))).toBe(true);
    // "Ctrl+Shift+C" has one key more than the reserved "Ctrl+C".
    expect(['Ctrl+N', 'F1', 'Ctrl+Shift+C'].some(keys => isReserverdKeybinding(keys, menu))).toBe(false);
});
