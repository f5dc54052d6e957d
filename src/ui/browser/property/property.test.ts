/*
 * Drives the gallery page in a browser and checks property rows from the outside, through the
 * keyboard, the mouse and the layout. A test opens a section with openSection and then reads
 * either the elements themselves or the JSON that the page writes into an output element. That
 * JSON shows what the owner of the fields was told, so a field's text and its reported value can
 * be compared. The report is a snapshot and has to be read again after an action.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();

const reportOf = async (page: Page) => JSON.parse((await page.locator('output', { hasText: 'notices' }).textContent())!) as Record<string, unknown>;

test('a number field reports only what is wholly a number, and keeps what was typed', async () => {
    const page = await openSection('properties');
    const field = page.getByRole('spinbutton', { name: 'Level' });
    // The typed text has to stay as it is, blanks included, while the report is trimmed or empty:
    // " 3 " reports "3", and "12V" reports "" rather than 12.
    for (const [typed, reported] of [['1,5', ''], ['abc', ''], ['12V', ''], ['1.5', '1.5'], ['-2e-3', '-2e-3'], [' 3 ', '3']]) {
        await field.fill(typed!);
        expect([await field.inputValue(), (await reportOf(page)).Level], typed).toEqual([typed, reported]);
    }
    // In floating point 0.2 + 0.1 is 0.30000000000000004, so "0.3" also shows that a step is
    // rounded.
    await field.fill('0.2');
    await field.press('ArrowUp');
    expect(await field.inputValue()).toBe('0.3');
    await field.press('Shift+ArrowDown');
    expect(await field.inputValue()).toBe('0');
});

test('a number can be typed letter by letter into a field whose owner keeps numbers', async () => {
    const page = await openSection('properties');
    const field = page.getByRole('spinbutton', { name: 'Gain' });
    await field.click();
    await field.press('Control+A');
    // On the way the text is "-", "-1." and "-1.0". If the owner's number were written back after
    // each key, the point and the zeros would vanish while typing.
    await page.keyboard.type('-1.050');
    expect([await field.inputValue(), (await reportOf(page)).Gain]).toEqual(['-1.050', -1.05]);
    await field.press('Control+A');
    await page.keyboard.type('1,5');
    // The "1" was still a number and reached the owner. "1," and "1,5" are none, so the owner
    // keeps 1 while the field shows the text and marks it invalid.
    expect([await field.inputValue(), await field.getAttribute('aria-invalid'), (await reportOf(page)).Gain]).toEqual(['1,5', 'true', 1]);
});

test('a row tells once that it got the focus and once that it lost it, menus and its own end included', async () => {
    const page = await openSection('properties');
    const notices = async () => (await reportOf(page)).notices;
    const unit = page.getByRole('textbox', { name: 'Unit' });
    await unit.click();
    await page.locator('tr', { has: unit }).getByTitle('Suggestions').click();
    await page.getByRole('menuitem', { name: 'mV' }).click();
    // The menu takes the focus in between, yet the row counts as one place: a single "Unit +" and
    // no "Unit -".
    expect(await notices()).toBe('Unit +');
    await page.getByRole('spinbutton', { name: 'Level' }).click();
    expect(await notices()).toBe('Unit +, Unit -, Level +');
    await unit.focus();
    // Takes the row away that has the focus.
    await page.getByRole('spinbutton', { name: 'Level' }).evaluate((field: HTMLInputElement) => {
        // React notes values that are assigned to the element directly and would then ignore the
        // event. The setter of the prototype goes past that. Filling the field in the usual way
        // would move the focus to Level.
        Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, '5');
        field.dispatchEvent(new Event('input', { bubbles: true }));
    });
    // Focusing Unit added "Level -, Unit +"; the last "Unit -" comes from the removal of the row.
    expect(await notices()).toBe('Unit +, Unit -, Level +, Level -, Unit +, Unit -');
});

test('a dense form fits 240 pixels, and its editors line up over all sections', async () => {
    const page = await openSection('panels-of-an-editor');
    const panel = page.locator('[data-width="240"]').first();
    const { overflow, lefts } = await panel.evaluate(panel => ({
        overflow: panel.scrollWidth - panel.clientWidth,
        lefts: [...panel.querySelectorAll('td:nth-child(2) :is(input, select, textarea):not(.switch)')].map(field => Math.round(field.getBoundingClientRect().left))
    }));
    expect(overflow).toBe(0);
    // With a single field the next check would hold by itself.
    expect(lefts.length).toBeGreaterThan(20);
    expect(new Set(lefts).size).toBe(1);
});

test('a folded section stays folded, in every view and after a new start', async () => {
    const page = await openSection('panels-of-an-editor');
    const header = (index: number) => page.getByRole('button', { name: 'Position and size' }).nth(index);
    await header(0).click();
    expect(await header(1).getAttribute('aria-expanded')).toBe('false');
    await page.reload();
    expect(await header(0).getAttribute('aria-expanded')).toBe('false');
    // Folded content isn't merely hidden, it is absent from the page.
    expect(await page.getByLabel('Width', { exact: true }).count()).toBe(0);
});
