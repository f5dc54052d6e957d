/*
 * Drives the terminal in the page by keys, roles and labels, while a simulated instrument stands
 * at the other end of the connection. Before each test a new application and a new bench are
 * started and the terminal is opened, so no test builds on another. Results are checked on two
 * sides: in the page, by the history, the command line and the waiting lines, and at the bench, by
 * the messages that have reached it. The helpers read `page` when they are called, so they still
 * work once a test has restarted the application and assigned its new page.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { SimulatedInstrument, UNKIND } from '../../src/instrument/node/simulator/simulated-instrument.ts';
import { Application } from './application.ts';
import { addFirstInstrument } from './first-instrument.ts';

let application: Application;
let bench: SimulatedInstrument;
let page: Page;

beforeEach(async () => {
    application = new Application();
    // Who gets along with this one gets along with the kind ones.
    bench = await SimulatedInstrument.start(UNKIND);
    page = await application.start();
    await addFirstInstrument(page, 'Zarbo');
    await button('Open in Tab').click();
    await button('Terminal').click();
});
afterEach(async () => {
    await application.dispose();
    await bench.close();
});

const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Without `exact` a name matches in part and in any case, so "Deleted history items" fits this
 * locator too while that grid is shown.
 */
const history = () => page.getByRole('grid', { name: 'History' });
const commandLine = () => page.getByRole('combobox', { name: 'Command' });
const answers = (text: string) => history().getByText(text, { exact: true });
/**
 * The keys go to whatever has the focus, so a test must bring the focus to the right place first.
 */
const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
};

/** The bar of a shortcut shows when its keys work. */
const keysAreBound = (name: string) => page.locator('.shortcuts-toolbar-active').getByText(name).waitFor();

/** The button that connects has the focus, as nothing else can be done yet. */
async function connectByKeyboard() {
    await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toBe('Connect');
    await press('Enter');
    await page.getByRole('dialog').getByLabel('Port').fill(String(bench.port));
    await press('Enter');
    // The tests type with `page.keyboard` right after this, which names no target. Text typed
    // before the focus has arrived would go elsewhere.
    await expect.poll(() => commandLine().evaluate(element => element === document.activeElement)).toBe(true);
}

test('a new user connects, asks, saves the question as a shortcut, and finds all of it after a restart', async () => {
    await connectByKeyboard();
    await page.keyboard.type('MEAS:C');
    // Tab takes the option from the list, so the list must be there first. "MEAS:C" becomes
    // "MEASure:CURRent?", and Enter sends it.
    await page.getByRole('option', { name: 'MEASure:CURRent?' }).first().waitFor();
    await press('Tab', 'Enter');
    await answers('MEASure:CURRent?').waitFor();
    await page.keyboard.type('*IDN?');
    await press('Enter');
    // One stands in the history from connecting, without being typed. The typed one makes two.
    await expect.poll(() => answers('*IDN?').count()).toBe(2);
    await expect.poll(() => answers('QEL,Simulated Bench,SIM0001,1.0').count()).toBe(2);
    await press('ArrowUp', 'ArrowUp');
    expect(await commandLine().inputValue()).toBe('MEASure:CURRent?');

    await button('Shortcuts').click();
    await button('Add Shortcut').click();
    await page.getByLabel('Name', { exact: true }).fill('Identify');
    // A reserved key keeps the dialog open with a message, so another key can be set in the same
    // dialog.
    await page.getByLabel('Keybinding').press('Control+N');
    await button('OK').click();
    await page.getByText('This keybinding is reserved for application.').waitFor();
    await page.getByLabel('Keybinding').press('F10');
    await page.getByRole('dialog').locator('.cm-content').fill('*IDN?');
    await button('OK').click();
    await button('Terminal').click();
    await keysAreBound('Identify');
    await commandLine().press('F10');
    // Two from before and one from the shortcut.
    await expect.poll(() => answers('*IDN?').count()).toBe(3);

    await application.kill();
    page = await application.start();
    await button('Terminal').click();
    await answers('MEASure:CURRent?').waitFor();
    await keysAreBound('Identify');
    await connectByKeyboard();
    await press('F10');
    // The three from before the restart are kept; the new connection adds one and F10 another.
    await expect.poll(() => answers('*IDN?').count()).toBe(5);
});

test('a command is found in the catalog, filled in and sent', async () => {
    await connectByKeyboard();
    await button('Show/hide commands catalog').click();
    await commandLine().fill('volt');
    await page.frameLocator('iframe[title=Help]').getByText('Sets the voltage of an output').waitFor();
    await commandLine().fill('*wai');
    const help = page.frameLocator('iframe[title=Help]').getByText('Waits for what is running');
    // Measured from the top of the visible part of the help frame: below 100 pixels means that the
    // help has scrolled to the command.
    const place = () => help.evaluate(element => element.getBoundingClientRect().top);
    await expect.poll(place).toBeLessThan(100);
    // The help must still be at the same place after the terminal was left and shown again.
    await button('Shortcuts').click();
    await button('Terminal').click();
    await expect.poll(place).toBeLessThan(100);
    await commandLine().fill('volt');
    await page.getByLabel('level').fill('much');
    // Enter in the parameter field only fills in the command, and only with a fitting value:
    // "much" is refused, 5 gives "VOLTage 5". It takes another Enter in the command line to send
    // it.
    await press('Enter');
    await page.getByText('Expected nr2 value').waitFor();
    await page.getByLabel('level').fill('5');
    await press('Enter');
    expect(await commandLine().inputValue()).toBe('VOLTage 5');
    await press('Enter');
    await expect.poll(() => bench.messages).toContain('VOLTage 5');
});

test('a command obeys at once, whatever else waits', async () => {
    await connectByKeyboard();
    const waiting = page.getByRole('list', { name: 'Lines on their way' });
    // The input is read once, without polling: a line must leave the command line at once, even if
    // it can't be sent yet.
    const type = async (line: string) => {
        await page.keyboard.type(line);
        await press('Enter');
        expect(await commandLine().inputValue()).toBe('');
    };
    // The mistyped question gets no answer, so the questions after it wait. "OUTP1 OFF" asks
    // nothing and overtakes them. "OUTP1 ON;*OPC?" is then held back, as sending it later would
    // switch the output on again.
    await type('VOTL?');
    await type('MEAS:VOLT?');
    await type('OUTP1 ON;*OPC?');
    await type('OUTP1 OFF');
    await expect.poll(() => bench.messages).toContain('OUTP1 OFF');
    await waiting.getByText('Not sent: "OUTP1 OFF" came later and has gone before it').waitFor();
    await waiting.getByText('The instrument has not answered yet').waitFor();
    await waiting.getByText('Waits for the answer before it').waitFor();
    // Nobody answers a mistyped question.
    await press('Escape');
    // Escape has ended the wait for "VOTL?", so the next question goes out.
    await expect.poll(() => bench.messages).toContain('MEAS:VOLT?');
    // Beside it may still stand "Don't send".
    await waiting.getByRole('button', { name: 'Send', exact: true }).click();
    await waiting.waitFor({ state: 'detached' });
    // The start page may have asked something since.
    await expect.poll(() => bench.messages).toContain('OUTP1 ON;*OPC?');
    // The click on "Send" took the focus away, and `type` needs it in the command line.
    await commandLine().click();
    await type('SYST:ERR?');
    await answers('-113,"Undefined header"').waitFor();

    // A script has the instrument for itself.
    await button('Shortcuts').click();
    await button('Add Shortcut').click();
    await page.getByLabel('Name', { exact: true }).fill('Endless');
    await page.getByLabel('Action type').selectOption('javascript');
    // The query is not answered, so the script keeps the instrument until it is stopped.
    await page.getByRole('dialog').locator('.cm-content').fill(`await connection.acquire(true); await connection.query('SIM:SIL?');`);
    await button('OK').click();
    await button('Terminal').click();
    await page.getByRole('toolbar', { name: 'Shortcuts' }).getByText('Endless').click();
    await expect.poll(() => bench.messages).toContain('SIM:SIL?');
    await commandLine().click();
    // Even now a command goes through, while the question after it has to wait for the script.
    await type('OUTP2 OFF');
    await expect.poll(() => bench.messages).toContain('OUTP2 OFF');
    await type('VOLT?');
    await waiting.getByText('The instrument is busy: the script "Endless" is talking to it').waitFor();
    await button('Stop').click();
    // "Edit" brings the waiting line back to the command line, from where Enter sends it.
    await waiting.getByRole('button', { name: 'Edit' }).click();
    await press('Enter');
    await expect.poll(() => bench.messages).toContain('VOLT?');
});

test('deleted items of the history come back from the trash', async () => {
    await connectByKeyboard();
    await answers('*IDN?').click();
    await press('Delete');
    await answers('*IDN?').waitFor({ state: 'detached' });
    await page.getByTitle('Show deleted items').click();
    await page.getByRole('grid', { name: 'Deleted history items' }).getByText('*IDN?', { exact: true }).click();
    await page.getByTitle('Restore selected history items').click();
    // The trash is empty now.
    await answers('*IDN?').waitFor();
});
