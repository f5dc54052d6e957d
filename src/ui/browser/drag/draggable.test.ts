import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';
import { DRAGGABLE_OVERLAY_ELEMENT_ID } from './draggable.ts';

const openSection = useGallery();
let page: Page;
beforeEach(async () => {
    page = await openSection('dragging');
});

const steps = () => page.locator('output').textContent();
const overlays = () => page.locator(`#${DRAGGABLE_OVERLAY_ELEMENT_ID}`).count();

async function press(text: string) {
    const box = (await page.getByText(text, { exact: true }).boundingBox())!;
    await page.mouse.move(box.x + 10, box.y + 8);
    await page.mouse.down();
    return { x: box.x + 10, y: box.y + 8 };
}

test('a key repeats the last step with the modifiers that are held now', async () => {
    const { x, y } = await press('Drag me');
    await page.mouse.move(x + 30, y + 20);
    await page.keyboard.down('Shift');
    await page.keyboard.up('Shift');
    expect(await overlays()).toBe(1);
    await page.mouse.up();
    expect(await steps()).toBe('start, 30 20, 30 20 shift, 30 20, end');
    expect(await overlays()).toBe(0);
});

test('other keys reach no view while something is dragged', async () => {
    await page.evaluate(() => addEventListener('keydown', ({ key }) => void (document.title += key)));
    await press('Drag me');
    await page.keyboard.press('Delete');
    await page.keyboard.press('Control+Z');
    await page.mouse.up();
    await page.keyboard.press('x');
    expect(await page.title()).toMatch(/[^ez]x$/);
});

test('Escape cancels, and the window is usable even when the owner fails then', async () => {
    const { x, y } = await press('Drag me');
    await page.mouse.move(x + 30, y);
    await page.keyboard.press('Escape');
    expect(await steps()).toBe('start, 30 0, cancelled');
    expect(await overlays()).toBe(0);
    expect(await page.evaluate(() => document.body.style.userSelect)).toBe('');
    await page.mouse.move(x + 60, y);
    expect(await steps()).toBe('start, 30 0, cancelled');
});

test('a view inside that handles presses itself keeps them, unless a nearer mark gives them back', async () => {
    await press('not here');
    await page.mouse.up();
    expect(await steps()).toBe('');
    await press('but here');
    await page.mouse.up();
    expect(await steps()).toBe('start, end');
});
