/*
 * Works with the history of one instrument: its list, trash, search, calendar, filters, sessions
 * and scrapbook. Before each test a database with 3000 old rows is written, and then the
 * application is started on it and connects to a simulated instrument. The tests act through the
 * page and find rows by the numbers in their messages, so the way these are spread over ten days
 * decides many of the expected values. Helpers read the current page at each call, which lets one
 * test restart the application and go on with them.
 */
import { join } from 'node:path';
import type { ElementHandle, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { activityLogStore } from '../../src/history/common/activity-log-store.ts';
import { historySessionsStore } from '../../src/history/common/history-sessions-store.ts';
import { getDefaultConnectionParameters } from '../../src/instrument/common/extension/instrument-defaults.ts';
import { instrumentStore } from '../../src/instrument/common/instrument-store.ts';
import { SimulatedInstrument } from '../../src/instrument/node/simulator/simulated-instrument.ts';
import { ApplicationDatabase } from '../../src/platform/node/database/application-database.ts';
import { Application, until } from './application.ts';
import { record } from './record.ts';

const ROWS = 3000;
/**
 * Months count from zero, so this is noon on 30 March. Where the clocks change during these ten
 * days, a day of fixed length shifts the rows by an hour, and from noon that never leads to
 * another date.
 */
const FIRST_DAY = new Date(2024, 2, 30, 12).getTime();
const DAY = 86_400_000;

let application: Application;
let bench: SimulatedInstrument;
let page: Page;

/** The user comes back to an instrument with which he worked for ten days in 2024. */
beforeEach(async () => {
    application = new Application();
    bench = await SimulatedInstrument.start();
    // The rows are written and the database is closed before the application opens the same file.
    const database = new ApplicationDatabase(join(application.userData, 'storage.db'), { stores: [instrumentStore, historySessionsStore, activityLogStore] });
    // The port is that of the simulated instrument just started, so the automatic connection finds
    // it.
    const lastConnection = { ...getDefaultConnectionParameters({}), ethernetParameters: { address: '127.0.0.1', port: bench.port } };
    const oid = database.table(instrumentStore).create({ label: 'Left bench', recordHistory: true, autoConnect: true, lastConnection });
    database.atomically(() => {
        for (let index = 0; index < ROWS; index++) {
            // Each day gets 300 rows, one second apart. For index 1234 that is day 4 counted from
            // zero, 3 April, and 34 seconds after the first row of that day; being even, it is a
            // request.
            const date = new Date(FIRST_DAY + Math.floor(index / 300) * DAY + (index % 300) * 1000);
            database.table(activityLogStore).create({ oid, date, type: index % 2 ? 'instrument/answer' : 'instrument/request', message: `step ${index}` });
        }
    });
    database.close();
    page = await application.start();
    await page.getByRole('button', { name: 'Instruments', exact: true }).click();
    await page.getByRole('option', { name: /Left bench.*Connected/ }).dblclick();
    // The connection adds a row of its own. Waiting for it keeps it from arriving in the middle of
    // a test.
    await list().getByText('CONNECTED to').waitFor();
});
afterEach(async () => {
    await application.dispose();
    await bench.close();
});

/**
 * With a regular expression, "exact" has no effect; the pattern alone decides.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const list = () => page.getByRole('grid', { name: 'History' });
/**
 * The whole text has to match, so "step 123" does not find "step 1230". Only the history list is
 * searched, never the scrapbook.
 */
const item = (text: string) => list().getByRole('row').filter({ has: page.getByText(text, { exact: true }) });
const panel = (name: string) => page.locator('.flexlayout__tab_button', { hasText: name });

/**
 * Filling the field also gives it the focus, so Enter sends the command. Afterwards the focus is
 * no longer in the list.
 */
async function say(command: string) {
    await page.getByLabel('Command', { exact: true }).fill(command);
    await page.keyboard.press('Enter');
}

test('what was said is there at once, can be annotated, deleted, brought back and removed for good', async () => {
    await say('SYST:ERR?');
    await item('SYST:ERR?').waitFor();
    await list().getByText('0,"No error"').click();
    await button('Add Note').click();
    await page.getByRole('textbox', { name: 'Note' }).click();
    await page.keyboard.type('The left one.');
    await button('OK').click();
    await item('The left one.').waitFor();

    await item('SYST:ERR?').click();
    // He comes back from another place, and goes on with the keys.
    await page.getByLabel('Command', { exact: true }).focus();
    // The selection still starts at the command clicked before the focus left. It spans the
    // command, its answer and the note, hence the 3 in the trash.
    await item('The left one.').click({ modifiers: ['Shift'] });
    await page.keyboard.press('Delete');
    await button('Deleted Items (3)').waitFor();
    await item('SYST:ERR?').waitFor({ state: 'detached' });
    await page.getByRole('menuitem', { name: 'Edit' }).click();
    await page.getByRole('menuitem', { name: 'Undo' }).click();
    await item('The left one.').waitFor();
    // One undo brings back all three rows. The pattern leaves out the number, so a button with any
    // count left would be noticed.
    await button(/^Deleted Items/).waitFor({ state: 'detached' });

    // The keys go on where the deleted row was, and not at the first one that can be seen.
    await list().getByText('0,"No error"').click();
    await page.keyboard.press('Delete');
    await list().getByText('0,"No error"').waitFor({ state: 'detached' });
    await page.keyboard.press('ArrowDown');
    await page.getByRole('row', { selected: true }).filter({ hasText: 'The left one.' }).waitFor();
    await page.keyboard.press('Control+z');
    await list().getByText('0,"No error"').waitFor();

    await item('SYST:ERR?').click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Delete' }).click();
    // Only one item is in the trash, because both earlier deletions were undone.
    await button('Deleted Items (1)').click();
    await page.getByText('1 deleted item', { exact: true }).waitFor();
    await button('Empty Trash').click();
    await button('Yes').click();
    // There is nothing left to see in the trash.
    await item('The left one.').waitFor();
    await item('SYST:ERR?').waitFor({ state: 'detached' });

    // While nothing is recorded, the last rows alone are kept; what the user himself has written stays.
    await button('Pause History Recording').click();
    await say('*OPC?');
    await item('*OPC?').click();
    await button('Store selected history items permanently').waitFor();
    await page.keyboard.press('Escape');
    await button('Add Note').click();
    await page.getByRole('textbox', { name: 'Note' }).fill('The right one.');
    await button('OK').click();
    await item('The right one.').click();
    // This button shows that the selection has arrived. Only then does the absence of the other
    // one say anything about the note.
    await button('Delete selected history items').waitFor();
    await button('Store selected history items permanently').waitFor({ state: 'detached' });
});

test('the reader keeps his place while rows come at both ends, and follows them at the end', async () => {
    // Measured before the readings come, to tell later that the list has grown.
    const height = await heightOfList();
    // However late the next picture comes, who moves after sending something stays there.
    await page.evaluate(() => {
        // The real function is kept here, since the one on the window is replaced below.
        const { requestAnimationFrame } = window;
        const waiting: FrameRequestCallback[] = [];
        const showPicture = () => {
            // The real function is put back before the waiting callbacks are handed to it, so
            // whatever they request in turn is drawn normally.
            Object.assign(window, { requestAnimationFrame });
            waiting.forEach(draw => requestAnimationFrame(draw));
        };
        // The push returns the new length, a number like the handle the real function gives.
        Object.assign(window, { requestAnimationFrame: (draw: FrameRequestCallback) => waiting.push(draw), showPicture });
    });
    // From here until showPicture no callback of a frame runs. The command is sent and the reader
    // moves up in between, so a jump to the end that was waiting for a frame would come after his
    // move.
    await say('SYST:DEL 5000;:SIM:STR 200,400');
    await item('step 2990').click();
    await page.keyboard.press('PageUp');
    await page.keyboard.press('PageUp');
    await page.evaluate(() => (window as unknown as { showPicture(): void }).showPicture());
    const [text, place] = await firstInView();
    // The busier the computer, the fewer rows the readings come in. Even one with all of them is higher than this.
    await until(async () => (await heightOfList()) > height + 200);
    // The same row must stand at the same height to the pixel, though the list has grown.
    expect(await firstInView()).toEqual([text, place]);

    // Up to the very first row, without a button and without an end.
    await until(async () => {
        // The wheel turns whatever is under the pointer. One turn is not enough, because earlier
        // rows are loaded on the way up; it is repeated until the first is there.
        await list().hover();
        await page.mouse.wheel(0, -4000);
        return (await item('step 0').count()) === 1;
    });
    await button('Jump To Present').waitFor();
    // Whoever begins to type means the command line, and wants to see what comes of it.
    await item('step 0').click();
    await page.keyboard.type('VOLT 7.5');
    await page.keyboard.press('Enter');
    await item('VOLT 7.5').waitFor();
    // The distance to the end may be a fraction of a pixel, so it is not compared with zero.
    await expect.poll(() => list().evaluate(element => element.scrollHeight - element.scrollTop - element.clientHeight)).toBeLessThan(2);
});

test('any moment is found by day, by word and by kind', async () => {
    await panel('Calendar').click();
    const goToDay = async () => {
        // Counted from zero, 3 is the fourth day with 300 rows. Three days of 300 come before it,
        // so it begins with step 900.
        await page.getByTitle(/^300 log items on /).nth(3).click();
        await expect.poll(async () => (await firstInView())[0]).toContain('step 900');
    };
    await goToDay();
    // What is loaded ends in the past: a reader who goes to that end stays there, and more comes below him.
    await list().evaluate(element => (element.scrollTop = element.scrollHeight));
    // At the very end the difference equals the visible height. More than twice that means that
    // over a full screen of rows has been added below the reader.
    await until(() => list().evaluate(element => element.scrollHeight - element.scrollTop > 2 * element.clientHeight));

    // Back to step 900, because the search starts from the place of the reader.
    await goToDay();
    await page.keyboard.press('Control+F');
    await page.keyboard.type('P 123');
    // The search ignores case and finds parts of words: step 123 and the ten from step 1230 to
    // step 1239.
    await page.getByText('11 log items found').waitFor();
    // The first step leads to what is nearest to the reader.
    await page.keyboard.press('Enter');
    // From step 900 it is 330 rows to step 1230, but 777 back to step 123.
    await until(async () => (await item('step 1230').getAttribute('aria-selected')) === 'true');
    // What is found next comes to the front again.
    await panel('Calendar').click();
    await page.getByRole('textbox', { name: 'Search' }).fill('step 1234');
    // Until then, those of the search before are there.
    await page.getByText('1 log items found', { exact: true }).waitFor();
    await page.getByRole('option', { name: /step 1234/ }).click();
    await until(async () => (await item('step 1234').getAttribute('aria-selected')) === 'true');

    await panel('Filters').click();
    await page.getByLabel(/^SCPI commands/).uncheck();
    // The steps are requests and answers, which this filter hides. The row of the connection is of
    // another kind and has to stay.
    await until(async () => (await list().getByText(/^step/).count()) === 0);
    await list().getByText('CONNECTED to').waitFor();
});

test('a session shows its own rows alone', async () => {
    await button('View sessions list').click();
    await button('Create a new session').click();
    await page.getByLabel('Name', { exact: true }).fill('Free mode');
    await button('OK').click();
    // The name is taken, so the dialog stays open and a second name can be entered in it.
    await page.getByText('A session with this name already exists.').waitFor();
    await page.getByLabel('Name', { exact: true }).fill('Ripple');
    await button('OK').click();
    await page.getByText('In session:').waitFor();
    await page.getByText('Nothing was recorded in the session "Ripple" yet.').waitFor();
    await say('VOLT 1.5');
    await item('VOLT 1.5').waitFor();
    // Just the command: neither the old steps nor the row of the connection belong to the new
    // session.
    await expect.poll(() => list().getByRole('row').count()).toBe(1);

    await button('Free mode').click();
    await item('step 2999').waitFor();
    await page.getByText('In session:').waitFor({ state: 'detached' });

    // The history of all instruments has a dock of its own.
    await page.getByRole('menuitem', { name: 'View' }).click();
    await page.getByRole('menuitem', { name: 'History' }).click();
    await page.getByRole('textbox', { name: 'Search' }).fill('1.5');
    // The command was given in the session "Ripple", but is found here although the instrument
    // shows "Free mode" again.
    await page.getByText('1 log items found').waitFor();
    await expect.poll(() => page.getByRole('option').count()).toBe(1);
    await page.getByRole('tab', { name: 'History' }).getByRole('button').click();
    await page.getByRole('menuitem', { name: 'View' }).click();
    await page.getByRole('menuitem', { name: 'History' }).click();
    // The search outlives the closing and reopening of the tab, and goes only when it is cleared.
    await page.getByText('1 log items found').waitFor();
    await button('Clear Search').click();
    await page.getByText('1 log items found').waitFor({ state: 'detached' });
    await page.getByRole('tab', { name: 'Left bench' }).click();
    await button('Free mode').waitFor();
});

test('a recording plays on when it is scrolled out of view, until something else is shown', async () => {
    await button('Record Audio').click();
    await record(page);
    await button('Add').click();
    // A handle stays with this one element even when it leaves the list, while a locator would
    // look for it anew.
    const player = (await list().locator('audio').elementHandle())! as ElementHandle<HTMLAudioElement>;
    // In a loop the short recording never ends by itself, so a pause seen later has another cause.
    await player.evaluate(audio => ((audio.loop = true), audio.play()));
    await list().hover();
    await page.mouse.wheel(0, -3000);
    await until(async () => !(await player.isVisible()));
    // A player that is stopped a little late would otherwise still count as playing.
    await page.waitForTimeout(100);
    expect(await player.evaluate(({ paused }) => paused)).toBe(false);
    await panel('Calendar').click();
    await page.getByTitle(/^300 log items on /).first().click();
    // The jump to another day shows other rows, and that has to stop the player.
    await until(() => player.evaluate(({ paused }) => paused));
});

test('items stay at hand in the scrapbook until they are deleted', async () => {
    const scrapbook = () => page.getByRole('grid', { name: 'Scrapbook' });
    // The order counts as well, so the steps are read from the rows from top to bottom.
    const kept = async () => (await scrapbook().getByRole('row').allTextContents()).map(text => /step \d+/.exec(text)?.[0]);
    await panel('Scrapbook').click();
    for (const text of ['step 2990', 'step 2991']) await item(text).dragTo(scrapbook(), { sourcePosition: { x: 300, y: 5 } });
    await until(async () => (await scrapbook().getByRole('row').count()) === 2);
    // The second row is dropped on the first, which puts step 2991 before step 2990.
    await scrapbook().getByRole('row').nth(1).dragTo(scrapbook().getByRole('row').first(), { sourcePosition: { x: 200, y: 5 } });
    await until(async () => (await kept()).join() === 'step 2991,step 2990');

    await page.close({ runBeforeUnload: true });
    // The first run has to be over before a second one starts on the same user data.
    await application.ended;
    // The variable is set anew, because the helpers would otherwise go on with the closed page.
    page = await application.start();
    // The dock shows the same panel as before.
    await scrapbook().getByText('step 2990').waitFor();
    await expect.poll(kept).toEqual(['step 2991', 'step 2990']);
    await scrapbook().getByText('step 2990').click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Show in History' }).click();
    await until(async () => (await item('step 2990').getAttribute('aria-selected')) === 'true');
    // This is the row in the history and not the one in the scrapbook. Deleting it there must take
    // it out of the scrapbook too.
    await item('step 2990').click({ position: { x: 300, y: 5 } });
    await page.keyboard.press('Delete');
    await until(async () => (await kept()).join() === 'step 2991');
});

const heightOfList = () => list().evaluate(element => element.scrollHeight);

/** The text of the first item of which something can be seen, and where it stands. */
const firstInView = () =>
    list().evaluate((element): [string, number] => {
        const { top } = element.getBoundingClientRect();
        // Rows are tried in the order of the document. The one pixel leaves out a row that merely
        // touches the upper edge.
        const first = [...element.querySelectorAll('[data-history-item]')].find(row => row.getBoundingClientRect().bottom > top + 1)!;
        // The place is negative for a row that is partly hidden: with the list at 100 and the row
        // from 88 to 118 it is -12.
        return [first.textContent!, Math.round(first.getBoundingClientRect().top - top)];
    });
