/*
 * Covers the life of instruments on the Instruments page: adding, connecting, finding them after a
 * restart, deleting and restoring them, and moving one between a tab and a window. Each test
 * starts with an empty application, a simulated bench and that page already open. Helpers find
 * cards by pattern, and they follow the shared page variable, which the restart test points at the
 * page of the second start.
 */
import { join } from 'node:path';
import Database from 'better-sqlite3';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { SimulatedInstrument } from '../../src/instrument/node/simulator/simulated-instrument.ts';
import { Application, until } from './application.ts';

let application: Application;
let bench: SimulatedInstrument;
let page: Page;

beforeEach(async () => {
    application = new Application();
    bench = await SimulatedInstrument.start();
    page = await application.start();
    await button('Instruments').click();
});
afterEach(async () => {
    await application.dispose();
    await bench.close();
});

const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * A card's name holds its label and its state, so a pattern can ask for both. Case counts:
 * /Connected/ does not match "Disconnected", which has a small c.
 */
const card = (text: RegExp) => page.getByRole('option', { name: text });

/**
 * Expects the dialog for adding to be open. It waits until the dialog is gone, because
 * manufacturers and models have the same role as the cards and would be found among them.
 */
async function addInstrument(manufacturer: string, model: string) {
    await page.getByRole('option', { name: manufacturer, exact: true }).click();
    await page.getByRole('option', { name: model, exact: true }).dblclick();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
}

test('a new user adds an instrument, connects it, and finds it again after a restart', async () => {
    await button('Add your first instrument').click();
    await addInstrument('Generic', 'SCPI Instrument');
    await card(/Generic SCPI Instrument.*Newly added/).waitFor();

    // Refused at first: what is on the screen is used, and stays there to be mended.
    await page.getByLabel('Port', { exact: true }).fill('1');
    await button('Connect').click();
    await page.getByRole('alert').getByText('refused').waitFor();
    // After the failure the focus has to be back on the button, so that a keyboard user can try
    // again at once.
    await expect.poll(() => button('Connect').evaluate(element => element === document.activeElement)).toBe(true);
    await page.getByLabel('Port', { exact: true }).fill(String(bench.port));
    await button('Connect').click();
    await card(/Connected/).waitFor();
    await page.getByText(/^QEL,Simulated Bench/).waitFor();
    await page.getByLabel('Label').pressSequentially('Left bench');
    await page.getByLabel('Auto connect').check();
    await card(/Left bench/).waitFor();

    // What is seen at once is stored a moment later.
    const database = new Database(join(application.userData, 'storage.db'), { readonly: true });
    // The row matches only when the label is complete and auto connect is set. Until then get()
    // returns undefined and the wait goes on. Killing the application before that could lose what
    // the restart is meant to show.
    const stored = database.prepare("SELECT id FROM instrument WHERE label = 'Left bench' AND autoConnect");
    await until(() => stored.get());
    database.close();
    await application.kill();
    page = await application.start();
    // Nobody has pressed Connect since the restart, so the state comes from the stored auto
    // connect. The bench has kept running on the same port.
    await card(/Left bench.*Connected/).waitFor();
    await button('Disconnect').click();
    await card(/Disconnected/).waitFor();
});

test('deleted instruments come back by undo, and from the trash until they are deleted for good', async () => {
    // The shortcut opens the same dialog as the Add Instrument button used two lines below.
    await page.keyboard.press('Control+Alt+N');
    await addInstrument('QEL', 'Zarbo');
    await button('Add Instrument').click();
    await addInstrument('Generic', 'SCPI Instrument');
    await card(/Zarbo/).click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Delete' }).click();
    await card(/Zarbo/).waitFor({ state: 'detached' });
    await page.keyboard.press('Control+Z');
    // The click selects the card that undo has brought back, so that the Delete button acts on it.
    await card(/Zarbo/).click();

    await button('Delete').click();
    await button('Deleted Instruments').click();
    await page.getByText(/^Creation date: .*\d/).waitFor();
    await button('Restore').click();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await page.getByRole('option', { name: /Zarbo/, selected: true }).waitFor();

    await button('Delete').click();
    await button('Deleted Instruments').click();
    await button('Delete Permanently').click();
    await button('Yes').click();
    // With nothing left to restore, the button for deleted instruments disappears as well.
    await button('Deleted Instruments').waitFor({ state: 'detached' });
    // The one option left is the SCPI instrument, which was never deleted.
    await expect.poll(() => page.getByRole('option').count()).toBe(1);
});

test('an instrument is open in one place: in a tab or in a window of its own', async () => {
    await button('Add Instrument').click();
    await addInstrument('Generic', 'SCPI Instrument');
    const tab = page.getByRole('tab', { name: 'Generic SCPI Instrument' });
    await card(/Generic/).dblclick();
    await tab.waitFor();
    await page.getByRole('tab', { name: 'Home' }).click();

    await button('Open in New Window').click();
    const own = await application.window(1);
    const ownTab = own.getByRole('tab', { name: 'Generic SCPI Instrument' });
    // Delete closes the tab in the second window, and the double click on the card there must open
    // it again in that same window.
    await ownTab.press('Delete');
    await own.getByRole('option', { name: /Generic/ }).dblclick();
    await ownTab.waitFor();
    // The first window had this tab open from the start of the test and has to give it up.
    await tab.waitFor({ state: 'detached' });
    await card(/Generic/).dblclick();
    await button('Open in Tab').click();
    await tab.waitFor();
    // Once the instrument is back in a tab, the window made for it must be gone.
    await until(() => application.windows.length === 1);
});
