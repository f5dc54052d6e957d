import { cpSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

const projects = join(import.meta.dirname, '../data/projects');

test('a project opens in a tab of its own, with its panels around the place of its editors', async () => {
    const file = join(application.userData, 'thermostat.qel-project');
    cpSync(join(projects, 'thermostat-dashboard.qel-project'), file);
    const page = await application.start(file);
    await page.getByRole('toolbar', { name: 'Project' }).waitFor();
    for (const title of ['Pages', 'Variables', 'Properties']) expect(await page.getByRole('tab', { name: title }).first().isVisible()).toBe(true);
    await page.getByRole('option').first().click();
    await page.locator('.action-node').first().waitFor();
    await page.locator('.action-node', { hasText: 'Log' }).click();
    await page.getByLabel('Left').waitFor();
    if (process.env.SHOT) await page.screenshot({ path: process.env.SHOT });
});
