import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();
let page: Page;
beforeEach(async () => {
    page = await openSection('panels-of-an-editor');
    await page.locator('.docking').scrollIntoViewIfNeeded();
});

const focusedPanel = () => page.evaluate(() => document.activeElement!.closest('.flexlayout__tab')?.getAttribute('aria-labelledby')?.replace('flexlayout-tabbutton-', '').replace('_', ' '));
const activeTitle = () => page.locator('.flexlayout__tabset-selected [role=tab][aria-selected=true]').textContent();

test('Enter on the title of a panel goes into it, F6 goes on to the next, and the tab set becomes the active one', async () => {
    expect(await activeTitle()).toContain('Control panel');
    await page.getByRole('tab', { name: 'Properties' }).focus();
    await page.keyboard.press('Enter');
    expect(await page.evaluate(() => document.activeElement!.getAttribute('aria-label'))).toBe('Search');
    expect(await focusedPanel()).toBe('Properties');
    expect(await activeTitle()).toContain('Properties');

    await page.keyboard.press('Shift+F6');
    expect(await focusedPanel()).toBe('Control panel');
    expect(await activeTitle()).toContain('Control panel');
    await page.keyboard.press('F6');
    expect(await focusedPanel()).toBe('Properties');
});

test('Enter on another title only shows its panel', async () => {
    await page.getByRole('tab', { name: 'User Widgets' }).focus();
    await page.keyboard.press('Enter');
    expect(await page.getByRole('tab', { name: 'User Widgets' }).getAttribute('aria-selected')).toBe('true');
    expect(await focusedPanel()).toBe(undefined);
    await page.keyboard.press('Enter');
    expect(await focusedPanel()).toBe('User Widgets');
});
