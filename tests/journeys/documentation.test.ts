/*
 * Opens the documentation panel with F1, searches it, folds its groups, closes it and opens it
 * again to see that search and selection are kept. The steps form one chain, in which each part
 * starts from the state that the one before has left.
 */
import { afterAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

test('F1 explains components in a panel that stays as it was left', async () => {
    const page = await application.start();
    await page.keyboard.press('F1');
    const browser = page.getByRole('dialog', { name: 'Components Documentation Browser' });
    const search = browser.getByRole('textbox', { name: 'Search' });
    // The typing below goes to whatever has the focus, so the search field must have it first.
    await expect.poll(() => search.evaluate(field => field === document.activeElement)).toBe(true);
    await page.keyboard.type('sortarr');
    await browser.getByRole('treeitem', { name: 'SortArray' }).click();
    await browser.getByRole('heading', { name: 'SortArray' }).waitFor();
    await browser.getByText('Puts the items of an array in order.').waitFor();

    // The first group of properties is open, and each folds by itself.
    const ignoreCase = browser.getByText('Ignore case');
    const catchError = browser.getByText('Catch error');
    await ignoreCase.waitFor();
    // Checked once without polling, which is sound because the wait above shows that the
    // properties are drawn.
    expect(await catchError.isVisible()).toBe(false);
    // One group is opened by key and the other folded by mouse, so both ways are covered.
    await browser.getByRole('button', { name: 'Flow' }).press('Enter');
    await catchError.waitFor();
    await browser.getByRole('button', { name: 'Specific' }).click();
    await ignoreCase.waitFor({ state: 'hidden' });

    // F1 in the open panel must not close it, or there would be no Close button to click next.
    await page.keyboard.press('F1');
    await browser.getByTitle('Close').click();
    await browser.waitFor({ state: 'hidden' });
    await page.keyboard.press('F1');
    await browser.getByRole('heading', { name: 'SortArray' }).waitFor();
    await expect.poll(() => search.inputValue()).toBe('sortarr');

    await browser.getByText('Group by project type').click();
    await browser.getByRole('heading', { name: 'SortArray' }).waitFor({ state: 'hidden' });
    // Grouped this way, the tree lists the component three times.
    await expect.poll(() => browser.getByRole('treeitem', { name: 'SortArray' }).count()).toBe(3);
});
