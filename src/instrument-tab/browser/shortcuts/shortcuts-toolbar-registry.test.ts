/*
 * Presses keys in a browser page to see which shortcuts bar gets them. Two bars with the same
 * store are registered, and each adds its id and the shortcut's name to the page's global list,
 * which press() reads and empties. The tests share this page and run in order; the last one
 * changes a key and hides both bars for good.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { TestTab } from '../testing/shortcuts-page.tsx';
import { startTestApplication } from '../testing/test-application.ts';

declare const tab: TestTab;
/** The names of the shortcuts whose keys were pressed, after that of their bar. */
declare const pressed: string[];
/**
 * Kept as a global of the page between two evaluate calls, because a function can't be returned to
 * the test.
 */
declare const removeBar: () => void;

let application: Awaited<ReturnType<typeof startTestApplication>>;
let page: Page;

beforeAll(async () => {
    application = await startTestApplication();
    ({ page } = application);
    await page.evaluate(async () => {
        const add = (name: string, keybinding: string) =>
            tab.shortcutsStore.addShortcut({
                id: '', name, keybinding, groupName: '', action: { type: 'commands', data: '' }, showInToolbar: true, requiresConfirmation: false
            });
        // Added one after the other, as the order decides between the two with ctrl+g. "paste"
        // takes keys that the application needs itself, and "none" has no keys at all.
        for (const [name, keys] of [['F', 'f6'], ['first G', 'ctrl+g'], ['G', 'ctrl+g'], ['A', 'a'], ['plus', 'ctrl++'], ['paste', 'ctrl+v'], ['none', '']]) await add(name!, keys!);
        Object.assign(globalThis, { pressed: [] });
        // The bars need some text: an empty div has no height and would count as hidden.
        document.body.insertAdjacentHTML('beforeend', '<input id="plain"><input id="open" data-shortcuts><div id="one">1</div><div id="two">2</div>');
        for (const id of ['one', 'two']) {
            const bar = document.getElementById(id)!;
            tab.shortcutsToolbarRegistry.registerShortcutsToolbar(bar, tab.shortcutsStore, ({ name }) => pressed.push(`${id}: ${name}`));
        }
    });
}, 60_000);
afterAll(() => application.close());

async function press(...keys: string[]): Promise<string[]> {
    // A ResizeObserver reports after the animation callbacks of a frame, and the registry then
    // waits for the next frame to choose the bar. Two frames cover both.
    await page.evaluate(() => new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done))));
    for (const key of keys) await page.keyboard.press(key);
    // Returns the entries and empties the list in one step, so each call sees only its own keys.
    return page.evaluate(() => pressed.splice(0));
}

it('runs the shortcut of the pressed keys, the later one of two, and leaves the application those that it needs', async () => {
    // Both bars are visible, so "two", registered later, gets the keys. Control+v runs nothing
    // although a shortcut has it, and neither Control+Shift nor F7 belongs to one yet.
    expect(await press('F6', 'Control+v', 'Control+g', 'a', 'Control++', 'Control+Shift', 'F7')).toEqual(['two: F', 'two: G', 'two: A', 'two: plus']);
});

it('leaves keys to text fields, but for one that takes part: there only what is typed', async () => {
    await page.focus('#plain');
    expect(await press('F6', 'Control+g', 'a')).toEqual([]);
    await page.focus('#open');
    expect(await press('F6', 'Control+g', 'a')).toEqual(['two: F', 'two: G']);
    expect(await page.inputValue('#open')).toBe('a');
    // Otherwise the next tests would press their keys in the text field.
    await page.evaluate(() => (document.activeElement as HTMLElement).blur());
});

it('calls back whoever has registered a bar last', async () => {
    await page.evaluate(async () => {
        const bar = document.body.appendChild(document.createElement('div'));
        bar.textContent = '3';
        const register = (id: string) =>
            tab.shortcutsToolbarRegistry.registerShortcutsToolbar(bar, tab.shortcutsStore, ({ name }) => pressed.push(`${id}: ${name}`));
        const remove = register('old');
        // The old registration has to be active before it is removed. The new one has the same
        // element, so only a fresh binding makes the new callback run.
        while (tab.shortcutsToolbarRegistry.activeShortcutsToolbar !== bar) await new Promise(requestAnimationFrame);
        remove();
        Object.assign(globalThis, { removeBar: register('new') });
    });
    expect(await press('F6')).toEqual(['new: F']);
    await page.evaluate(() => removeBar());
    expect(await press('F6')).toEqual(['two: F']);
});

it('follows the bar that can be seen, and changes of the keys', async () => {
    // A hidden element loses its size, which the ResizeObserver reports; no other event tells the
    // registry.
    await page.evaluate(() => (document.getElementById('two')!.hidden = true));
    expect(await press('F6')).toEqual(['one: F']);
    await page.evaluate(async () => {
        const shortcut = [...tab.shortcutsStore.shortcuts.values()].find(({ name }) => name === 'F')!;
        await tab.shortcutsStore.updateShortcut({ id: shortcut.id, keybinding: 'f7' });
    });
    // F6 has lost its shortcut and F7 runs it, without the bar being registered again.
    expect(await press('F6', 'F7')).toEqual(['one: F']);
    await page.evaluate(() => (document.getElementById('one')!.hidden = true));
    expect(await press('F7')).toEqual([]);
});
