/*
 * Drives the built application against a simulated instrument, and checks both what the windows
 * show and what the instrument's model holds. Every test gets its own application, instrument and
 * server for downloads. The helpers find elements in the first window and bring it to a connected
 * instrument or to its start page. The tests then cover firmware, scripts and pictures, lists and
 * MicroPython.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { SimulatedDownloads } from '../../src/instrument/node/simulator/downloads/simulated-downloads.ts';
import { SimulatedInstrument } from '../../src/instrument/node/simulator/simulated-instrument.ts';
import { Application } from './application.ts';
import { addFirstInstrument } from './first-instrument.ts';

let application: Application;
let bench: SimulatedInstrument;
let downloads: SimulatedDownloads;
let page: Page;

beforeEach(async () => {
    application = new Application();
    bench = await SimulatedInstrument.start();
    downloads = await SimulatedDownloads.start();
    page = await application.start();
});
// The application ends first, while the servers that it may still talk to are there.
afterEach(async () => {
    await application.dispose();
    await bench.close();
    await downloads.close();
});

/**
 * These read page at each call, so they also work after a test has started the application again
 * and assigned its new page.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const section = (name: string | RegExp) => page.getByRole('region', { name });
const row = (name: string) => page.getByRole('listitem').filter({ hasText: name });

async function connect() {
    await addFirstInstrument(page, 'QEL', 'Zarbo');
    // The simulated instrument tells its port once it has started, so it's filled in for each
    // test.
    await page.getByLabel('Port', { exact: true }).fill(String(bench.port));
    await button('Connect').click();
    await page.getByRole('option', { name: /Zarbo.*Connected/ }).waitFor();
}

/** Opens the start page, which then looks for what is offered. */
async function openStartPage() {
    await connect();
    await page.getByRole('option', { name: /Zarbo.*Connected/ }).dblclick();
    // At first no address for downloads is set. Waiting for this message shows that the start page
    // has already looked once, and so has to look again after the setting changes.
    await page.getByText('the settings name no downloads').waitFor();
    await page.getByRole('tab', { name: 'Home' }).click();
    await button('Settings').click();
    await page.getByLabel('Downloads').fill(downloads.address);
    // The test leaves the field before it changes tabs, so that the address is taken over.
    await page.getByLabel('Downloads').blur();
    await page.getByRole('tab', { name: 'QEL Zarbo' }).click();
}

test('the bench instrument gets newer firmware on its start page', async () => {
    await openStartPage();
    // A click fails if several buttons match, so just one of the modules may offer an upgrade
    // here.
    await section('Modules').getByRole('button', { name: 'Upgrade' }).click();
    // Three modules say so in the end: the one just upgraded, and two that were up to date.
    await expect.poll(() => section('Modules').getByText('This is the latest firmware version!').count()).toBe(3);
    await section('Firmware version 1.7.3').getByRole('button', { name: 'Upgrade' }).click();
    await section('Firmware version 1.8.0').getByText('This is the latest firmware version!').waitFor();
    expect(await page.getByRole('button', { name: 'Upgrade' }).count()).toBe(0);
});

test('it gets scripts and pictures there, and what the page knows is there at once the next time', async () => {
    await openStartPage();
    await button('Install All').click();
    await row('Solar panel simulator').getByRole('button', { name: 'Uninstall' }).waitFor();
    await button('Upload Pinout Pages').click();
    // A JPEG file starts with the bytes ff d8 ff, so this tells that a picture has arrived and
    // not, say, a page with an error. Until then the file is missing and the value undefined.
    await expect.poll(() => bench.model.files.get('/Docs/qm08_relays_pinout.jpg')?.subarray(0, 3).toString('hex')).toBe('ffd8ff');

    // Killed without a warning, so what the page shows next must have been stored before. The new
    // start uses the same folder of user data, and the test doesn't connect again.
    await application.kill();
    page = await application.start();
    await page.getByRole('tab', { name: 'QEL Zarbo' }).click();
    await section('Firmware version 1.7.3').waitFor();
    expect(await section('Modules').innerText()).toContain('QP40');
});

test('a list of the bench instrument is taken over and changed, and its start page tells which side is newer', async () => {
    // Two lines make two steps, which the test later edits as Voltage 1 and Voltage 2.
    bench.model.files.write('/Lists/ramp.list', Buffer.from('1,2,0.5\n1,4,0.5'));
    // Its clock is ahead.
    bench.model.files.read('/Lists/ramp.list').date = new Date(Date.now() + 900_000);
    await connect();
    await page.getByRole('option', { name: /Zarbo.*Connected/ }).dblclick();
    await row('ramp').getByRole('button', { name: 'Download' }).click();
    await row('ramp').getByRole('button', { name: 'Edit' }).click();
    await page.getByRole('option', { name: 'ramp', selected: true }).waitFor();
    const voltage = page.getByRole('textbox', { name: 'Voltage 1', exact: true });
    await voltage.fill('12');
    await page.keyboard.press('Control+S');
    // The field adds the unit to the bare number once the value is taken over.
    await expect.poll(() => voltage.inputValue()).toBe('12V');
    // The Save button goes when nothing is left to save.
    await button('Save').waitFor({ state: 'detached' });
    await button('Start Page').click();
    // The file on the instrument is dated 15 minutes ahead, so a mere comparison of the two dates
    // would call the instrument's list newer.
    await row('ramp').getByText('Brivon version is newer').waitFor();

    // Whoever saves second is asked.
    await page.getByRole('menuitem', { name: 'File' }).click();
    await page.getByRole('menuitem', { name: 'New Window' }).click();
    const second = await application.window(1);
    await second.getByRole('option', { name: /Zarbo.*Connected/ }).dblclick();
    const showVoltage = async (window: Page, step: number) => {
        await window.getByRole('button', { name: 'Lists', exact: true }).click();
        await window.getByRole('option', { name: 'ramp' }).click();
        return window.getByRole('textbox', { name: `Voltage ${step}`, exact: true });
    };
    // The first window changes step 1 and doesn't save yet. The second one changes step 2 and
    // saves, so the first then holds a list that is out of date.
    await (await showVoltage(page, 1)).fill('11');
    await page.keyboard.press('Tab');
    await (await showVoltage(second, 2)).fill('22');
    await second.keyboard.press('Control+S');
    await second.getByRole('button', { name: 'Save' }).waitFor({ state: 'detached' });
    await page.keyboard.press('Control+S');
    await page.getByText('The list has been changed in another window meanwhile.').waitFor();
    await button('No').click();
    await page.keyboard.press('Control+Z');
    // 22 was typed in the second window alone, so the first one has taken over what was saved
    // there.
    await expect.poll(() => page.getByRole('textbox', { name: 'Voltage 2', exact: true }).inputValue()).toBe('22V');
});

test('a script is written in a project and started on the instrument, in place of the one that runs there', async () => {
    await connect();
    // Set directly in the model, as if a script were already running when the new one is started.
    bench.model.system.runningScript = '/Scripts/old.py';
    await button('Create').click();
    await page.getByRole('option', { name: /MicroPython/ }).click();
    await page.getByLabel('Name', { exact: true }).fill('Blink');
    // More than one element may match this label, and a click or fill accepts just one.
    await page.getByLabel('Location').first().fill(application.userData);
    await button('Create Project').click();
    await button('MicroPython').click();
    await page.getByRole('textbox', { name: 'MicroPython' }).click();
    // Typing starts at the end of what the script already holds, which the pattern below relies on
    // with its $.
    await page.keyboard.press('Control+End');
    await page.keyboard.type('blink = 1');

    await button('Run MicroPython Script').click();
    await page.getByRole('dialog').getByRole('option', { name: /Zarbo/ }).dblclick();
    const { files, system } = bench.model;
    // The name of the file on the instrument comes from the name of the project, Blink.
    await expect.poll(() => system.runningScript).toBe('/Scripts/Blink.py');
    expect(files.get('/Scripts/Blink.py')!.toString()).toMatch(/blink = 1$/);
    // A second file goes along with the script, and its first four bytes tell its format.
    expect(files.get('/Scripts/Blink.res')!.subarray(0, 4).toString()).toBe('~qel');
});
