/*
 * Drives one journey through the running application: an instrument extension with a dashboard is
 * placed in the user data folder, an instrument of that kind is connected to a simulated bench,
 * and its dashboard is run, replaced, broken and at last deleted together with the instrument. The
 * hooks give the test a fresh application and bench through two shared variables. The extension is
 * written straight to disk, first before the application starts and again while the instrument is
 * disconnected. The steps build on one another, so a value entered early is looked for after the
 * later replacement.
 */
import { cpSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { describeFlow } from '../../src/actions/common/testing/describe-flow.ts';
import { SimulatedInstrument } from '../../src/instrument/node/simulator/simulated-instrument.ts';
import { Application } from './application.ts';
import { addFirstInstrument } from './first-instrument.ts';

const SCPI_INSTRUMENT = 'd0bd5af9-6a75-4a5e-8f0e-3d6e9d0a7c41';

let application: Application;
let bench: SimulatedInstrument;
beforeEach(async () => {
    application = new Application();
    bench = await SimulatedInstrument.start();
});
afterEach(async () => {
    await application.dispose();
    await bench.close();
});

/** The kind of instrument that comes with the application, with a dashboard for its tab. */
function installExtension() {
    // The first call finds no such folder yet, and the removal below accepts that because of its
    // force option.
    const folder = join(application.userData, 'extensions', SCPI_INSTRUMENT);
    // The next version replaces all that lies there.
    rmSync(folder, { recursive: true, force: true });
    cpSync(join(import.meta.dirname, '../../resources/extensions', SCPI_INSTRUMENT), folder, { recursive: true });
    const file = join(folder, 'package.json');
    const description = JSON.parse(readFileSync(file, 'utf8'));
    // Both spreads keep what the description already holds, so only the version and the list of
    // dashboards are replaced. The bundled extension stays as it is, since the copy is edited.
    writeFileSync(file, JSON.stringify({ ...description, version: '9.0.0', brivon: { ...description.brivon, dashboards: [{ title: 'Front panel' }] } }));
    // Properties written after the spread win: the limit field ends with top 40 and height 40, not
    // 0 and 500.
    const place = (left: number, width: number) => ({ left, top: 0, width, height: 500 });
    const flow = describeFlow({
        state: { type: 'TextDashboardWidget', data: 'meter.isConnected ? "Ready" : "Off"', ...place(0, 100) },
        limit: { type: 'NumberInputDashboardWidget', value: 'limit', ...place(0, 100), top: 40, height: 40 },
        terminal: { type: 'InstrumentTerminalWidget', instrument: 'meter', ...place(120, 600) }
    });
    // The limit starts at 0 and is marked persistent, so a 12 found later can only be a kept
    // value. The page is 720 wide to hold the terminal, which reaches from 120 to 120 + 600.
    const project = {
        settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} },
        variables: {
            globalVariables: [{ name: 'meter', type: 'object:Instrument', defaultValue: 'null' }, { name: 'limit', type: 'integer', defaultValue: '0', persistent: true }],
            ...{ structures: [], enums: [] }
        },
        userPages: [{ name: 'Main', left: 0, top: 0, width: 720, height: 500, ...flow }]
    };
    // The test edits this file by the same name further down, so the two names must change
    // together.
    writeFileSync(join(folder, 'd0.qel-project'), JSON.stringify(project));
}

test('a dashboard that comes with an instrument runs in its tab while it is connected', async () => {
    installExtension();
    const page = await application.start();
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    await addFirstInstrument(page, 'Generic', 'SCPI Instrument');
    await page.getByLabel('Port', { exact: true }).fill(String(bench.port));
    await button('Connect').click();
    await page.getByRole('option', { name: /Generic.*Connected/ }).dblclick();

    // Its variable is the instrument of the tab, which the terminal speaks to as well.
    await page.getByText('Front panel').first().click();
    // Somebody else has made it.
    await page.getByText('has not run here as it is now').waitFor();
    await button('Run').click();
    // The text comes from the expression in the project, so it proves that the variable holds a
    // connected instrument and not its default null.
    await page.getByText('Ready', { exact: true }).waitFor();
    await page.getByRole('combobox', { name: 'Command' }).fill('*IDN?');
    await page.keyboard.press('Enter');
    // The answer may be in the page more than once or in a hidden part. Without the narrowing to
    // one visible match, Playwright would refuse an ambiguous locator.
    await page.getByText(/^QEL,Simulated Bench/).filter({ visible: true }).first().waitFor();
    // What the user sets belongs to this instrument.
    await page.getByRole('spinbutton').fill('12');
    await page.getByRole('spinbutton').press('Enter');
    await button('Disconnect').click();
    await page.getByText('Instrument is not connected').waitFor();
    await page.getByText('Ready', { exact: true }).waitFor({ state: 'detached' });
    // The same content is written again, and the test then goes on without pressing Run. After the
    // edit further down it has to press Run once more.
    installExtension();
    await button('Connect').click();
    await page.getByRole('dialog').getByRole('button', { name: 'Connect' }).click();
    await expect.poll(() => page.getByRole('spinbutton').inputValue()).toBe('12');
    await button('Disconnect').click();
    await page.getByText('Instrument is not connected').waitFor();

    const file = join(application.userData, 'extensions', SCPI_INSTRUMENT, 'd0.qel-project');
    // Only the first occurrence is replaced, which turns the condition into a name that the
    // project does not declare, and the build fails on it.
    writeFileSync(file, readFileSync(file, 'utf8').replace('meter.isConnected', 'missing'));
    await button('Connect').click();
    await page.getByRole('dialog').getByRole('button', { name: 'Connect' }).click();
    await button('Run').click();
    await page.getByText('Start error: Build error').waitFor();
    await button('Start').waitFor();

    // All that is kept for the instrument goes with it.
    const kept = () => readdirSync(join(application.userData, 'instrument-dashboards'));
    // One instrument leaves one entry, although its dashboard was installed twice and edited once.
    expect(kept()).toHaveLength(1);
    await page.getByRole('tab', { name: 'Home' }).click();
    await page.getByRole('option', { name: /Generic/ }).click();
    await button('Delete').click();
    await button('Deleted Instruments').click();
    await button('Delete Permanently').click();
    await button('Yes').click();
    // The function itself is handed over, so the folder is read anew at every try until it is
    // empty.
    await expect.poll(kept).toEqual([]);
});
