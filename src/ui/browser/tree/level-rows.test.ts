/*
 * Drives a tree of 20,000 nodes in a browser page by pointer, wheel and keys, and checks renaming,
 * search, selection, dragging, the menu and scrolling to a row. Before each test the gallery
 * section is opened and the locators of the panel and its tree are stored in shared variables. The
 * helpers read these when called, so they work only inside a test.
 */
import type { Locator, Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { typeQuickly, useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();
let page: Page;
let panel: Locator;
let tree: Locator;
beforeEach(async () => {
    page = await openSection('panels-of-an-editor');
    panel = page.getByRole('region', { name: 'Tree of 20,000 nodes' }).locator('[data-width="360"]');
    tree = panel.getByRole('tree');
    await tree.scrollIntoViewIfNeeded();
});

/**
 * Without exact, the name "Page 1" would also match "Page 10".
 */
const row = (name: string) => tree.getByRole('treeitem', { name, exact: true });
/** Without the names of the glyphs. */
const texts = async (rows: Locator) => (await rows.allInnerTexts()).map(text => text.replace(/^\s*(keyboard_arrow_right|widgets)\s/, '').trim());
/**
 * Finds only rows that are in the document, so a selected row that isn't drawn is missing here.
 */
const selected = () => texts(tree.locator('[aria-selected=true] .row-text'));
const wheel = async (distance: number) => {
    await panel.hover();
    await page.mouse.wheel(0, distance);
    // The wheel call doesn't wait for the scrolling to happen, so the position is polled: for 3000
    // it has to pass 2600.
    await expect.poll(() => panel.locator('.gallery-tree').evaluate(area => area.scrollTop)).toBeGreaterThan(distance - 400);
};

test('a name that is being typed outlives scrolling far away, and is refused where it is taken', async () => {
    await row('Page 3').click();
    await page.keyboard.press('F2');
    await page.keyboard.type('Start');
    await wheel(3000);
    // Goes to the same field after the scrolling: had it been drawn anew, the focus or the first
    // half of the name would be lost.
    await page.keyboard.type(' page');
    expect(await tree.getByRole('textbox').inputValue()).toBe('Start page');
    await page.keyboard.press('Enter');
    expect(await selected()).toEqual(['Start page']);

    await page.keyboard.press('F2');
    await page.keyboard.type('Page 4');
    await page.keyboard.press('Enter');
    expect(await tree.getByRole('alert').textContent()).toBe('This name is taken.');
    await page.keyboard.press('Escape');
    expect(await selected()).toEqual(['Start page']);
    // The keys go on in the tree.
    await page.keyboard.press('ArrowDown');
    expect(await selected()).toEqual(['Page 4']);
});

test('letters find rows whose labels are views, far from those that are drawn too', async () => {
    await row('Page 1').click();
    await typeQuickly(page, 'page 150');
    expect(await selected()).toEqual(['Page 150']);
    // Looks once, without waiting, and tells that the row is drawn, not that it lies within the
    // visible area.
    expect(await row('Page 150').isVisible()).toBe(true);
});

test('Shift and Ctrl select several rows, which move together to where the line shows', async () => {
    await row('Page 1').click();
    await row('Page 2').click({ modifiers: ['Shift'] });
    await row('Page 5').click({ modifiers: ['ControlOrMeta'] });
    expect(await selected()).toEqual(['Page 1', 'Page 2', 'Page 5']);
    // Dragging one selected row takes all three along. They land after Page 7 and keep their own
    // order.
    await row('Page 2').dragTo(row('Page 7'), { targetPosition: { x: 30, y: 20 } });
    expect((await texts(tree.locator('.row-text'))).slice(0, 8)).toEqual(
        ['Page 3', 'Page 4', 'Page 6', 'Page 7', 'Page 1', 'Page 2', 'Page 5', 'Page 8']
    );
    // The range is built anew instead of being added to the three rows, hence two.
    await page.keyboard.press('Shift+ArrowDown');
    expect(await selected()).toHaveLength(2);
});

test('a row that is being dragged stays until the drag has ended, however far the view scrolls', async () => {
    // A handle stays with this very element, whereas a locator would also find a row drawn anew
    // under the same name.
    const dragged = await row('Page 2').elementHandle();
    const isThere = () => dragged!.evaluate(element => element.isConnected);
    // The event has to bubble, because React listens at the root and not at the row.
    await dragged!.evaluate(element => element.dispatchEvent(new DragEvent('dragstart', { dataTransfer: new DataTransfer(), bubbles: true })));
    await wheel(3000);
    expect(await isThere()).toBe(true);
    await dragged!.evaluate(element => element.dispatchEvent(new DragEvent('dragend', { bubbles: true })));
    await wheel(1000);
    // The view already stands beyond 600, so the wheel helper may return before this scroll has
    // taken effect; the removal is therefore polled.
    await expect.poll(isThere).toBe(false);
});

test('by key the menu opens at the selected row, and the wheel closes it', async () => {
    await row('Page 4').click();
    await page.keyboard.press('Shift+F10');
    const [menu, item] = [await page.getByRole('menu').boundingBox(), await row('Page 4').boundingBox()];
    // Compares the top of the menu with the bottom edge of the row.
    expect(Math.abs(menu!.y - item!.y - item!.height)).toBeLessThan(10);
    await row('Page 1').hover();
    await page.mouse.wheel(0, 300);
    await page.getByRole('menu').waitFor({ state: 'detached' });
});

test('a node that is selected elsewhere comes into view', async () => {
    await panel.getByRole('button', { name: 'Select elsewhere' }).click();
    const item = tree.locator('[aria-selected=true]');
    expect(await selected()).toEqual(['Label 50']);
    const [outer, inner] = [await panel.locator('.gallery-tree').boundingBox(), await item.boundingBox()];
    // Both edges of the row have to lie inside the scroll area, with one pixel of tolerance for
    // rounding.
    expect(inner!.y).toBeGreaterThanOrEqual(outer!.y - 1);
    expect(inner!.y + inner!.height).toBeLessThanOrEqual(outer!.y + outer!.height + 1);
});
