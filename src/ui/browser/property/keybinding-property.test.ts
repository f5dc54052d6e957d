/*
 * Checks the key texts twice over: first as plain functions, from an event to the stored text and
 * on to the shown one, then in a gallery page, where real key presses pass through the field and
 * its caller's state.
 */
import { expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';
import { formatKeybinding, keybindingOf } from './keybinding-property.tsx';

const openSection = useGallery();

/**
 * No modifier is held; each case overrides only what it presses.
 */
const held = { ctrlKey: false, shiftKey: false, altKey: false, metaKey: false };

// The edge cases are the plus key, which is also the separator, and a modifier alone, which leaves
// the end empty.
test.each([
    [{ key: 'A', shiftKey: true }, 'shift+a', 'Shift + A'],
    [{ key: ' ', ctrlKey: true }, 'ctrl+space', 'Ctrl + Space'],
    [{ key: 'F1' }, 'f1', 'F1'],
    [{ key: '+', ctrlKey: true }, 'ctrl++', 'Ctrl + +'],
    [{ key: 'a', metaKey: true, altKey: true, shiftKey: true, ctrlKey: true }, 'ctrl+shift+alt+meta+a', 'Ctrl + Shift + Alt + Meta + A'],
    [{ key: 'Control', ctrlKey: true }, 'ctrl+', 'Ctrl + ']
])('writes %o as %s', (event, keybinding, shown) => {
    expect(keybindingOf({ ...held, ...event })).toBe(keybinding);
    expect(formatKeybinding(keybinding)).toBe(shown);
});

test('whoever only passes the field by Shift+Tab leaves its keys as they are', async () => {
    const page = await openSection('properties');
    const field = page.getByLabel('Keybinding');
    await field.press('F9');
    // Shift alone first turns the value into "shift+"; the Tab that follows must bring "f9" back.
    await field.press('Shift+Tab');
    expect(await field.inputValue()).toBe('F9');
    await page.keyboard.press('Tab');
    // No Tab follows here, so the unfinished text stays.
    await page.keyboard.press('Control');
    expect(await field.inputValue()).toBe('Ctrl + ');
});
