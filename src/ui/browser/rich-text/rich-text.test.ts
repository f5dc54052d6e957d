import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();
let page: Page;
beforeEach(async () => {
    page = await openSection('notes');
});

const region = (name: string) => page.getByRole('region', { name, exact: true });
const written = async (name: string) => JSON.parse((await region(name).locator('output').textContent())!);

test('what the user writes and formats is the stored list of operations', async () => {
    const area = region('New').getByRole('textbox', { name: 'Note' });
    await area.click();
    await page.keyboard.type('Output at ');
    await region('New').getByTitle('Bold').click();
    await page.keyboard.type('5 V');
    await region('New').getByTitle('Bold').click();
    await page.keyboard.press('Enter');
    await region('New').getByTitle('Link').click();
    await page.keyboard.type('example.com');
    await page.keyboard.press('Enter');
    expect(await written('New')).toEqual([
        { insert: 'Output at ' },
        { insert: '5 V', attributes: { bold: true } },
        { insert: '\n' },
        { insert: 'https://example.com', attributes: { link: 'https://example.com' } },
        { insert: '\n' }
    ]);
});

test('everything in a stored note survives an edit, and nothing in it acts', async () => {
    const before = await written('Being written');
    const area = region('Being written').getByRole('textbox', { name: 'Note' });
    expect(await area.locator('iframe, [href^=javascript]').count()).toBe(0);
    await area.focus();
    await page.keyboard.press('Control+Home');
    await page.keyboard.type('New: ');
    const after = await written('Being written');
    expect(after[0]).toEqual({ insert: 'New: Ripple at full load' });
    const kept = JSON.stringify(after);
    for (const { insert } of before.slice(1)) expect(kept).toContain(JSON.stringify(insert).slice(1, -1));
});

test('a note to be read has no link that acts in the page and no foreign content', async () => {
    const view = region('Read-only');
    expect(await view.locator('a').evaluateAll(links => links.map(link => link.getAttribute('href')))).toEqual([
        'https://example.com/sheet',
        'https://example.com/video'
    ]);
    expect(await view.locator('img').count()).toBe(1);
    expect(await view.locator('iframe').count()).toBe(0);
});

test('Tab goes on to the next field', async () => {
    const area = region('New').getByRole('textbox', { name: 'Note' });
    await area.focus();
    await page.keyboard.press('Shift+Tab');
    expect(await page.evaluate(() => document.activeElement?.getAttribute('title'))).toBe('Clear formatting');
});
