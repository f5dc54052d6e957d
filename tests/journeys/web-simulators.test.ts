/*
 * Connects the application to instruments that are themselves web pages, shown in a panel or run
 * from an extension. The first test follows one simulator through use by hand, use by an example
 * project, closing, disconnecting and a restart. The second writes an extension into the user
 * data, starts the application on it and debugs a project there. Both share `application` and
 * `page`; each test starts the application itself, because the extension has to be in place before
 * that.
 */
import { cpSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, test } from 'vitest';
import { buildAssets } from '../../src/build/common/build-assets.ts';
import '../../src/main/node/project-parts.ts';
import { initProjectEditor } from '../../src/project/common/project-editor.ts';
import { provideProjectFiles } from '../../src/project/common/store/project-files.ts';
import { ProjectStore } from '../../src/project/common/store/project-store.ts';
import { nodeProjectFiles } from '../../src/project/node/project-files.ts';
import { Application } from './application.ts';
import { addFirstInstrument } from './first-instrument.ts';

let application: Application;
let page: Page;

// Vitest takes a function returned from `beforeEach` for a cleanup; `void` makes sure that nothing
// is returned.
beforeEach(() => void (application = new Application()));
afterEach(() => application.dispose());

const button = (name: string) => page.getByRole('button', { name, exact: true });

test('who has no instrument connects to a simulated one, in a panel of its own', async () => {
    page = await application.start();
    await addFirstInstrument(page, 'Generic', 'SCPI Instrument');
    await page.getByLabel('Interface').selectOption('WebSimulator');
    await button('Connect').click();
    await page.getByText('Brivon,Simulated Power Supply').first().waitFor();
    const panel = page.getByRole('dialog', { name: 'Generic SCPI Instrument' });
    // The simulator's page is nested two frames deep, so its locators have to pass through both.
    // They are looked up anew at each use and therefore still work after the panel was closed and
    // opened again.
    const simulator = panel.frameLocator('iframe').frameLocator('iframe');
    await simulator.getByRole('button', { name: 'Output 1' }).click();
    await simulator.getByText('5.000').waitFor();

    // It does what the examples ask for.
    const example = await application.openCopy('resources/projects/examples/Dashboards/Power supply/Power supply.qel-project', 'power');
    await example.locator('.run-modes button', { hasText: 'Run' }).click();
    await example.getByRole('button', { name: 'Choose a power supply...' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'Select', exact: true }).click();
    await example.getByText('Brivon,Simulated Power Supply').waitFor();
    // The last switch of the example belongs to the second output: pressing it has to show as
    // 'Output 2' pressed in the simulator, which proves that the command went all the way.
    await example.getByRole('switch').last().focus();
    await page.keyboard.press('Space');
    await simulator.getByRole('button', { name: 'Output 2', pressed: true }).waitFor();

    // Switched off it stays off, though the example asks for it again and again.
    await panel.getByRole('button', { name: 'Close and disconnect' }).click();
    await example.getByText('instrument not connected').waitFor();
    await example.getByRole('button', { name: 'Choose a power supply...' }).click();
    // The dialog begins on the card of the chosen one.
    await page.getByRole('dialog', { name: 'Select Instrument' }).getByRole('option', { name: /SCPI Instrument/, selected: true }).waitFor();
    await page.keyboard.press('Enter');
    await panel.waitFor();
    await example.getByText('Brivon,Simulated Power Supply').waitFor();
    // Put aside it stands over nothing, and goes on.
    await panel.getByRole('button', { name: 'Put aside' }).click();
    // The promise is fulfilled only when the browser draws another frame for the simulator. If
    // putting the panel aside stopped its drawing, this would wait until the test times out.
    await simulator.locator('body').evaluate(() => new Promise(requestAnimationFrame));
    // Disconnected it stays off, too.
    await page.getByRole('tab', { name: 'Home' }).click();
    await button('Disconnect').click();
    await panel.waitFor({ state: 'detached' });
    await page.getByRole('tab', { name: 'power' }).click();
    await example.getByText('instrument not connected').waitFor();
    // The example leaves Run before the connection is made by hand, so that it has no part in what
    // follows.
    await example.locator('.run-modes button', { hasText: 'Edit' }).click();
    await page.getByRole('tab', { name: 'Home' }).click();
    await button('Connect').waitFor();

    // The next time it is there by itself.
    await page.getByLabel('Auto connect').check();
    await button('Connect').click();
    await panel.waitFor();
    application.signal('SIGINT');
    // The old process has to be gone before the same `Application` is started again. Nobody clicks
    // 'Connect' after that: finding 'Output 1' means that the ticked box was remembered and acted
    // on.
    await application.ended;
    page = await application.start();
    await page.frameLocator('.foreign-page iframe').frameLocator('iframe').getByRole('button', { name: 'Output 1' }).waitFor();
});

/**
 * Used twice: the extension's map is built from it, and a copy of it is opened in the application.
 * Both have to come from the same project for the debugger to match what runs.
 */
const PROJECT = join(import.meta.dirname, '../data/projects/timer-applet.qel-project');

/** An extension whose simulator runs the project that is sent to it. */
async function installFlowRunner(): Promise<void> {
    // The same id names the folder, stands in `package.json` and is the `guid` of the `.idf` file.
    // Change it in one place only and the three no longer agree.
    const id = '0a3c0f6e-58f7-4c7e-9d0b-6a3f5f0c9b11';
    const folder = join(application.userData, 'extensions', id);
    mkdirSync(folder, { recursive: true });
    const connection = { webSimulator: { src: 'simulator.html' } };
    const fileDownload = { startCommand: 'NAME <file>', sendChunkCommand: 'FILE <chunk>', chunkSize: 1_000_000 };
    const section = { properties: { connection, fileDownload } };
    writeFileSync(join(folder, 'package.json'), JSON.stringify({ id, name: 'flow-runner', version: '1.0.0', brivon: section }));
    writeFileSync(join(folder, 'runner.idf'), `<ScpiConfigurations guid="${id}" name="Flow runner" author="ACME"/>`);
    writeFileSync(join(folder, 'simulator.html'), '<!doctype html><script type="module" src="simulator.js"></script>');
    // Bundled into one file, since the page loads nothing but `simulator.js`; the `esm` format
    // fits its script tag of type `module`.
    await build({ entryPoints: [join(import.meta.dirname, 'flow-simulator.ts')], outfile: join(folder, 'simulator.js'), bundle: true, format: 'esm' });
    // The test process builds the project itself, without the application. Access to files and the
    // editor's set-up have to be there before the store opens the project.
    provideProjectFiles(nodeProjectFiles);
    await initProjectEditor();
    const store = ProjectStore.create({ type: 'project-editor' });
    await store.openFile(PROJECT);
    writeFileSync(join(folder, 'map.json'), JSON.stringify(buildAssets(store.project!, 'compressed').GUI_ASSETS_DATA_MAP_JS));
}

test('a project runs on a simulated instrument, and is debugged there', async () => {
    await installFlowRunner();
    const file = join(application.userData, 'timer.qel-project');
    // The application works on a copy, so nothing it saves can change the project in the test
    // data.
    cpSync(PROJECT, file);
    page = await application.start();
    await addFirstInstrument(page, 'Flow', 'runner');
    await button('Connect').click();
    await page.getByText('ACME,Flow runner').first().waitFor();
    // Only now is the project opened, after the instrument has been added and has answered once.
    // The tab is called 'timer' after the copy's file name.
    await application.startAgain(file);
    const project = page.getByRole('main', { name: 'timer' });
    await project.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Debug' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'Select', exact: true }).click();
    await page.getByText('Flow started').waitFor();
    // Debugging begins with the flow held, so 'seconds' gets on only after this. Waiting for a 2
    // shows that the timer really runs and that its values come back to the debugger.
    await project.getByRole('button', { name: 'Resume' }).click();
    await project.getByRole('treegrid', { name: 'Watch' }).getByRole('row', { name: 'seconds' }).getByText('2').waitFor();
});
