/** Keys that only change others, as events name them. */
export const MODIFIERS: readonly string[] = ['Shift', 'Control', 'Alt', 'Meta'];

/** Keys that the application needs itself, besides those of its menu. */
const RESERVED_KEYBINDINGS = [
    ...['Insert', 'Delete', 'Home', 'End', 'Pageup', 'Pagedown', 'Scrolllock', 'Pause'],
    ...['Arrowleft', 'Arrowright', 'Arrowup', 'Arrowdown', 'Backspace', 'Tab', 'Ctrl+C', 'Ctrl+V']
];

/** Whether a key combination such as "Ctrl+Shift+A" is taken by the application or by its menu. */
export function isReserverdKeybinding(keybinding: string, menuAccelerators: readonly string[]): boolean {
    return [...menuAccelerators, ...RESERVED_KEYBINDINGS].some(reserved => isSameKeybinding(keybinding, reserved));
}

/** Neither the order of the keys nor their letter case matters. */
export function isSameKeybinding(a: string, b: string): boolean {
    const keys = a.toLowerCase().split('+');
    const others = b.toLowerCase().split('+');
    return keys.length === others.length && keys.every(key => others.includes(key));
}

/** Whether it has modifiers alone; the key "+" may follow them too. */
export const isUnfinishedKeybinding = (keybinding: string): boolean => keybinding.endsWith('+') && !keybinding.endsWith('++');
