/*
 * Lets the clock of the program jump back by an hour between two commands to a simulated
 * instrument, and checks that the later command is still in view in the terminal's history. The
 * time is controlled through a file in the user data, which setAhead writes while the program
 * runs.
 */
import { writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { SimulatedInstrument } from '../../src/instrument/node/simulator/simulated-instrument.ts';
import { Application } from './application.ts';
import { addFirstInstrument } from './first-instrument.ts';

/**
 * The option loads the script before the program's own code. The path is quoted, since a space in
 * it would otherwise end the option.
 */
const application = new Application({ NODE_OPTIONS: `--require=${JSON.stringify(resolve('tests/programs/clock.cjs'))}` });
const bench = await SimulatedInstrument.start();
afterAll(async () => {
    await application.dispose();
    await bench.close();
});

const setAhead = (milliseconds: number) => writeFileSync(join(application.userData, 'clock-ahead'), String(milliseconds));

test('what is said after the clock was set back can be seen', async () => {
    setAhead(3_600_000);
    const page = await application.start();
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    const row = (text: string) => page.getByRole('grid', { name: 'History' }).getByText(text, { exact: true });
    const send = async (line: string) => {
        await page.getByRole('combobox', { name: 'Command' }).fill(line);
        await page.keyboard.press('Escape');
        await page.keyboard.press('Enter');
    };
    await addFirstInstrument(page, 'Zarbo');
    await button('Open in Tab').click();
    await button('Terminal').click();
    await button('Connect').click();
    await page.getByRole('dialog').getByLabel('Port').fill(String(bench.port));
    await page.keyboard.press('Enter');
    // Forty commands are more than a handful of rows, so the place in the list decides what can be
    // seen.
    for (let volts = 1; volts <= 40; volts++) await send(`VOLT ${volts}`);
    await row('VOLT 40').waitFor();

    setAhead(0);
    // By the clock, this command is about an hour older than the forty before it. Sorted by time
    // alone, it would land above them.
    await send('VOLT?');
    const isSeen = (element: Element) => {
        // A row that is scrolled away or covered still has a box, but the element at a point just
        // inside its corner is then another one or none.
        const { x, y } = element.getBoundingClientRect();
        return document.elementFromPoint(x + 5, y + 5) === element;
    };
    await expect.poll(() => row('VOLT?').evaluate(isSeen)).toBe(true);
});
