/*
 * Lets projects find, choose and lose an instrument while their flows run, with a simulated bench
 * on a TCP port. All tests share one application and one bench and must run in this order: the
 * first starts the application and adds an instrument, and the later ones work in the window it
 * leaves open. The bench is replaced halfway, so its port is read when it is needed.
 */
import { cpSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { SimulatedInstrument } from '../../src/instrument/node/simulator/simulated-instrument.ts';
import { Application } from './application.ts';
import { addFirstInstrument } from './first-instrument.ts';

const DASHBOARD = 'tests/data/projects/instruments-dashboard.qel-project';

const application = new Application();
let bench = await SimulatedInstrument.start();
// Closes whichever bench is current by then, as the second test puts another in its place.
afterAll(async () => {
    await application.dispose();
    await bench.close();
});

test('a flow asks for its instrument, which is connected for the first time as it is chosen', async () => {
    const page = await application.start();
    await addFirstInstrument(page, 'Generic', 'SCPI Instrument');
    const file = join(application.userData, 'supply.qel-project');
    // A copy is opened, so the project among the test data stays as it is.
    cpSync(DASHBOARD, file);
    await application.startAgain(file);

    await page.locator('.run-modes button:visible', { hasText: 'Run' }).click();
    const dialog = page.getByRole('dialog', { name: 'Select: Power supply' });
    const press = (name: string) => dialog.getByRole('button', { name, exact: true }).click();
    // The instrument has never been connected, so choosing it leads to the form for its
    // connection. Back must lead to the list again, where a double click then does the same as the
    // button.
    await press('Select');
    await dialog.getByText('Connect to Generic SCPI Instrument').waitFor();
    await press('Back');
    const port = dialog.getByLabel('Port', { exact: true });
    // Nothing is expected to listen on port 1, so the first attempt is refused. The dialog has to
    // stay open with the message and allow another try with the right port.
    await port.fill('1');
    await dialog.getByRole('option', { name: /Newly added/ }).dblclick();
    await press('Connect');
    await dialog.getByRole('alert').getByText('refused').waitFor();
    await port.fill(String(bench.port));
    await press('Connect');
    await dialog.waitFor({ state: 'detached' });
    await page.getByText('QEL,Simulated Bench').filter({ visible: true }).first().waitFor();
    await page.getByText('Voltage: 5 V').waitFor();

    // Nobody is asked again: not in the next run, and not after a power cut.
    await page.locator('.run-modes button:visible', { hasText: 'Edit' }).click();
    // Waits until the editor is back. Otherwise the voltage still shown by the first run could
    // pass for that of the second.
    await page.getByRole('tab', { name: 'Pages', exact: true }).waitFor();
    await page.locator('.run-modes button:visible', { hasText: 'Run' }).click();
    await page.getByText('Voltage: 5 V').waitFor();
    await application.kill();
    const next = await application.start(file);
    await next.locator('.run-modes button:visible', { hasText: 'Run' }).click();
    await next.getByText('Voltage: 5 V').waitFor();
    // Looks at the output of the application, so errors that no page has shown count as well.
    expect(application.output).not.toContain('Error');
});

test('an example goes on with an instrument that is chosen in it, goes away and comes back', async () => {
    const page = await application.window(0);
    const example = await application.openCopy('resources/projects/examples/Dashboards/Power supply/Power supply.qel-project', 'power');
    await example.locator('.run-modes button', { hasText: 'Run' }).click();
    // The example starts with simulated values, and only the choice in the next step brings in the
    // real bench.
    await example.getByText('Simulated', { exact: true }).waitFor();
    await example.getByRole('button', { name: 'Choose a power supply...' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'Select', exact: true }).click();
    await example.getByText('QEL,Simulated Bench').waitFor();
    const output = example.getByRole('switch').first();
    await output.check();
    await example.getByText('Constant voltage').waitFor();

    const { port } = bench;
    await bench.close();
    await example.getByText('instrument not connected').waitFor();
    // The same port as before, because the application looks for the instrument where it was last
    // connected. Nobody chooses it again.
    bench = await SimulatedInstrument.start({ port });
    await example.getByText('QEL,Simulated Bench').waitFor();
    // The new bench starts with its outputs off. The switch, which was on, has to follow the
    // instrument and not keep its old state.
    await expect.poll(() => output.isChecked()).toBe(false);
});

test('an instrument that was only chosen in the editor is connected by the run, as the form beside it said', async () => {
    const page = await application.window(0);
    const project = await application.openCopy(DASHBOARD, 'chosen');
    await project.getByRole('treeitem', { name: /supply/ }).click();
    await project.getByRole('button', { name: 'Select Instrument' }).click();
    await page.getByRole('button', { name: 'Add Instrument', exact: true }).click();
    await page.getByRole('option', { name: 'Generic', exact: true }).click();
    await page.getByRole('option', { name: 'SCPI Instrument', exact: true }).dblclick();
    const dialog = page.getByRole('dialog', { name: 'Select: Power supply' });
    await dialog.getByRole('option', { name: /Newly added/, selected: true }).waitFor();
    await dialog.getByLabel('Port', { exact: true }).fill(String(bench.port));
    // Select and not Connect: the port is only filled in here. The run that follows has to make
    // the connection with it, without another question.
    await dialog.getByRole('button', { name: 'Select', exact: true }).click();
    await project.locator('.run-modes button', { hasText: 'Run' }).click();
    await project.getByText('Voltage: 5 V').waitFor();
});
