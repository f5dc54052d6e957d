/*
 * Leads one running application through a whole journey on its settings page: a second database is
 * made, activated by a restart and compacted, then the first is made active again and the second
 * is taken off the list. The hook starts the application and opens the settings before the test.
 * `page` is replaced at each restart, and the helpers read it when they are called, so they follow
 * the new window. The settings have to be opened again after each restart before a helper can find
 * anything.
 */
import { existsSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Application, until } from './application.ts';

let application: Application;
let page: Page;
beforeEach(async () => {
    application = new Application();
    page = await application.start();
    await openSettings();
});
afterEach(() => application.dispose());

const openSettings = () => page.getByRole('navigation', { name: 'Home' }).getByRole('button', { name: 'Settings' }).click();
/**
 * Without `exact`, Playwright also accepts a name that is part of a longer one, so a short one
 * like "No" could match several buttons.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const databases = () => page.getByRole('listbox').getByRole('option').allTextContents();
const databaseInUse = () => page.getByTitle('The database in use').textContent();

test('a new database is made, used after a restart, and left again', async () => {
    await expect.poll(databases).toEqual(['[ACTIVE] storage']);
    // This text is read back after the first restart, when storage is no longer the active
    // database.
    await page.getByLabel('Description:').fill('The first bench');
    await page.getByRole('menuitem', { name: 'View' }).click();
    await page.getByRole('menuitem', { name: 'History' }).click();
    await page.getByRole('tab', { name: 'Home' }).click();
    await button('Create a new database').click();
    await page.getByRole('textbox', { name: 'Name' }).fill(join(application.userData, 'second'));
    await button('Save').click();
    await page.getByText('Do you want to make this database active?').waitFor();
    await button('Yes').click();
    await page.getByText('Restart is required to finish activation of new database.').waitFor();
    // Declining keeps this window open, so the list can be seen to have changed before the
    // restart.
    await button('No').click();
    await expect.poll(databases).toEqual(['storage', '[ACTIVE] second']);

    page = await application.restart(() => button('Restart').dblclick());
    await openSettings();
    expect(await databaseInUse()).toBe(join(application.userData, 'second.db'));
    // Only tabs of records belong to a database.
    await page.getByRole('tab', { name: 'History' }).waitFor();
    expect(await button('Restart').count()).toBe(0);
    await button('Compact Database').click();
    await page.getByText('Size reduced by').waitFor();
    await page.getByRole('contentinfo').getByRole('button', { name: 'Close' }).click();

    await page.getByRole('option', { name: 'storage' }).click();
    await expect.poll(() => page.getByLabel('Description:').inputValue()).toBe('The first bench');
    await button('Set as Active').click();
    page = await application.restart(() => button('Yes').click());
    await openSettings();
    expect(await databaseInUse()).toBe(join(application.userData, 'storage.db'));
    await page.getByRole('tab', { name: 'History' }).waitFor();
    await page.getByRole('option', { name: 'second' }).click();
    // What can't be stored is told, and stays to be copied.
    const second = join(application.userData, 'second.db');
    // With its file moved away the selected database can't take the new description. Moving the
    // focus off the field fires its change event.
    renameSync(second, `${second}.away`);
    await page.getByLabel('Description:').fill('The second bench');
    await button('Show in Folder').focus();
    await page.getByText(/second\.db" can't be used/).waitFor();
    expect(await page.getByLabel('Description:').inputValue()).toBe('The second bench');
    // The file is put back so that the end of the test can tell that deleting takes a database off
    // the list and leaves its file.
    renameSync(`${second}.away`, second);

    await button('Delete a database').click();
    await until(async () => (await databases()).join() === '[ACTIVE] storage');
    expect(existsSync(second)).toBe(true);
    // A double click has started it once.
    expect(application.output).not.toContain('[second-instance]');
});
