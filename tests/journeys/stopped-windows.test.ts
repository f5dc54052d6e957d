/*
 * Makes windows hang or crash on purpose and checks that the next start passes over what they
 * stopped with, so that the user can still reach and delete it. Data is written into the user data
 * folder before the application starts. Then a trap in the page loops for ever when a certain item
 * is drawn. The application notes in view-state.json what it is about to show, so the tests wait
 * for that note, kill the application and start it again. `page` is shared by all helpers and
 * replaced at each start.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { activityLogStore } from '../../src/history/common/activity-log-store.ts';
import { historySessionsStore } from '../../src/history/common/history-sessions-store.ts';
import { instrumentStore } from '../../src/instrument/common/instrument-store.ts';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { shortcutsStore } from '../../src/shortcuts/common/shortcuts-store.ts';
import { Application, until } from './application.ts';
import { ENDLESS_PICTURE } from './endless-picture.ts';

let application: Application;
let page: Page;

/**
 * The smallest plot that can be told from others: `plot` finds it again by this title.
 */
const titled = (title: string) => ({ data: [{ x: [1, 2], y: [1, 2] }], layout: { title: { text: title } } });

/** The user has these items in his history. */
async function startWith(...items: [type: string, message: object][]) {
    // The tables are filled and the database is closed before the application starts and opens the
    // same file.
    const database = new ApplicationDatabase(join(application.userData, 'storage.db'), { stores: [instrumentStore, historySessionsStore, activityLogStore] });
    const oid = database.table(instrumentStore).create({ label: 'Left bench', recordHistory: true });
    // The rows get their ids in the order of the items, starting at 1 in the new database. The
    // tests rely on this: the second item is asked for as `isKept(2)`.
    for (const [type, message] of items) database.table(activityLogStore).create({ oid, date: new Date(), type, message: JSON.stringify(message) });
    database.close();
    page = await application.start();
}

beforeEach(() => void (application = new Application()));
afterEach(() => application.dispose());

async function openHistory() {
    await page.getByRole('button', { name: 'Instruments', exact: true }).click();
    await page.getByRole('button', { name: 'History', exact: true }).click();
}

const plot = (title: string) => page.locator('.js-plotly-plot').getByText(title, { exact: true });
/**
 * An item that was passed over is recognised by its "Show" button, which offers to draw it after
 * all.
 */
const passedOver = () => page.getByRole('row').filter({ has: page.getByRole('button', { name: 'Show', exact: true }) });
/**
 * Searches the file as plain text, and gives false as long as there is no file. That is why
 * `isKept` ends its text with a space: "activityLog 1 " does not match row 10.
 */
function isNoted(thing: string) {
    const file = join(application.userData, 'view-state.json');
    return existsSync(file) && readFileSync(file, 'utf8').includes(thing);
}
/** By its row. */
const isKept = (id: number) => isNoted(`activityLog ${id} `);

test('what a window stops with is passed over from then on, whatever the reason, and can be deleted', async () => {
    await startWith(...['first', 'endless', 'last'].map((title): [string, object] => ['instrument/plotly', titled(title)]));
    await page.evaluate(() => {
        const clone = structuredClone;
        // The trap goes off when the layout titled "endless" is cloned, and the loop then blocks
        // the whole page. Other values are passed on to the real function, so the other plots are
        // not held up.
        globalThis.structuredClone = (value: any) => {
            while (value.title?.text === 'endless');
            return clone(value);
        };
    });
    await openHistory();
    // The note has to be on the disk before the kill, since the blocked page can't write it
    // afterwards.
    await until(() => isKept(2));
    await application.kill();
    // The new page has the real `structuredClone` again, so the item is left out because of the
    // note and not because it hangs once more.
    page = await application.start();
    await page.getByRole('tab', { name: 'History' }).click();
    await Promise.all([plot('first').waitFor(), plot('last').waitFor()]);
    await expect.poll(() => passedOver().count()).toBe(1);
    await passedOver().getByText('is not shown').click();
    await page.keyboard.press('Delete');
    await expect.poll(() => passedOver().count()).toBe(0);

    // A page that crashes says nothing any more.
    const session = await page.context().newCDPSession(page);
    // The crashed page may never answer this command, so the test does not wait for it and
    // swallows a rejection.
    session.send('Page.crash').catch(() => {});
    await until(() => isKept(3));
    await application.kill();
    page = await application.start();
    await page.getByRole('tab', { name: 'History' }).click();
    // The crash does not tell which row caused it, so both remaining plots are passed over.
    await expect.poll(() => passedOver().count()).toBe(2);
    for (const title of ['first', 'last']) {
        // A plot that is shown loses its button, so the first button belongs to "first" in one
        // turn and to "last" in the next.
        await passedOver().getByRole('button').first().click();
        await plot(title).waitFor();
    }
    // Once both plots have been drawn without trouble, their notes have to go, or they would be
    // passed over at the next start again.
    await until(() => !isKept(1) && !isKept(3));
});

/** From now on the window stops as soon as such an element has this text. */
const stopWith = (selector: string, text: string) =>
    page.evaluate(
        ([selector, text]) => {
            // Nothing else can change the document while the observer's callback runs, so once
            // this is true the loop below never ends. The callback comes right after the change,
            // before the browser paints it.
            const isDrawn = () => [...document.querySelectorAll(selector!)].some(element => element.textContent.includes(text!));
            new MutationObserver(() => {
                while (isDrawn());
            }).observe(document, { childList: true, subtree: true });
        },
        [selector, text]
    );

/** The window stops where it is led, and is led there again after a restart. */
async function stopAt(selector: string, text: string, thing: string, open: () => Promise<void>) {
    await stopWith(selector, text);
    // It never answers.
    open().catch(() => {});
    await until(() => isNoted(thing));
    await application.kill();
    page = await application.start();
    // The trap was lost with the old page and is set again. The `open` that follows can therefore
    // only succeed if the item is not drawn this time.
    await stopWith(selector, text);
    await open();
}

const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

test('an instrument whose card stops the window can still be connected, and deleted', async () => {
    await startWith();
    await stopAt('.instrument-card', 'Left bench', 'instrument/card', () => press('Instruments'));
    // The option names the instrument by its id, as its label "Left bench" is what the trap waits
    // for.
    await page.getByRole('option', { name: 'Instrument 1 is not shown' }).click();
    const details = page.getByRole('complementary');
    await details.getByRole('button', { name: 'Show', exact: true }).last().click();
    await details.getByRole('button', { name: 'Connect', exact: true }).waitFor();
    await details.getByRole('button', { name: 'Delete', exact: true }).click();
    await page.getByRole('button', { name: 'Add your first instrument' }).waitFor();
});

test('an extension that stops the window where it is listed or described can be uninstalled', async () => {
    const folder = join(application.userData, 'extensions', 'curves');
    mkdirSync(folder, { recursive: true });
    // The extension is laid into the folder by hand before the start, as if it had been installed
    // earlier.
    writeFileSync(join(folder, 'package.json'), JSON.stringify({ id: 'curves', name: 'Curves', version: '1.0', brivon: { main: 'main.js' } }));
    writeFileSync(join(folder, 'main.js'), 'export default { measurementFunctions: [] };');
    page = await application.start();
    // The selector covers both the row in the list and the details, so neither of them may draw
    // the name after the restart.
    await stopAt('.extension-row, .extension-details', 'Curves', 'extensions/row curves', async () => {
        await press('Extensions');
        await press('Measurement Extensions');
    });
    await page.getByRole('option', { name: 'This extension is not shown' }).click();
    await press('Uninstall');
    await press('Yes');
    // Uninstalling has to remove the folder from the disk as well, not only the entry in the list.
    await until(() => !existsSync(folder));
});

test('a shortcut that stops the window where it is listed can be deleted', async () => {
    const database = new ApplicationDatabase(join(application.userData, 'storage.db'), { stores: [instrumentStore, historySessionsStore, activityLogStore, shortcutsStore] });
    database.table(instrumentStore).create({ label: 'Left bench' });
    // Only "Endless" sets off the trap; "Other" is there to show what becomes of a harmless
    // neighbour.
    for (const name of ['Endless', 'Other']) database.table(shortcutsStore).create({ name, action: { type: 'scpi-commands', data: '*RST' }, groupName: 'Default' });
    database.close();
    page = await application.start();
    await stopAt('.shortcuts td', 'Endless', 'shortcuts/shortcut', async () => {
        await press('Instruments');
        await press('Shortcuts and Groups');
    });
    // Both shortcuts are passed over after the restart. Deleting the first leaves one, and showing
    // that one must bring up "Other", which proves that the right one was deleted.
    const endless = passedOver().first();
    await endless.getByRole('button', { name: 'Delete shortcut' }).click();
    await press('Yes');
    await expect.poll(() => passedOver().count()).toBe(1);
    await passedOver().getByRole('button', { name: 'Show', exact: true }).click();
    await page.getByRole('gridcell', { name: 'Other', exact: true }).waitFor();
});

test('figures show nothing that no window could draw', async () => {
    // A size of 1 from 0 to 1e6 makes a million bins on each axis, so 1e12 cells in the
    // two-dimensional histogram.
    const bins = { start: 0, end: 1e6, size: 1 };
    const { layout, data } = titled('picture');
    // Three ways to ask too much: far too many bins, a picture in the layout of a plot, and a
    // picture in a cell of a table.
    await startWith(
        ['instrument/plotly', { data: [{ type: 'histogram2d', x: [0, 1e6], y: [0, 1e6], xbins: bins, ybins: bins }], layout: titled('bins').layout }],
        ['instrument/plotly', { data, layout: { ...layout, images: [{ source: ENDLESS_PICTURE, sizex: 1, sizey: 1 }] } }],
        ['instrument/tabulator', { options: { data: [{ name: 'row', picture: ENDLESS_PICTURE }], columns: [{ field: 'name' }, { field: 'picture', formatter: 'image' }] } }]
    );
    await openHistory();
    // What surrounds the impossible part must still appear: the titles of both plots and the text
    // cell of the table.
    await Promise.all([plot('bins').waitFor(), plot('picture').waitFor(), page.getByRole('gridcell', { name: 'row', exact: true }).waitFor()]);
    // Pictures are drawn a moment after they came.
    for (let frame = 0; frame < 10; frame++) await page.evaluate(() => new Promise(requestAnimationFrame));
    // No item may have been passed over, so all three were shown without stopping the window.
    expect(await passedOver().count()).toBe(0);
});
