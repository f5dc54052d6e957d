/*
 * Follows the making of an instrument definition from end to end: a zipped extension is imported
 * as a project, extended from an HTML manual, given a shortcut, built and installed, and then used
 * against a simulated bench. The hooks put the application, the bench and the page into shared
 * variables, which the small locator helpers read when they are called. The steps depend on their
 * order, because the command, its enum and the shortcut made in the project are what the
 * instrument tab is checked for at the end.
 */
import { existsSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { filesOfFolder, writeZip } from '../../src/base/node/zip-writer.ts';
import { SimulatedInstrument } from '../../src/instrument/node/simulator/simulated-instrument.ts';
import { Application } from './application.ts';
import { addFirstInstrument } from './first-instrument.ts';

let application: Application;
let bench: SimulatedInstrument;
let page: Page;

beforeEach(async () => {
    application = new Application();
    bench = await SimulatedInstrument.start();
    page = await application.start();
});
afterEach(async () => {
    await application.dispose();
    await bench.close();
});

/**
 * The page is looked up at the time of the call, so these helpers can be defined before the hook
 * has assigned it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const tree = (name: string) => page.getByRole('tree', { name, exact: true });
const told = (text: string) => page.getByText(text, { exact: true }).waitFor();
/**
 * The entry is matched exactly, so a longer menu entry that contains the same words is not taken
 * for it.
 */
const choose = async (entry: string) => {
    await page.getByRole('menuitem', { name: 'File' }).click();
    await page.getByRole('menuitem', { name: entry, exact: true }).click();
};

/**
 * The journey meets these words again: the heading in the subsystem tree, the command in the grid
 * of additions, the parameter as a field label and the last paragraph in the help frame. A change
 * here has to be carried there.
 */
const MANUAL = `<h1><a name="top"></a>LAMP subsystem</h1>
<h2><a name="dim"></a>LAMP:DIM</h2>
<table><tr><td>Syntax</td><td><p>LAMP:DIM &lt;level&gt;</p></td></tr>
<tr><td><p>&lt;level&gt;</p></td><td>Discrete</td><td>LOW|HIGH</td></tr></table>
<p>Dims the lamp</p>`;

test('what is known of an instrument becomes a project, grows with its manual, and is installed from there', async () => {
    const zip = join(application.userData, 'zarbo.zip');
    // The resource folder is resolved against the working directory, so the test has to be run
    // from the root of the repository.
    await writeZip(zip, filesOfFolder(resolve('resources/extensions/7b1e4c52-90f3-4d0b-a6c8-52e1f7c3b9de')));
    await choose('Import Instrument Definition...');
    await page.getByRole('textbox', { name: 'Name' }).fill(zip);
    await page.getByRole('dialog').getByRole('button', { name: 'Open', exact: true }).click();
    await page.getByLabel('Import as').selectOption('Project');
    await button('OK').click();
    await page.getByRole('textbox', { name: 'Name' }).fill(join(application.userData, 'My Bench'));
    await button('Save').click();
    await told('Instrument definition imported');

    // Writing a file does not create its folder, so the import must have made docs already. This
    // is why the message above is awaited first.
    writeFileSync(join(application.userData, 'My Bench/docs/lamp.html'), MANUAL);
    await page.getByTitle('Refresh with content from SCPI help folder').click();
    await page.getByRole('tab', { name: 'ADDED' }).waitFor();
    await page.getByRole('grid').getByLabel('LAMP:DIM').check();
    await page.getByRole('tab', { name: 'NEW ENUMS' }).click();
    // The enum has to be taken in along with the command, since the last check expects its name in
    // the error about a wrong level.
    await page.getByLabel('All').check();
    await button('OK').click();
    await tree('Subsystems').getByText('LAMP subsystem').waitFor();

    await tree('ZIDI').getByText('My Bench').click();
    await page.getByLabel('IDF name').fill('Acme Bench');
    await page.getByTitle('Shortcuts').click();
    await button('Add Shortcut').click();
    await page.getByRole('dialog').getByLabel('Name').fill('Darker');
    // The command is typed into a CodeMirror editor, whose editable element is found by its class.
    await page.getByRole('dialog').locator('.cm-content').fill('LAMP:DIM LOW');
    await button('OK').click();
    await page.getByRole('gridcell', { name: 'Darker' }).waitFor();
    await choose('Build and Install Extensions');
    await told('Extension "Acme Bench" installed');
    // The archive lies beside the project folder, not in it. One look is enough because the
    // installation has already been reported.
    expect(existsSync(join(application.userData, 'My Bench-1.zip'))).toBe(true);
    // The next instrument begins as a copy.
    await page.getByLabel('IDF name').fill('Acme Lamp');
    await page.getByLabel('ZIDI name').fill('Lamp');
    await choose('Build and Install Extensions');
    // The renamed project still carries the GUID of the installed extension, hence the question. A
    // new GUID leaves the first extension in place, and the step after next adds an instrument of
    // that first kind.
    await page.getByRole('alertdialog').filter({ hasText: 'Replace the installed "Acme Bench" with "Acme Lamp"?' }).getByRole('button', { name: 'New GUID' }).click();
    await told('Extension "Acme Lamp" installed');

    await page.getByRole('tab', { name: 'Home' }).click();
    await addFirstInstrument(page, 'Acme', 'Bench');
    await button('Open in Tab').click();
    const darker = page.getByRole('toolbar', { name: 'Shortcuts' }).getByText('Darker');
    await darker.waitFor();
    // The Home tab stays open behind this one and may have a button of the same name, so only the
    // visible one is pressed.
    await button('Connect').locator('visible=true').click();
    await page.getByRole('dialog').getByLabel('Port').fill(String(bench.port));
    await page.keyboard.press('Enter');
    await darker.click();
    // This looks at what reached the bench, which shows that the shortcut was really sent and not
    // just displayed.
    await expect.poll(() => bench.messages).toContain('LAMP:DIM LOW');
    await button('Show/hide commands catalog').click();
    await page.getByRole('combobox', { name: 'Command' }).fill('lamp');
    await page.frameLocator('iframe[title=Help]').getByText('Dims the lamp').waitFor();
    // The manual allows LOW or HIGH, so this word must be refused with the name of the enum.
    await page.getByLabel('level').fill('much');
    await page.keyboard.press('Enter');
    await page.getByText('Expected Discrete<Level> value').waitFor();
});
