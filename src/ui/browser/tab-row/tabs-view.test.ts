import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();
let page: Page;
beforeEach(async () => {
    page = await openSection('tab-rows');
});

const row = () => page.getByRole('region', { name: 'Active, preview' });
const tab = (name: string) => row().getByRole('tab', { name });
const titles = () => row().locator('.tab-title').allTextContents();
const active = () => row().locator('[aria-selected=true] .tab-title').textContent();

test('a dragged tab takes the place of the one it is dropped on, but never the first', async () => {
    await tab('History').dragTo(tab('Preview'));
    expect(await titles()).toEqual(['Home', 'Bench supply with a long name', 'Preview', 'History', 'Loading']);
    await tab('Loading').dragTo(tab('Home'));
    expect((await titles())[0]).toBe('Home');
});

test('a tab can be dropped as soon as the pointer comes to another', async () => {
    const isAccepted = await tab('History').evaluate(element => {
        const dataTransfer = new DataTransfer();
        element.dispatchEvent(new DragEvent('dragstart', { dataTransfer, bubbles: true }));
        return !element.nextElementSibling!.dispatchEvent(new DragEvent('dragenter', { dataTransfer, bubbles: true, cancelable: true }));
    });
    expect(isAccepted).toBe(true);
});

test('the middle button and the close button close a tab that can close', async () => {
    await tab('History').click({ button: 'middle' });
    await tab('Home').click({ button: 'middle' });
    expect(await active()).toBe('Home');
    await tab('Preview').getByTitle('Close tab').click();
    // Closing another tab does not bring it to the front first.
    expect(await active()).toBe('Home');
    expect(await titles()).toEqual(['Home', 'Bench supply with a long name', 'Loading']);
});

test('the menu offers what the tab can do', async () => {
    const menu = async (name: string) => {
        await tab(name).click({ button: 'right' });
        const items = await page.getByRole('menuitem').allTextContents();
        await page.keyboard.press('Escape');
        return items;
    };
    expect(await menu('Bench supply')).toEqual(['Open in New Window', 'Close']);
    expect(await menu('Loading')).toEqual(['Copy Project Path', 'Close']);
    expect(await menu('Home')).toEqual([]);
});

test('arrow keys go through the tabs, Delete closes', async () => {
    await tab('Bench supply').focus();
    await page.keyboard.press('ArrowRight');
    expect(await active()).toBe('Preview');
    await page.keyboard.press('Delete');
    expect(await titles()).not.toContain('Preview');
    // The keys go on from the tab that takes its place.
    await page.keyboard.press('ArrowLeft');
    expect(await active()).toBe('Bench supply with a long name');
});

test('a dragged tab tells others what it is', async () => {
    const types = await tab('History').evaluate(element => {
        const dataTransfer = new DataTransfer();
        element.dispatchEvent(new DragEvent('dragstart', { dataTransfer, bubbles: true }));
        return [dataTransfer.getData('application/brivon-tab'), dataTransfer.types.length];
    });
    expect(types).toEqual(['1', 2]);
});

test('where not all tabs fit, titles stay readable, a list has them all, and the chosen one comes into view', async () => {
    const full = page.getByRole('region', { name: 'More than fit' });
    const widths = await full.locator('.tab-title').evaluateAll(titles => titles.map(title => title.getBoundingClientRect().width));
    expect(widths.length).toBe(18);
    expect(Math.min(...widths)).toBeGreaterThan(15);
    await full.getByTitle('All tabs').click();
    const entries = page.getByRole('menuitemcheckbox');
    expect(await entries.count()).toBe(18);
    await entries.nth(16).click();
    const active = full.locator('[aria-selected=true]');
    const row = (await full.getByRole('tablist').boundingBox())!;
    const endOfActive = async () => {
        const { x, width } = (await active.boundingBox())!;
        return x + width;
    };
    expect(await active.locator('.tab-title').textContent()).toBe('History');
    await expect.poll(endOfActive).toBeLessThanOrEqual(row.x + row.width + 1);
    // So it does when it gets wider.
    await active.evaluate(tab => (tab.style.minWidth = '200px'));
    await expect.poll(endOfActive).toBeLessThanOrEqual(row.x + row.width + 1);
});
