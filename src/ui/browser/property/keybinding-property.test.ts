import { expect, test } from 'vitest';
import { formatKeybinding, keybindingOf } from './keybinding-property.tsx';

const held = { ctrlKey: false, shiftKey: false, altKey: false, metaKey: false };

test.each([
    [{ key: 'A', shiftKey: true }, 'shift+a', 'Shift + A'],
    [{ key: ' ', ctrlKey: true }, 'ctrl+space', 'Ctrl + Space'],
    [{ key: 'F1' }, 'f1', 'F1'],
    [{ key: 'a', metaKey: true, altKey: true, shiftKey: true, ctrlKey: true }, 'ctrl+shift+alt+meta+a', 'Ctrl + Shift + Alt + Meta + A'],
    [{ key: 'Control', ctrlKey: true }, 'ctrl+', 'Ctrl + ']
])('writes %o as %s', (event, keybinding, shown) => {
    expect(keybindingOf({ ...held, ...event })).toBe(keybinding);
    expect(formatKeybinding(keybinding)).toBe(shown);
});
