/*
 * Drives the gallery's code editors with real keys and clicks through Playwright. Before each test
 * the section is opened, the date is frozen and the "operated" editor has the focus. Most checks
 * then compare two sides: what the owner has, read from the JSON output, and what the editor
 * shows, read from its element.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();
let page: Page;
/**
 * A function, because page is not assigned until beforeEach runs.
 */
const editor = () => page.getByRole('textbox', { name: 'operated' });
const hasFocus = () => editor().evaluate(element => element === document.activeElement);
// Only the date stands still; timers go on, which the creation queue and the late owner need.
// Waiting for the focus also waits for the editor, whose code is loaded on demand.
beforeEach(async () => {
    page = await openSection('code-editors');
    // What is typed quickly is one step of undo, and Tab leaves soon after Escape: a busy computer takes longer from key to key.
    await page.clock.setFixedTime(Date.now());
    // One of the editors takes the focus when it appears.
    await expect.poll(hasFocus).toBe(true);
});

/**
 * The click moves the focus to the button, so a test that goes on typing has to click the editor
 * again.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Parsing the JSON gives back the exact line ends, which the editor's element does not show.
 */
const value = async () => JSON.parse((await page.locator('output').textContent())!) as string;

test('typing keeps the undo history, a text from outside begins a new one at the given place', async () => {
    await editor().click();
    await page.keyboard.press('Control+End');
    await page.keyboard.type('// more');
    expect(await value()).toMatch(/}\/\/ more$/);
    await press('Undo');
    expect(await value()).toMatch(/}$/);

    await press('Replace from outside');
    // The new text reaches the editor by way of the owner's state, so wait until it is there.
    await page.waitForFunction(() => document.querySelector('[aria-label=operated]')?.textContent?.startsWith('{}'));
    // Has nothing to take back. Had the old history survived, the JSON sample would return here.
    await press('Undo');
    expect(await value()).toBe('{}\r\n[1]\r\n');
    await press('Insert');
    // Line 2 has three columns only, and the other line ends stay as they were.
    expect(await value()).toBe('{}\r\n[1][]\r\n');
});

test('the focus stays in an editor whose text is replaced from outside', async () => {
    await editor().click();
    // As an undo of the whole document, which no click begins.
    await page.getByRole('button', { name: 'Replace from outside' }).evaluate((button: HTMLButtonElement) => button.click());
    // No click before this: the key arrives only if the editor kept the focus.
    await page.keyboard.type('5');
    expect(await value()).toBe('{}\r\n[1]5\r\n');
});

test('nothing that is typed is lost while the owner answers late', async () => {
    const late = page.getByRole('textbox', { name: 'late' });
    await late.click();
    // A key every 15 ms against an answer after 40 ms: the owner is some characters behind all the
    // time.
    await page.keyboard.type('let level = 5', { delay: 15 });
    await page.waitForFunction(() => document.querySelector('#late-value')!.textContent!.endsWith('5'));
    // Lands at the end only if the late answers have moved neither text nor cursor.
    await page.keyboard.type('0');
    expect(await late.textContent()).toBe('let level = 50');
});

test('in a form Tab leaves the code as it is', async () => {
    const focused = () => page.evaluate(() => document.activeElement!.ariaLabel);
    const code = page.getByRole('textbox', { name: 'Action code' });
    const before = await code.textContent();
    await page.getByRole('textbox', { name: 'Name' }).focus();
    await page.keyboard.press('Tab');
    expect(await focused()).toBe('Action code');
    await page.keyboard.press('Tab');
    expect(await page.getByRole('textbox', { name: 'Group' }).evaluate(element => element === document.activeElement)).toBe(true);
    expect(await code.textContent()).toBe(before);
});

test('pasted lines get the line ends of the text', async () => {
    // Goes to whatever has the focus, so the editor must be clicked first. The event has to bubble
    // and be cancelable for the editor to handle it like a real paste.
    const paste = (text: string) =>
        page.evaluate(text => {
            const clipboardData = new DataTransfer();
            clipboardData.setData('text/plain', text);
            document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
        }, text);
    await editor().click();
    // Even with everything replaced, the line ends follow the text the owner gave at first: \n
    // here, \r\n after the replacement below.
    await page.keyboard.press('Control+A');
    await paste('[1,\r\n2]');
    expect(await value()).toBe('[1,\n2]');

    await press('Replace from outside');
    await page.waitForFunction(() => document.querySelector('[aria-label=operated]')?.textContent?.startsWith('{}'));
    await editor().click();
    await page.keyboard.press('Control+A');
    await paste('[1,\n2]');
    expect(await value()).toBe('[1,\r\n2]');
});

test('a read-only editor refuses changes', async () => {
    const readOnly = page.getByRole('textbox', { name: 'read-only' });
    const before = await readOnly.textContent();
    await readOnly.click();
    await page.keyboard.type('x');
    expect(await readOnly.textContent()).toBe(before);
});

test('after Escape, Tab leaves the editor instead of indenting', async () => {
    // This editor took the focus by itself, so its first Escape is already passed on; it still
    // lets Tab leave.
    await editor().focus();
    await page.keyboard.press('Escape');
    await page.keyboard.press('Tab');
    expect(await hasFocus()).toBe(false);
});

test('in a dialog the first Escape is for the editor, the second one for the dialog', async () => {
    await press('Edit');
    const dialog = page.getByRole('dialog');
    // Pressing the pointer in the editor makes it claim the next Escape again.
    await dialog.getByRole('textbox').click();
    await page.keyboard.press('Escape');
    await page.keyboard.press('Tab');
    expect(await page.evaluate(() => document.activeElement!.textContent)).toBe('Cancel');
    // Coming back starts the count anew, so the next Escape leaves the dialog open and the one
    // after it closes it.
    await dialog.getByRole('textbox').click();
    await page.keyboard.press('Escape');
    expect(await dialog.count()).toBe(1);
    await page.keyboard.press('Escape');
    expect(await dialog.count()).toBe(0);
});

test('an open editor follows the theme and keeps its undo history', async () => {
    await editor().click();
    await page.keyboard.type('x');
    // Read anew at each call, since the computed colours change with the theme.
    const colors = () => page.evaluate(() => [document.body, document.querySelector('[aria-label=operated]')!.closest('.cm-editor')!].map(each => getComputedStyle(each).backgroundColor));
    const [light] = await colors();
    await page.evaluate(() => (document.documentElement.dataset.theme = 'dark'));
    const [dark, ofEditor] = await colors();
    expect([dark === light, ofEditor]).toEqual([false, dark]);
    // Works only if the change of theme left the editor's state alone.
    await press('Undo');
    expect(await value()).not.toContain('x');
});

test('a long line scrolls in its field instead of widening the form', async () => {
    const field = page.getByRole('textbox', { name: 'Action code' });
    await field.click();
    await page.keyboard.insertText('x'.repeat(1000));
    // Compares the form with the room its parent gives it; an unbroken line must not stretch the
    // table.
    const widths = await page.locator('table', { has: field }).evaluate(form => [form.clientWidth, form.parentElement!.clientWidth]);
    expect(widths[0]).toBeLessThanOrEqual(widths[1]!);
});
