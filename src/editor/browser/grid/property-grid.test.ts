/*
 * Drives property grids in a real page through Playwright and checks what their fields write,
 * refuse and take back. Most tests open a named region where the same objects stand in two grids:
 * they edit in the first and read the result from the second, so a value seen there has gone
 * through the objects and not just stayed in the field. Writes reach the other grid with a delay,
 * hence the polling; plain reads check that a value has not changed, or follow a poll. The last
 * test has one grid whose selection changes instead.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { useGallery } from '../../../ui/browser/testing/gallery-page.ts';

const openGallery = useGallery();

/** The same objects stand in several grids: what one writes, the others show. */
async function openGrids(state: string): Promise<{ page: Page; grid: Locator; other: Locator }> {
    const page = await openGallery('properties-of-objects');
    // Locators look their elements up anew at each use, so both grids stay usable after the rows
    // inside them are drawn again.
    const grids = page.getByRole('region', { name: state, exact: true }).locator('.property-grid');
    await grids.first().waitFor();
    return { page, grid: grids.nth(0), other: grids.nth(1) };
}

/**
 * Gives a function instead of a value, because `expect.poll` has to read the field again at each
 * try.
 */
const valueOf = (field: Locator) => () => field.inputValue();

test('a number is written to all objects, calculated at Enter, and taken back by Escape; letters are never written', async () => {
    const { page, grid, other } = await openGrids('Two widgets');
    const [width, shown] = [grid.getByLabel('Width'), other.getByLabel('Width')];
    // The two widgets differ in their left position, so the field shows a dash as its placeholder
    // instead of one of the values.
    expect(await grid.getByLabel('Left').getAttribute('placeholder')).toBe('—');
    await width.fill('2 * 8');
    // Typing a formula writes nothing yet: the other grid keeps 96 until Enter turns `2 * 8` into
    // 16.
    expect(await shown.inputValue()).toBe('96');
    await page.keyboard.press('Enter');
    await expect.poll(valueOf(shown)).toBe('16');
    // One text is no number; the other two calculate to Infinity, as 1e400 is beyond the range of
    // a double. All must leave the 16 that was written before.
    for (const text of ['wide', '1e400', '1 / 0']) {
        await width.fill(text);
        await page.keyboard.press('Enter');
        expect(await shown.inputValue()).toBe('16');
    }
    await page.keyboard.press('Escape');
    // The focus has not left the row, so Escape goes back over the written 16 as well, to the 96
    // from before the first edit.
    await expect.poll(valueOf(shown)).toBe('96');
    expect(await width.inputValue()).toBe('96');
});

test('a style that names another one shows what it inherits; an own value can be given back', async () => {
    const { page, grid, other } = await openGrids('One widget');
    const radius = grid.getByLabel('Border radius');
    expect(await radius.inputValue()).toBe('4');
    // Where matching cells lie inside each other, the outer one comes first in document order, so
    // the last match is the innermost, with the menu of this property itself.
    const square = grid.locator('.property-grid-cell', { has: page.getByLabel('Border radius') }).last().locator('.property-menu');
    expect(await square.getAttribute('title')).toBe('Inherited from button');
    await radius.fill('9');
    await expect.poll(() => square.getAttribute('title')).toBe('Modified');
    await square.click();
    await page.getByRole('menuitem', { name: 'Reset' }).click();
    // With the own 9 gone, the inherited 4 shows again.
    await expect.poll(valueOf(other.getByLabel('Border radius'))).toBe('4');
});

test('elements of a list are added, moved and dragged; a name that is taken is refused and stays to be corrected', async () => {
    const { page, grid, other } = await openGrids('One widget');
    const list = (owner: Locator) => owner.locator('.property-grid-list', { hasText: 'Inputs' }).last();
    // Read from the other grid, in the order shown, so that it tells both the names and the places
    // of the elements.
    const names = () => list(other).getByLabel('Name').evaluateAll(fields => fields.map(field => (field as HTMLInputElement).value));
    const name = list(grid).getByLabel('Name').first();
    // The second input already has this name, so Enter must bring an alert and leave the objects
    // as they were.
    await name.fill('place');
    await page.keyboard.press('Enter');
    await list(grid).getByRole('alert').waitFor();
    expect(await names()).toEqual(['voltage', 'place']);
    await name.fill('current');
    // Whoever goes on has finished.
    await grid.getByLabel('Left').focus();
    await expect.poll(names).toEqual(['current', 'place']);

    const first = list(grid).locator('.property-element').first();
    await first.locator('header').hover();
    await first.getByTitle('More').click();
    await page.getByRole('menuitem', { name: 'Move Down' }).click();
    await expect.poll(names).toEqual(['place', 'current']);

    await first.locator('header').hover();
    // Measured once for both drags: the cancelled one leaves the order alone, so the handle of the
    // first element is still at this place for the second.
    const handle = (await first.locator('.property-element-handle').boundingBox())!;
    const drag = async (isCancelled: boolean) => {
        await page.mouse.move(handle.x + 5, handle.y + 5);
        await page.mouse.down();
        await page.mouse.move(handle.x + 5, handle.y + 60);
        await page.mouse.move(handle.x + 5, handle.y + 130);
        // Escape comes while the button is still down; letting go afterwards must not drop the
        // element after all.
        if (isCancelled) await page.keyboard.press('Escape');
        await page.mouse.up();
    };
    await drag(true);
    expect(await names()).toEqual(['place', 'current']);
    await first.locator('header').hover();
    await drag(false);
    await expect.poll(names).toEqual(['current', 'place']);
});

test('each field of a style is an undo step of its own', async () => {
    const { page, grid, other } = await openGrids('One widget');
    await grid.getByLabel('Font size').fill('20');
    await grid.getByLabel('Padding').fill('7');
    await page.keyboard.press('Escape');
    // Escape takes back the padding alone. The font size next to it keeps its 20, though both
    // belong to the same style.
    await expect.poll(valueOf(other.getByLabel('Padding'))).toBe('');
    expect(await other.getByLabel('Font size').inputValue()).toBe('20');
});

test('a colour is picked in one step, which Escape takes back', async () => {
    const { page, grid, other } = await openGrids('One widget');
    const shown = other.getByLabel('Background color', { exact: true });
    const open = grid.locator('.themed-color', { has: page.getByLabel('Background color', { exact: true }) }).getByTitle('Pick a color');
    await open.click();
    const square = (await page.locator('.color-square').boundingBox())!;
    // The exact colour doesn't matter, as the pattern below accepts any six hex digits inside
    // `lighten`.
    await page.mouse.click(square.x + square.width * 0.8, square.y + 20);
    await page.getByTitle('Lighten color').click();
    await expect.poll(valueOf(shown)).toMatch(/^lighten\(#[\da-f]{6}, 25%\)$/);
    // Picking and lightening were two actions, yet one Escape undoes both and closes the picker.
    await page.keyboard.press('Escape');
    await expect.poll(valueOf(shown)).toBe('#1d7a46');
    expect(await page.locator('.color-picker').count()).toBe(0);

    await open.click();
    const blink = other.getByRole('checkbox', { name: 'Blink' });
    // A single click has to close the picker and also reach the checkbox under it. `force` skips
    // Playwright's own check that nothing else would receive the click.
    await blink.click({ force: true });
    await expect.poll(() => page.locator('.color-picker').count()).toBe(0);
    expect(await blink.isChecked()).toBe(true);
    await blink.click();
    expect(await blink.isChecked()).toBe(false);
});

test('names are offered while one types an expression, and its mistakes are told at once', async () => {
    const { page, grid, other } = await openGrids('One widget');
    const enabled = grid.getByLabel('Enabled');
    // The one unknown name in the whole grid is marked without any editing. It stands in the field
    // that is replaced below, so no mark is left at the end.
    expect(await grid.locator('.expression-wrong').allTextContents()).toEqual(['armd']);
    await enabled.fill('');
    // Typed key by key, as a user would, whereas `fill` sets the whole text at once.
    await enabled.pressSequentially('point.');
    await page.getByRole('option', { name: '.y' }).waitFor();
    await page.keyboard.press('ArrowDown');
    await page.keyboard.press('Enter');
    await expect.poll(valueOf(other.getByLabel('Enabled'))).toBe('point.y');
    // Nothing is offered any more: it ends the text, to which only Shift adds a line.
    await page.keyboard.press('Enter');
    await page.keyboard.type(' ');
    // The space directly follows `point.y`, which shows that the Enter before it added no line.
    await expect.poll(valueOf(other.getByLabel('Enabled'))).toBe('point.y ');
    expect(await grid.locator('.expression-wrong').count()).toBe(0);
});

test('what is being typed goes to the object for which it was typed, when another one is selected', async () => {
    const page = await openGallery('properties-of-many-objects');
    // A dispatched click brings no mouse press, so the focus stays in the field while the
    // selection changes under it.
    const select = (name: string) => page.getByRole('button', { name, exact: true }).dispatchEvent('click');
    await select('1');
    const width = page.getByLabel('Width');
    await width.fill('2 * 8');
    // The field goes before the focus has left it.
    await select('Another');
    await expect.poll(valueOf(width)).toBe('80');
    await select('1');
    // The formula was calculated and written to the object it was typed for: 16 here, while the
    // other object kept its 80.
    await expect.poll(valueOf(width)).toBe('16');
});
