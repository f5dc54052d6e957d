/*
 * Drives the terminal, lists, scripts and export of one instrument through the real window, with a
 * simulated instrument at the other end of a TCP port. Before each test a new application gets an
 * instrument, opens it in a tab and connects it to the bench, so tests begin in the terminal.
 * Several tests kill the application and start it again on the same data folder to see what was
 * kept. The helpers use the shared page, which a test must replace after such a restart.
 */
import { cpSync, existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { SimulatedInstrument } from '../../src/instrument/node/simulator/simulated-instrument.ts';
import { Application, until } from './application.ts';
import { addFirstInstrument } from './first-instrument.ts';

let application: Application;
let bench: SimulatedInstrument;
let page: Page;

beforeEach(async () => {
    application = new Application();
    bench = await SimulatedInstrument.start();
    // Copied before the start, so that the extension is there when the application comes up. The
    // first test takes measurements from it.
    cpSync('tests/data/extensions/bench-curves', join(application.userData, 'extensions/bench-curves'), { recursive: true });
    page = await application.start();
    await addFirstInstrument(page, 'Zarbo');
    await button('Open in Tab').click();
    await button('Terminal').click();
    await connect();
});
afterEach(async () => {
    await application.dispose();
    await bench.close();
});

/**
 * Works for the first connection and again after a restart, since the port is filled in each time
 * from the bench that is running.
 */
async function connect() {
    await page.locator('.app-bar').getByRole('button', { name: 'Connect' }).click();
    await page.getByRole('dialog').getByLabel('Port').fill(String(bench.port));
    await page.keyboard.press('Enter');
}

const button = (name: string) => page.getByRole('button', { name, exact: true });

async function send(command: string) {
    await page.getByRole('combobox', { name: 'Command' }).fill(command);
    await page.keyboard.press('Enter');
}

/** Chooses a file in the dialog that is open. The next one may ask for a name, too: it comes after this one. */
async function choose(path: string) {
    const name = page.getByRole('dialog').getByRole('textbox', { name: 'Name', exact: true });
    await name.fill(path);
    // Holds on to this very element, not to the locator: a locator would also match the field of a
    // following dialog, and the wait would never end. Once the element has left the document, the
    // dialog it belonged to is gone.
    const field = await name.elementHandle();
    await name.press('Enter');
    await page.waitForFunction(element => !element!.isConnected, field);
}

/** From one part of the width of the charts to another. */
async function dragRuler(from: number, to: number) {
    await moveTo(from);
    await page.mouse.down();
    await moveTo(to);
    await page.mouse.up();
}

async function moveTo(part: number) {
    // Measured again for each move, as the layout may have changed. A part of 0 is the left edge
    // and 1 the right one, so on a plot that starts at 100 and is 800 wide, 0.25 means x = 300.
    // The height is always the middle.
    const plot = (await page.locator('.zoomed-preview .chart-plot').first().boundingBox())!;
    await page.mouse.move(plot.x + part * plot.width, plot.y + plot.height / 2, { steps: 3 });
}

test('a recording is received, measured and exported, and its rulers and measurements are found again', async () => {
    await send('MMEM:UPL? "/Recordings/outputs.dlog"');
    await page.getByText('Period: 100ms, Sample rate: 10Hz, Duration: 9m 59.9s').waitFor();
    await page.getByText('Both outputs for ten minutes').waitFor();
    const preview = page.locator('.chart-preview');
    await preview.click();
    await page.locator('.zoomed-preview').waitFor();
    // As from all else that fills the window.
    await page.keyboard.press('Escape');
    await page.locator('.zoomed-preview').waitFor({ state: 'detached' });
    await preview.click();

    const times = () => page.locator('.zoomed-preview .chart-x-axis text').allTextContents();
    await page.locator('.zoomed-preview .chart-x-axis text').first().waitFor();
    // The labels of the axis stand for the visible range: they must change with the zoom and be
    // the same again after the fit.
    const whole = await times();
    await moveTo(0.5);
    // The key is held down while the wheel turns, and let go before anything else is clicked.
    await page.keyboard.down('Control');
    for (let turn = 0; turn < 3; turn++) await page.mouse.wheel(0, -100);
    await page.keyboard.up('Control');
    await expect.poll(times).not.toEqual(whole);
    await button('Zoom to Fit').click();
    // The scroll bar goes when all is shown, and no sooner.
    await page.locator('.zoomed-preview .chart-scroll-bar-x').waitFor({ state: 'detached' });
    expect(await times()).toEqual(whole);

    await page.getByRole('tab', { name: 'Rulers' }).click();
    await page.getByRole('checkbox', { name: 'Enable X axis rulers' }).check();
    await dragRuler(0.1, 0.4);
    // From right to left this time, so rulers are dragged in both directions.
    await dragRuler(0.9, 0.6);
    // The last two come from an extension.
    for (const name of ['Average', 'Distance', 'Slope']) {
        await button('Add Measurement').click();
        await page.getByRole('menuitem', { name }).click();
    }
    await page.getByRole('textbox', { name: 'Level' }).fill('-0.25');
    await button('Refresh').click();
    const results = () => page.locator('.chart-measurements output').allTextContents();
    // Two numbers for three measurements; a chart in the result is waited for separately. The
    // numbers are 0.25 apart, which is the size of the level typed in above.
    await expect.poll(results).toEqual(['11.75V', '12V']);
    await page.locator('.chart-result .chart-plot').waitFor();
    const value = (name: string) => page.getByRole('textbox', { name, exact: true }).inputValue();
    const values = async () => [await value('X1'), await value('X2')];
    // Kept to compare with after the restart, so the test needs no fixed ruler positions, which
    // would depend on the size of the window.
    const before = await values();
    await button('Leave full screen mode').click();

    await button('Save as CSV file').click();
    const path = join(application.userData, 'outputs.csv');
    await choose(path);
    await page.getByText(`Saved as "${path}"`).waitFor();
    const lines = readFileSync(path, 'utf8').split('\n');
    expect([lines.length, lines[0], lines[4]!.split(',')[0]]).toEqual([6002, 'time,voltage,current,voltage,current', '0.3']);

    // Killed, not closed: the rulers must have been stored by now, without a chance to do so on
    // the way out.
    await application.kill();
    page = await application.start();
    await button('Terminal').click();
    await page.locator('.chart-preview').click();
    await page.getByRole('tab', { name: 'Rulers' }).click();
    await expect.poll(values).toEqual(before);
    await button('Refresh').click();
    await expect.poll(results).toEqual(['11.75V', '12V']);
});

test('two waveforms stand in one chart, which keeps how they are shown', async () => {
    await send('MMEM:UPL? "/Recordings/ripple.csv"');
    await page.locator('.chart-preview').waitFor();
    // Sent only after the first recording has its preview, so that the two do not overlap. The
    // same file twice gives two separate entries.
    await send('MMEM:UPL? "/Recordings/ripple.csv"');
    await expect.poll(() => page.locator('.chart-preview').count()).toBe(2);

    await button('Add Chart').click();
    // Escape ends the choosing without a chart. The hint has to go before the button is pressed
    // again, as the same button both starts the choosing and finishes it.
    await page.keyboard.press('Escape');
    await page.getByText('Select two or more waveform data items').waitFor({ state: 'detached' });
    await button('Add Chart').click();
    const boxes = page.getByRole('grid', { name: 'History' }).getByRole('checkbox');
    await expect.poll(() => boxes.count()).toBe(2);
    for (const box of await boxes.all()) await box.check();
    await button('Add Chart').click();
    const stack = page.locator('.chart-preview-stack');
    await expect.poll(() => stack.locator('.chart').count()).toBe(2);

    await stack.click();
    await button('Configure').click();
    const dialog = page.getByRole('dialog');
    await dialog.getByLabel('Label').fill('Ripple');
    await dialog.getByLabel('Sampling rate').fill('50 KS/s');
    await dialog.getByLabel('Unit').selectOption('Voltage');
    await button('OK').click();
    await button('Leave full screen mode').click();
    // Only the first of the two was configured, so the other keeps its title. The label in
    // millivolts below shows that the chosen unit has reached the axis as well.
    await expect.poll(() => stack.locator('.chart-title').allTextContents()).toEqual(['Ripple', 'Unknown']);
    await expect.poll(() => stack.locator('.chart').first().locator('.chart-labels text').allTextContents()).toContain('50mV');
});

test('a list is typed, saved and sent, and comes back from the instrument', async () => {
    const dialog = () => page.getByRole('dialog');
    const values = () => page.locator('.list-table input').evaluateAll(inputs => inputs.map(input => (input as HTMLInputElement).value));
    await button('Disconnect').waitFor();
    await button('Lists').click();
    await button('Add list').click();
    await dialog().getByLabel('Name').fill('Ramp');
    await button('OK').click();
    await page.getByRole('textbox', { name: 'Dwell 1' }).click();
    // As fast as it goes.
    await page.keyboard.type('1\n5\n500mA\n2\n12\n1\n');
    // Enter moves on to the next cell, along a row of dwell, voltage and current and then into the
    // next row. Six entries fill two rows, and the values read back carry their units. The last
    // three are an empty third row.
    const typed = ['1s', '5V', '500mA', '2s', '12V', '1A', '', '', ''];
    await expect.poll(values).toEqual(typed);
    await page.keyboard.press('Control+z');
    // One undo takes back one cell: the first five entries stay, and the sixth is empty again.
    await expect.poll(values).toEqual([...typed.slice(0, 5), '', '', '', '']);
    await page.keyboard.press('Control+y');
    const voltage = page.getByRole('textbox', { name: 'Voltage 1' });
    await voltage.fill('much');
    await page.getByRole('textbox', { name: 'Current 2' }).click();
    await page.getByText('Invalid value').waitFor();
    // A value that can't be read holds the focus, although another cell was clicked. Escape then
    // gives up "much", and 5V is back, as the comparison after the restart shows.
    await expect.poll(() => voltage.evaluate(input => input === document.activeElement)).toBe(true);
    await page.keyboard.press('Escape');

    const folder = join(application.userData, 'unsaved-projects');
    // Without one that is still being written.
    const copies = () => (existsSync(folder) ? readdirSync(folder).filter(name => !name.endsWith('.tmp')) : []);
    // The kill must wait until a copy holds both currents, 500mA and 1A, written as 0.5 and 1.
    // Killed sooner, the application would leave nothing complete to restore.
    await until(() => copies().some(name => readFileSync(join(folder, name), 'utf8').includes('"current":[0.5,1]')));
    await application.kill();
    page = await application.start();
    await button('Lists').click();
    await page.getByRole('option', { name: 'Ramp', exact: true }).click();
    await page.getByText('"Ramp" has changes that were not saved.').waitFor();
    await button('Restore Them').click();
    await expect.poll(values).toEqual(typed);
    await button('Save').click();
    await page.getByText(/^Modified at/).waitFor();
    await application.copiesGone();
    // The connection ended with the killed application, and sending and getting need one.
    await connect();

    await button('Send').click();
    await button('OK').click();
    await page.getByText('List sent.').waitFor();
    await button('Get').click();
    await button('OK').click();
    // The list that comes back gets a name of its own. It can then be told apart from the one that
    // was sent, and its values are compared with those first typed.
    await dialog().getByLabel('Name').fill('Ramp of the bench');
    await button('OK').click();
    await page.getByRole('option', { name: 'Ramp of the bench', selected: true }).waitFor();
    await expect.poll(values).toEqual(typed);

    await button('Terminal').click();
    await page.getByText('Instrument list saved as "Ramp of the bench"').waitFor();
    await button('Open List in Editor').first().click();
    // The first such button in the history belongs to the list that was sent, so "Ramp" is opened
    // and not the one from the bench. The exact name matters, as both begin with the same word.
    await page.getByRole('option', { name: 'Ramp', exact: true, selected: true }).waitFor();
});

test('a script is written, opens at its error, and a dropped one is sent to the instrument', async () => {
    const dialog = page.getByRole('dialog');
    await button('Disconnect').waitFor();
    await button('Scripts').click();
    await button('Add script').click();
    await dialog.getByLabel('Name').fill('Ramp');
    await dialog.getByLabel('Type').selectOption('JavaScript');
    await button('OK').click();
    const code = page.getByRole('textbox', { name: 'Code' });
    await code.click();
    // The first line runs without trouble, and the second throws, as nothing called "missing"
    // exists. The error therefore lies at the start of the second line.
    await page.keyboard.type('await connection.acquire(true);\nmissing.start();');
    await button('Save').click();
    await button('Save').waitFor({ state: 'detached' });
    await button('Terminal').click();
    await button('Scripts').click();
    const failure = page.getByRole('alert').filter({ hasText: 'missing is not defined' });
    // A failed run has to bring the focus into the editor, even though a button was clicked last
    // and the editor has been left and opened again.
    const fail = async () => {
        await button('Run').click();
        await failure.waitFor();
        await expect.poll(() => code.evaluate(editor => editor.matches(':focus'))).toBe(true);
    };
    await fail();
    // Typed without a click, so it lands wherever the error has put the cursor: just before
    // "missing", as the patterns further down require.
    await page.keyboard.type(' ');
    // In the same moment: what has just been saved runs.
    await button('Save').evaluate((save: HTMLElement, run) => [save, run as HTMLElement].forEach(each => each.click()), await page.getByRole('button', { name: /^Run/ }).elementHandle());
    // It opens there again, and goes on when the message has gone.
    await failure.waitFor();
    await expect.poll(() => code.evaluate(editor => editor.matches(':focus'))).toBe(true);
    // Who moves between two strokes takes them back one by one, however quickly they came.
    for (const key of ['ArrowRight', 'ArrowLeft']) await page.keyboard.press(key);
    await page.keyboard.type('// ');
    await failure.getByRole('button').click();
    await failure.waitFor({ state: 'detached' });
    await expect.poll(() => code.innerText()).toMatch(/^ \/\/ missing/m);
    await page.getByRole('menuitem', { name: 'Edit', exact: true }).click();
    // Takes back only the slashes; the space typed before the run stays. The next undo removes
    // that too, which shows that neither the save nor the failed run has cleared the history of
    // the editor.
    await page.getByRole('menuitem', { name: 'Undo' }).click();
    await expect.poll(() => code.innerText()).toMatch(/^ missing/m);
    // What was done before the error too.
    await code.press('Control+z');
    await expect.poll(() => code.innerText()).toMatch(/^missing/m);
    await code.press('Control+y');
    await expect.poll(() => code.innerText()).toMatch(/^ missing/m);

    // The ending is in capitals on purpose: the script must still be taken for Python, and it
    // arrives on the instrument as Blink.py.
    const file = join(application.userData, 'Blink.PY');
    writeFileSync(file, 'print("blink")\n');
    const session = await page.context().newCDPSession(page);
    const data = { items: [], files: [file], dragOperationsMask: 1 };
    for (const type of ['dragEnter', 'dragOver', 'drop'] as const) await session.send('Input.dispatchDragEvent', { type, x: 200, y: 500, data });
    await page.getByRole('option', { name: /^Blink/, selected: true }).waitFor();
    await button('Upload').click();
    await page.getByText('Script uploaded.').waitFor();
    expect(bench.model.files.get('/Scripts/Blink.py')!.toString()).toBe('print("blink")\n');
    await button('Terminal').click();
    // The size counts the line break: print("blink") has 14 characters, and the newline makes 15.
    await page.getByText('text/x-python, 15 B').waitFor();
});

test('an instrument goes into a file with its history, and comes back from it', async () => {
    const dialog = page.getByRole('dialog');
    const path = join(application.userData, 'bench.db');
    await button('Disconnect').waitFor();
    await send('MMEM:UPL? "/Recordings/ripple.csv"');
    await page.locator('.chart-preview').waitFor();
    await page.getByRole('tab', { name: 'Home' }).click();
    await button('Export').click();
    // Pressed with nothing selected. The dialog has to complain and stay open, since the test goes
    // on in it.
    await button('OK').click();
    await dialog.getByText('At least one instrument must be selected.').waitFor();
    await dialog.getByRole('checkbox').check();
    await dialog.getByLabel('Description:').fill('The bench of today');
    await button('OK').click();
    await choose(path);
    await page.getByText('Exported successfully').waitFor();

    await button('Delete').click();
    await button('Deleted Instruments').click();
    // Gone from the deleted ones too, so that what appears after the import can only come from the
    // file.
    await button('Delete All Permanently').click();
    await button('Yes').click();
    await button('Deleted Instruments').waitFor({ state: 'detached' });

    await button('Import').click();
    await dialog.getByRole('textbox', { name: 'Folder' }).fill(application.userData);
    await page.keyboard.press('Enter');
    await dialog.getByRole('option', { name: /^bench\.db/ }).dblclick();
    await page.getByText('The bench of today').waitFor();
    await button('OK').click();
    await page.getByText('Imported successfully').waitFor();
    await page.getByRole('option', { name: /Zarbo/ }).click();
    await page.getByRole('option', { name: /Zarbo/ }).click();
    await button('Open in Tab').click();
    await button('Terminal').click();
    // The recording was received before the export, so its preview here shows that the history has
    // travelled with the instrument.
    await page.locator('.chart-preview').waitFor();
});

test('of a list of thousands of steps only those in view are drawn; keys reach all', async () => {
    const file = join(application.userData, 'ramp.csv');
    // Voltages rise by a thousandth with each step, from 0 to 4999 / 1000 = 4.999, so a value
    // tells which row it belongs to.
    writeFileSync(file, Array.from({ length: 5000 }, (_, step) => `1,${step / 1000},0.5`).join('\n'));
    await button('Lists').click();
    await button('Import').click();
    await choose(file);
    await page.getByRole('dialog', { name: 'Import List' }).getByLabel('Name').fill('Long ramp');
    await button('OK').click();
    await page.getByRole('textbox', { name: 'Voltage 1', exact: true }).click();
    // Up from the first row leads around to the last, which was not drawn until then. Its input
    // has to be created, scrolled to and focused.
    await page.keyboard.press('ArrowUp');
    await expect.poll(() => page.locator('input:focus').getAttribute('aria-label')).toBe('Voltage 5000');
    expect(await page.locator('input:focus').inputValue()).toBe('4.999V');
    // Drawing all 5000 rows would take 15000 inputs, three in each.
    expect(await page.locator('.list-table input').count()).toBeLessThan(500);
    // Typing replaces what is in the focused cell, and Enter moves on within the same row, from
    // voltage to current.
    await page.keyboard.type('3\n');
    await expect.poll(() => page.locator('input:focus').getAttribute('aria-label')).toBe('Current 5000');
    expect(await page.getByRole('textbox', { name: 'Voltage 5000' }).inputValue()).toBe('3V');
});
