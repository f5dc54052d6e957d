/*
 * Drives the gallery's tree samples in a real page by keys and clicks, and reads the outcome from
 * roles, ARIA attributes and text. The tests share one page that isn't loaded again between them,
 * so each works on a sample of its own and leaves the others' selection and open branches alone.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { useGallery } from '../testing/gallery-page.ts';

const openSection = useGallery();
let page: Page;
beforeAll(async () => {
    page = await openSection('trees');
});

const tree = (state: string) => page.getByRole('region', { name: state }).getByRole('tree');
const selected = (state: string) => tree(state).locator('[aria-selected=true]');

test('keys move through the displayed rows, close and open branches', async () => {
    const state = 'With its root';
    await tree(state).focus();
    // Starts from CURRent?, which the sample selects. The first ArrowLeft goes from AC? to its
    // parent and the second closes that, which is why ArrowDown then reaches CURRent? instead of
    // DC?. The first ArrowRight opens VOLTage again, so that later ArrowDown finds DC?.
    for (const [key, row] of [
        ['ArrowUp', 'AC?'],
        ['ArrowLeft', 'VOLTage'],
        ['ArrowLeft', 'VOLTage'],
        ['ArrowDown', 'CURRent?'],
        ['ArrowUp', 'VOLTage'],
        ['ArrowRight', 'VOLTage'],
        ['ArrowRight', 'VOLTage'],
        ['ArrowDown', 'DC?'],
        ['End', '*IDN?'],
        ['Home', 'All'],
        ['s', 'SOURce']
    ] as const) {
        await page.keyboard.press(key);
        expect(await selected(state).textContent(), key).toContain(row);
    }
});

test('without a selected row only Enter does something: it takes the first row', async () => {
    const state = 'Nothing to collapse';
    await tree(state).focus();
    for (const key of ['ArrowDown', 'End', 'ArrowRight', 'm']) await page.keyboard.press(key);
    expect(await selected(state).count()).toBe(0);
    await page.keyboard.press('Enter');
    // Changes nothing: this sample can't be collapsed, and MEASure is a top row without a parent
    // to go to.
    await page.keyboard.press('ArrowLeft');
    expect(await selected(state).textContent()).toBe('MEASure');
});

test('a triangle opens its branch and selects it', async () => {
    const state = 'Only the children, single branches joined';
    const source = tree(state).getByRole('treeitem', { name: 'SOURce' });
    await source.locator('.tree-triangle').click();
    expect(await source.getAttribute('aria-expanded')).toBe('true');
    expect(await selected(state).textContent()).toContain('SOURce');
    expect(await tree(state).getByText('AMPLitude').isVisible()).toBe(true);
});

test('the branches open around a node that is selected elsewhere, and can be closed again', async () => {
    const state = 'Selected elsewhere';
    await page.getByRole('button', { name: 'Select ADDRess' }).click();
    expect(await selected(state).textContent()).toBe('ADDRess');
    // The triangle also selects its row, so ADDRess is no longer the selected node and nothing
    // opens the branch again.
    await tree(state).getByRole('treeitem', { name: 'SYSTem' }).locator('.tree-triangle').click();
    expect(await tree(state).getByText('ADDRess').count()).toBe(0);
});

test('a branch of a tree table opens with what it holds', async () => {
    const table = page.getByRole('treegrid');
    await table.getByRole('row', { name: 'history' }).locator('.tree-triangle').click();
    expect(await table.getByRole('row', { name: '[0] 1.5' }).isVisible()).toBe(true);
    // A leaf keeps the triangle's span for alignment, but with no icon in it.
    expect(await table.getByText('counter').locator('xpath=ancestor::tr').locator('.tree-triangle').locator('*').count()).toBe(0);
});
