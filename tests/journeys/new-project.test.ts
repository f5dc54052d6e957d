/*
 * Follows somebody who starts without any project: an example is opened, run, changed and
 * connected with the mouse, then run and saved. What was edited is looked for twice, on the
 * running page and in the file. The second test needs the window that the first one has opened,
 * and ends with its dialog closed.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Locator } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { Application, until } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

test('somebody new begins with an example, runs it, changes a widget, connects a step, and runs and saves that', async () => {
    const page = await application.start();
    const location = join(application.userData, 'projects');
    await page.getByRole('button', { name: 'Look at an example' }).click();
    // Without a mouse, too.
    await page.getByRole('listbox', { name: 'Examples' }).press('ArrowDown');
    // The selection must have moved before the click on another example, otherwise the key press
    // would go unchecked.
    await page.getByRole('option', { name: 'Coffee roaster', selected: true }).waitFor();
    await page.getByRole('option', { name: 'Power supply' }).click();
    await page.getByLabel('Location').fill(location);
    await page.getByRole('button', { name: 'Open Example' }).click();

    const project = page.getByRole('main', { name: 'Power supply' });
    const mode = (name: string) => project.getByRole('group', { name: 'Mode' }).getByRole('button', { name });
    await mode('Run').click();
    // The editor shows no values there.
    await expect.poll(() => project.getByRole('spinbutton').first().inputValue()).toBe('12');
    await mode('Edit').click();

    await project.locator('.properties-panel header', { hasText: 'Power supply' }).waitFor();
    // The running page, which has the same text, stays until the run has ended.
    await project.locator('.flow-editor').getByText('Simulated', { exact: true }).click();
    // The quotes belong to the value: the property takes an expression, and the running page shows
    // the text without them.
    await project.getByRole('textbox', { name: 'Text', exact: true }).fill('"My bench"');

    await project.getByRole('tab', { name: 'Actions', exact: true }).click();
    await project.getByRole('button', { name: 'Switch off' }).click();
    const start = project.locator('.action-node', { hasText: 'Start' }).first();
    const middleOf = async (element: Locator) => {
        const { x, y, width, height } = (await element.boundingBox())!;
        return [x + width / 2, y + height / 2] as const;
    };
    const [left, top] = await middleOf(start);
    // Puts the chosen step 100 pixels below the middle of Start, which leaves room to draw a line
    // between them.
    await page.mouse.click(left, top + 100);
    await page.mouse.move(...(await middleOf(start.locator('[data-connection-output-id]'))));
    await page.mouse.down();
    // The line is drawn by hand: press on the output, move, release on the input. With `steps` the
    // pointer passes points in between, as a real drag does, instead of jumping to the end.
    await page.mouse.move(...(await middleOf(project.locator('.action-node', { hasText: 'Switch off' }).locator('[data-connection-input-id="@seqin"]'))), { steps: 3 });
    await page.mouse.up();

    await mode('Run').click();
    await project.getByText('My bench').waitFor();
    // Four readings at zero show that the new line was followed: the step it leads to has run.
    await expect.poll(() => project.getByText('0.000').count()).toBe(4);
    await mode('Edit').click();
    await page.keyboard.press('Control+S');
    const file = join(location, 'Power supply/Power supply.qel-project');
    // Saving goes on after the keys were pressed, so the file is read again until the new text is
    // in it. Only then is it parsed.
    await until(() => readFileSync(file, 'utf8').includes('My bench'));
    const { components, connectionLines } = JSON.parse(readFileSync(file, 'utf8')).userPages[0];
    // The step and the line were added last, so both are expected at the ends of their lists. The
    // line must name the step by the id it was saved with.
    expect(connectionLines.at(-1)).toMatchObject({ source: 'start', target: components.at(-1).objID });
});

test('the dialog asks for the name first, and Escape closes it', async () => {
    const page = await application.window(0);
    await page.keyboard.press('Control+N');
    const dialog = page.getByRole('dialog', { name: 'New Project' });
    const name = dialog.getByLabel('Name');
    // The focus may come after the dialog has appeared, so it is asked for repeatedly.
    await expect.poll(() => name.evaluate(element => element === document.activeElement)).toBe(true);
    await page.keyboard.press('Escape');
    await dialog.waitFor({ state: 'detached' });
});
