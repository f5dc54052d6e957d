import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { DRAGGABLE_OVERLAY_ELEMENT_ID } from '../drag/draggable.ts';
import { useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();
let page: Page;
beforeAll(async () => {
    page = await openSection('splitters');
});

const area = () => page.getByRole('region', { name: 'A list beside the rest' });
const listWidth = async () => (await area().locator('.splitter-pane').first().boundingBox())!.width;
const overlay = () => page.locator(`#${DRAGGABLE_OVERLAY_ELEMENT_ID}`);

test('a dragged length is kept over a reload; Escape ends the drag where it is', async () => {
    const thumb = (await area().getByRole('separator').boundingBox())!;
    await page.mouse.move(thumb.x + 4, thumb.y + 20);
    await page.mouse.down();
    await page.mouse.move(thumb.x + 64, thumb.y + 20);
    expect(await overlay().count()).toBe(1);
    expect(await listWidth()).toBe(304);
    await page.keyboard.press('Escape');
    await page.mouse.move(thumb.x + 104, thumb.y + 20);
    await page.mouse.up();
    expect(await overlay().count()).toBe(0);
    expect(await page.evaluate(() => [document.body.style.userSelect, localStorage.getItem('gallery/splitter')])).toEqual(['', '304px|100%']);
    await page.reload();
    expect(await listWidth()).toBe(304);
});

test('arrow keys move a thumb', async () => {
    const before = await listWidth();
    await area().getByRole('separator').focus();
    await page.keyboard.press('ArrowRight');
    await page.keyboard.press('ArrowRight');
    await page.keyboard.press('ArrowLeft');
    expect(await listWidth()).toBe(before + 16);
});
