import type { MenuEntry, MenuItem, MenuModel } from './menu.ts';

/** The part of a keyboard event that names the pressed combination. */
export interface PressedKey {
    key: string;
    /** The place of the key on the keyboard, for layouts without Latin letters. */
    code: string;
    ctrlKey: boolean;
    shiftKey: boolean;
    altKey: boolean;
    metaKey: boolean;
}

const PLUS_KEYS = ['+', '='];

/** Whether a pressed combination is the one of a menu item, such as "CmdOrCtrl+Shift+N". */
export function isPressed(keys: string, pressed: PressedKey, isMac: boolean): boolean {
    const parts = withOwnModifier(keys, isMac).split('+');
    const key = parts.pop()!;
    const isPlus = key === 'Plus';
    return (
        parts.includes('Ctrl') === pressed.ctrlKey &&
        parts.includes('Alt') === pressed.altKey &&
        parts.includes('Meta') === pressed.metaKey &&
        // On many keyboards the plus sign itself needs Shift.
        (isPlus || parts.includes('Shift') === pressed.shiftKey) &&
        (isPlus ? PLUS_KEYS.includes(pressed.key) : isKey(key, pressed, isMac))
    );
}

/** A Mac's own keyboard has only one key that deletes. */
const isKey = (key: string, pressed: PressedKey, isMac: boolean) => latinKey(pressed) === key.toUpperCase() || (isMac && key === 'Delete' && pressed.key === 'Backspace');

function latinKey({ key, code }: PressedKey): string {
    const isForeignLetter = key.length === 1 && key > '\u007f';
    return (isForeignLetter ? code.replace(/^(Key|Digit)/, '') : key).toUpperCase();
}

const withOwnModifier = (keys: string, isMac: boolean) => keys.replace(/\b(CmdOrCtrl|CommandOrControl)\b/, isMac ? 'Meta' : 'Ctrl').replace(/\bCommand\b/, 'Meta');

/** In the order in which a Mac shows them. */
const MAC_SIGNS: Record<string, string> = { Ctrl: '⌃', Alt: '⌥', Shift: '⇧', Meta: '⌘', Delete: '⌫' };

/** The keys as the user reads them in the menu. */
export function formatKeys(keys: string, isMac: boolean): string {
    const parts = withOwnModifier(keys, isMac)
        .split('+')
        .map(part => (part === 'Plus' ? '+' : part));
    if (!isMac) return parts.join('+');
    return [...Object.keys(MAC_SIGNS).filter(name => parts.includes(name)).map(name => MAC_SIGNS[name]), ...parts.filter(part => !MAC_SIGNS[part])].join('');
}

export function* itemsOf(menu: MenuModel): Generator<MenuItem> {
    for (const { entries } of menu) yield* itemsIn(entries);
}

function* itemsIn(entries: readonly MenuEntry[]): Generator<MenuItem> {
    for (const entry of entries) {
        if (entry === 'separator') continue;
        yield entry;
        yield* itemsIn(entry.submenu ?? []);
    }
}

/** The combinations that shortcuts of the user can't have, in menu order. */
export function reservedKeybindings(menu: MenuModel, isMac: boolean): string[] {
    const reserved = [...itemsOf(menu)].filter(item => item.keys !== undefined && !item.areKeysFree);
    return reserved.map(item => withOwnModifier(item.keys!, isMac));
}
