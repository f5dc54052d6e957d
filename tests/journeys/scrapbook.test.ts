/*
 * Follows one part of an example project in a single long journey: from the clipboard into the
 * scrapbook, into a second project, opened and edited as a project of its own, and found again
 * after a restart. The projects are copies in the application's user data. The helpers take the
 * page as an argument because the restart replaces it halfway.
 */
import { cpSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

/**
 * Examples lie in a folder of their own name, and only the copy is opened, so saving during the
 * journey leaves the example as it was.
 */
function copyExample(name: string): string {
    const file = join(application.userData, `${name}.qel-project`);
    cpSync(join('resources/projects/examples/Dashboards', name, `${name}.qel-project`), file);
    return file;
}

/**
 * Tabs in the background keep their content in the document, hidden. Without this filter a search
 * would find elements of several projects.
 */
const shownOf = (page: Page) => page.locator('main:not([hidden])');
const sideOf = (page: Page) => page.getByRole('complementary', { name: 'Scrapbook' });
const itemsOf = (page: Page) => sideOf(page).getByRole('listbox', { name: 'Items' });
const press = (page: Page, name: string) => sideOf(page).getByRole('button', { name, exact: true }).click();

test('a part of a project is kept with all that it needs, comes into another one with a click, and is edited as a project', async () => {
    let page = await application.start(copyExample('Power supply'));
    await page.getByRole('button', { name: 'Scrapbook' }).click();
    await page.getByRole('dialog', { name: 'Scrapbook' }).getByRole('button', { name: 'Dock to the Side' }).click();
    await shownOf(page).getByRole('tab', { name: 'Structure' }).click();
    await shownOf(page).getByRole('tree', { name: 'Structure' }).getByText('Channels').click();
    await page.keyboard.press('Control+C');
    await press(page, 'Create a New Scrapbook Item from the Clipboard');
    await itemsOf(page).getByText('Item 1').waitFor();
    await sideOf(page).getByLabel('Name:').fill('Both channels');

    await application.startAgain(copyExample('Data logger'));
    await shownOf(page).getByRole('tree', { name: 'Pages' }).getByText('Data logger').click();
    await press(page, 'Insert');
    const conflicts = page.getByRole('dialog', { name: 'Paste - Resolve Conflicts' });
    await conflicts.getByText('From Both channels - Default - Scrapbook Item into Data logger').waitFor();
    for (const select of await conflicts.getByRole('combobox').all()) await select.selectOption('Keep');
    await conflicts.getByRole('button', { name: 'Paste' }).click();
    // The paste takes a moment, hence the polling. These two must still be there after the keys
    // below.
    await expect.poll(() => shownOf(page).locator('.flow-editor').getByText('Constant voltage').count()).toBe(2);
    // What is selected in the project isn't meant by keys that are pressed here.
    await itemsOf(page).getByText('Both channels').click();
    await page.keyboard.press('Delete');
    // The item has to be in the list after this, since it is opened further down.
    await page.keyboard.press('Control+Z');
    await shownOf(page).getByRole('button', { name: 'Save', exact: true }).click();
    expect(await shownOf(page).locator('.flow-editor').getByText('Constant voltage').count()).toBe(2);

    await press(page, 'Open');
    await page.getByRole('tab', { name: 'Both channels - Default' }).waitFor();
    const description = () => shownOf(page).getByLabel('Description').first();
    await description().fill('Two cards');
    // The item has unsaved changes in its own tab, so pasting into it is refused with a message
    // until it is saved.
    await press(page, 'Paste Clipboard Content into Select Scrapbook Item');
    await page.getByText('"Both channels" is open and has changes that are not saved.').waitFor();
    await page.keyboard.press('Control+S');
    // A star in the title marks unsaved changes, so the tab without it has been saved.
    await page.getByRole('tab', { name: 'Both channels - Default' }).and(page.locator(':not(:has-text("*"))')).waitFor();

    // An item of a whole page shows that page.
    await page.getByRole('tab', { name: 'Data logger' }).first().click();
    await shownOf(page).getByRole('tree', { name: 'Pages' }).getByText('Data logger').click();
    await page.keyboard.press('Control+C');
    await press(page, 'Create a New Scrapbook Item from the Clipboard');
    // The name is free again, as the first item was renamed.
    await itemsOf(page).getByText('Item 1').waitFor();
    await press(page, 'Open');
    await page.getByRole('tab', { name: 'Item 1 - Default' }).waitFor();
    await shownOf(page).getByRole('tab', { name: 'Data logger', selected: true }).waitFor();
    await page.getByRole('tab', { name: 'Both channels - Default' }).click();

    // The next start shows the item and the panel as they were.
    await page.close({ runBeforeUnload: true });
    await application.ended;
    page = await application.start();
    await page.getByRole('tab', { name: 'Both channels - Default' }).waitFor();
    // The helper reads the variable "page" when it is called, so it looks into the new window.
    await expect.poll(() => description().inputValue()).toBe('Two cards');
    await itemsOf(page).getByText('Both channels').waitFor();

    // It is saved into its own scrapbook, whichever is the open one.
    await press(page, 'Create a New Scrapbook File');
    await page.getByRole('dialog').getByRole('textbox').fill('Other');
    await page.keyboard.press('Enter');
    // The new scrapbook is the open one now. The item leaves the list while its tab stays.
    await itemsOf(page).getByText('Both channels').waitFor({ state: 'detached' });
    await description().fill('Three cards');
    // The star is awaited before saving. Otherwise the last wait could be met by the title from
    // before the change.
    await page.getByRole('tab', { name: 'Both channels - Default' }).and(page.locator(':has-text("*")')).waitFor();
    await page.keyboard.press('Control+S');
    await page.getByRole('tab', { name: 'Both channels - Default' }).and(page.locator(':not(:has-text("*"))')).waitFor();
});
