/*
 * Checks that long lists stay usable when the storage is full: 400 instruments, 400 sessions and
 * 400 long notes are written to the database before the application first opens it. The single
 * test then walks through instruments, history and sessions. At each stop it compares how few rows
 * are drawn with the fact that a distant one can still be reached. Application and page are made
 * once for the whole run, as nothing is set up anew between tests.
 */
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { activityLogStore } from '../../src/history/common/activity-log-store.ts';
import { historySessionsStore } from '../../src/history/common/history-sessions-store.ts';
import { instrumentStore } from '../../src/instrument/common/instrument-store.ts';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { Application, until } from './application.ts';

const application = new Application();
let page: Page;

/** A laboratory with many instruments, many sessions, and notes of many pages. */
beforeAll(async () => {
    // This is the same storage.db in the user data folder that the application uses, so it is
    // filled and closed before the start.
    const database = new ApplicationDatabase(join(application.userData, 'storage.db'), { stores: [instrumentStore, historySessionsStore, activityLogStore] });
    // Three digits make the order by text the same as the order by number: 60 becomes "060" and
    // stands before "100".
    const number = (index: number) => String(index).padStart(3, '0');
    database.atomically(() => {
        for (let index = 0; index < 400; index++) {
            const oid = database.table(instrumentStore).create({ label: `Bench ${number(index)}` });
            // Exactly one session is active. The notes below name it as '301', which is index 300
            // when rows are numbered from 1.
            database.table(historySessionsStore).create({ name: `Session ${number(index)}`, folder: '', isActive: index === 300 });
            // One note has 400 x 27 = 10,800 characters after its heading, so a few of them fill
            // the view.
            const message = JSON.stringify([{ insert: `Note ${index}. ${'What was seen on that day. '.repeat(400)}\n` }]);
            // The index serves as milliseconds of the date, which makes note 399 the latest.
            database.table(activityLogStore).create({ oid, sid: '301', date: new Date(index), type: 'activity-log/note', message });
        }
    });
    database.close();
    page = await application.start();
}, 60_000);
afterAll(() => application.dispose());

test('only what can be seen is drawn, and everything can be reached', async () => {
    const cards = page.getByRole('option', { name: /^Bench/ });
    await page.getByRole('button', { name: 'Instruments', exact: true }).click();
    const search = page.getByRole('textbox', { name: 'Search' });
    const selected = page.getByRole('option', { name: /^Bench/, selected: true });
    // Another card is selected first, so that Enter in the search has to change the selection to
    // Bench 000.
    await cards.nth(1).click();
    await search.press('Enter');
    await until(async () => (await selected.textContent())!.startsWith('Bench 000'));
    await cards.first().click();
    // One press moves on by one card, from 000 to 060, far beyond those drawn at first.
    for (let count = 0; count < 60; count++) await page.keyboard.press('ArrowRight');
    await until(async () => (await selected.textContent())!.startsWith('Bench 060'));
    expect(await selected.isVisible()).toBe(true);
    expect(await cards.count()).toBeLessThan(150);
    // Whoever passes the search with the keyboard keeps the instrument.
    await search.press('Tab');
    expect(await selected.textContent()).toContain('Bench 060');

    // A card that can be seen in part stays under the pointer, so that it can be clicked twice.
    const { x, y, height } = (await page.getByRole('listbox', { name: 'Instruments' }).boundingBox())!;
    // The point lies 20 pixels above the lower edge of the list. If the first click scrolled the
    // card fully into view, the second would hit a different one.
    await page.mouse.dblclick(x + 40, y + height - 20);
    await page.getByRole('tab', { name: /^Bench/ }).waitFor();
    await page.getByRole('tab', { name: 'Home' }).click();

    await page.getByRole('button', { name: 'History', exact: true }).click();
    const notes = page.getByRole('grid', { name: 'History' }).locator('[data-row]');
    // The latest note must be there without any scrolling.
    await page.getByText('Note 399.').waitFor();
    await until(async () => (await notes.count()) < 15);

    await page.getByRole('tab', { name: 'Sessions' }).click();
    // The active session is far down the list, and it has to be drawn and selected when the tab
    // opens.
    await page.getByRole('row', { name: 'Session 300', selected: true }).waitFor();
    expect(await page.getByRole('row', { name: /^Session/ }).count()).toBeLessThan(150);
});
