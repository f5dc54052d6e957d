/*
 * Edits a flow with mouse and keys as a user would, then checks the same work in three places: on
 * the screen, in the saved file and after the application was killed and started again. Positions
 * measured on the way are kept, as undo, redo and the second start must lead back to exactly
 * these. The steps depend on their order, since the new step has to exist before it can be
 * connected, moved and undone.
 */
import { cpSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Locator, Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { Application, until } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

const projects = join(import.meta.dirname, '../data/projects');

async function drag(page: Page, from: { x: number; y: number }, to: { x: number; y: number }) {
    await page.mouse.move(from.x, from.y);
    await page.mouse.down();
    // A stop halfway makes it a movement with the button held, not a jump from start to end.
    await page.mouse.move((from.x + to.x) / 2, (from.y + to.y) / 2);
    await page.mouse.move(to.x, to.y);
    await page.mouse.up();
}

async function middleOf(element: Locator) {
    const { x, y, width, height } = (await element.boundingBox())!;
    return { x: x + width / 2, y: y + height / 2 };
}

test('a project opens in a tab of its own; a step is placed, connected and moved, and all of it stands there after the next start', async () => {
    const file = join(application.userData, 'thermostat.qel-project');
    cpSync(join(projects, 'thermostat-dashboard.qel-project'), file);
    // Reads the file anew with each call, so it can be used to wait for a save.
    const readPage = () => JSON.parse(readFileSync(file, 'utf8')).userPages[0];
    const before = readPage();

    const page = await application.start(file);
    await page.getByRole('toolbar', { name: 'Project' }).waitFor();
    for (const title of ['Pages', 'Variables', 'Properties']) await page.getByRole('tab', { name: title }).first().waitFor();
    const log = page.locator('.action-node', { hasText: 'Log' });
    await log.click();
    await page.getByLabel('Left').waitFor();

    // A step grows with what is typed, and its frame and lines with it.
    const widthOf = async (element: Locator) => Math.round((await element.boundingBox())!.width);
    const width = await widthOf(log);
    await page.getByLabel('Value').first().fill('"A much longer text than before" + error');
    await expect.poll(() => widthOf(log)).toBeGreaterThan(width);
    // The frame is measured apart from the step, because it could keep its old size while the step
    // grows.
    await expect.poll(() => widthOf(page.locator('.Brivon_FlowEditorSelection_BoundingRect'))).toBe(await widthOf(log));
    await page.keyboard.press('Escape');
    // Escape gives up what was typed, so the old width must return. Had the text stayed, the step
    // would be saved with it.
    await expect.poll(() => widthOf(log)).toBe(width);

    // Chosen in the palette, and put down with a click.
    await page.getByRole('tab', { name: 'Actions', exact: true }).click();
    await page.getByRole('button', { name: 'Delay' }).click();
    const canvas = await middleOf(page.locator('.flow-editor'));
    await page.mouse.click(canvas.x, canvas.y + 150);
    const delay = page.locator('.action-node', { hasText: 'Delay' });

    const lines = page.locator('.connection-line');
    const count = await lines.count();
    // From the output of the new step to the input of the one that was there. The direction
    // matters for the file, where the new step is expected as the source.
    await drag(page, await middleOf(delay.locator('[data-connection-output-id]')), await middleOf(log.locator('[data-connection-input-id="@seqin"]')));
    await expect.poll(() => lines.count()).toBe(count + 1);

    const title = delay.getByText('Delay');
    const place = await middleOf(title);
    await drag(page, place, { x: place.x - 100, y: place.y + 40 });
    // Moved by 100 to the left, but more than 50 is enough, so the exact place may be adjusted.
    // What really came out is kept in `moved` for the comparisons below.
    await expect.poll(async () => (await middleOf(title)).x).toBeLessThan(place.x - 50);
    const moved = await middleOf(title);
    // However fast the keys come, each counts.
    await page.keyboard.down('Control');
    // Undo, redo, undo: together one undo, which puts the step back to `place`. If the last key
    // were lost, it would stand at `moved` instead.
    for (const key of ['z', 'y', 'z']) await page.keyboard.press(key);
    await page.keyboard.up('Control');
    await expect.poll(() => middleOf(title)).toEqual(place);
    // The connection was made before the move, so it would be gone if one undo too many had been
    // done.
    expect(await lines.count()).toBe(count + 1);
    await page.keyboard.press('Control+Y');
    await expect.poll(() => middleOf(title)).toEqual(moved);

    await page.getByRole('toolbar', { name: 'Project' }).getByRole('button', { name: 'Save', exact: true }).click();
    // Saving isn't over when the button was clicked, so the file is read until it has more
    // components than before.
    await until(() => readPage().components.length > before.components.length);
    const saved = readPage();
    expect(saved.components.at(-1).type).toBe('DelayActionComponent');
    // The step was added last, so it is at the end of the list, and the line must refer to the id
    // it got there.
    expect(saved.connectionLines.at(-1)).toMatchObject({ source: saved.components.at(-1).objID, input: '@seqin' });

    await page.getByRole('tab', { name: 'thermostat', exact: true }).waitFor();
    await application.copiesGone();
    // Killed rather than closed, so what stands there afterwards can't come from an orderly end.
    // The save and the wait for the copies have to be over before.
    await application.kill();
    const again = await application.start(file);
    await again.getByRole('toolbar', { name: 'Project' }).waitFor();
    // The view is where it was, too.
    await expect.poll(() => middleOf(again.locator('.action-node', { hasText: 'Delay' }).getByText('Delay'))).toEqual(moved);
});
